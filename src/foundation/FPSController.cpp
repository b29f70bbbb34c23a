/*
 * Settles the world's target frame rate by keeping one request for each source and taking the
 * highest. One notification adds a request, the other removes it, and both end in ApplyTargetFps,
 * which also drops requests whose source is gone. A vanished source therefore counts until the
 * next notification arrives.
 */
#include "foundation/FPSController.h"

#include <algorithm>

#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

FPSController::FPSController(int32_t defaultFps) : _defaultFps(defaultFps) {
  if (auto* application = CoreApplication::Instance()) {
    auto& center = application->NotificationCenter();
    center.AddObserver(this, FpsModifierNotification::kName, &FPSController::OnFpsRequested);
    center.AddObserver(this, AnimationManagerDestroyedNotification::kName, &FPSController::OnFpsReleased);
  }
  ApplyTargetFps();
}

void FPSController::OnFpsRequested(const FpsModifierNotification& notification) {
  auto& source = notification.Source();
  // A source that asks again replaces its earlier request, so it can also lower its rate.
  std::erase_if(_requests, [&](auto& request) { return request.source.IsSame(source); });
  _requests.push_back({source, notification.TargetFps()});
  ApplyTargetFps();
}

void FPSController::OnFpsReleased(const AnimationManagerDestroyedNotification& notification) {
  std::erase_if(_requests, [&](auto& request) { return request.source.IsSame(notification.Source()); });
  ApplyTargetFps();
}

void FPSController::ApplyTargetFps() {
  // Animations that vanish with their scene release nothing.
  std::erase_if(_requests, [](auto& request) { return !request.source; });
  int32_t target = -1;
  // Requests for 45 and 60 give 60; without any, -1 remains and selects the default.
  for (auto& request : _requests) target = std::max(target, request.targetFps);
  Engine::World::Current().SetTargetFrameRate(target < 0 ? _defaultFps : target);
}

}  // namespace Tessivar
