#pragma once

#include "engine/drawing/CanvasScaler.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace Tessivar {

// Is the whole screen to all that lies in its object: fills the parent, and modifiers in it follow its shape. With a
// CanvasScaler beside it, it scales as a screen of that shape would.
class ScreenPart : public Engine::Component, public Engine::RectangleSource {
 public:
  float Aspect() const;
  Engine::Event<> AspectDidChange;

  bool IsInForce() const override { return true; }
  Engine::Vec2 SourceSize() const override;
  Pose SourcePose() const override;

  ~ScreenPart() override;

 protected:
  void OnAttached() override;
  void OnLateUpdate() override;  // once all that may move the parent has done so

 private:
  const Engine::Transform& Parent() const;
  float Factor() const;

  Engine::Transform* _placed = nullptr;
  Engine::Ref<Engine::CanvasScaler> _scaler;
  float _knownAspect = 0;
};

}  // namespace Tessivar
