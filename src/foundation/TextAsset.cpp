/*
 * Reads text files into memory and names them by their path below the texts folder. Load goes
 * through LoadAll and so reads the whole folder to find one asset; whoever needs several should
 * call LoadAll once.
 */
#include "foundation/TextAsset.h"

#include <algorithm>
#include <filesystem>

#include "engine/platform/Files.h"
#include "engine/scene/DataFile.h"

namespace Tessivar {

namespace fs = std::filesystem;

std::optional<TextAsset> TextAsset::Load(const std::string& name) {
  for (auto& asset : LoadAll(fs::path(name).parent_path().string())) {
    if (asset.name == name) return asset;
  }
  return std::nullopt;
}

std::vector<TextAsset> TextAsset::LoadAll(const std::string& folder) {
  std::vector<TextAsset> assets;
  std::error_code error;
  // With the error code, a folder that is missing gives an empty list instead of an exception.
  // Subfolders are not entered.
  for (auto& entry : fs::directory_iterator(Engine::AssetFolder() / "texts" / folder, error)) {
    if (!entry.is_regular_file(error)) continue;
    auto text = Engine::Files::Read(entry.path());
    // stem() drops only the last ending: "rules/a.en.txt" becomes "rules/a.en". Files that differ
    // in nothing but that ending get the same name.
    if (text) assets.push_back({(fs::path(folder) / entry.path().stem()).string(), std::move(*text)});
  }
  // The file system lists entries in no particular order.
  std::sort(assets.begin(), assets.end(), [](auto& a, auto& b) { return a.name < b.name; });
  return assets;
}

}  // namespace Tessivar
