#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tessivar::RulesEngine {

// What a player is expected to do; Pass and PlayHand may come together.
enum class PlayType : uint32_t { Pass = 1, PlayHand = 2, PlayM1 = 4, GiveBestCard = 8, GiveCard = 16 };

constexpr PlayType operator|(PlayType a, PlayType b) {
  return static_cast<PlayType>(static_cast<uint32_t>(a) | static_cast<uint32_t>(b));
}
constexpr bool HasFlag(PlayType value, PlayType flag) {
  return (static_cast<uint32_t>(value) & static_cast<uint32_t>(flag)) != 0;
}

// "Pass, PlayHand"
std::string ToString(PlayType value, std::string_view separator = ", ");

}  // namespace Tessivar::RulesEngine
