#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/scene/DataAsset.h"
#include "engine/scene/TemplateBuilder.h"
#include "engine/text/Label.h"
#include "engine/window/Application.h"
#include "tests/support/LogCapture.h"

using namespace Engine;

namespace {

// Names of the data files below a folder of the assets, as the engine names them.
std::vector<std::string> FilesIn(const char* folder) {
  std::vector<std::string> names;
  auto root = AssetFolder() / folder;
  if (!std::filesystem::exists(root)) return names;
  for (auto& entry : std::filesystem::recursive_directory_iterator(root)) {
    if (entry.path().extension() != ".xml") continue;
    names.push_back(entry.path().lexically_relative(root).replace_extension().generic_string());
  }
  return names;
}

// Fonts are looked for only when a label is drawn.
void FindFonts(const Object& root) {
  for (auto* label : root.FindAllInChildren<Label>(true)) Font::Named(label->FontName());
}

// Whatever is misspelt or missing in them is reported with its file and line.
TEST(AssetsTest, EveryFileNamesOnlyWhatThereIs) {
  Application application;
  Tessivar::Compose();
  LogCapture log;
  for (auto& name : FilesIn("scenes")) {
    auto roots = TemplateBuilder::BuildScene("scenes/" + name);
    EXPECT_FALSE(roots.empty()) << name;
    for (auto& root : roots) FindFonts(*root);
  }
  for (auto& name : FilesIn("templates")) {
    auto root = TemplateBuilder::Build("templates/" + name);
    EXPECT_TRUE(root) << name;
    if (root) FindFonts(*root);
  }
  for (auto& name : FilesIn("data")) EXPECT_TRUE(DataAsset::Load<DataAsset>(name)) << name;

  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
