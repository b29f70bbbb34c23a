#pragma once

#include "engine/drawing/Ray.h"
#include "engine/scene/Component.h"

namespace Engine {

// An eye in the scene: looks along its object's z axis and fills the screen with what it sees.
//
// Pixels are counted from the screen's lower left corner.
class Camera : public Component {
 public:
  // The first enabled one that is marked as main; none if there is none.
  static Camera* Main();

  float Aspect() const;  // width over height
  bool IsOrthographic() const { return _isOrthographic; }
  void SetOrthographic(bool isOrthographic) { _isOrthographic = isOrthographic; }
  float FieldOfView() const { return _fieldOfView; }  // degrees from bottom to top
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  float ViewHeight() const { return _viewHeight; }  // units from bottom to top, if orthographic
  void SetViewHeight(float height) { _viewHeight = height; }
  const Color& Background() const { return _background; }
  void SetBackground(const Color& color) { _background = color; }

  // A point of the world in the view: 0 to 1 from left to right and from bottom to top, and its depth.
  Vec3 ToViewport(const Vec3& world) const;
  Vec2 ToPixels(const Vec3& world) const;
  Ray RayThrough(Vec2 pixel) const;
  float ViewHeightAt(float distance) const;

  Mat4 WorldToClip() const;
  static Mat4 ScreenToClip();  // for what is measured in the screen's pixels

  // "main", "orthographic", "fieldOfView", "viewHeight", "near", "far", "background"
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool _isMain = true, _isOrthographic = false;
  float _fieldOfView = 60, _viewHeight = 10, _near = 0.1f, _far = 10000;
  Color _background = kBlack;
};

}  // namespace Engine
