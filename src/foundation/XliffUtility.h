#pragma once

#include <string>

#include "foundation/LocalizationManager.h"

namespace Tessivar {

// Reads a translation table's language without its texts. `unknown` for what is no table or names no language.
class XliffUtility {
 public:
  // `name` is for the error in the log.
  static LocalizationManager::Language GetXliffTargetLangFromXml(const std::string& xml, const std::string& name = {});
  static LocalizationManager::Language GetXliffTargetLang(const std::string& xliffFilePath);
};

// Compares pairs of key and text by their keys alone.
struct CustomDictionnaryComparer {
  using Pair = std::pair<std::string, std::string>;
  static bool Equals(const Pair& x, const Pair& y) { return x.first == y.first; }
  static size_t GetHashCode(const Pair& pair) { return std::hash<std::string>()(pair.first); }
};

}  // namespace Tessivar
