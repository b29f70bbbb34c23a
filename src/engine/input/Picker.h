#pragma once

#include "engine/core/Geometry.h"

namespace Engine {

class Object;

// Knows what lies under a pixel (y up). The drawing side implements it, for it knows what covers what.
class Picker {
 public:
  virtual ~Picker() = default;

  // The topmost interface element there that takes pointers: canvases in their drawing order, masks and groups that let
  // pointers through honoured. None over empty space, and over cards and other things of the scene in space.
  virtual Object* ObjectAt(Vec2 pixel) const = 0;

  // The point of the object's own x-y plane that is seen there, in its space.
  virtual Vec2 PointIn(const Object& object, Vec2 pixel) const = 0;
};

}  // namespace Engine
