#pragma once

#include <fmt/format.h>

#include <span>
#include <string>
#include <string_view>

namespace Tessivar {

// Puts the values into the places {0}, {1}, ... of a pattern. Made for patterns that come from outside the code, such
// as translations: a place without a value, like any other brace, stays as it is.
std::string FillPattern(std::string_view pattern, std::span<const std::string> values);

template <class... Values>
std::string FormatText(std::string_view pattern, const Values&... values) {
  const std::string texts[] = {fmt::format("{}", values)..., ""};
  return FillPattern(pattern, std::span(texts, sizeof...(values)));
}

}  // namespace Tessivar
