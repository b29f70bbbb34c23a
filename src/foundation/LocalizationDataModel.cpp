/*
 * Reads a translation file in XML and keeps it in two forms: the XML tree, and an ordered list of
 * key and text pairs. Create loads the tree, settles the target language and lets Parse fill the
 * list; a key is the text of a source element. Edits find their unit in the tree by key, change it
 * there and bring the list in line. Saving and exporting write from the tree, so a change made
 * only to the list would be lost.
 */
#include "foundation/LocalizationDataModel.h"

#include <strings.h>

#include <algorithm>
#include <filesystem>
#include <sstream>

#include "engine/platform/Files.h"
#include "foundation/AuthoringTool.h"
#include "foundation/FormatText.h"
#include "foundation/LanguageHelper.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "LocalizationDataModel";
// Keeps whitespace, comments, declaration, doctype and processing instructions in the tree. Write
// saves raw, without adding layout, so whatever the parser dropped would be missing from the saved
// file.
constexpr unsigned kParsing = pugi::parse_default | pugi::parse_ws_pcdata | pugi::parse_comments |
                              pugi::parse_declaration | pugi::parse_doctype | pugi::parse_pi;

// Searches at every depth, in document order. The nodes are gathered before they are returned, so
// a caller can change the tree while it loops over them.
std::vector<pugi::xml_node> NodesNamed(pugi::xml_node root, std::string_view name) {
  struct Finder : pugi::xml_tree_walker {
    std::string_view name;
    std::vector<pugi::xml_node> found;
    bool for_each(pugi::xml_node& node) override {
      if (name == node.name()) found.push_back(node);
      return true;
    }
  } finder;
  finder.name = name;
  root.traverse(finder);
  return finder.found;
}

// Gives a null node when nothing matches; pugixml lets callers go on with it, and its attributes
// read as empty text.
pugi::xml_node FirstNamed(pugi::xml_node root, std::string_view name) {
  return root.find_node([name](auto& node) { return name == node.name(); });
}

// Translations may hold markup: its text counts.
std::string TextOf(pugi::xml_node node) {
  // Joins text and CDATA at every depth: "Press ", a bold "OK" and " now" give "Press OK now".
  // Comments add nothing, and a null node gives an empty string.
  struct Joiner : pugi::xml_tree_walker {
    std::string text;
    bool for_each(pugi::xml_node& node) override {
      if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) text += node.value();
      return true;
    }
  } joiner;
  node.traverse(joiner);
  return joiner.text;
}

void SetText(pugi::xml_node node, const std::string& text) {
  // Markup inside the node goes too; setting the text alone would change only the first piece and
  // leave the rest.
  node.remove_children();
  node.text().set(text.c_str());
}

void SetAttribute(pugi::xml_node node, const char* name, const std::string& value) {
  // An existing attribute is reused, as append_attribute would add a second one of the same name.
  auto attribute = node.attribute(name);
  (attribute ? attribute : node.append_attribute(name)).set_value(value.c_str());
}

// Stays the same on every machine and version.
std::string IdOf(const std::string& key) {
  // A 32-bit FNV-1a hash. The bytes are read as unsigned, so the sign of char on a platform has no
  // influence. The cast can make ids negative.
  uint32_t hash = 2166136261;
  for (unsigned char byte : key) hash = (hash ^ byte) * 16777619;
  return std::to_string(static_cast<int32_t>(hash));
}

void Write(const pugi::xml_document& document, const std::string& path) {
  std::ostringstream text;
  document.save(text, "", pugi::format_raw);
  // The whole text is built before the file is touched. A failure shows up only in the log, as
  // callers get no result.
  if (auto error = Engine::Files::Replace(path, text.str())) {
    QlorLogger::Error(kModuleName, "Can't write " + path + ": " + error.message());
  }
}

bool Refuse(const std::string& what, const std::string& key, const std::string& why) {
  QlorLogger::Warning(kModuleName, "Unable to " + what + "\"" + key + "\"" + why);
  return false;
}

}  // namespace

std::unique_ptr<LocalizationDataModel> LocalizationDataModel::CreateModelFromTextAsset(const TextAsset& source) {
  return Create(source.text, "");
}

std::unique_ptr<LocalizationDataModel> LocalizationDataModel::CreateModelFromTextFile(const std::string& path) {
  // A file that can't be read counts as empty, which is no valid XML, so the result is null.
  return Create(Engine::Files::Read(path).value_or(""), path);
}

std::unique_ptr<LocalizationDataModel> LocalizationDataModel::CreateModelFromString(const std::string& content) {
  return Create(content, "");
}

std::unique_ptr<LocalizationDataModel> LocalizationDataModel::CreateModelByMerging2Files(
    const std::string& importedFile, const std::string& previousFile) {
  auto merged = CreateModelFromTextFile(importedFile);
  auto previous = CreateModelFromTextFile(previousFile);
  if (!merged || !previous || merged->_targetLanguage != previous->_targetLanguage) return nullptr;
  // The imported file wins: older text is used only for keys missing from its list. The result
  // keeps the imported file's location.
  for (auto& [key, text] : previous->_keyToTranslation) {
    if (merged->IndexOf(key) < 0) merged->AddTranslation(merged->_targetLanguage, key, text);
  }
  return merged;
}

std::unique_ptr<LocalizationDataModel> LocalizationDataModel::Create(const std::string& content, std::string location) {
  auto model = std::make_unique<LocalizationDataModel>();
  model->_location = std::move(location);
  auto result = model->_xmlDocument.load_buffer(content.data(), content.size(), kParsing);
  if (!result) {
    QlorLogger::Error(kModuleName, "No valid XML: " + model->_location + ": " + result.description());
    return nullptr;
  }
  // Must come before Parse, which measures each unit against the target language.
  if (!model->ReadTargetLanguage()) return nullptr;
  model->Parse();
  return model;
}

bool LocalizationDataModel::ReadTargetLanguage() {
  std::string tag = FirstNamed(_xmlDocument, "file").attribute("target-language").value();
  _targetLanguage = LanguageHelper::LanguageFromXsdLanguage(tag);
  if (_targetLanguage != Language::unknown) return true;
  QlorLogger::Error(kModuleName, "target-language " + tag + " is not supported. Unable to use this file: " + _location);
  return false;
}

LocalizationDataModel::Translations LocalizationDataModel::Parse() {
  _keyToTranslation.clear();
  _keyNeedingTranslation.clear();
  if (_targetLanguage == Language::unknown) return {};
  // Maps each key to its index in the list. For the keys A, B, A the third unit finds index 0 and
  // replaces the text there, so A keeps the first place with the last text.
  std::map<std::string, size_t> places;
  for (auto unit : NodesNamed(_xmlDocument, "trans-unit")) {
    auto source = unit.child("source");
    if (!source) continue;
    std::string key = TextOf(source);
    if (std::string reason = ReasonToIgnore(key, unit.child("target")); !reason.empty()) {
      QlorLogger::Warning(kModuleName, reason + "\nFile: " + _location);
      continue;
    }
    std::string text = TextOf(unit.child("target"));
    auto [place, isNew] = places.try_emplace(key, _keyToTranslation.size());
    if (isNew) {
      _keyToTranslation.emplace_back(key, text);
    } else {
      QlorLogger::Warning(kModuleName, "The key: " + key +
                                           " is present more than one time in the file. The previous translation "
                                           "will be overridden.");
      _keyToTranslation[place->second].second = text;
    }
  }
  return KeyToTranslation();
}

// An empty reason means the unit is used. In the authoring tool a unit waiting for translation is
// used as well, but noted in _keyNeedingTranslation, so this is more than a query and belongs to
// Parse, which clears that list first.
std::string LocalizationDataModel::ReasonToIgnore(const std::string& key, pugi::xml_node target) {
  if (!target) {
    return FormatText(
        "No traduction have been found for the key: '{0}' for the language: '{1}'. Key will be ignored at runtime.",
        key, Engine::NameOf(_targetLanguage));
  }
  if (!target.attribute("xml:lang")) {
    return "The key: '" + key +
           "' has a translation but not a target language associated. Key will be ignored at runtime";
  }
  std::string language = target.attribute("xml:lang").value();
  if (language == LanguageHelper::ToXsdLanguage(_targetLanguage)) return "";
  // Looked at only when the languages differ. In a file for fr-FR, a target marked en-US is
  // waiting if its state says so, and otherwise a mismatch.
  std::string_view state = target.attribute("state").value();
  if (state != "needs-translation" && state != "needs-review-translation") {
    return FormatText(
        "The key: '{0}' is defined for the following language: '{1}' which does not match the target language of "
        "the file : '{2}'. Key will be ignored at runtime",
        key, language, Engine::NameOf(_targetLanguage));
  }
  std::string waiting = "The key: '" + key + "' is still waiting for being translated. Key will be ignored at runtime";
  if (!IsAuthoringTool()) return waiting;
  QlorLogger::Warning(kModuleName, waiting + "\nFile: " + _location);
  _keyNeedingTranslation.push_back(key);
  return "";
}

std::string LocalizationDataModel::GetFileName() const { return std::filesystem::path(_location).filename().string(); }

pugi::xml_node LocalizationDataModel::GetTransUnitFromKey(std::string_view key) const {
  // Walks the whole tree on each call and joins the text of the sources it passes, so it is costly
  // in loops. It also finds units that Parse ignored, which IndexOf does not.
  for (auto unit : NodesNamed(_xmlDocument, "trans-unit")) {
    for (auto source : unit.children("source")) {
      if (TextOf(source) == key) return unit;
    }
  }
  return {};
}

int LocalizationDataModel::IndexOf(std::string_view key) const {
  auto found =
      std::find_if(_keyToTranslation.begin(), _keyToTranslation.end(), [key](auto& pair) { return pair.first == key; });
  return found == _keyToTranslation.end() ? -1 : static_cast<int>(found - _keyToTranslation.begin());
}

void LocalizationDataModel::SetTarget(pugi::xml_node unit, const std::string& val, Language targetLang) const {
  auto old = unit.child("target");
  // The old target marks the place, so it is removed only after the new one stands before it. A
  // fresh element drops old attributes such as state. Removing a null node does nothing.
  auto target = old ? unit.insert_child_before("target", old) : unit.append_child("target");
  unit.remove_child(old);
  SetAttribute(target, "xml:lang", LanguageHelper::ToXsdLanguage(targetLang));
  SetText(target, val);
}

pugi::xml_node LocalizationDataModel::AddTransUnit(const std::string& key) {
  auto unit = FirstNamed(_xmlDocument, "body").append_child("trans-unit");
  SetAttribute(unit, "xmlns", _xmlDocument.document_element().attribute("xmlns").value());
  SetAttribute(unit, "id", IdOf(key));
  SetText(unit.append_child("source"), key);
  return unit;
}

bool LocalizationDataModel::AddTranslation(Language targetLang, const std::string& key, const std::string& val) {
  if (targetLang != _targetLanguage) {
    return Refuse("create the translation for the keyword: ", key,
                  ": the chosen _targetLang does not match with the file target lang");
  }
  // The unit may exist with a source only. It is then completed in place instead of added a second
  // time.
  auto unit = GetTransUnitFromKey(key);
  if (unit.child("target")) {
    return Refuse("create the translation for the keyword : ", key, " : this keyword already exists");
  }
  SetTarget(unit ? unit : AddTransUnit(key), val, targetLang);
  _keyToTranslation.emplace_back(key, val);
  ForgetNeed(key);
  return true;
}

bool LocalizationDataModel::UpdateTargetLangTranslation(Language targetLang, const std::string& key,
                                                        const std::string& val) {
  constexpr auto kWhat = "update the translation for the keyword : ";
  auto unit = GetTransUnitFromKey(key);
  if (targetLang != _targetLanguage) {
    return Refuse(kWhat, key, " : the chosen _targetLang does not match with the file target lang");
  }
  if (!unit) return Refuse(kWhat, key, " : this keyword does not exist yet");
  if (!unit.child("target")) {
    return Refuse(kWhat, key, " : this keyword has no target field and you try to update it");
  }
  SetTarget(unit, val, targetLang);
  // A unit that Parse ignored has no pair in the list, so the index can be -1 and only the tree
  // changes.
  int index = IndexOf(key);
  if (index >= 0) _keyToTranslation[index].second = val;
  ForgetNeed(key);
  return true;
}

bool LocalizationDataModel::RemoveTranslation(const std::string& key) {
  auto unit = GetTransUnitFromKey(key);
  if (!unit) {
    return Refuse("remove the translation associated with the keyword : ", key, " : this keyword does not exist");
  }
  unit.parent().remove_child(unit);
  std::erase_if(_keyToTranslation, [&](auto& pair) { return pair.first == key; });
  ForgetNeed(key);
  return true;
}

bool LocalizationDataModel::UpdateKey(const std::string& oldKey, const std::string& newKey) {
  constexpr auto kWhat = "update the translation associated with the keyword : ";
  auto unit = GetTransUnitFromKey(oldKey);
  if (!unit) return Refuse(kWhat, oldKey, " : this keyword does not exist");
  // An unchanged key passes, since the unit found would be the one being edited.
  if (newKey != oldKey && GetTransUnitFromKey(newKey)) {
    return Refuse(kWhat, oldKey, " : the keyword \"" + newKey + "\" already exists");
  }
  SetText(unit.child("source"), newKey);
  // The id is derived from the key and has to follow it; a unit without an id gets none.
  if (unit.attribute("id")) SetAttribute(unit, "id", IdOf(newKey));
  int index = IndexOf(oldKey);
  if (index >= 0) _keyToTranslation[index].first = newKey;
  ForgetNeed(newKey);
  return true;
}

void LocalizationDataModel::MoveKeyUp(const std::string& key) {
  int index = IndexOf(key);
  MoveKey(index, index - 1);
}

void LocalizationDataModel::MoveKeyDown(const std::string& key) {
  int index = IndexOf(key);
  // An unknown key passes -1 and -2, which MoveKey refuses with a warning, as it does a step past
  // either end.
  MoveKey(index, index < 0 ? index - 1 : index + 1);
}

void LocalizationDataModel::MoveKey(int sourceIdx, int destinationIdx) {
  if (sourceIdx == destinationIdx) return;
  int last = static_cast<int>(_keyToTranslation.size()) - 1;
  if (std::min(sourceIdx, destinationIdx) < 0 || std::max(sourceIdx, destinationIdx) > last) {
    QlorLogger::Warning(kModuleName, FormatText("Index out of bounds sourceIdx: {0} destinationIdx: {1} [0..{2}]",
                                                sourceIdx, destinationIdx, last));
    return;
  }
  auto moved = _keyToTranslation[sourceIdx];
  std::string destinationKey = _keyToTranslation[destinationIdx].first;
  QlorLogger::Warning(kModuleName,
                      FormatText("{0} {1} - {2} {3}", sourceIdx, moved.first, destinationIdx, destinationKey));
  auto unit = GetTransUnitFromKey(moved.first);
  auto destination = GetTransUnitFromKey(destinationKey);
  // Going up, the unit lands before the destination; going down, behind it. The list agrees: in A,
  // B, C moving 0 to 2 erases A first, then inserts it at index 2 of B, C, giving B, C, A.
  if (destinationIdx < sourceIdx) {
    destination.parent().insert_move_before(unit, destination);
  } else {
    destination.parent().insert_move_after(unit, destination);
  }
  _keyToTranslation.erase(_keyToTranslation.begin() + sourceIdx);
  _keyToTranslation.insert(_keyToTranslation.begin() + destinationIdx, moved);
}

void LocalizationDataModel::SortKeys() {
  auto sorted = _keyToTranslation;
  // Keys that differ only in case count as equal, and the stable sort keeps their present order.
  std::stable_sort(sorted.begin(), sorted.end(),
                   [](auto& a, auto& b) { return strcasecmp(a.first.c_str(), b.first.c_str()) < 0; });
  // Places before i are already final, so a move goes up or is none at all. For b, C, a only a
  // moves, from 2 to 0. Using MoveKey carries the order over to the tree.
  for (size_t i = 0; i < sorted.size(); ++i) MoveKey(IndexOf(sorted[i].first), static_cast<int>(i));
}

void LocalizationDataModel::SaveModification(const std::string& path) const {
  // An empty path means the file the model came from. A model made from text has no location, so
  // it needs a path.
  if (_targetLanguage != Language::unknown) Write(_xmlDocument, path.empty() ? _location : path);
}

void LocalizationDataModel::ExportFile(const std::string& path, Language exportLanguage,
                                       const Translations& alreadyTranslatedKeys) const {
  pugi::xml_document copy;
  // A deep copy, so the model keeps its own language and texts.
  copy.reset(_xmlDocument);
  std::string tag = LanguageHelper::ToXsdLanguage(exportLanguage);
  SetAttribute(FirstNamed(copy, "file"), "target-language", tag);
  for (auto unit : NodesNamed(copy, "trans-unit")) {
    if (!unit.child("source")) continue;
    auto target = unit.child("target");
    if (!target) target = unit.append_child("target");
    SetAttribute(target, "xml:lang", tag);
    auto known = alreadyTranslatedKeys.find(TextOf(unit.child("source")));
    if (known != alreadyTranslatedKeys.end()) {
      SetText(target, known->second);
    } else {
      // The target keeps the text it had; the state marks it as still to be translated.
      SetAttribute(target, "state", "needs-translation");
    }
  }
  Write(copy, path);
}

}  // namespace Tessivar
