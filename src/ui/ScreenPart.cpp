/*
 * Makes its object fill the parent by acting as the source of its transform's size and pose. The
 * late update tells AspectDidChange when the parent's shape has changed.
 */
#include "ui/ScreenPart.h"

#include "engine/scene/Object.h"

namespace Tessivar {

using Engine::Vec2;

ScreenPart::~ScreenPart() {
  // The transform must not keep pointing to a source that is gone.
  if (_placed) _placed->SetSource(nullptr);
}

void ScreenPart::OnAttached() {
  _scaler = Owner().Find<Engine::CanvasScaler>();
  _placed = &Transform();
  _placed->SetSource(this);
}

const Engine::Transform& ScreenPart::Parent() const { return Owner().Parent()->Transform(); }
float ScreenPart::Factor() const { return _scaler ? _scaler->FactorFor(Parent().Size()) : 1; }
// Divided here and scaled back in SourcePose: 800 by 600 with factor 2 gives 400 by 300, shown
// twice as large.
Vec2 ScreenPart::SourceSize() const { return Parent().Size() / Factor(); }

Engine::RectangleSource::Pose ScreenPart::SourcePose() const {
  auto& parent = Parent();
  Pose pose;
  pose.position = Engine::Vec3(parent.Size() * (Transform().Pivot() - parent.Pivot()), 0);
  pose.scale = Engine::Vec3(Factor());
  return pose;
}

float ScreenPart::Aspect() const {
  auto size = Parent().Size();
  return size.y > 0 ? size.x / size.y : 0;
}

void ScreenPart::OnLateUpdate() {
  float aspect = Aspect();
  if (aspect > 0 && std::exchange(_knownAspect, aspect) != aspect) AspectDidChange();
}

}  // namespace Tessivar
