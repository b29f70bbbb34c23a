#pragma once

#include "engine/core/Geometry.h"

namespace Engine {

struct Ray {
  Vec3 origin{0};
  Vec3 direction{0, 0, 1};  // of length 1
  Vec3 At(float distance) const { return origin + direction * distance; }
};

// A box along the axes.
struct Bounds {
  Vec3 min{0}, max{0};
  Vec3 Center() const { return (min + max) / 2.0f; }
  Vec3 Size() const { return max - min; }
};

}  // namespace Engine
