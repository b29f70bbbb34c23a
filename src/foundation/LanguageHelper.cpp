/*
 * Converts between the names of the Language enum and the tags of translation tables by exchanging
 * underscores and hyphens, and looks up two-letter codes in a fixed table. The table lookup is
 * independent of the other two conversions.
 */
#include "foundation/LanguageHelper.h"

#include <algorithm>

namespace Tessivar {

using Language = LocalizationManager::Language;

// An enumerator can't contain a hyphen, so fr_FR stands for fr-FR.
std::string LanguageHelper::ToXsdLanguage(Language language) {
  std::string name = Engine::NameOf(language);
  std::replace(name.begin(), name.end(), '_', '-');
  return name;
}

Language LanguageHelper::LanguageFromXsdLanguage(std::string_view xsdLanguage) {
  std::string name(xsdLanguage);
  std::replace(name.begin(), name.end(), '-', '_');
  // A tag written with an underscore is accepted as well, since only hyphens are changed.
  return Engine::EnumFromName<Language>(name).value_or(Language::unknown);
}

namespace {

// Some codes are outdated ones, or wrong: the services know these.
constexpr std::pair<std::string_view, std::string_view> kCodes[] = {
    {"Afrikaans", "af"},  {"Arabic", "ar"},         {"Basque", "eu"},   {"Belarusian", "by"}, {"Bulgarian", "bg"},
    {"Catalan", "ca"},    {"Chinese", "zh"},        {"Czech", "cs"},    {"Danish", "da"},     {"Dutch", "nl"},
    {"English", "en"},    {"Estonian", "et"},       {"Faroese", "fo"},  {"Finnish", "fi"},    {"French", "fr"},
    {"German", "de"},     {"Greek", "el"},          {"Hebrew", "iw"},   {"Hungarian", "hu"},  {"Icelandic", "is"},
    {"Indonesian", "in"}, {"Italian", "it"},        {"Japanese", "ja"}, {"Korean", "ko"},     {"Latvian", "lv"},
    {"Lithuanian", "lt"}, {"Norwegian", "no"},      {"Polish", "pl"},   {"Portuguese", "pt"}, {"Romanian", "ro"},
    {"Russian", "ru"},    {"Serbo-Croatian", "sh"}, {"Slovak", "sk"},   {"Slovenian", "sl"},  {"Spanish", "es"},
    {"Swedish", "sv"},    {"Thai", "th"},           {"Turkish", "tr"},  {"Ukrainian", "uk"},  {"Vietnamese", "vi"}};

}  // namespace

std::string_view Utils::LanguageHelper::Get2LetterISOCodeFromSystemLanguage(std::string_view systemLanguage) {
  // Names must match exactly, upper and lower case included, so "french" ends at "en". The result
  // points to a string literal and stays valid for the whole run.
  for (auto& [language, code] : kCodes) {
    if (language == systemLanguage) return code;
  }
  return "en";
}

}  // namespace Tessivar
