#pragma once

#include <fmt/format.h>

#include <string>
#include <string_view>

#include "engine/core/WithoutTags.h"
#include "foundation/FormatText.h"
#include "foundation/LocalizationManager.h"

namespace Tessivar {

// An argument whose tags are read, such as pictures of cards. Any other is shown as it stands: names are written by
// people.
struct Markup {
  std::string text;
};

inline std::string TextArgument(const Markup& markup) { return markup.text; }
template <class Value>
std::string TextArgument(const Value& value) {
  return Engine::WithoutTags(fmt::format("{}", value));
}

// The application's texts; none without an application, or when its start failed.
LocalizationManager* Translations();

// A text in the user's language, with the arguments in its places {0}, {1}, ... For alerts, and wherever else no label
// is involved: what a label shows is up to its LocalizedText, which follows a change of the language.
template <class... Arguments>
std::string Text(std::string_view key, const Arguments&... arguments) {
  auto* translations = Translations();
  return FormatText(translations ? translations->GetLocalizedText(key) : key, TextArgument(arguments)...);
}

}  // namespace Tessivar
