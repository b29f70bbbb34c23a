#pragma once

#include <string>
#include <string_view>

#include "foundation/LocalizationManager.h"

namespace Tessivar {

// Languages as translation tables write them: fr-FR.
class LanguageHelper {
 public:
  static std::string ToXsdLanguage(LocalizationManager::Language language);
  // `unknown` for anything that is no language of ours.
  static LocalizationManager::Language LanguageFromXsdLanguage(std::string_view xsdLanguage);
};

namespace Utils {

// The device's language as the web services expect it.
class LanguageHelper {
 public:
  // Two letters; "en" for languages it does not know.
  static std::string_view Get2LetterISOCodeFromSystemLanguage(std::string_view systemLanguage);
};

}  // namespace Utils

}  // namespace Tessivar
