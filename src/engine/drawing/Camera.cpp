#include "engine/drawing/Camera.h"

#include <glm/gtc/matrix_transform.hpp>
#include <vector>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

std::vector<Camera*> enabledCameras;

}  // namespace

Camera* Camera::Main() {
  for (auto* camera : enabledCameras) {
    if (camera->_isMain) return camera;
  }
  return nullptr;
}

void Camera::OnEnabled() { enabledCameras.push_back(this); }
void Camera::OnDisabled() { std::erase(enabledCameras, this); }

float Camera::Aspect() const { return World::Current().Screen().Aspect(); }

float Camera::ViewHeightAt(float distance) const {
  return _isOrthographic ? _viewHeight : 2 * distance * std::tan(glm::radians(_fieldOfView) / 2);
}

Mat4 Camera::WorldToClip() const {
  float halfHeight = _viewHeight / 2, halfWidth = halfHeight * Aspect();
  auto projection = _isOrthographic ? glm::ortho(-halfWidth, halfWidth, -halfHeight, halfHeight, _near, _far)
                                    : glm::perspective(glm::radians(_fieldOfView), Aspect(), _near, _far);
  auto turnBack = glm::mat4_cast(glm::inverse(Transform().Rotation()));
  return projection * turnBack * glm::translate(Mat4(1), -Transform().Position());
}

// Depth counts for nothing here, so nothing that is turned out of the plane gets cut off.
Mat4 Camera::ScreenToClip() {
  Vec2 size = World::Current().Screen().size;
  Mat4 toClip(1);
  toClip[0][0] = 2 / size.x;
  toClip[1][1] = 2 / size.y;
  toClip[2][2] = 0;
  toClip[3] = Vec4(-1, -1, 0, 1);
  return toClip;
}

Vec3 Camera::ToViewport(const Vec3& world) const {
  Vec4 clip = WorldToClip() * Vec4(world, 1);
  float depth = glm::dot(world - Transform().Position(), Transform().Forward());
  return {clip.x / clip.w / 2 + 0.5f, clip.y / clip.w / 2 + 0.5f, depth};
}

Vec2 Camera::ToPixels(const Vec3& world) const { return Vec2(ToViewport(world)) * World::Current().Screen().size; }

Ray Camera::RayThrough(Vec2 pixel) const {
  Vec2 fromCenter = (pixel / World::Current().Screen().size - Vec2(0.5f)) * Vec2(Aspect(), 1);
  auto rotation = Transform().Rotation();
  auto position = Transform().Position();
  if (_isOrthographic) return {position + rotation * Vec3(fromCenter * _viewHeight, 0), Transform().Forward()};
  return {position, rotation * glm::normalize(Vec3(fromCenter * ViewHeightAt(1), 1))};
}

void Camera::Describe(Fields& fields) {
  fields("main", _isMain);
  fields("orthographic", _isOrthographic);
  fields("fieldOfView", _fieldOfView);
  fields("viewHeight", _viewHeight);
  fields("near", _near);
  fields("far", _far);
  fields("background", _background);
}

}  // namespace Engine
