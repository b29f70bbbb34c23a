/*
 * Turns unsigned 64-bit numbers into lowercase hexadecimal digits without prefix or padding, so
 * 255 becomes "ff".
 */
#include "foundation/Format.h"

#include <fmt/format.h>

#include <charconv>
#include <stdexcept>

namespace Tessivar {

std::string Format::HexStringFromUInt64(uint64_t i) { return fmt::format("{:x}", i); }

std::string Format::HexStringFromString(std::string_view str) {
  uint64_t number = 0;
  auto [end, error] = std::from_chars(str.data(), str.data() + str.size(), number);
  // Parsing stops at the first character that is no digit, so the end counts too: "12a" would
  // otherwise pass as 12.
  if (error != std::errc() || end != str.data() + str.size()) {
    throw std::invalid_argument("'" + std::string(str) + "' is not an unsigned 64-bit number");
  }
  return HexStringFromUInt64(number);
}

}  // namespace Tessivar
