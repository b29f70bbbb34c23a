#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

// Whole files, and the one folder where the game keeps what must outlive it.
namespace Engine::Files {

using Path = std::filesystem::path;

// Created on first use, in the user's data folder.
Path PersistentFolder();
// Uses another folder from now on; an empty path goes back to the user's. For tests and separate installations.
void SetPersistentFolder(Path folder);

// None when the file is missing or can't be read.
std::optional<std::string> Read(const Path& file);

enum class Access { Everybody, OwnerOnly };

// Puts a whole new file in place of the old one. Whatever happens, a reader finds one or the other complete.
[[nodiscard]] std::error_code Replace(const Path& file, std::string_view bytes, Access access = Access::Everybody);

// Deletes what the game was writing there when it was killed. To be called at the start.
void RemoveUnfinished(const Path& folder);

// Renames a file that can't be used, so that nothing is lost; gives its new name, or an empty path on failure.
Path SetAside(const Path& file);

}  // namespace Engine::Files
