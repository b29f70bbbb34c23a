#pragma once

#include <optional>
#include <string>

#include "foundation/TextAsset.h"

namespace Tessivar {

// Whole texts, a file for each language: "Credits/Credit" is assets/texts/Credits/Credit-fr_FR.
struct LocalizedPage {
  // In the user's language, else in English. None, with an error in the log, when there is neither.
  static std::optional<TextAsset> Load(const std::string& name, const char* module);
};

}  // namespace Tessivar
