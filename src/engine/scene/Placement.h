#pragma once

#include <string_view>

#include "engine/core/Geometry.h"

namespace Engine {

// Where a rectangle lies in its parent's, and how it is turned and scaled there.
struct Placement {
  Vec2 anchorMin{0.5f}, anchorMax{0.5f};  // fractions of the parent's rectangle
  Vec2 pivot{0.5f};                       // a fraction of its own
  Vec3 position{0};                       // of the pivot, from the anchors
  Vec2 size{0};                           // beyond the anchors
  Vec3 rotation{0}, scale{1};             // degrees about each axis

  // Takes an attribute of an object in a data file: rect="top" position="0 -20" size="60 60". "margins" counts from the
  // anchors and the pivot, so it comes after them. False for a text that makes no sense, and for any other name.
  bool Set(std::string_view attribute, std::string_view text);
};

}  // namespace Engine
