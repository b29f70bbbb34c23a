#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

#include "engine/drawing/Sprite.h"

namespace Engine {

// All pictures of the game by name: "button", "icons/back". They lie on pages that the art packer makes at build time;
// a page is read when something on it is first drawn. Safe on any thread.
class SpriteLibrary {
 public:
  explicit SpriteLibrary(const std::filesystem::path& folder);

  // The game's own: the folder "art" beside the program, or the one that GAME_ART names.
  static SpriteLibrary& Shared();

  bool IsEmpty() const { return _sprites.empty(); }
  const Sprite* Find(std::string_view name) const;
  // A picture that nobody can overlook stands in for a missing one; its name is logged once.
  const Sprite& Get(std::string_view name);

  static const Sprite& Placeholder();

 private:
  std::map<std::string, Sprite, std::less<>> _sprites;
  std::mutex _mutex;
  std::set<std::string, std::less<>> _missing;
};

}  // namespace Engine
