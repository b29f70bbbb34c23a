#pragma once

#include <filesystem>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>

namespace Engine {

// Where everything edited lies: the folder "assets" above the program, or the one that GAME_ASSETS names.
const std::filesystem::path& AssetFolder();
void SetAssetFolder(std::filesystem::path folder);

// A data file, read as a tree. Errors name its path and line.
class DataFile {
 public:
  // `path` is relative to the asset folder and without its ending: "templates/seat". Files are read once, on any
  // thread. None, with one error logged, when there is no such file or it is broken.
  static std::shared_ptr<const DataFile> Load(const std::string& path);
  static std::shared_ptr<const DataFile> Parse(std::string path, std::string text);
  static void ForgetAll();
  // How often the present thread asked for a file and got none.
  static int FailedLoads();

  const std::string& Path() const { return _path; }
  pugi::xml_node Root() const { return _document.document_element(); }
  void Error(pugi::xml_node at, const std::string& message) const;

 private:
  int LineOf(ptrdiff_t offset) const;

  std::string _path;
  std::string _text;
  pugi::xml_document _document;
};

}  // namespace Engine
