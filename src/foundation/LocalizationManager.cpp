/*
 * Chooses a language, gathers the XLIFF tables written for it and merges them into one lookup from
 * key to text. Init fetches the text assets before it settles the language, because settling it
 * ends in LoadLanguage, which searches those assets. A later change goes through
 * SetCurrentLanguage, which saves the choice and rebuilds the lookup. Both paths announce the
 * language only after its texts are loaded, so a handler can read the new texts at once.
 */
#include "foundation/LocalizationManager.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "foundation/FormatText.h"
#include "foundation/KeyValueStore.h"
#include "foundation/LocalizationDataModel.h"
#include "foundation/QlorLogger.h"
#include "foundation/XliffUtility.h"

namespace Tessivar {

using Language = LocalizationManager::Language;

namespace {

constexpr auto kModuleName = "LocalizationManager";
constexpr auto kCurrentLanguagePreferenceKey = "CurrentLanguage";

// Names are compared whole, so a device language spelled in any other way counts as not supported.
constexpr std::pair<std::string_view, Language> kSystemLanguageToIsoLanguage[] = {
    {"Chinese", Language::zh_CN},
    {"Chinese (Simplified)", Language::zh_CHS},
    {"Chinese (Traditional)", Language::zh_CHT},
    {"Dutch", Language::nl_NL},
    {"English", Language::en_US},
    {"French", Language::fr_FR},
    {"German", Language::de_DE},
    {"Italian", Language::it_IT},
    {"Japanese", Language::ja_JP},
    {"Korean", Language::ko_KR},
    {"Portuguese", Language::pt_PT},
    {"Russian", Language::ru_RU},
    {"Spanish", Language::es_ES},
    {"Swedish", Language::sv_SE}};

std::string NamesOf(const std::vector<Language>& languages) {
  std::string names;
  // The first name gets no separator: en_US and fr_FR give "en_US, fr_FR".
  for (auto language : languages) names += (names.empty() ? "" : ", ") + Engine::NameOf(language);
  return names;
}

}  // namespace

LocalizationManager::LocalizationManager(std::vector<Language> supportedLanguages)
    : _supportedLanguages(std::move(supportedLanguages)) {
  QlorLogger::Info(kModuleName, [&] { return "Supported Languages: " + NamesOf(_supportedLanguages); });
}

void LocalizationManager::Init() {
  _xliffFiles = TextAsset::LoadAll("Localization");
  InitLanguage();
  LocalizationManagerInitializedEvent();
  OnLanguageChanged(*this);
}

void LocalizationManager::InitLanguage() {
  // Each source is asked only while no language is set, so one set before Init wins over the saved
  // preference.
  if (!_currentLanguage) _currentLanguage = ReadPreferredLanguage();
  if (!_currentLanguage) _currentLanguage = GetSystemLanguage();
  if (!_currentLanguage) {
    _currentLanguage = kDefaultLanguage;
    QlorLogger::Warning(kModuleName, [] {
      return "Couldn't detect language, falling back on default: " + Engine::NameOf(kDefaultLanguage);
    });
  }
  LoadLanguage();
}

std::optional<Language> LocalizationManager::ReadPreferredLanguage() {
  std::string saved = KeyValueStore::GetString(kCurrentLanguagePreferenceKey, "");
  if (saved.empty()) {
    QlorLogger::Warning(kModuleName, "No saved language preference was found");
    return std::nullopt;
  }
  QlorLogger::Info(kModuleName, [&] { return "Using saved language preference: " + saved; });
  // A saved name that matches no language gives English instead of none, so the device's language
  // is not consulted in that case.
  return Engine::EnumFromName<Language>(saved).value_or(kDefaultLanguage);
}

std::optional<Language> LocalizationManager::GetSystemLanguage() {
  const std::string& system = Engine::Device::Current().language;
  for (auto& [name, language] : kSystemLanguageToIsoLanguage) {
    if (name != system) continue;
    QlorLogger::Info(kModuleName, [chosen = language] { return "Using system language: " + Engine::NameOf(chosen); });
    return language;
  }
  QlorLogger::Warning(kModuleName, [&] { return "System language is not supported: " + system; });
  return std::nullopt;
}

void LocalizationManager::SetCurrentLanguage(Language language) {
  if (std::find(_supportedLanguages.begin(), _supportedLanguages.end(), language) == _supportedLanguages.end()) {
    QlorLogger::Warning(kModuleName, [language] {
      return Engine::NameOf(language) +
             " is not part of supported languages (Check CoreApplication > Supported Languages). Fall back to "
             "default: " +
             Engine::NameOf(kDefaultLanguage);
    });
    // Replaced before saving, so the preference holds the fallback and not the rejected language.
    // The default is taken even when the supported list lacks it.
    language = kDefaultLanguage;
  }
  _currentLanguage = language;
  WritePreferredLanguage();
  LoadLanguage();
  OnLanguageChanged(*this);
}

// Stores the name that ReadPreferredLanguage looks up later. Renaming an entry of EnumNames would
// therefore turn choices saved under the old name into English.
void LocalizationManager::WritePreferredLanguage() const {
  std::string name = Engine::NameOf(CurrentLanguage());
  QlorLogger::Info(kModuleName, [&] { return "Save language preference: " + name; });
  KeyValueStore::SetString(kCurrentLanguagePreferenceKey, name);
  KeyValueStore::Save();
}

// The pointers refer to elements of _xliffFiles and hold only until Init fills that vector again.
std::vector<const TextAsset*> LocalizationManager::FilesFor(Language language) const {
  std::vector<const TextAsset*> files;
  for (auto& file : _xliffFiles) {
    Language target = XliffUtility::GetXliffTargetLangFromXml(file.text, file.name);
    if (target == language && target != Language::unknown) files.push_back(&file);
  }
  return files;
}

void LocalizationManager::LoadLanguage() {
  // Must be emptied first: AddTable keeps the texts that are there, so the previous language would
  // otherwise win over the new one.
  _keyToLocalizedText.reset();
  auto files = FilesFor(CurrentLanguage());
  // Depends on whether files declare the language, not on whether they can be read. If none yields
  // a model, the lookup stays unset and keys are shown as they are.
  _useDefaultLanguage = files.empty();
  if (_useDefaultLanguage) {
    QlorLogger::Warning(kModuleName, [this] {
      return FormatText(
          "No translation file for the language: {0} has been found, English (en-US) will be used instead",
          Engine::NameOf(CurrentLanguage()));
    });
    files = FilesFor(kDefaultLanguage);
  }
  for (auto* file : files) {
    if (auto model = LocalizationDataModel::CreateModelFromTextAsset(*file)) AddTable(model->KeyToTranslation());
  }
}

void LocalizationManager::AddTable(Table table) {
  if (!_keyToLocalizedText) {
    _keyToLocalizedText = std::move(table);
    return;
  }
  // With a = "One" loaded and a table of a = "Two", b = "Three", b moves over, a stays "One", and
  // only a is left in the table to be reported below.
  _keyToLocalizedText->merge(table);  // leaves the keys that are there already
  if (table.empty()) return;
  QlorLogger::Warning(kModuleName, "2 files managing the same \"target-language\" have duplicated keys. Keys are");
  for (auto& [key, text] : table) QlorLogger::Warning(kModuleName, key);
}

// A language change discards the lookup, so a returned text must be copied or asked for again if
// it is needed beyond that.
std::string_view LocalizationManager::GetLocalizedText(std::string_view key) const {
  // Without any table, as before Init, the key comes back with no warning.
  if (!_keyToLocalizedText) return key;
  auto found = _keyToLocalizedText->find(key);
  if (found != _keyToLocalizedText->end()) return found->second;
  QlorLogger::Warning(kModuleName, [key] {
    return "The key: \"" + std::string(key) +
           "\" is not defined in the .xliff file and therefore doesn't have any localization";
  });
  return key;
}

// False while English stands in, even for a key whose English text GetLocalizedText would return.
bool LocalizationManager::HasTranslationInCurrentLanguage(std::string_view key) const {
  return _keyToLocalizedText && !_useDefaultLanguage && _keyToLocalizedText->contains(key);
}

// Variants share a code: zh_CN, zh_CHS and zh_CHT all give "zh".
std::string LocalizationManager::GetLanguageCode(Language language) { return Engine::NameOf(language).substr(0, 2); }

Language LocalizationManager::GetLanguageFromString(std::string_view lang) {
  // An empty code would otherwise count as the beginning of the first name in the list and give
  // unknown.
  if (lang.size() != 2 && lang.size() != 5) return kDefaultLanguage;
  if (auto exact = Engine::EnumFromName<Language>(lang)) return *exact;
  // The first name that begins with the code wins, so the order of kNames matters: "zh" gives
  // zh_CN, which is listed before zh_CHS and zh_CHT.
  for (auto& [name, language] : Engine::EnumNames<Language>::kNames) {
    if (name.starts_with(lang)) return language;
  }
  return kDefaultLanguage;
}

}  // namespace Tessivar
