/*
 * Finds the object under a pixel among nested plain rectangles, taking pixels as world
 * coordinates, with no camera or canvas in between.
 */
#pragma once

#include "engine/input/Picker.h"
#include "engine/scene/World.h"

namespace Engine {

// Rectangles on the screen; the last of a parent's children is the topmost.
class FlatPicker : public Picker {
 public:
  Object* ObjectAt(Vec2 pixel) const override {
    Object* found = nullptr;
    World::Current().EachRoot([&](Object& root) {
      if (auto* hit = Find(root, pixel)) found = hit;
    });
    return found;
  }
  Vec2 PointIn(const Object& object, Vec2 pixel) const override {
    return Vec2(object.Transform().ToLocal(Vec3(pixel, 0)));
  }

 private:
  Object* Find(Object& object, Vec2 pixel) const {
    if (!object.IsActive()) return nullptr;
    // Children are asked before their parent and aren't cut off by its rectangle, so one that
    // sticks out is still hit.
    for (size_t i = object.ChildCount(); i-- > 0;) {
      if (auto* hit = Find(object.Child(i), pixel)) return hit;
    }
    return object.Transform().Rect().Contains(PointIn(object, pixel)) ? &object : nullptr;
  }
};

}  // namespace Engine
