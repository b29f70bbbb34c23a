/*
 * Finds the box that a ray meets first. Cast starts a walk over the current world, which hands
 * each drawn component to Visit together with its matrix; Visit filters by type and layer and lets
 * DistanceAlong do the geometry.
 */
#include "engine/drawing/BoxCollider.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/matrix.hpp>
#include <limits>

#include "engine/drawing/DrawingWalk.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

// Cards of one hand lie in one plane, so their distances differ by rounding only.
constexpr float kSameDistance = 1e-4f;

class ClosestBox : private DrawingWalk {
 public:
  ClosestBox(const Ray& ray, uint32_t layerMask) : _ray(ray), _layerMask(layerMask) {}
  BoxCollider::Hit Find() {
    Run(World::Current());
    return _closest;
  }

 private:
  void Visit(DrawnComponent& component, const Mat4& localToWorld, const Surroundings&) override {
    auto* box = dynamic_cast<BoxCollider*>(&component);
    if (!box || !(_layerMask >> box->Owner().Layer() & 1)) return;
    auto distance = box->DistanceAlong(_ray, localToWorld);
    if (!distance) return;
    // A later box replaces the closest one even when it is slightly farther: after a hit at 10,
    // one at 10.0005 wins, one at 10.002 does not.
    bool isBehind = _closest && *distance > _closest.distance * (1 + kSameDistance);
    if (!isBehind) _closest = {box, *distance};
  }

  const Ray& _ray;
  uint32_t _layerMask;
  BoxCollider::Hit _closest;
};

}  // namespace

BoxCollider::Hit BoxCollider::Cast(const Ray& ray, uint32_t layerMask) { return ClosestBox(ray, layerMask).Find(); }

Bounds BoxCollider::WorldBounds() const {
  auto toWorld = Transform().LocalToWorld();
  Vec3 center = Vec3(toWorld * Vec4(_center, 1));
  Vec3 reach(0);
  // Adds up how far each half edge reaches along the world's axes. A cube of size 2 turned by 45
  // degrees about z reaches 0.707 + 0.707 = 1.414 in x and y.
  for (int axis = 0; axis < 3; ++axis) reach += glm::abs(Vec3(toWorld[axis])) * _size[axis] / 2.0f;
  return {center - reach, center + reach};
}

// Where the ray is between the two planes of each pair, it is inside the box.
std::optional<float> BoxCollider::DistanceAlong(const Ray& ray, const Mat4& localToWorld) const {
  Mat4 toLocal = glm::inverse(localToWorld);
  // The direction is not normalized again, so distances stay in lengths of the world's ray
  // direction even if the object is scaled.
  Vec3 origin = Vec3(toLocal * Vec4(ray.origin, 1)) - _center, direction = Vec3(toLocal * Vec4(ray.direction, 0));
  // Starting at 0 rules out boxes behind the ray and gives 0 for a ray that starts inside.
  float enter = 0, leave = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis) {
    float half = std::abs(_size[axis]) / 2;
    // A ray parallel to these planes never crosses them, and dividing by 0 would be meaningless.
    if (direction[axis] == 0) {
      if (std::abs(origin[axis]) > half) return std::nullopt;
      continue;
    }
    float a = (-half - origin[axis]) / direction[axis], b = (half - origin[axis]) / direction[axis];
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  if (!(enter <= leave)) return std::nullopt;
  return enter;
}

}  // namespace Engine
