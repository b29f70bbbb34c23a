/*
 * Turns bytes into padded Base64 text and back, three bytes to four digits.
 */
#include "engine/core/Base64.h"

#include <cstdint>

namespace Engine {

namespace {

constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string Base64::Encode(std::string_view bytes) {
  std::string text;
  for (size_t i = 0; i < bytes.size(); i += 3) {
    auto group = bytes.substr(i, 3);
    uint32_t bits = 0;
    for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < group.size() ? static_cast<uint8_t>(group[k]) : 0);
    // A short last group is filled up with zero bits and marked by '=': the single byte 77 gives
    // the digits 19 and 16, so "M" becomes "TQ==".
    for (size_t k = 0; k < 4; ++k) text += k > group.size() ? '=' : kDigits[bits >> (18 - 6 * k) & 63];
  }
  return text;
}

std::optional<std::string> Base64::Decode(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  // Two at most: a third '=' stays and fails below as no digit.
  for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
  std::string bytes;
  uint32_t bits = 0;
  int count = 0;
  for (char c : text) {
    auto digit = kDigits.find(c);
    if (digit == kDigits.npos) return {};
    bits = bits << 6 | static_cast<uint32_t>(digit);
    count += 6;
    if (count < 8) continue;
    count -= 8;
    bytes += static_cast<char>(bits >> count & 255);
  }
  return bytes;
}

}  // namespace Engine
