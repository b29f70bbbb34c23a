#pragma once

#include <string>

#include "engine/core/Geometry.h"

namespace QuenlorNet::Utils {

class ColorExtension {
 public:
  // RRGGBB or RRGGBBAA.
  static std::string ToHex(const Engine::Color& color, bool includeAlpha);
};

}  // namespace QuenlorNet::Utils
