/*
 * Keeps the colours in a vector that is never empty, so that At can index it unchecked; parsing
 * replaces them when a text is right to its end.
 */
#include "engine/motion/Gradient.h"

#include <algorithm>

#include "engine/scene/Fields.h"

namespace Engine {

Color Gradient::At(float place) const {
  // Of three colours, 0.75 gives 1.5: half of the second, half of the third.
  float at = std::clamp(place, 0.0f, 1.0f) * static_cast<float>(_colors.size() - 1);
  auto from = static_cast<size_t>(at);
  return Mix(_colors[from], _colors[std::min(from + 1, _colors.size() - 1)], at - static_cast<float>(from));
}

bool ParseField(std::string_view text, Gradient& value) {
  std::vector<Color> colors;
  while (!text.empty()) {
    auto end = std::min(text.find(' '), text.size());
    if (end > 0 && !ParseField(text.substr(0, end), colors.emplace_back())) return false;
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  if (colors.empty()) return false;
  value._colors = std::move(colors);
  return true;
}

}  // namespace Engine
