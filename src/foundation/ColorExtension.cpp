#include "foundation/ColorExtension.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace Tessivar {

std::string ColorExtension::ToHex(const Engine::Color& color, bool includeAlpha) {
  auto byte = [](float channel) { return static_cast<int>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255)); };
  std::string hex = fmt::format("{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
  return includeAlpha ? hex + fmt::format("{:02X}", byte(color.a)) : hex;
}

}  // namespace Tessivar
