#pragma once

#include <cstdint>
#include <string>

namespace Tessivar {

// A number of seconds in words: "2 days 3 hours", in the player's language.
struct DurationFormater {
  static std::string Format(int32_t seconds, bool shortFormat, int32_t maxUnitNbr);
};

}  // namespace Tessivar
