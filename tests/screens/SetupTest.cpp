/*
 * Drives the setup screen of a local game from the main menu, through taps and keys, up to the
 * table where the chosen players sit. SetupTest holds the application and the gestures that the
 * tests share; they end with enough steps for the screen to follow, and Names reads back what the
 * four slots show. The tests cover choosing and naming players, the signed-in account on the first
 * seat, saved games that are resumed, deleted or damaged, and the layout of the slots.
 */
#include <gtest/gtest.h>

#include "analytics/SignedInAccount.h"
#include "app/Compose.h"
#include "engine/platform/Files.h"
#include "foundation/SavedGamesManager.h"
#include "screens/menu/MainScreenCanvas.h"
#include "screens/setup/LocalGameSetupCanvas.h"
#include "screens/table/GameScreen.h"
#include "tests/support/AppDriver.h"
#include "tests/support/GameSetup.h"
#include "tests/support/LogCapture.h"
#include "tests/support/PendingUserSearch.h"

using namespace Tessivar;

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

struct SetupTest : testing::Test {
  // Constructed before the driver, so that errors during the start are caught too.
  LogCapture log;
  AppDriver driver{{.scene = "MainScreen", .step = 0.05f, .compose = Compose}};

  SetupTest() { driver.Step(20); }
  // The account is shared by the whole process and would otherwise still be signed in for the next
  // test.
  ~SetupTest() override { SignedInAccount::Current().SignOut(); }

  void Open() {
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::LocalGameSetup);
    driver.Step(30);
  }
  void GoBack() {
    driver.Press("Escape");
    driver.Step(40);
  }
  void Choose(const char* seat, const char* who) {
    driver.Tap(std::string(seat) + "/change");
    driver.Step(20);
    driver.Tap(std::string("AvatarSelector/") + who);
    driver.Tap("AvatarSelector/ok");
    driver.Step(20);
  }
  void Rename(const char* seat, const char* name) {
    driver.Tap(std::string(seat) + "/name");
    // The old name is still in the field, so it is selected and deleted before the new one is
    // typed.
    driver.Press("Control+A");
    driver.Press("Delete");
    driver.Type(name);
    driver.Press("Enter");
    driver.Step(2);
  }
  // What the four slots show.
  std::string Names() {
    std::string names;
    for (std::string seat : {"seat0/", "seat1/", "seat2/", "seat3/"}) {
      // A slot with a pencil can be renamed and shows its text in "name"; the others show it in
      // "fixedName".
      names += AppDriver::TextOf(driver.Get(seat + (driver.IsThere(seat + "pencil") ? "name" : "fixedName"))) + ", ";
    }
    return names;
  }
  RulesEngine::GameController& Game() { return *GameScreen::FindGameScreen()->GameController(); }
  bool WaitForTable() {
    return driver.WaitUntil([] {
      auto* table = GameScreen::FindGameScreen();
      // Both are needed before Game() may be called, since it dereferences the screen and its
      // controller.
      return table && table->GameController();
    });
  }
};

TEST_F(SetupTest, WhoWasChosenPlaysAndIsThereAgainTheNextTime) {
  Open();
  EXPECT_EQ(Names(), "Player 1, Bosun, Purser, Lookout, ");
  Choose("seat1", "human");
  Rename("seat1", "Ben");
  Rename("seat1", "  ");     // nobody is without a name
  Choose("seat1", "human");  // nothing new
  Choose("seat2", "tiger");
  Choose("seat3", "guest");
  GoBack();
  EXPECT_TRUE(driver.IsThere("play") && !driver.IsThere("LocalGameSetup"));
  Open();
  // The blank name was refused, so Ben is still there, and choosing "human" again did not reset
  // him. The screen was left and opened anew, so these names come from what was kept.
  EXPECT_EQ(Names(), "Player 1, Ben, Saffron, Secret guest, ");

  driver.Tap("main/play");
  ASSERT_TRUE(WaitForTable());
  // Two of the four are people, so they share the device.
  EXPECT_EQ(Game().GameMode(), GameMode::PassAndPlay);
  std::string players;
  for (auto& player : Game().PlayerGameDatas()) {
    players += player.playerDescriptor->Nickname() + " " + player.playerColor->Name() + ", ";
  }
  EXPECT_EQ(players, "Player 1 Blue, Ben Green, Saffron Yellow, Secret guest Purple, ");
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(SetupTest, TheFirstSeatBelongsToWhoeverIsSignedIn) {
  SignedInAccount::Current().SignIn(42, "anna");
  Open();
  // Six characters are "anna, " with the separator, which rules out a longer name that merely
  // begins like this.
  EXPECT_EQ(Names().substr(0, 6), "anna, ");
  SignedInAccount::Current().SignIn(43, "");
  driver.Step();
  EXPECT_EQ(Names().substr(0, 10), "Player 1, ");

  SignedInAccount::Current().SignOut();
  driver.Step();
  driver.Tap("seat0/name");  // and nothing is written
  SignedInAccount::Current().SignIn(42, "anna");
  driver.Step();
  // The account came while the field was open. Confirming a text that nobody changed must not
  // count as a name of his own, or "Player 1" would hide "anna" from now on.
  driver.Press("Enter");
  driver.Step(2);
  EXPECT_EQ(Names().substr(0, 6), "anna, ");

  SignedInAccount::Current().SignOut();
  Rename("seat0", "Captain");
  SignedInAccount::Current().SignIn(42, "anna");  // his account's record comes late
  SignedInAccount::Current().SignIn(42, "anna");  // and is looked at once more
  driver.Step();
  // A name that was typed is a different matter: it wins over the account, even when the sign-in
  // is announced twice.
  EXPECT_EQ(Names().substr(0, 9), "Captain, ");
  EXPECT_FALSE(driver.IsThere("seat0/portrait"));

  PendingUserSearch search;
  SignedInAccount::Current().SignIn(77, "ben");
  driver.Step();
  ASSERT_TRUE(search.IsAsked());
  EXPECT_FALSE(driver.IsThere("seat0/portrait"));
  SignedInAccount::Current().SignOut();
  driver.Step();
  auto captain = driver.Get<Engine::Image>("seat0/portrait").Sprite();
  // The answer comes after he has signed out. It belongs to an account that is no longer there and
  // must leave the picture alone.
  search.FindNobody();
  EXPECT_EQ(driver.Get<Engine::Image>("seat0/portrait").Sprite(), captain);
}

TEST_F(SetupTest, ALongNameStaysWhole) {
  const std::string name = "Bartholomew of the Seven Seas";
  SignedInAccount::Current().SignIn(42, name);
  Open();
  driver.Tap("seat0/name");
  driver.Type("!");  // there is no room for more
  driver.Press("Enter");
  driver.Step(2);
  driver.Tap("main/play");
  ASSERT_TRUE(WaitForTable());
  EXPECT_EQ(Game().PlayerGameDatas()[0].playerDescriptor->Nickname(), name);
  // The condition never holds, so this only lets time pass until the limit.
  driver.WaitUntil([] { return false; }, 1);
  driver.Tap("scoresShortcut");
  driver.Step(10);
  auto& letters = driver.Get<Engine::Label>("ScoringTable/row0/name").Layout().Glyphs();
  // Letters of a wrapped name would have different heights, so the first and the last are enough
  // to compare.
  EXPECT_EQ(letters.front().origin.y, letters.back().origin.y);  // on one line
}

TEST_F(SetupTest, AnUnfinishedGameIsResumedOrDeleted) {
  for (auto mode : {GameMode::PassAndPlay, GameMode::Solo}) {
    // The second seat decides the mode: two people make PassAndPlay, one person among computers
    // makes Solo.
    auto second = mode == GameMode::Solo ? PlayerType::Tiger : PlayerType::Human;
    auto game = std::make_shared<RulesEngine::GameController>();
    game->StartGame(GameBetween({PlayerType::Human, second, PlayerType::Tiger, PlayerType::Tiger}, 5));
    game->SaveGame();
  }
  Open();
  EXPECT_FALSE(driver.IsThere("slots"));
  driver.Tap("resume");
  ASSERT_TRUE(WaitForTable());
  // Solo was saved last, and it is the one that is resumed while both files exist.
  EXPECT_EQ(Game().GameMode(), GameMode::Solo);
  EXPECT_EQ(Game().GameSettings()->launchMethod, "resume");

  driver.Load("MainScreen");
  driver.Step(20);
  Open();
  driver.Tap("delete");
  driver.Step(2);
  EXPECT_TRUE(driver.IsThere("slots") && driver.IsThere("main/play"));
  // One tap has to delete the games of both modes, or the other would be offered next.
  EXPECT_FALSE(SavedGamesManager::CanLoadGame(GameMode::Solo) || SavedGamesManager::CanLoadGame(GameMode::PassAndPlay));
  EXPECT_EQ(log.Errors(), "");
}

// Files that make no sense, from the first byte to the first move.
std::vector<std::string> BrokenGames() {
  auto game = std::make_shared<RulesEngine::GameController>();
  game->StartGame(GameBetween({PlayerType::Human, PlayerType::Human, PlayerType::Human, PlayerType::Human}, 5));
  RunAll(*game);
  game->CurrentPlayer()->HandToPlay() = game->AllowedCombinations().back();
  game->PlaySelectedHand();
  // Both start as copies of a sound record with one move in it, and each is then spoiled in one
  // place.
  auto settingsMissing = game->Replay().Save(), otherDeal = settingsMissing;
  settingsMissing.clear_opaque_settings();
  TessivarProto::Settings settings;
  settings.ParseFromString(otherDeal.opaque_settings());
  // The moves were made with the cards of seed 5. With seed 6 the record can still be parsed but
  // no longer fits the deal.
  settings.set_seed(6);
  otherDeal.set_opaque_settings(settings.SerializeAsString());
  auto partUnreadable = otherDeal;
  partUnreadable.set_opaque_state("no moves");
  return {"no record", "", settingsMissing.SerializeAsString(), partUnreadable.SerializeAsString(),
          otherDeal.SerializeAsString()};
}

TEST_F(SetupTest, AGameThatCannotBeReadIsSetAside) {
  auto file = driver.Folder() / "PassAndPlay_SavedGame.dat";
  int count = 0;
  for (auto& bytes : BrokenGames()) {
    SCOPED_TRACE(count);
    ASSERT_FALSE(Engine::Files::Replace(file, bytes));
    Open();
    driver.Tap("resume");
    driver.Step(20);
    EXPECT_TRUE(driver.IsThere("Damaged game") && driver.IsThere("slots"));
    EXPECT_FALSE(std::filesystem::exists(file));
    // The bytes are kept under a numbered name, from ".broken-1" to ".broken-5", so a later file
    // never replaces an earlier one.
    EXPECT_EQ(Engine::Files::Read(file.string() + ".broken-" + std::to_string(++count)), bytes);
    // The log is not emptied between the rounds: exactly one error per file gives 1 after the
    // first and 5 after the last.
    EXPECT_EQ(log.Count("[Error]"), count) << log.Errors();
    driver.Tap("OK");
    driver.Step(20);
    GoBack();
  }
}

struct SlotsCase {
  Engine::Vec2 size;
  Engine::Vec2 first, last;  // where these slots are
  float scale;
};

TEST_F(SetupTest, SlotsGoFromOneColumnToTwo) {
  Open();
  auto& layout = driver.Get("slots");
  // In one column the scale is the width over 672. In two columns each gets half: 1075 / 2 =
  // 537.5, over 560, with centres 1075 / 4 = 268.75 from the middle. A width of 2000 gives the
  // same numbers as 1075, so the slots stop growing there.
  const SlotsCase cases[] = {{{690, 1000}, {0, 369.6f}, {0, -369.6f}, 690 / 672.0f},  // all that it needs
                             {{345, 1000}, {0, 185}, {0, -185}, 345 / 672.0f},        // no higher than it is wide
                             {{1075, 500}, {-268.75f, 149.7f}, {268.75f, -149.7f}, 537.5f / 560},
                             {{2000, 500}, {-268.75f, 149.7f}, {268.75f, -149.7f}, 537.5f / 560}};
  for (auto& test : cases) {
    SCOPED_TRACE(test.size.x);
    layout.Transform().SetSize(test.size);
    // Positions are only worked out by a layout, and no frame runs between the cases.
    driver.World().LayoutNow();
    auto& first = driver.Get("seat0").Transform();
    auto& last = driver.Get("seat3").Transform();
    EXPECT_NEAR(first.LocalScale().x, test.scale, 1e-3f);
    // A tolerance of 1 lets 185 stand for 184.8, half of the 369.6 above.
    EXPECT_NEAR(glm::distance(first.AnchoredPosition(), test.first), 0, 1) << first.AnchoredPosition().y;
    EXPECT_NEAR(glm::distance(last.AnchoredPosition(), test.last), 0, 1);
  }
}

}  // namespace
