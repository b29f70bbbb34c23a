/*
 * Takes the locale from the environment once and uses its decimal point for numbers.
 */
#include "engine/platform/UserLocale.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace Engine {

const std::locale& UserLocale() {
  static const std::locale locale = [] {
    try {
      // Throws when the environment names a locale that isn't installed.
      return std::locale("");
    } catch (const std::runtime_error&) {
      return std::locale::classic();
    }
  }();
  return locale;
}

std::string NumberText(float number) {
  // "{}" ignores locales, so '.' is the only character to replace.
  auto text = fmt::format("{}", number);
  std::replace(text.begin(), text.end(), '.', std::use_facet<std::numpunct<char>>(UserLocale()).decimal_point());
  return text;
}

}  // namespace Engine
