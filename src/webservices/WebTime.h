#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/platform/Clock.h"

namespace Tessivar {

// Dates as the web service writes them.
struct WebTime {
  // "2024-03-01", alone or followed by " 10:00:00" or "T10:00:00", with or without a fraction, "Z" or an offset such as
  // "+02:00"; without one it is UTC. None for anything else.
  static std::optional<Engine::UtcTime> Parse(std::string_view text);
  // "2024-03-01"
  static std::string DateText(Engine::UtcTime time);
  // "2024-03-01T10:00:00Z"
  static std::string Text(Engine::UtcTime time);
};

}  // namespace Tessivar
