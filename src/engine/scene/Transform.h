#pragma once

#include "engine/scene/Placement.h"

namespace Engine {

class Fields;
class Object;

// What places an object's rectangle instead of its own numbers: a canvas fills the screen, for instance.
class RectangleSource {
 public:
  struct Pose {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
  };
  virtual ~RectangleSource() = default;
  virtual bool IsInForce() const = 0;
  virtual Vec2 SourceSize() const = 0;
  virtual Pose SourcePose() const = 0;  // relative to the parent
};

// The place of an object: a pose in space and a rectangle laid out inside its parent's.
//
// Only its Placement is stored. All else is computed when read, so a size or a position read right after any change is
// right.
class Transform {
 public:
  explicit Transform(Object& object) : _object(object) {}
  Transform(const Transform&) = delete;

  // Relative to the parent's pivot.
  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 position);
  Quat LocalRotation() const;
  void SetLocalRotation(Quat rotation);
  Vec3 LocalEulerAngles() const { return _place.rotation; }  // degrees, turned about z first, then x, then y
  void SetLocalEulerAngles(Vec3 degrees) { _place.rotation = degrees; }
  Vec3 LocalScale() const;
  void SetLocalScale(Vec3 scale) { _place.scale = scale; }
  void Rotate(Vec3 degrees);

  Vec3 Position() const;
  void SetPosition(Vec3 position);
  Quat Rotation() const;
  void SetRotation(Quat rotation);
  Vec3 Scale() const;  // as seen in the world; exact without skew

  Vec3 Right() const { return Rotation() * Vec3(1, 0, 0); }
  Vec3 Up() const { return Rotation() * Vec3(0, 1, 0); }
  Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }

  Mat4 LocalToParent() const;
  Mat4 LocalToWorld() const;
  Vec3 ToWorld(Vec3 point) const;
  Vec3 ToLocal(Vec3 worldPoint) const;
  Vec3 DirectionToWorld(Vec3 direction) const;  // rotation and scale only

  Vec2 AnchorMin() const { return _place.anchorMin; }
  Vec2 AnchorMax() const { return _place.anchorMax; }
  Vec2 Pivot() const { return _place.pivot; }
  Vec2 AnchoredPosition() const { return Vec2(_place.position); }
  Vec2 SizeDelta() const { return _place.size; }
  void SetAnchors(Vec2 min, Vec2 max) {
    _place.anchorMin = min;
    _place.anchorMax = max;
  }
  void SetPivot(Vec2 pivot) { _place.pivot = pivot; }  // keeps the anchored position, so the rectangle moves
  void SetAnchoredPosition(Vec2 position) { _place.position = Vec3(position, _place.position.z); }
  void SetSizeDelta(Vec2 delta) { _place.size = delta; }

  // Distances of the lower left and upper right corners from their anchors.
  Vec2 OffsetMin() const { return AnchoredPosition() - _place.size * _place.pivot; }
  Vec2 OffsetMax() const { return AnchoredPosition() + _place.size * (Vec2(1) - _place.pivot); }
  void SetOffsetMin(Vec2 offset) { SetOffsets(offset, OffsetMax()); }
  void SetOffsetMax(Vec2 offset) { SetOffsets(OffsetMin(), offset); }
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const;
  Vec2 SizeWithin(Vec2 parentSize) const;  // the same, for whoever knows the parent's
  void SetSize(Vec2 size);                 // on the present anchors
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }
  Engine::Rect Rect() const;                          // in own space: y up, the pivot at the origin
  Engine::Rect RectIn(const Transform& other) const;  // what surrounds it in another's space

  const Engine::Placement& Placement() const { return _place; }
  void SetPlacement(const Engine::Placement& place) { _place = place; }

  void SetSource(const RectangleSource* source) { _source = source; }

  // "position", "rotation", "scale", "size", "anchorMin", "anchorMax", "pivot": as stored, for data and clips.
  void Describe(Fields& fields);

 private:
  Vec2 AnchorPoint() const;  // in the parent's space
  const Transform* Parent() const;
  const RectangleSource* Source() const { return _source && _source->IsInForce() ? _source : nullptr; }

  Object& _object;
  const RectangleSource* _source = nullptr;
  Engine::Placement _place;
  // The rotation and the angles it was computed from: clips write the angles alone.
  mutable Quat _rotation{1, 0, 0, 0};
  mutable Vec3 _rotatedAngles{0};
};

}  // namespace Engine
