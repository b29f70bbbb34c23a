#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Tessivar {

// A text file under assets/texts.
struct TextAsset {
  std::string name;  // its path below that folder, without its ending
  std::string text;

  static std::optional<TextAsset> Load(const std::string& name);
  // Everything in a folder, by name.
  static std::vector<TextAsset> LoadAll(const std::string& folder);
};

}  // namespace Tessivar
