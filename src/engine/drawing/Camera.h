#pragma once

#include "engine/drawing/Ray.h"
#include "engine/scene/Component.h"

namespace Engine {

// An eye in the scene: looks along its object's z axis and fills the screen with what it sees.
//
// Pixels are counted from the screen's lower left corner.
class Camera : public Component {
 public:
  // The first enabled one; none if there is none.
  static Camera* Main();

  float Aspect() const;  // width over height
  const Color& Background() const { return _background; }

  // A point of the world in the view: 0 to 1 from left to right and from bottom to top, and its depth.
  Vec3 ToViewport(const Vec3& world) const;
  Vec2 ToPixels(const Vec3& world) const;
  Ray RayThrough(Vec2 pixel) const;
  float ViewHeightAt(float distance) const;  // from bottom to top

  Mat4 WorldToClip() const;
  static Mat4 ScreenToClip();  // for what is measured in the screen's pixels

  void Describe(Fields& fields) override;  // "fieldOfView", "background"

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float _fieldOfView = 60;  // degrees from bottom to top
  Color _background = kBlack;
};

}  // namespace Engine
