/*
 * Declares a popup that stays disabled until Display enables it, and that its own queue of
 * animations disables again at the end.
 */
#pragma once

#include "engine/motion/AnimationClip.h"
#include "foundation/screen/LocalizedText.h"
#include "rules/PlayerGameData.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// Names the winner of a trick for a moment. The game waits for it.
class EndOfTurnPopup : public Engine::Component {
 public:
  void Display(AnimationManager& animationManager, const RulesEngine::PlayerGameData& turnWinnerGameData);
  void OnSkipAnimationClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { SetEnabled(false); }
  void OnDisabled() override;

 private:
  void Animate();
  void SkipIfAsked();

  Engine::Ref<LocalizedText> _messageLabel;
  Engine::Asset<Engine::AnimationClip> _displayAnimationClip, _dismissAnimationClip;
  // Which of the two counts is asked anew at each display.
  float _slowAnimationWaitDuration = 1.5f, _fastAnimationWaitDuration = 0.7f;
  // Null until the first Display; SkipIfAsked checks for that.
  Engine::Ref<AnimationManager> _animationManager;
  bool _skip = false;
};

}  // namespace Tessivar
