#pragma once

#include <cstdint>
#include <vector>

#include "foundation/NotificationCenter.h"

namespace Tessivar {

// Something asks for a frame rate until it is released.
class FpsModifierNotification : public Notification {
 public:
  static constexpr auto kName = "FpsModifierNotification";
  FpsModifierNotification(Engine::Entity* source, int32_t targetFps)
      : Notification(kName), _source(source), _targetFps(targetFps) {}
  const Engine::Ref<Engine::Entity>& Source() const { return _source; }
  int32_t TargetFps() const { return _targetFps; }

 private:
  Engine::Ref<Engine::Entity> _source;
  int32_t _targetFps;
};

// Releases what its source asked for.
class AnimationManagerDestroyedNotification : public Notification {
 public:
  static constexpr auto kName = "AnimationManagerDestroyedNotification";
  explicit AnimationManagerDestroyedNotification(Engine::Entity* source) : Notification(kName), _source(source) {}
  const Engine::Ref<Engine::Entity>& Source() const { return _source; }

 private:
  Engine::Ref<Engine::Entity> _source;
};

// Gives the game the highest frame rate that anything alive asks for, else the default one.
class FPSController : public Engine::Entity {
 public:
  explicit FPSController(int32_t defaultFps);

 private:
  struct Request {
    Engine::Ref<Engine::Entity> source;
    int32_t targetFps;
  };
  void OnFpsRequested(const FpsModifierNotification& notification);
  void OnFpsReleased(const AnimationManagerDestroyedNotification& notification);
  void ApplyTargetFps();

  int32_t _defaultFps;
  std::vector<Request> _requests;
};

}  // namespace Tessivar
