/*
 * Steps trees of animations frame by frame. Update on the root starts a piece the first time, then
 * calls its OnUpdate; containers pass the call on to their children and drop those that have
 * ended, while leaves move a value and show it. A piece ends when OnUpdate returns false or when
 * Skip cuts it short, and its State tells which hooks and events are still due. Hooks may change
 * the tree while it is being stepped, so containers hold shared pointers to the children they are
 * updating.
 */
#include "ui/Animation.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/World.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

// --- All animations

bool AnimationBase::Update(bool paused, float speed) {
  bool isFirst = State == AnimationState::NotStarted;
  // Set before the start hook runs: a Skip from within that hook then finds the animation going on
  // and calls its stop hook.
  State = paused ? AnimationState::Paused : AnimationState::Playing;
  if (isFirst) {
    RaiseWillStart();
    Start();
  }
  // Its own hooks may skip it: then it has stopped already.
  bool goesOn = !IsOver() && OnUpdate(paused, speed);
  // Asked again because OnUpdate may have led to a Skip; otherwise the stop hook and the events
  // would come twice.
  if (IsOver()) return false;
  if (goesOn) return true;
  State = AnimationState::Finished;
  Stop(true);
  RaiseDidStop(true);
  return false;
}

bool AnimationBase::Skip(bool playLastFrame, bool force) {
  if (!CanSkip() && !force) return false;
  if (IsOver()) return true;
  if (playLastFrame) Update(false, kToTheEnd);
  // Read after the last frame was played. One that doesn't loop has then finished inside Update,
  // with its stop hook called, and isn't stopped again. One that loops is still playing and is
  // stopped here. One that never started and plays no last frame ends without any hook.
  bool wasGoingOn = State == AnimationState::Playing || State == AnimationState::Paused;
  State = playLastFrame ? AnimationState::Finished : AnimationState::Stopped;
  if (wasGoingOn) {
    Stop(false);
    RaiseDidStop(false);
  }
  return true;
}

void AnimationBase::ReportFailure() const {
  // Has to be called from within a catch block, as Call does: elsewhere current_exception returns
  // null.
  QlorLogger::LogException(std::current_exception(), "Animation '" + Name + "'", QlorLogger::Severity::Error);
}

void AnimationBase::RaiseWillStart() {
  AnimationWillStart(*this);
  for (auto* container = _parent; container; container = container->_parent) container->AnimationWillStart(*this);
}

void AnimationBase::RaiseDidStop(bool finished) {
  AnimationDidStop(*this, finished);
  for (auto* container = _parent; container; container = container->_parent) {
    container->AnimationDidStop(*this, finished);
  }
}

bool AnimationBase::IsInside(const AnimationContainer& container) const {
  auto* parent = _parent;
  while (parent && parent != &container) parent = parent->_parent;
  return parent != nullptr;
}

// --- Leaves

bool AnimationLeaf::Advance(float& value, float end, float step, bool toTheEnd) const {
  value += IsForward() ? step : -step;
  bool isOver = toTheEnd || (IsForward() ? value >= end : value <= 0);
  if (!isOver) return true;
  // With end 1, forward from 0.95 by 0.1 gives 1.05: the value becomes 1 and the animation ends,
  // or 0 if it loops. Backward from 0.05 gives -0.05: it becomes 0, or 1 in a loop. What went
  // beyond the end is not carried over.
  value = IsForward() == Loop ? 0 : end;  // the end it reached, or where it begins anew
  return Loop;
}

LambdaAnimation::LambdaAnimation(std::string name, float duration, StartHook startAnimation, UpdateHook updateAnimation,
                                 StopHook stopAnimation, TimingFunction timingFunction)
    : AnimationLeaf(std::move(name), std::move(startAnimation), std::move(stopAnimation)),
      _updateAnimation(std::move(updateAnimation)),
      _invDuration(1 / duration),
      _timingFunction(timingFunction) {}

void LambdaAnimation::Start() {
  AnimationBase::Start();
  // Set after the start hook, which may therefore still change PlayMode.
  _completionRatio = IsForward() ? 0 : 1;
}

bool LambdaAnimation::OnUpdate(bool paused, float speed) {
  if (paused) return true;
  // Something that takes no time, or for ever, has nothing to show on the way.
  bool toTheEnd = speed == kToTheEnd || !std::isfinite(_invDuration) || _invDuration <= 0;
  float step = toTheEnd ? 0 : speed * (Engine::World::Current().DeltaTime() * _invDuration);
  bool goesOn = Advance(_completionRatio, 1, step, toTheEnd);
  Call(_updateAnimation, *this, ApplyTimingFunction(_timingFunction, _completionRatio));
  return goesOn;
}

float LambdaAnimation::ApplyTimingFunction(TimingFunction timingFunction, float ratio) {
  constexpr float kTurn = 2 * 3.14159265f;
  switch (timingFunction) {
    case TimingFunction::EaseIn:
      return ratio * ratio;
    case TimingFunction::EaseOut:
      return std::sqrt(ratio);
    case TimingFunction::EaseInOut: {
      float twice = 2 * ratio;
      // The halves meet at 0.5: a ratio of 0.25 gives 0.125, and 0.75 gives 0.875.
      return twice < 1 ? twice * twice * 0.5f : 1 - 0.5f * (2 - twice) * (2 - twice);
    }
    case TimingFunction::Spring:
      if (ratio <= 0 || ratio >= 1) return ratio;
      // Swings beyond 1 before it settles: a ratio of 0.2 gives 0.25 * 1 + 1 = 1.25. At ratio 1
      // the formula would yield about 1.001, so the line above returns the ends exactly.
      return std::exp2(-10 * ratio) * std::sin((ratio - 0.1f) * kTurn / 0.4f) + 1;
    default:
      return ratio;
  }
}

AnimatorAnimation::AnimatorAnimation(std::string name, Engine::Object& targetObject,
                                     Engine::Asset<Engine::AnimationClip> animationClip, StartHook startAnimation,
                                     StopHook stopAnimation)
    : AnimationLeaf(std::move(name), std::move(startAnimation), std::move(stopAnimation)),
      _targetObject(&targetObject),
      _animationClip(std::move(animationClip)) {}

void AnimatorAnimation::Start() {
  AnimationBase::Start();
  _time = IsForward() || !_animationClip ? 0 : _animationClip->Length();
}

bool AnimatorAnimation::OnUpdate(bool paused, float speed) {
  if (paused) return true;
  if (!_animationClip) return false;
  bool toTheEnd = speed == kToTheEnd || _animationClip->Length() <= 0;
  float step = toTheEnd ? 0 : speed * Engine::World::Current().DeltaTime();
  bool goesOn = Advance(_time, _animationClip->Length(), step, toTheEnd);
  // Without its object even a looping animation ends.
  if (!_targetObject) return false;
  _animationClip->Sample(*_targetObject, _time);
  return goesOn;
}

// --- Containers

AnimationContainer::~AnimationContainer() {
  // Children may be held elsewhere and outlive the container; their bare pointer to it must not.
  for (auto& animation : _animations) animation->_parent = nullptr;
}

void AnimationContainer::AddAnimation(std::shared_ptr<AnimationBase> animation) {
  animation->_parent = this;
  _animations.push_back(std::move(animation));
}

void AnimationContainer::RemoveAnimation(const AnimationBase& animation) {
  auto found = std::find_if(_animations.begin(), _animations.end(), [&](auto& one) { return one.get() == &animation; });
  if (found == _animations.end()) return;
  auto removed = std::move(*found);
  _animations.erase(found);
  removed->_parent = nullptr;
}

void AnimationContainer::RemoveIfEnded(const AnimationBase& animation) {
  if (animation.IsOver()) RemoveAnimation(animation);
}

bool AnimationContainer::CanSkip() const {
  // Being empty is ruled out first, even where a value was set: AnimationQueue's ChildrenSay reads
  // the front child, which has to exist.
  return !IsEmpty() && (_canSkip ? *_canSkip : ChildrenSay(&AnimationBase::CanSkip));
}

bool AnimationContainer::UserInteractionEnabled() const {
  if (IsEmpty()) return true;
  return _userInteractionEnabled ? *_userInteractionEnabled : ChildrenSay(&AnimationBase::UserInteractionEnabled);
}

bool AnimationContainer::Skip(bool playLastFrame, bool force) {
  while (!IsEmpty() && (CanSkip() || force)) {
    // A copy of the pointer, as the child's hooks may remove it from the container while it is
    // being skipped.
    auto first = _animations.front();
    if (!first->Skip(playLastFrame, force)) break;
    RemoveAnimation(*first);
  }
  return IsEmpty();
}

bool AnimationQueue::OnUpdate(bool paused, float speed) {
  if (!_animations.empty()) {
    auto first = _animations.front();  // its hooks may empty the queue
    first->Update(paused, speed);
    RemoveIfEnded(*first);
  }
  return !_animations.empty();
}

bool AnimationGroup::OnUpdate(bool paused, float speed) {
  // Goes through a copy, since hooks may add or remove children. One removed by an earlier
  // sibling's hook is no longer inside and is passed over; one added now has its first update in
  // the next frame.
  auto animations = _animations;
  for (auto& animation : animations) {
    if (animation->IsInside(*this)) animation->Update(paused, speed);
  }
  for (auto animation = animations.rbegin(); animation != animations.rend(); ++animation) RemoveIfEnded(**animation);
  return !_animations.empty();
}

bool AnimationGroup::ChildrenSay(Flag flag) const {
  return std::all_of(_animations.begin(), _animations.end(), [flag](auto& animation) { return (*animation.*flag)(); });
}

}  // namespace Tessivar
