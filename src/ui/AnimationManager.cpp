/*
 * Feeds two root containers, a queue whose animations follow one another and a group whose
 * animations overlap, and turns their start and stop events into requests for a higher frame rate
 * and for blocked input. A start adds an entry to the request list, and the matching stop takes it
 * out and gives back what was asked. Animations that vanish without a stop are found by comparing
 * the list with what the containers still hold, which happens on each update and after clearing or
 * skipping.
 */
#include "ui/AnimationManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/FPSController.h"
#include "foundation/InteractionBlocker.h"

namespace Tessivar {

namespace {

// Without an application instance the notification is dropped, so callers need no check of their
// own.
void Post(const Notification& notification) {
  if (CoreApplication::HasInstance()) CoreApplication::Instance()->NotificationCenter().PostNotification(notification);
}

InteractionBlocker* Blocker() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->Owner().Find<InteractionBlocker>() : nullptr;
}

}  // namespace

AnimationManager::AnimationManager() {
  _animationQueue->AnimationWillStart.Subscribe(this, &AnimationManager::OnAnimationWillStart);
  _animationQueue->AnimationDidStop.Subscribe(this, &AnimationManager::OnAnimationDidStop);
  _animationGroup->AnimationWillStart.Subscribe(this, &AnimationManager::OnAnimationWillStart);
  _animationGroup->AnimationDidStop.Subscribe(this, &AnimationManager::OnAnimationDidStop);
}

void AnimationManager::Describe(Engine::Fields& fields) {
  fields("targetMinimumFps", _targetMinimumFps);
  fields("targetMaximumFps", _targetMaximumFps);
  fields("speed", _speed);
}

// The manager itself asks for the minimum rate, 30 by default, for as long as it lives. Each
// playing animation adds its own request for the maximum.
void AnimationManager::OnStarted() { Post(FpsModifierNotification(this, _targetMinimumFps)); }

void AnimationManager::OnDestroyed() {
  // The list is emptied before the closing starts, so whatever a notification sets off finds no
  // request to close twice.
  for (auto& request : std::exchange(_requests, {})) Close(request);
  if (!CoreApplication::IsQuitting()) Post(AnimationManagerDestroyedNotification(this));
}

void AnimationManager::OnUpdate() {
  _animationQueue->Update(IsPaused(QueuedAnimation), _speed);
  _animationGroup->Update(IsPaused(InstantAnimation), _speed);
  CloseRequestsOfTheGone();
}

void AnimationManager::QueueAnimation(std::shared_ptr<AnimationBase> animation) {
  _animationQueue->AddAnimation(std::move(animation));
}

void AnimationManager::PlayAnimation(std::shared_ptr<AnimationBase> animation, float delay) {
  // With a delay of 0.5 the group receives a small queue: a pause of 0.5, then the animation. The
  // group still starts that queue at once, so other animations are not held up.
  if (delay > 0) {
    auto queue = std::make_shared<AnimationQueue>(animation->Name + " Queue");
    queue->AddAnimation(LambdaAnimation::Pause(fmt::format("{} Delay: {}", animation->Name, delay), delay));
    queue->AddAnimation(std::move(animation));
    animation = std::move(queue);
  }
  _animationGroup->AddAnimation(std::move(animation));
}

// The types are bits: 1 counts the queue, 2 the group, 3 the sum of both.
size_t AnimationManager::Count(uint32_t types) const {
  return (types & QueuedAnimation ? _animationQueue->Count() : 0) +
         (types & InstantAnimation ? _animationGroup->Count() : 0);
}

void AnimationManager::Clear(uint32_t types) {
  if (types & QueuedAnimation) _animationQueue->Skip(false, true);
  if (types & InstantAnimation) _animationGroup->Skip(false, true);
  CloseRequestsOfTheGone();
}

void AnimationManager::SkipCurrentQueuedAnimation() {
  _animationQueue->Skip(true, false);
  CloseRequestsOfTheGone();
}

void AnimationManager::OnAnimationWillStart(AnimationBase& animation) {
  if (&animation == _animationQueue.get() || &animation == _animationGroup.get()) return;
  Post(FpsModifierNotification(&animation, _targetMaximumFps));
  Request request{&animation, ""};
  // The name stays empty if input is allowed or no blocker is found, so closing never ends a block
  // that was not begun.
  if (auto* blocker = animation.UserInteractionEnabled() ? nullptr : Blocker()) {
    request.blocker = fmt::format("Animation '{}'", animation.Name);
    blocker->BeginIgnoringInteractionEvents(request.blocker);
  }
  // Stored before the listeners hear of the start, so a stop raised by one of them finds its
  // request.
  _requests.push_back(std::move(request));
  AnimationWillStart(animation);
}

void AnimationManager::OnAnimationDidStop(AnimationBase& animation, bool finished) {
  if (&animation == _animationQueue.get() || &animation == _animationGroup.get()) return;
  auto request =
      std::find_if(_requests.begin(), _requests.end(), [&](auto& one) { return one.animation == &animation; });
  if (request != _requests.end()) {
    // Taken out of the list before closing, because the notifications could change the list and
    // invalidate the iterator.
    Request closed = std::move(*request);
    _requests.erase(request);
    Close(closed);
  }
  AnimationDidStop(animation, finished);
}

// Containers that were emptied, and what they held, never report their stop.
void AnimationManager::CloseRequestsOfTheGone() {
  for (size_t i = 0; i < _requests.size();) {
    auto& animation = _requests[i].animation;
    if (animation && (animation->IsInside(*_animationQueue) || animation->IsInside(*_animationGroup))) {
      ++i;
      continue;
    }
    Request closed = std::move(_requests[i]);
    // The next request slides into this index, so it does not advance here.
    _requests.erase(_requests.begin() + static_cast<std::ptrdiff_t>(i));
    Close(closed);
  }
}

void AnimationManager::Close(const Request& request) {
  auto* blocker = request.blocker.empty() ? nullptr : Blocker();
  if (blocker) blocker->EndIgnoringInteractionEvents(request.blocker);
  // The frame-rate controller forgets dead ones by itself.
  if (request.animation) Post(AnimationManagerDestroyedNotification(request.animation.Get()));
}

}  // namespace Tessivar
