#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/Animation.h"

namespace Tessivar {

// Plays a screen's animations: some wait for each other, others start at once. While any of them plays the game runs at
// a higher frame rate, and input is blocked where they ask for it. A game waits for the queue to be empty.
class AnimationManager : public Engine::Component {
 public:
  enum AnimationType : uint32_t { QueuedAnimation = 1, InstantAnimation = 2, AllAnimations = 3 };

  AnimationManager();

  void QueueAnimation(std::shared_ptr<AnimationBase> animation);
  void PlayAnimation(std::shared_ptr<AnimationBase> animation, float delay = 0);

  bool IsEmpty(uint32_t types) const { return Count(types) == 0; }
  size_t Count(uint32_t types) const;
  // Drops them all: those that play stop, those that wait never start.
  void Clear(uint32_t types);
  bool IsPaused(uint32_t types) const { return (_pausedAnimationTypes & types) != 0; }
  void Pause(uint32_t types) { _pausedAnimationTypes |= types; }
  void Resume(uint32_t types) { _pausedAnimationTypes &= ~types; }

  bool CanSkipCurrentQueuedAnimation() const { return _animationQueue->CanSkip(); }
  void SkipCurrentQueuedAnimation();

  float Speed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }

  Engine::Event<AnimationBase&> AnimationWillStart;
  Engine::Event<AnimationBase&, bool> AnimationDidStop;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  // What an animation asked for when it started, to be given back however it ends.
  struct Request {
    Engine::Ref<AnimationBase> animation;
    std::string blocker;  // empty when input stays allowed
  };
  void OnAnimationWillStart(AnimationBase& animation);
  void OnAnimationDidStop(AnimationBase& animation, bool finished);
  void CloseRequestsOfTheGone();
  void Close(const Request& request);

  int32_t _targetMinimumFps = 30, _targetMaximumFps = 60;
  float _speed = 1;
  uint32_t _pausedAnimationTypes = 0;
  std::shared_ptr<AnimationQueue> _animationQueue = std::make_shared<AnimationQueue>("Root Queue");
  std::shared_ptr<AnimationGroup> _animationGroup = std::make_shared<AnimationGroup>("Root Group");
  std::vector<Request> _requests;
};

}  // namespace Tessivar
