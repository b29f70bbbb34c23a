#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Geometry.h"

namespace Engine {

// Where content sits in its rectangle.
enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// As fractions of the free room, y up: 0 is left or bottom.
constexpr float HorizontalShare(Alignment alignment) { return static_cast<int>(alignment) % 3 * 0.5f; }
constexpr float VerticalShare(Alignment alignment) { return 1 - static_cast<int>(alignment) / 3 * 0.5f; }

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::Alignment> {
  static constexpr std::pair<std::string_view, Alignment> kNames[] = {
      {"top-left", Alignment::TopLeft},
      {"top", Alignment::Top},
      {"top-right", Alignment::TopRight},
      {"left", Alignment::Left},
      {"center", Alignment::Center},
      {"right", Alignment::Right},
      {"bottom-left", Alignment::BottomLeft},
      {"bottom", Alignment::Bottom},
      {"bottom-right", Alignment::BottomRight},
  };
};
