/*
 * Gathers settings and a selected subject from the interface, and declares the handlers that put
 * animations on that subject through one AnimationManager. Most toggles leave just a flag behind,
 * while the speed toggle acts on the manager itself. Subjects sit in one list and are addressed by
 * index, and that index stays in force until another subject button is pressed.
 */
#pragma once

#include <map>

#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// Queues and plays animations of every kind on some subjects, and tells in the log in which order they start and stop.
class AnimationManagerTest : public Engine::Component {
 public:
  struct UIOutlets {
    Engine::Ref<Engine::Label> queueStatus, playStatus;
    Engine::Ref<Engine::Button> pauseButton, resumeButton, skipButton, stopButton;
    Engine::Ref<Engine::Toggle> canSkipToggle, userInteractionEnabledToggle, fastAnimationToggle, loopToggle,
        forwardToggle;
    void Describe(Engine::Fields& fields);
  };

  // For the animations made from now on.
  void OnCanSkipToggle(bool value) { _canSkip = value; }
  void OnUserInteractionEnabledToggle(bool value) { _userInteractionEnabled = value; }
  void OnLoopToggle(bool value) { _loop = value; }
  void OnForwardToggle(bool value) { _forward = value; }
  // No flag is kept here: the factor goes straight to the manager, 5 when on and 1 when off, so
  // _animationManager must be set before this toggle is used.
  void OnFastAnimationToggle(bool value) { _animationManager->SetSpeed(value ? 5 : 1); }
  void OnSubjectButtonClicked(int32_t idx) { _selectedSubjectIdx = idx; }

  void OnQueue1LambdaAnimationButtonClicked();
  void OnQueue1AnimatorAnimationButtonClicked();
  void OnQueue1LambdaAND1AnimatorAnimationButtonClicked();
  void OnQueue1LambdaTHEN1AnimatorAnimationButtonClicked();
  void OnQueueComplexAnimationClicked();
  void OnPlay1LambdaAnimationButtonClicked();
  void OnPlay1AnimatorAnimationButtonClicked();

  void OnPauseButtonClicked();
  void OnResumeButtonClicked();
  void OnSkipButtonClicked();
  void OnStopButtonClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  using Animation = std::shared_ptr<AnimationBase>;

  // The index is checked here and not when it is stored. at() throws for an index past the end,
  // for a negative one, which turns into a huge size_t, and for index 0 while the list is empty.
  Engine::Object& SelectedSubject() const { return *_subjects.at(static_cast<size_t>(_selectedSubjectIdx)); }
  Animation CreateTranslateAnimation(const std::string& name, Engine::Object& subject);
  Animation CreateMoveFromStartAnimation(const std::string& name, Engine::Object& subject);
  Animation CreateAnimatorAnimation(const std::string& name, Engine::Object& subject);
  Animation WithOptions(std::shared_ptr<AnimationLeaf> animation) const;
  void AddParts(AnimationContainer& animation);
  Animation CreateComplexMove();
  Animation CreateComplexRotate();

  UIOutlets _uiOutlets;
  std::vector<Engine::Ref<Engine::Object>> _subjects;
  Engine::Asset<Engine::AnimationClip> _rotationClip;
  Engine::Ref<AnimationManager> _animationManager;
  int32_t _selectedSubjectIdx = 0;
  bool _canSkip = false, _userInteractionEnabled = true, _loop = false, _forward = true;
  // Keyed by address, so two subjects stay apart whatever they are called. The raw pointer keeps
  // no subject alive.
  std::map<const Engine::Object*, Engine::Vec3> _startPositions;
};

}  // namespace Tessivar
