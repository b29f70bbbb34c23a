/*
 * Checks that saved games survive on disk, one file for each mode that can be saved, and that
 * failures keep what was there. The fixture gives each test its own log and folder, and Save and
 * Load turn the manager's callbacks into return values. The later tests cause real failures
 * through a file size limit and a folder without write permission, and undo both before they go
 * on.
 */
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <sys/resource.h>

#include <csignal>

#include "GameOnDisk.pb.h"
#include "foundation/SavedGamesManager.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;
using QuenlorNetProto::GameOnDisk;

namespace {

struct SavedGamesTest : testing::Test {
  LogCapture log;
  TestFolder folder;

  static bool Save(int64_t id, GameMode mode) {
    GameOnDisk game;
    game.set_game_id(id);
    // A zero byte and a byte that is not UTF-8 show that the state is kept as raw bytes.
    game.set_opaque_state(std::string("\0\xff", 2));
    bool saved = false;
    SavedGamesManager::SaveGame(game, mode, [&](bool result) { saved = result; });
    return saved;
  }
  // The loaded game's id, or -1.
  static int64_t Load(GameMode mode) {
    // Stays -2 if the callback is not called, which differs from -1 for a null game.
    int64_t id = -2;
    SavedGamesManager::LoadGame(mode, [&](auto* game) { id = game ? game->game_id() : -1; });
    return id;
  }
};

TEST_F(SavedGamesTest, KeepOneGameForEachModePlayedOnThisDevice) {
  EXPECT_TRUE(Save(1, GameMode::Solo));
  EXPECT_TRUE(Save(2, GameMode::Solo));
  EXPECT_FALSE(Save(3, GameMode::Online));
  EXPECT_EQ(Load(GameMode::Solo), 2);
  EXPECT_EQ(Load(GameMode::PassAndPlay), -1);
  // Even with a file in place, an online game cannot be loaded.
  folder.Write("Online_SavedGame.dat", "");
  EXPECT_FALSE(SavedGamesManager::CanLoadGame(GameMode::Online));
  EXPECT_EQ(SavedGamesManager::FileNameForGameMode(GameMode(9)), "_SavedGame.dat");
  SavedGamesManager::DeleteSavedGameForGameMode(GameMode::Solo);
  // Deleting a game that is already gone does no harm.
  SavedGamesManager::DeleteSavedGameForGameMode(GameMode::Solo);
  EXPECT_FALSE(SavedGamesManager::CanLoadGame(GameMode::Solo));
}

TEST_F(SavedGamesTest, ReportDamagedFilesAndLeaveThem) {
  auto file = folder.Write("AroundMe_SavedGame.dat", "\x1f\xff not a game");
  EXPECT_EQ(Load(GameMode::AroundMe), -1);
  EXPECT_EQ(log.Count("[Error][SavedGamesManager]"), 1);
  EXPECT_TRUE(std::filesystem::exists(file));
  folder.Write("AroundMe_SavedGame.dat", "");
  // No bytes at all are a valid protobuf message with default values, so the id is 0 and not -1.
  EXPECT_EQ(Load(GameMode::AroundMe), 0);
}

TEST_F(SavedGamesTest, KeepTheLastGameWhenSavingFails) {
  EXPECT_TRUE(Save(1, GameMode::Solo));
  // Writing beyond the limit raises this signal, which would end the process by default. When it
  // is ignored, the write fails with an error instead.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit old{};
  getrlimit(RLIMIT_FSIZE, &old);
  // Two bytes are too few for the game. The hard limit is kept so that the old soft limit can be
  // set again.
  rlimit full{2, old.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_FALSE(Save(2, GameMode::Solo));
  setrlimit(RLIMIT_FSIZE, &old);
  EXPECT_EQ(Load(GameMode::Solo), 1);
}

TEST_F(SavedGamesTest, AreGivenUpEvenWhereTheirFilesCannotBeRemoved) {
  using std::filesystem::perms;
  auto inAFolderForReading = [this](auto act) {
    std::filesystem::permissions(folder.path,
                                 perms::owner_read | perms::owner_exec | perms::others_read | perms::others_exec);
    // setfsuid returns the former id, which is needed to switch back. Without root the id stays as
    // it was.
    int user = setfsuid(geteuid() == 0 ? 65534 : geteuid());  // permissions mean nothing to root
    act(GameMode::Solo);
    // Must come before the permissions are restored, since the substitute user does not own the
    // folder.
    setfsuid(static_cast<uid_t>(user));
    std::filesystem::permissions(folder.path, perms::owner_all);
  };
  for (auto* giveUp :
       {&SavedGamesManager::SetAsideSavedGameForGameMode, &SavedGamesManager::DeleteSavedGameForGameMode}) {
    EXPECT_TRUE(Save(1, GameMode::Solo));
    inAFolderForReading(giveUp);
    // The file could not be removed, yet the game must count as gone. A later save makes the mode
    // loadable again.
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Solo_SavedGame.dat"));
    EXPECT_FALSE(SavedGamesManager::CanLoadGame(GameMode::Solo));
    EXPECT_TRUE(Save(2, GameMode::Solo));
    EXPECT_EQ(Load(GameMode::Solo), 2);
  }
}

}  // namespace
