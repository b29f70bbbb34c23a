/*
 * Keeps one file per game mode in the persistent folder and turns it into a GameOnDisk message and
 * back. Loading runs from CanLoadGame through GetSaveGame to the parser, so a mode outside the
 * supported range ends as "no game" before a file is read. A file that can't be removed or set
 * aside goes into a set of paths shared by the static methods, which hides it from CanLoadGame
 * until a save succeeds.
 */
#include "foundation/SavedGamesManager.h"

#include <set>

#include "GameOnDisk.pb.h"
#include "engine/platform/Files.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

using Engine::Files::Path;

namespace {

constexpr auto kModuleName = "SavedGamesManager";

// Games that are no more, though their files can't be removed: otherwise nothing but them could be played.
std::set<Path> forgotten;

void Forget(const Path& path) {
  forgotten.insert(path);
  QlorLogger::Error(kModuleName, [&] { return "Can't remove " + path.string(); });
}

}  // namespace

// A value whose name does not convert back to a GameMode gets the bare "_SavedGame.dat".
std::string SavedGamesManager::FileNameForGameMode(GameMode gameMode) {
  std::string name = Engine::NameOf(gameMode);
  return (Engine::EnumFromName<GameMode>(name) ? name : "") + "_SavedGame.dat";
}

Path SavedGamesManager::FilePathForGameMode(GameMode gameMode) {
  return Engine::Files::PersistentFolder() / FileNameForGameMode(gameMode);
}

// Relies on the order of the enum: a mode declared outside the span from Solo to AroundMe can be
// neither loaded nor saved.
bool SavedGamesManager::IsGameModeSupported(GameMode gameMode) {
  return gameMode >= GameMode::Solo && gameMode <= GameMode::AroundMe;
}

bool SavedGamesManager::CanLoadGame(GameMode gameMode) {
  if (!IsGameModeSupported(gameMode)) return false;
  std::error_code error;
  Path path = FilePathForGameMode(gameMode);
  return std::filesystem::exists(path, error) && !forgotten.contains(path);
}

// The callback gets a pointer to a local message, valid during the call alone: whoever needs the
// game longer must copy it.
void SavedGamesManager::LoadGame(GameMode gameMode, const LoadCallback& callback) {
  QuenlorNetProto::GameOnDisk game;
  auto bytes = GetSaveGame(gameMode);
  bool isLoaded = bytes && game.ParseFromString(*bytes);
  // Without bytes there was no game, or GetSaveGame has already logged why it can't be read.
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
    // Replace returns something that is false on success, hence the negation.
    isSaved = !Engine::Files::Replace(path, game.SerializeAsString());
    // Only a successful save makes the path loadable again: after a failed one the file still
    // holds the game that was to be gone.
    if (isSaved) forgotten.erase(path);
  }
  if (callback) callback(isSaved);
}

void SavedGamesManager::DeleteSavedGameForGameMode(GameMode gameMode) {
  std::error_code error;
  Path path = FilePathForGameMode(gameMode);
  std::filesystem::remove(path, error);
  // A file that does not exist sets no error in std::filesystem::remove, so deleting twice is
  // harmless.
  if (error) Forget(path);
}

void SavedGamesManager::SetAsideSavedGameForGameMode(GameMode gameMode) {
  Path path = FilePathForGameMode(gameMode);
  if (Engine::Files::SetAside(path).empty()) Forget(path);
}

}  // namespace Tessivar
