/*
 * Compares numbers, points and rectangles within an absolute tolerance, the larger forms requiring
 * it of each component separately.
 */
#pragma once

#include "engine/core/Geometry.h"

namespace Tessivar {

class MathUtils {
 public:
  // Differ by at most epsilon.
  static bool Approximately(float value1, float value2, float epsilon) {
    // NaN on either side compares as false, and so do two equal infinities, because their
    // difference is NaN.
    float difference = value1 - value2;
    return difference >= -epsilon && difference <= epsilon;
  }
  static bool Approximately(Engine::Vec2 value1, Engine::Vec2 value2, float epsilon) {
    return Approximately(value1.x, value2.x, epsilon) && Approximately(value1.y, value2.y, epsilon);
  }
  static bool Approximately(const Engine::Rect& value1, const Engine::Rect& value2, float epsilon) {
    return Approximately(Engine::Vec2(value1.x, value1.y), Engine::Vec2(value2.x, value2.y), epsilon) &&
           Approximately(value1.Size(), value2.Size(), epsilon);
  }
};

}  // namespace Tessivar
