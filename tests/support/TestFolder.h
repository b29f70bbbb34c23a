/*
 * Gives a test a fresh temporary directory as the engine's persistent folder, and on destruction
 * unsets that folder and deletes the directory with its contents.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/platform/Files.h"

// An empty persistent folder of its own for a test, gone with it.
struct TestFolder {
  std::filesystem::path path;

  TestFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "tessivar-XXXXXX").string();
    // mkdtemp replaces the X's in the buffer itself, so the name must be a modifiable string.
    path = mkdtemp(name.data());
    Engine::Files::SetPersistentFolder(path);
  }
  ~TestFolder() {
    Engine::Files::SetPersistentFolder({});
    // With an error code a failed removal is ignored instead of throwing out of the destructor.
    std::error_code error;
    std::filesystem::remove_all(path, error);
  }

  std::filesystem::path Write(const std::string& name, const std::string& bytes) const {
    // The name may contain subfolders, which are created as needed.
    std::filesystem::create_directories((path / name).parent_path());
    std::ofstream(path / name, std::ios::binary) << bytes;
    return path / name;
  }
};
