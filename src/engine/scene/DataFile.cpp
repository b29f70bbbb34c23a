/*
 * Finds the asset folder, reads XML files from it and keeps them parsed, shared by all threads
 * under one mutex. Load goes from the cache to the disk to Parse and stores the outcome, failure
 * included, until ForgetAll. Each file keeps its text beside the parsed document, so that messages
 * can turn an offset into a line.
 */
#include "engine/scene/DataFile.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <map>
#include <mutex>
#include <sstream>

#include "engine/core/Log.h"

namespace Engine {

namespace {

// The environment goes first, then the folders upwards from the program: for /game/build/app with
// /game/assets/scenes present, /game/build is tried, then /game gives /game/assets. If the link
// can't be read, the path is empty and the loop doesn't run.
std::filesystem::path FindAssetFolder() {
  if (auto* named = std::getenv("GAME_ASSETS")) return named;
  std::error_code error;
  auto program = std::filesystem::read_symlink("/proc/self/exe", error);
  for (auto folder = program.parent_path(); folder != folder.root_path(); folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "assets" / "scenes", error)) return folder / "assets";
  }
  return "assets";
}

std::filesystem::path& Folder() {
  static std::filesystem::path folder = FindAssetFolder();
  return folder;
}

struct Cache {
  std::mutex mutex;
  std::map<std::string, std::shared_ptr<const DataFile>, std::less<>> files;
};

// Counted per thread, so loads on other threads don't disturb what a caller reads here.
thread_local int failedLoads = 0;

Cache& Files() {
  static Cache cache;
  return cache;
}

}  // namespace

const std::filesystem::path& AssetFolder() { return Folder(); }

void SetAssetFolder(std::filesystem::path folder) {
  Folder() = std::move(folder);
  DataFile::ForgetAll();
}

std::shared_ptr<const DataFile> DataFile::Load(const std::string& path) {
  {
    std::lock_guard lock(Files().mutex);
    if (auto known = Files().files.find(path); known != Files().files.end()) {
      // A null entry stands for a file that failed before. It counts as a failure again, but isn't
      // read or logged again.
      failedLoads += !known->second;
      return known->second;
    }
  }
  std::ifstream stream(AssetFolder() / (path + ".xml"), std::ios::binary);
  std::shared_ptr<const DataFile> file;
  if (stream) {
    std::ostringstream text;
    text << stream.rdbuf();
    file = Parse(path + ".xml", std::move(text).str());
  } else {
    Log::Error(path + ".xml: there is no such file among the assets");
  }
  failedLoads += !file;
  // The lock wasn't held while reading, so two threads may have parsed the same file. emplace
  // keeps the first result, and both return that one.
  std::lock_guard lock(Files().mutex);
  return Files().files.emplace(path, std::move(file)).first->second;
}

std::shared_ptr<const DataFile> DataFile::Parse(std::string path, std::string text) {
  auto file = std::make_shared<DataFile>();
  file->_path = std::move(path);
  file->_text = std::move(text);
  auto result = file->_document.load_buffer(file->_text.data(), file->_text.size());
  if (result) return file;
  Log::Error(file->_path + ":" + std::to_string(file->LineOf(result.offset)) + ": " + result.description());
  return nullptr;
}

int DataFile::FailedLoads() { return failedLoads; }

void DataFile::ForgetAll() {
  std::lock_guard lock(Files().mutex);
  Files().files.clear();
}

void DataFile::Error(pugi::xml_node at, const std::string& message) const {
  Log::Error(_path + ":" + std::to_string(LineOf(at.offset_debug())) + ": " + message);
}

int DataFile::LineOf(ptrdiff_t offset) const {
  auto end = _text.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(_text.size()));
  return 1 + static_cast<int>(std::count(_text.begin(), end, '\n'));
}

}  // namespace Engine
