#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

namespace Engine {

// Colours that run into each other, evenly spaced. In data: "#f3c364 #ffffff". A single colour is one, too.
class Gradient {
 public:
  Gradient() : Gradient(kWhite) {}
  Gradient(const Color& color) : _colors{color} {}
  Gradient(std::initializer_list<Color> colors) : _colors(colors) {}

  Color At(float place) const;  // from 0 to 1

  friend bool ParseField(std::string_view text, Gradient& value);

 private:
  std::vector<Color> _colors;  // at least one
};

}  // namespace Engine
