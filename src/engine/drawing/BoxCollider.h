#pragma once

#include <optional>

#include "engine/drawing/DrawnComponent.h"
#include "engine/drawing/Ray.h"

namespace Engine {

// A box around its object that rays can hit. It shows nothing, but counts as drawn where its object is: of several
// boxes at the same distance, a ray hits the one in front.
class BoxCollider : public DrawnComponent {
 public:
  Vec3 Size() const { return _size; }
  void SetSize(Vec3 size) { _size = size; }
  Vec3 Center() const { return _center; }
  void SetCenter(Vec3 center) { _center = center; }

  Engine::Bounds WorldBounds() const;

  struct Hit {
    BoxCollider* collider = nullptr;
    float distance = 0;
    explicit operator bool() const { return collider != nullptr; }
  };
  // The closest box on the layers of the mask (bit n for layer n), however far away.
  static Hit Cast(const Ray& ray, uint32_t layerMask = ~0u);

  // How far the ray goes until it meets this box.
  std::optional<float> DistanceAlong(const Ray& ray, const Mat4& localToWorld) const;

 private:
  Vec3 _size{1}, _center{0};
};

}  // namespace Engine
