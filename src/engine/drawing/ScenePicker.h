#pragma once

#include "engine/input/Picker.h"
#include "engine/scene/Object.h"

namespace Engine {

// Finds what is seen at a pixel by going through the scenes as drawing does.
class ScenePicker : public Picker {
 public:
  Object* ObjectAt(Vec2 pixel) const override;
  Vec2 PointIn(const Object& object, Vec2 pixel) const override;

  // The other way round: where a point of the object's own space is seen.
  static Vec2 PixelOf(const Object& object, Vec3 point);
};

}  // namespace Engine
