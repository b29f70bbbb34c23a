#pragma once

#include "engine/drawing/DrawnComponent.h"

namespace Engine {

// Shows its object's children only inside its rectangle.
class Mask : public DrawnComponent {
 public:
  void SurroundChildren(Surroundings& around, const Mat4& localToWorld) override;
  void Describe(Fields& fields) override;  // "softness"

 private:
  Vec2 _softness{0};  // over how many units the edges fade, inwards
  MaskArea _area;     // of the present walk
};

}  // namespace Engine
