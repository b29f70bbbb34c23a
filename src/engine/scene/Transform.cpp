/*
 * Computes poses and sizes from the stored Placement on each read, climbing through the parents as
 * far as needed. A position is the stored one plus the anchor point, which depends on the parent's
 * size and pivot; setters undo that sum, so they rely on the parent as it is at the call. A
 * RectangleSource in force replaces the local pose and the size on reading, while setters still
 * write the stored numbers. The one cached value is the rotation, kept with the angles it belongs
 * to.
 */
#include "engine/scene/Transform.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

Quat FromEulerAngles(Vec3 degrees) {
  Vec3 half = glm::radians(degrees) / 2.0f;
  Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  // The rightmost factor turns first. The angles (0, 0, 90) give w = z = 0.707 and x = y = 0.
  return y * x * z;
}

Vec3 ToEulerAngles(Quat q) {
  float sinX = 2 * (q.w * q.x - q.y * q.z);
  // Near 90 degrees about x, the turns about y and z share an axis and cannot be told apart, so y
  // takes all and z is 0. This also keeps asin from a value slightly over 1, which would give NaN.
  if (std::abs(sinX) > 0.99999f) {
    return glm::degrees(Vec3(std::copysign(glm::half_pi<float>(), sinX), 2 * std::atan2(q.y, q.w), 0));
  }
  float y = std::atan2(2 * (q.x * q.z + q.w * q.y), 1 - 2 * (q.x * q.x + q.y * q.y));
  float z = std::atan2(2 * (q.x * q.y + q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z));
  return glm::degrees(Vec3(std::asin(sinX), y, z));
}

Mat4 Matrix(Vec3 position, Quat rotation, Vec3 scale) {
  Mat4 matrix = rotation == Quat(1, 0, 0, 0) ? Mat4(1) : glm::mat4_cast(rotation);
  // Scaling the columns makes the scale act before the rotation, along the object's own axes.
  matrix[0] *= scale.x;
  matrix[1] *= scale.y;
  matrix[2] *= scale.z;
  matrix[3] = Vec4(position, 1);
  return matrix;
}

}  // namespace

const Transform* Transform::Parent() const {
  auto* parent = _object.Parent();
  return parent ? &parent->Transform() : nullptr;
}

Vec2 Transform::AnchorPoint() const {
  auto* parent = Parent();
  if (!parent) return Vec2(0);
  // In a parent of 200 by 100 with a centered pivot, anchors at (0.5, 1) give (0, 50). Between
  // separate anchors, the own pivot picks the point.
  return parent->Size() *
         (_place.anchorMin + (_place.anchorMax - _place.anchorMin) * _place.pivot - parent->_place.pivot);
}

Vec3 Transform::LocalPosition() const {
  if (auto* source = Source()) return source->SourcePose().position;
  return _place.position + Vec3(AnchorPoint(), 0);
}

void Transform::SetLocalPosition(Vec3 position) { _place.position = position - Vec3(AnchorPoint(), 0); }

Quat Transform::LocalRotation() const {
  if (auto* source = Source()) return source->SourcePose().rotation;
  // Compared with the angles last converted, so writing the angles alone is enough to renew the
  // rotation.
  if (_place.rotation != _rotatedAngles) {
    _rotation = FromEulerAngles(_place.rotation);
    _rotatedAngles = _place.rotation;
  }
  return _rotation;
}

void Transform::SetLocalRotation(Quat rotation) {
  _rotation = glm::normalize(rotation);
  // Both copies of the angles are set together, so the next read returns this very rotation
  // instead of one rebuilt from angles.
  _place.rotation = _rotatedAngles = ToEulerAngles(_rotation);
}

Vec3 Transform::LocalScale() const {
  auto* source = Source();
  return source ? source->SourcePose().scale : _place.scale;
}

// Multiplied on the right, so the turn is about the object's own axes.
void Transform::Rotate(Vec3 degrees) { SetLocalRotation(LocalRotation() * FromEulerAngles(degrees)); }

Vec3 Transform::Position() const { return Vec3(LocalToWorld()[3]); }

void Transform::SetPosition(Vec3 position) {
  auto* parent = Parent();
  // A parent scaled to zero has no inverse; the old position is kept rather than storing numbers
  // that are not finite.
  if (parent && glm::determinant(parent->LocalToWorld()) == 0) return;  // all of it lies in one place
  SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

Quat Transform::Rotation() const {
  auto* parent = Parent();
  return parent ? parent->Rotation() * LocalRotation() : LocalRotation();
}

void Transform::SetRotation(Quat rotation) {
  auto* parent = Parent();
  SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}

Vec3 Transform::Scale() const {
  auto* parent = Parent();
  return parent ? parent->Scale() * LocalScale() : LocalScale();
}

Mat4 Transform::LocalToParent() const {
  if (auto* source = Source()) {
    auto pose = source->SourcePose();
    return Matrix(pose.position, pose.rotation, pose.scale);
  }
  // No source is in force here, so the stored scale is the local one.
  return Matrix(LocalPosition(), LocalRotation(), _place.scale);
}

Mat4 Transform::LocalToWorld() const {
  auto* parent = Parent();
  return parent ? parent->LocalToWorld() * LocalToParent() : LocalToParent();
}

Vec3 Transform::ToWorld(Vec3 point) const { return Vec3(LocalToWorld() * Vec4(point, 1)); }
Vec3 Transform::ToLocal(Vec3 worldPoint) const { return Vec3(glm::inverse(LocalToWorld()) * Vec4(worldPoint, 1)); }
Vec3 Transform::DirectionToWorld(Vec3 direction) const { return Vec3(LocalToWorld() * Vec4(direction, 0)); }

void Transform::SetOffsets(Vec2 min, Vec2 max) {
  _place.size = max - min;
  // Offsets (10, 10) and (50, 30) with a centered pivot give the size (40, 20) and the position
  // (30, 20). The size must be set first.
  SetAnchoredPosition(min + _place.size * _place.pivot);
}

Vec2 Transform::Size() const {
  if (auto* source = Source()) return source->SourceSize();
  // Anchors that lie together take no share of the parent, so the climb can end here.
  if (_place.anchorMin == _place.anchorMax) return _place.size;
  auto* parent = Parent();
  return parent ? parent->Size() * (_place.anchorMax - _place.anchorMin) + _place.size : _place.size;
}

Vec2 Transform::SizeWithin(Vec2 parentSize) const {
  auto* source = Source();
  return source ? source->SourceSize() : parentSize * (_place.anchorMax - _place.anchorMin) + _place.size;
}

void Transform::SetSize(Vec2 size) {
  auto* parent = Parent();
  // The reverse of Size: to be 160 wide between anchors 0 and 1 of a parent 200 wide, -40 is
  // stored.
  _place.size = parent ? size - parent->Size() * (_place.anchorMax - _place.anchorMin) : size;
}

Rect Transform::Rect() const {
  Vec2 size = Size(), corner = -size * _place.pivot;
  return {corner.x, corner.y, size.x, size.y};
}

Rect Transform::RectIn(const Transform& other) const {
  auto toOther = glm::inverse(other.LocalToWorld()) * LocalToWorld();
  auto own = Rect();
  Vec2 center(toOther * Vec4(own.Center(), 0, 1));
  // Each axis adds its extent regardless of sign, which gives the upright box around the turned
  // one: 40 by 20 turned 90 degrees about z becomes 20 by 40. Depth is dropped.
  Vec2 size = glm::abs(Vec2(toOther[0])) * own.width + glm::abs(Vec2(toOther[1])) * own.height;
  return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

void Transform::Describe(Fields& fields) {
  fields("position", _place.position);
  fields("rotation", _place.rotation);
  fields("scale", _place.scale);
  fields("size", _place.size);
  fields("anchorMin", _place.anchorMin);
  fields("anchorMax", _place.anchorMax);
  fields("pivot", _place.pivot);
}

}  // namespace Engine
