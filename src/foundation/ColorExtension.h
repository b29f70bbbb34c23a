#pragma once

#include <string>

#include "engine/core/Geometry.h"

namespace Tessivar {

class ColorExtension {
 public:
  // RRGGBB or RRGGBBAA.
  static std::string ToHex(const Engine::Color& color, bool includeAlpha);
};

}  // namespace Tessivar
