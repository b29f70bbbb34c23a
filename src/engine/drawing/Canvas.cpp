/*
 * Places a canvas so that its rectangle covers the screen, and chooses the matrix it is drawn
 * with. SeenBy decides between a camera and bare pixels, and both WorldToClip and SourcePose
 * follow it. The canvas is the source of its transform's rectangle from OnAttached until its
 * destructor.
 */
#include "engine/drawing/Canvas.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/CanvasScaler.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

Canvas::~Canvas() {
  if (_placed) _placed->SetSource(nullptr);
}

const Canvas* Canvas::Around(const Object& object) {
  const Canvas* outermost = nullptr;
  // Goes on up to the root, so the last canvas found is the outermost; disabled ones count too.
  for (auto* at = &object; at; at = at->Parent()) {
    if (auto* canvas = at->Find<Canvas>()) outermost = canvas;
  }
  return outermost;
}

void Canvas::OnAttached() {
  // Finds a scaler that is already there; one attached later enters itself here in its own
  // OnAttached.
  _scaler = Owner().Find<CanvasScaler>();
  LookAround();
  _placed = &Transform();
  _placed->SetSource(this);
}

void Canvas::LookAround() {
  // Starts at the parent, so that the canvas doesn't find itself.
  auto* parent = Owner().Parent();
  _isInsideAnother = parent && parent->FindInParents<Canvas>();
}

void Canvas::SetCamera(Engine::Camera* camera) { _camera = camera; }

const Camera* Canvas::SeenBy() const {
  if (_mode == Mode::Overlay) return nullptr;
  // Camera mode without a camera gives null, which means drawing in screen pixels; only World
  // falls back to the main camera.
  return _camera || _mode == Mode::Camera ? _camera.Get() : Camera::Main();
}

float Canvas::ScaleFactor() const {
  return _scaler && _scaler->IsEnabled() ? _scaler->FactorFor(World::Current().Screen().size) : 1;
}

Mat4 Canvas::WorldToClip() const {
  auto* camera = SeenBy();
  return camera ? camera->WorldToClip() : Camera::ScreenToClip();
}

Vec2 Canvas::SourceSize() const { return World::Current().Screen().size / ScaleFactor(); }

RectangleSource::Pose Canvas::SourcePose() const {
  Vec2 screen = World::Current().Screen().size;
  Vec2 fromCenter = (Transform().Pivot() - Vec2(0.5f)) * screen;
  Pose pose;
  float unitsAPixel = 1;
  if (auto* camera = SeenBy()) {
    // World units a pixel: with 60 degrees at distance 100, the view is 115.5 high, which makes
    // 0.107 on 1080 pixels.
    unitsAPixel = camera->ViewHeightAt(_distance) / screen.y;
    pose.rotation = camera->Transform().Rotation();
    pose.position = camera->Transform().Position() + pose.rotation * Vec3(fromCenter * unitsAPixel, _distance);
  } else {
    pose.position = Vec3(fromCenter + screen / 2.0f, 0);
  }
  pose.scale = Vec3(unitsAPixel * ScaleFactor());

  // The pose is relative to the parent, so the parent's own placement is undone here.
  if (auto* parent = Owner().Parent()) {
    auto& around = parent->Transform();
    pose.position = around.ToLocal(pose.position);
    pose.rotation = glm::inverse(around.Rotation()) * pose.rotation;
    pose.scale = pose.scale / around.Scale();
  }
  return pose;
}

void Canvas::Surround(Surroundings& around) {
  // A canvas entered earlier stays, so a nested one doesn't replace it, nor can it show again what
  // is already hidden.
  if (!around.canvas) around.canvas = this;
  around.isHidden |= !IsActiveAndEnabled() || !IsShown();
}

void Canvas::Describe(Fields& fields) {
  fields("mode", _mode);
  fields("camera", _camera);
  fields("order", _order);
  fields("distance", _distance);
}

}  // namespace Engine
