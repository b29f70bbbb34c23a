#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Event.h"
#include "foundation/TextAsset.h"

namespace Tessivar {

// The application's texts in the user's language: the saved choice, else the device's, else English. Main thread only.
class LocalizationManager : public Engine::Entity {
 public:
  enum class Language : int32_t {
    unknown,
    zh_CN,
    zh_CHS,
    zh_CHT,
    nl_NL,
    en_US,
    fr_FR,
    de_DE,
    it_IT,
    ja_JP,
    ko_KR,
    pt_PT,
    ru_RU,
    es_ES,
    sv_SE
  };

  explicit LocalizationManager(std::vector<Language> supportedLanguages);

  // Finds the tables, chooses the language and loads its texts.
  void Init();

  Language CurrentLanguage() const { return _currentLanguage.value_or(kDefaultLanguage); }
  // Saves the choice and announces it. A language that is not supported becomes English.
  void SetCurrentLanguage(Language language);

  // The first two letters of a language's name.
  static std::string GetLanguageCode(Language language);
  std::string CurrentLanguageCode() const { return GetLanguageCode(CurrentLanguage()); }
  static Language DefaultLanguage() { return kDefaultLanguage; }
  static std::string DefaultLanguageCode() { return GetLanguageCode(kDefaultLanguage); }
  // From a code of two or five letters that came from outside; English when it means nothing.
  static Language GetLanguageFromString(std::string_view lang);

  // The text, or the key itself when there is none. It refers to the table or to the key.
  std::string_view GetLocalizedText(std::string_view key) const;
  bool HasTranslationInCurrentLanguage(std::string_view key) const;

  // All tables, whatever their language.
  const std::vector<TextAsset>& XliffFiles() const { return _xliffFiles; }

  Engine::Event<LocalizationManager&> OnLanguageChanged;
  Engine::Event<> LocalizationManagerInitializedEvent;

 private:
  using Table = std::map<std::string, std::string, std::less<>>;
  static constexpr Language kDefaultLanguage = Language::en_US;

  void InitLanguage();
  static std::optional<Language> ReadPreferredLanguage();
  static std::optional<Language> GetSystemLanguage();
  void WritePreferredLanguage() const;
  void LoadLanguage();
  std::vector<const TextAsset*> FilesFor(Language language) const;
  void AddTable(Table table);

  std::vector<Language> _supportedLanguages;
  std::optional<Language> _currentLanguage;
  std::vector<TextAsset> _xliffFiles;
  std::optional<Table> _keyToLocalizedText;
  bool _useDefaultLanguage = false;  // English stands in for a language without tables
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::LocalizationManager::Language> {
  using Language = Tessivar::LocalizationManager::Language;
  static constexpr std::pair<std::string_view, Language> kNames[] = {
      {"unknown", Language::unknown}, {"zh_CN", Language::zh_CN}, {"zh_CHS", Language::zh_CHS},
      {"zh_CHT", Language::zh_CHT},   {"nl_NL", Language::nl_NL}, {"en_US", Language::en_US},
      {"fr_FR", Language::fr_FR},     {"de_DE", Language::de_DE}, {"it_IT", Language::it_IT},
      {"ja_JP", Language::ja_JP},     {"ko_KR", Language::ko_KR}, {"pt_PT", Language::pt_PT},
      {"ru_RU", Language::ru_RU},     {"es_ES", Language::es_ES}, {"sv_SE", Language::sv_SE}};
};
