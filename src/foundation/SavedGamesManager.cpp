#include "foundation/SavedGamesManager.h"

#include "GameOnDisk.pb.h"
#include "engine/platform/Files.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

using Engine::Files::Path;

namespace {

constexpr auto kModuleName = "SavedGamesManager";

}  // namespace

std::string SavedGamesManager::FileNameForGameMode(GameMode gameMode) {
  std::string name = Engine::NameOf(gameMode);
  return (Engine::EnumFromName<GameMode>(name) ? name : "") + "_SavedGame.dat";
}

Path SavedGamesManager::FilePathForGameMode(GameMode gameMode) {
  return Engine::Files::PersistentFolder() / FileNameForGameMode(gameMode);
}

bool SavedGamesManager::IsGameModeSupported(GameMode gameMode) {
  return gameMode >= GameMode::Solo && gameMode <= GameMode::AroundMe;
}

bool SavedGamesManager::CanLoadGame(GameMode gameMode) {
  std::error_code error;
  return IsGameModeSupported(gameMode) && std::filesystem::exists(FilePathForGameMode(gameMode), error);
}

void SavedGamesManager::LoadGame(GameMode gameMode, const LoadCallback& callback) {
  QuenlorNetProto::GameOnDisk game;
  auto bytes = GetSaveGame(gameMode);
  bool isLoaded = bytes && game.ParseFromString(*bytes);
  if (bytes && !isLoaded) {
    QlorLogger::Error(kModuleName, [&] { return "Not a saved game: " + FilePathForGameMode(gameMode).string(); });
  }
  if (callback) callback(isLoaded ? &game : nullptr);
}

std::optional<std::string> SavedGamesManager::GetSaveGame(GameMode gameMode) {
  if (!CanLoadGame(gameMode)) return std::nullopt;
  auto bytes = Engine::Files::Read(FilePathForGameMode(gameMode));
  if (!bytes) {
    QlorLogger::Error(kModuleName, [&] { return "Can't read " + FilePathForGameMode(gameMode).string(); });
  }
  return bytes;
}

void SavedGamesManager::SaveGame(const QuenlorNetProto::GameOnDisk& game, GameMode gameMode,
                                 const SaveCallback& callback) {
  bool isSaved = false;
  if (IsGameModeSupported(gameMode)) {
    Path path = FilePathForGameMode(gameMode);
    QlorLogger::Trace(kModuleName, [&] { return "SaveGame: path:" + path.string(); });
    isSaved = !Engine::Files::Replace(path, game.SerializeAsString());
  }
  if (callback) callback(isSaved);
}

void SavedGamesManager::DeleteSavedGameForGameMode(GameMode gameMode) {
  std::error_code error;
  std::filesystem::remove(FilePathForGameMode(gameMode), error);
}

void SavedGamesManager::SetAsideSavedGameForGameMode(GameMode gameMode) {
  Engine::Files::SetAside(FilePathForGameMode(gameMode));
}

}  // namespace Tessivar
