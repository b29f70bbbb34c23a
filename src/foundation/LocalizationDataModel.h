#pragma once

#include <map>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/LocalizationManager.h"
#include "foundation/TextAsset.h"

namespace Tessivar {

// One translation table: an XLIFF document with the texts of one language. The application only reads it; tools edit
// it. An operation that cannot act says why in the log, gives false and changes nothing.
class LocalizationDataModel {
 public:
  using Language = LocalizationManager::Language;
  using Translations = std::map<std::string, std::string, std::less<>>;

  // None when the document is broken or its language is not one of ours.
  static std::unique_ptr<LocalizationDataModel> CreateModelFromTextAsset(const TextAsset& source);
  static std::unique_ptr<LocalizationDataModel> CreateModelFromTextFile(const std::string& path);
  static std::unique_ptr<LocalizationDataModel> CreateModelFromString(const std::string& content);
  // The imported table, and what only the previous one has. None when their languages differ.
  static std::unique_ptr<LocalizationDataModel> CreateModelByMerging2Files(const std::string& importedFile,
                                                                           const std::string& previousFile);

  // Reads the texts again from the document. Units that cannot be used are left out, with a warning.
  Translations Parse();

  Language TargetLanguage() const { return _targetLanguage; }
  void SetTargetLanguage(Language language) { _targetLanguage = language; }
  Translations KeyToTranslation() const { return {_keyToTranslation.begin(), _keyToTranslation.end()}; }
  // In authoring tools: the keys whose texts wait for their translator.
  const std::vector<std::string>& KeyNeedingTranslation() const { return _keyNeedingTranslation; }
  std::string GetFileName() const;
  const std::string& GetUri() const { return _location; }

  bool AddTranslation(Language targetLang, const std::string& key, const std::string& val);
  bool UpdateTargetLangTranslation(Language targetLang, const std::string& key, const std::string& val);
  bool RemoveTranslation(const std::string& key);
  bool UpdateKey(const std::string& oldKey, const std::string& newKey);

  void MoveKeyUp(const std::string& key);
  void MoveKeyDown(const std::string& key);
  void SortKeys();

  // Where it was read from, without a path.
  void SaveModification(const std::string& path = {}) const;
  // A copy for the translators of another language, with the texts that are known already.
  void ExportFile(const std::string& path, Language exportLanguage, const Translations& alreadyTranslatedKeys) const;

 private:
  static std::unique_ptr<LocalizationDataModel> Create(const std::string& content, std::string location);
  bool ReadTargetLanguage();
  // Why a unit's text cannot be used; empty when it can.
  std::string ReasonToIgnore(const std::string& key, pugi::xml_node target);
  pugi::xml_node GetTransUnitFromKey(std::string_view key) const;
  pugi::xml_node AddTransUnit(const std::string& key);
  void SetTarget(pugi::xml_node unit, const std::string& val, Language targetLang) const;
  int IndexOf(std::string_view key) const;  // -1 when the key has no text
  void MoveKey(int sourceIdx, int destinationIdx);
  void ForgetNeed(const std::string& key) { std::erase(_keyNeedingTranslation, key); }

  pugi::xml_document _xmlDocument;
  std::string _location;
  Language _targetLanguage = Language::unknown;
  std::vector<std::pair<std::string, std::string>> _keyToTranslation;  // in the document's order
  std::vector<std::string> _keyNeedingTranslation;
};

}  // namespace Tessivar
