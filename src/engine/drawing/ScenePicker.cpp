/*
 * Converts between screen pixels and points in an object's own space, and finds the topmost
 * graphic at a pixel. ObjectAt repeats the walk that drawing uses, so hits follow the same order
 * as the picture. OnPlane does the way from pixel to object, and PixelOf the way back.
 */
#include "engine/drawing/ScenePicker.h"

#include <cmath>
#include <glm/matrix.hpp>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/DrawingWalk.h"
#include "engine/drawing/Graphic.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

// A point of an object's x-y plane that is seen at a pixel. `isAhead` is false if that is behind the viewer, or if the
// plane is seen edge on.
struct PlanePoint {
  Vec2 point{0};
  bool isAhead = false;
};

PlanePoint OnPlane(const Mat4& localToClip, Vec2 pixel) {
  auto flat = [](const Vec4& clip) { return Vec3(clip.x, clip.y, clip.w); };
  // Points of the plane have z = 0, so the matrix's third column drops out, and clip depth isn't
  // needed. What remains is a 3x3 matrix that can be inverted.
  glm::mat3 planeToScreen(flat(localToClip[0]), flat(localToClip[1]), flat(localToClip[3]));
  if (glm::determinant(planeToScreen) == 0) return {};
  // From pixels to -1..1: on a screen 800 wide, x = 600 becomes 600 / 800 * 2 - 1 = 0.5.
  Vec2 screen = pixel / World::Current().Screen().size * 2.0f - Vec2(1);
  Vec3 point = glm::inverse(planeToScreen) * Vec3(screen, 1);
  // The inverse yields (x, y, 1) / w, so dividing by z restores the point, and the sign of z is
  // that of w: positive ahead of the viewer.
  return {Vec2(point) / point.z, point.z > 0};
}

Mat4 WorldToClip(const Canvas* canvas) {
  if (canvas) return canvas->WorldToClip();
  auto* camera = Camera::Main();
  return camera ? camera->WorldToClip() : Camera::ScreenToClip();
}

class TopmostGraphic : private DrawingWalk {
 public:
  explicit TopmostGraphic(Vec2 pixel) : _pixel(pixel) {}
  Object* Find() {
    Run(World::Current());
    return _found;
  }

 private:
  void Visit(DrawnComponent& component, const Mat4& localToWorld, const Surroundings& around) override {
    if (!around.canvas || !around.takesPointer || !component.IsShown()) return;
    auto* graphic = dynamic_cast<Graphic*>(&component);
    if (!graphic || !graphic->TakesPointer()) return;
    if (_canvas != around.canvas) {
      _canvas = around.canvas;
      _worldToClip = _canvas->WorldToClip();
    }
    auto [point, isAhead] = OnPlane(_worldToClip * localToWorld, _pixel);
    if (!isAhead || !graphic->Transform().Rect().Contains(point)) return;
    if (around.mask) {
      // The mask has its own space, so the point goes there by way of the world.
      Vec4 world = localToWorld * Vec4(point, 0, 1);
      if (!around.mask->rect.Contains(Vec2(around.mask->worldToMask * world))) return;
    }
    // A later hit replaces an earlier one, since what is visited later is drawn on top.
    _found = &component.Owner();
  }

  Vec2 _pixel;
  const Canvas* _canvas = nullptr;
  Mat4 _worldToClip{1};
  Object* _found = nullptr;
};

}  // namespace

Object* ScenePicker::ObjectAt(Vec2 pixel) const { return TopmostGraphic(pixel).Find(); }

Vec2 ScenePicker::PointIn(const Object& object, Vec2 pixel) const {
  return OnPlane(WorldToClip(Canvas::Around(object)) * object.Transform().LocalToWorld(), pixel).point;
}

Vec2 ScenePicker::PixelOf(const Object& object, Vec3 point) {
  Vec4 clip = WorldToClip(Canvas::Around(object)) * object.Transform().LocalToWorld() * Vec4(point, 1);
  return (Vec2(clip) / clip.w / 2.0f + Vec2(0.5f)) * World::Current().Screen().size;
}

}  // namespace Engine
