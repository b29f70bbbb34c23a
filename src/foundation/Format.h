#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tessivar {

// Numbers as hexadecimal text, the way the game server shows its ids.
class Format {
 public:
  static std::string HexStringFromUInt64(uint64_t i);
  // Reads a decimal number; throws std::invalid_argument when it is none, or too large.
  static std::string HexStringFromString(std::string_view str);
};

}  // namespace Tessivar
