/*
 * Turns the place and field of view of a camera into matrices, and converts between world points,
 * viewport and pixels. Enabled cameras register themselves in a shared list, whose first entry is
 * the main one. ViewHeightAt links field of view and distance for RayThrough and for canvases.
 */
#include "engine/drawing/Camera.h"

#include <glm/gtc/matrix_transform.hpp>
#include <vector>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr float kNear = 0.1f, kFar = 10000;

// In the order of enabling, so a camera that is disabled and enabled again goes to the end. The
// pointers own nothing.
std::vector<Camera*> enabledCameras;

}  // namespace

Camera* Camera::Main() { return enabledCameras.empty() ? nullptr : enabledCameras.front(); }

void Camera::OnEnabled() { enabledCameras.push_back(this); }
void Camera::OnDisabled() { std::erase(enabledCameras, this); }

float Camera::Aspect() const { return World::Current().Screen().Aspect(); }

float Camera::ViewHeightAt(float distance) const { return 2 * distance * std::tan(glm::radians(_fieldOfView) / 2); }

Mat4 Camera::WorldToClip() const {
  auto projection = glm::perspective(glm::radians(_fieldOfView), Aspect(), kNear, kFar);
  // The inverse of the camera's placement: first the move, then the turn. The object's scale is
  // left out.
  auto turnBack = glm::mat4_cast(glm::inverse(Transform().Rotation()));
  return projection * turnBack * glm::translate(Mat4(1), -Transform().Position());
}

// Depth counts for nothing here, so nothing that is turned out of the plane gets cut off.
Mat4 Camera::ScreenToClip() {
  Vec2 size = World::Current().Screen().size;
  Mat4 toClip(1);
  // Maps 0 to the width onto -1 to 1: on a screen 1920 wide, x = 960 becomes 960 * 2 / 1920 - 1 =
  // 0.
  toClip[0][0] = 2 / size.x;
  toClip[1][1] = 2 / size.y;
  toClip[2][2] = 0;
  toClip[3] = Vec4(-1, -1, 0, 1);
  return toClip;
}

Vec3 Camera::ToViewport(const Vec3& world) const {
  Vec4 clip = WorldToClip() * Vec4(world, 1);
  // Measured along the view axis, so it is negative behind the camera. ToPixels drops it and can't
  // tell such points apart.
  float depth = glm::dot(world - Transform().Position(), Transform().Forward());
  return {clip.x / clip.w / 2 + 0.5f, clip.y / clip.w / 2 + 0.5f, depth};
}

Vec2 Camera::ToPixels(const Vec3& world) const { return Vec2(ToViewport(world)) * World::Current().Screen().size; }

Ray Camera::RayThrough(Vec2 pixel) const {
  // From -0.5 to 0.5 in height. With 60 degrees, the upper edge lies 0.5 * 1.155 = 0.577 up at
  // distance 1, which is tan(30°).
  Vec2 fromCenter = (pixel / World::Current().Screen().size - Vec2(0.5f)) * Vec2(Aspect(), 1);
  return {Transform().Position(), Transform().Rotation() * glm::normalize(Vec3(fromCenter * ViewHeightAt(1), 1))};
}

void Camera::Describe(Fields& fields) {
  fields("fieldOfView", _fieldOfView);
  fields("background", _background);
}

}  // namespace Engine
