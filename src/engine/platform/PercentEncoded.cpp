/*
 * Escapes text byte by byte, so a UTF-8 character of several bytes becomes several %XX groups.
 */
#include "engine/platform/PercentEncoded.h"

namespace Engine {

std::string PercentEncoded(std::string_view text) {
  constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
  constexpr const char* kDigits = "0123456789ABCDEF";
  std::string encoded;
  for (char c : text) {
    if (kPlain.find(c) != kPlain.npos) {
      encoded += c;
    } else {
      // A plain char may be negative and would index before the digits. Byte 0xC3 gives 12 and 3,
      // thus "%C3".
      auto byte = static_cast<unsigned char>(c);
      encoded += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
    }
  }
  return encoded;
}

std::string PathSegment(std::string_view text) {
  return text == "." || text == ".." ? std::string(text.size(), '_') : PercentEncoded(text);
}

}  // namespace Engine
