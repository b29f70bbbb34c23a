/*
 * Fills numbered places in one pass from left to right; values go straight to the result, so
 * braces inside a value are not filled in turn.
 */
#include "foundation/FormatText.h"

#include <charconv>

namespace Tessivar {

std::string FillPattern(std::string_view pattern, std::span<const std::string> values) {
  std::string filled;
  while (true) {
    size_t open = pattern.find('{');
    filled += pattern.substr(0, open);
    if (open == pattern.npos) return filled;
    pattern.remove_prefix(open);
    size_t index = 0;
    const char* end = pattern.data() + pattern.size();
    auto [after, error] = std::from_chars(pattern.data() + 1, end, index);
    if (error == std::errc() && after != end && *after == '}' && index < values.size()) {
      filled += values[index];
      pattern.remove_prefix(after + 1 - pattern.data());
    } else {
      // Only the brace is used up, and the search goes on right behind it: "{{0}" with the value
      // "x" gives "{x".
      filled += '{';
      pattern.remove_prefix(1);
    }
  }
}

}  // namespace Tessivar
