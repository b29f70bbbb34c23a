#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/motion/AnimationClip.h"
#include "engine/scene/Object.h"

namespace Tessivar {

class AnimationContainer;

// A piece of what moves on a screen. Pieces form trees: queues play their children one after another, groups together,
// and leaves do the work. An AnimationManager steps them once a frame.
class AnimationBase : public Engine::Entity {
 public:
  // Stopped: ended before its last frame.
  enum class AnimationState : int32_t { NotStarted, Playing, Paused, Stopped, Finished };
  using StartHook = std::function<void(AnimationBase&)>;
  using StopHook = std::function<void(AnimationBase&, bool finished)>;

  const std::string Name;
  AnimationState State = AnimationState::NotStarted;
  bool IsOver() const { return State == AnimationState::Stopped || State == AnimationState::Finished; }

  virtual bool CanSkip() const { return _canSkip; }
  virtual void SetCanSkip(bool canSkip) { _canSkip = canSkip; }
  // While it plays. To be set before it starts.
  virtual bool UserInteractionEnabled() const { return _userInteractionEnabled; }
  virtual void SetUserInteractionEnabled(bool enabled) { _userInteractionEnabled = enabled; }

  // For this one and, in a container, for all below it.
  Engine::Event<AnimationBase&> AnimationWillStart;
  Engine::Event<AnimationBase&, bool> AnimationDidStop;

  // One frame further; true while it goes on. A paused one starts, but gets no further.
  bool Update(bool paused, float speed);
  // Ends it, with its last frame or without. Refused, and false, unless it can be skipped or is forced to.
  virtual bool Skip(bool playLastFrame, bool force);

  bool IsInside(const AnimationContainer& container) const;

 protected:
  static constexpr float kToTheEnd = std::numeric_limits<float>::max();  // a speed

  AnimationBase(std::string name, StartHook startAnimation, StopHook stopAnimation)
      : Name(std::move(name)), _startAnimation(std::move(startAnimation)), _stopAnimation(std::move(stopAnimation)) {}

  virtual void Start() { Call(_startAnimation, *this); }
  virtual bool OnUpdate(bool paused, float speed) = 0;
  virtual void Stop(bool finished) { Call(_stopAnimation, *this, finished); }

  // A game waits for its animations: a hook that fails is reported and holds up nobody.
  template <class Hook, class... Args>
  void Call(const Hook& hook, Args&&... args) const {
    if (!hook) return;
    try {
      hook(std::forward<Args>(args)...);
    } catch (...) {
      ReportFailure();
    }
  }

 private:
  friend class AnimationContainer;
  void ReportFailure() const;
  void RaiseWillStart();
  void RaiseDidStop(bool finished);

  StartHook _startAnimation;
  StopHook _stopAnimation;
  bool _canSkip = false, _userInteractionEnabled = true;
  AnimationContainer* _parent = nullptr;
};

// One that does something itself.
class AnimationLeaf : public AnimationBase {
 public:
  enum class AnimationPlayMode : int32_t { Forward, Backward };

  bool Loop = false;
  AnimationPlayMode PlayMode = AnimationPlayMode::Forward;

 protected:
  using AnimationBase::AnimationBase;
  bool IsForward() const { return PlayMode == AnimationPlayMode::Forward; }
  // Moves a value between 0 and `end`, from one side to the other; returns whether it goes on.
  bool Advance(float& value, float end, float step, bool toTheEnd) const;
};

// Calls a function with its progress, from 0 to 1.
class LambdaAnimation : public AnimationLeaf {
 public:
  enum class TimingFunction : int32_t { Linear, EaseIn, EaseOut, EaseInOut, Spring };
  using UpdateHook = std::function<void(LambdaAnimation&, float)>;

  LambdaAnimation(std::string name, float duration, UpdateHook updateAnimation, TimingFunction timingFunction)
      : LambdaAnimation(std::move(name), duration, {}, std::move(updateAnimation), {}, timingFunction) {}
  LambdaAnimation(std::string name, float duration, StartHook startAnimation, UpdateHook updateAnimation,
                  StopHook stopAnimation, TimingFunction timingFunction);

  // Does something at once; then it is over, or takes its time.
  static std::shared_ptr<LambdaAnimation> Step(std::string name, std::function<void()> action, float duration = 0) {
    auto start = [action = std::move(action)](AnimationBase&) { action(); };
    return std::make_shared<LambdaAnimation>(std::move(name), duration, start, nullptr, nullptr,
                                             TimingFunction::Linear);
  }
  // Only takes its time.
  static std::shared_ptr<LambdaAnimation> Pause(std::string name, float duration) {
    return std::make_shared<LambdaAnimation>(std::move(name), duration, nullptr, TimingFunction::Linear);
  }

  static float ApplyTimingFunction(TimingFunction timingFunction, float ratio);

 protected:
  void Start() override;
  bool OnUpdate(bool paused, float speed) override;

 private:
  UpdateHook _updateAnimation;
  float _invDuration;
  float _completionRatio = 0;
  TimingFunction _timingFunction;
};

// Plays a clip on an object.
class AnimatorAnimation : public AnimationLeaf {
 public:
  AnimatorAnimation(std::string name, Engine::Object& targetObject, Engine::Asset<Engine::AnimationClip> animationClip,
                    StartHook startAnimation = {}, StopHook stopAnimation = {});

 protected:
  void Start() override;
  bool OnUpdate(bool paused, float speed) override;

 private:
  Engine::Ref<Engine::Object> _targetObject;
  Engine::Asset<Engine::AnimationClip> _animationClip;
  float _time = 0;
};

// One made of others, which it keeps until they end.
class AnimationContainer : public AnimationBase {
 public:
  ~AnimationContainer() override;

  size_t Count() const { return _animations.size(); }
  bool IsEmpty() const { return _animations.empty(); }
  void AddAnimation(std::shared_ptr<AnimationBase> animation);

  // Unless they were set, its children decide.
  bool CanSkip() const override;
  void SetCanSkip(bool canSkip) override { _canSkip = canSkip; }
  bool UserInteractionEnabled() const override;
  void SetUserInteractionEnabled(bool enabled) override { _userInteractionEnabled = enabled; }

  // Skips children until one refuses; true when none is left.
  bool Skip(bool playLastFrame, bool force) override;

 protected:
  using Flag = bool (AnimationBase::*)() const;
  explicit AnimationContainer(std::string name, StartHook startAnimation, StopHook stopAnimation)
      : AnimationBase(std::move(name), std::move(startAnimation), std::move(stopAnimation)) {}

  virtual bool ChildrenSay(Flag flag) const = 0;
  void RemoveAnimation(const AnimationBase& animation);
  void RemoveIfEnded(const AnimationBase& animation);

  std::vector<std::shared_ptr<AnimationBase>> _animations;

 private:
  std::optional<bool> _canSkip, _userInteractionEnabled;
};

// One child after another, each from the frame after the last one's end.
class AnimationQueue : public AnimationContainer {
 public:
  explicit AnimationQueue(std::string name, StartHook startAnimation = {}, StopHook stopAnimation = {})
      : AnimationContainer(std::move(name), std::move(startAnimation), std::move(stopAnimation)) {}

 protected:
  bool OnUpdate(bool paused, float speed) override;
  bool ChildrenSay(Flag flag) const override { return (*_animations.front().*flag)(); }
};

// All children at once.
class AnimationGroup : public AnimationContainer {
 public:
  explicit AnimationGroup(std::string name, StartHook startAnimation = {}, StopHook stopAnimation = {})
      : AnimationContainer(std::move(name), std::move(startAnimation), std::move(stopAnimation)) {}

 protected:
  bool OnUpdate(bool paused, float speed) override;
  bool ChildrenSay(Flag flag) const override;
};

}  // namespace Tessivar
