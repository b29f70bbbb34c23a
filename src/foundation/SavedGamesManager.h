#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "foundation/GameMode.h"

namespace QuenlorNetProto {
class GameOnDisk;
}

namespace Tessivar {

// A local game in progress outlives the application as one file per game mode. Online games live on the game server.
class SavedGamesManager {
 public:
  using LoadCallback = std::function<void(const QuenlorNetProto::GameOnDisk*)>;
  using SaveCallback = std::function<void(bool saved)>;

  static std::string FileNameForGameMode(GameMode gameMode);
  static bool IsGameModeSupported(GameMode gameMode);
  static bool CanLoadGame(GameMode gameMode);

  // All of these are done, and the callback called, before they return. Without a game the callback gets none.
  static void LoadGame(GameMode gameMode, const LoadCallback& callback);
  static std::optional<std::string> GetSaveGame(GameMode gameMode);
  // A failed save leaves the last one in place.
  static void SaveGame(const QuenlorNetProto::GameOnDisk& game, GameMode gameMode, const SaveCallback& callback = {});
  // Where the file can't be removed, the game is forgotten until the application ends or another one is saved.
  static void DeleteSavedGameForGameMode(GameMode gameMode);
  // The same for one that can't be used, which is kept under another name.
  static void SetAsideSavedGameForGameMode(GameMode gameMode);

 private:
  static std::filesystem::path FilePathForGameMode(GameMode gameMode);
};

}  // namespace Tessivar
