/*
 * Shows the rules chart and the game log next to a running table and checks that they follow its
 * game. The fixture owns the table, both contents and an object that stands in for the panel. A
 * test opens one content with Open(), then shows or plays a game and compares the content with the
 * state of the game controller.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Canvas.h"
#include "engine/drawing/CanvasGroup.h"
#include "screens/panel/GameLogContent.h"
#include "screens/panel/QuickRulesContent.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
using RulesEngine::Hand;

namespace {

// The table with the tabs beside it that show its game.
struct PanelTest : testing::Test {
  LogCapture log;
  TablePlayer table;
  AppDriver& driver = table.driver;
  QuickRulesContent rules;
  GameLogContent gameLog;
  Engine::Object& panel = Engine::Object::Create("Panel");

  PanelTest() {
    panel.Add<Engine::Canvas>().SetOrder(100);
    driver.Step(2);
  }
  ~PanelTest() override {
    // The destructor's body runs before the members are destroyed, so the contents let go of their
    // objects while the table's world still exists.
    rules.DisposeDisplayedContent();
    gameLog.DisposeDisplayedContent();
  }

  template <class Content>
  void Open(Content& content) {
    // The order matters: the displayed content and its controller are used only after loading. The
    // anchors give it the right quarter of the panel and 85 percent of its height.
    content.Start();
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    content.DisplayedContent()->SetAnchors({0.75f, 0.15f}, {1, 1});
    content.Controller()->Owner().SetParent(&panel, false);
    driver.Step(2);
  }
  RulesEngine::GameController& Game() { return *table.Screen().GameController(); }
  float AlphaOf(const char* entry) {
    return driver.Get(std::string("Panel/") + entry + "/face").Find<Engine::CanvasGroup>()->Alpha();
  }
  bool CanTap(const char* entry) { return driver.Get<Engine::Button>(std::string(entry) + "/face").IsInteractable(); }
};

TEST_F(PanelTest, TheChartShowsWhatOneCanPlayAndSelectsIt) {
  Open(rules);
  table.Show(SoloGame(7));
  // Waits up to a minute of game time for the moment when the user may act; until then there is
  // nothing to choose from.
  ASSERT_TRUE(driver.WaitUntil([&] { return table.CanPress("nextButton"); }, 60));
  struct {
    const char* entry;
    Hand::Combination combination;
  } entries[] = {{"one", Hand::Combination::Single},
                 {"pair", Hand::Combination::Pair},
                 {"three", Hand::Combination::ThreeOfAKind},
                 {"straight", Hand::Combination::Straight},
                 {"straightFlush", Hand::Combination::StraightFlush}};
  auto& allowed = Game().AllowedCombinations();
  for (auto& [entry, combination] : entries) {
    SCOPED_TRACE(entry);
    // The expectation comes from the game's own list of allowed combinations, so it holds whatever
    // cards were dealt. An entry that cannot be played is dimmed and cannot be tapped.
    bool isAllowed =
        std::any_of(allowed.begin(), allowed.end(), [&](auto& hand) { return hand.CombinationType() == combination; });
    EXPECT_EQ(CanTap(entry), isAllowed);
    EXPECT_EQ(AlphaOf(entry) == 1, isAllowed);
    if (!isAllowed) continue;
    driver.Tap(std::string(entry) + "/face");
    EXPECT_EQ(Game().CurrentPlayer()->HandToPlay().CombinationType(), combination);
    EXPECT_EQ(driver.Get<Engine::Button>(std::string(entry) + "/face").StateColors().normal, Engine::kWhite);
  }
  // What the others could play is their secret.
  driver.Tap("playButton");
  driver.Step(2);
  // After the user's move the entries are locked but not dimmed. Dimming would tell which
  // combinations the next player lacks.
  EXPECT_FALSE(CanTap("one"));
  EXPECT_EQ(AlphaOf("straightFlush"), 1);
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(PanelTest, TheChartTellsNothingWhileTheDeviceChangesHands) {
  auto game = std::make_shared<RulesEngine::GameController>();
  // With four humans on one device it has to be passed on, which brings up "HandOver". The chart
  // must then be as silent as during another player's turn.
  game->StartGame(GameBetween({PlayerType::Human, PlayerType::Human, PlayerType::Human, PlayerType::Human}, 5));
  Open(rules);
  table.Show(game);
  ASSERT_TRUE(driver.WaitUntil([&] { return driver.IsThere("HandOver"); }, 60)) << driver.Tree();
  EXPECT_FALSE(CanTap("one"));
  EXPECT_EQ(AlphaOf("straightFlush"), 1);
}

TEST_F(PanelTest, TheLogFollowsTheGame) {
  table.SetFast(true);
  Open(gameLog);
  auto& items = Game().GameLog();
  ASSERT_TRUE(table.PlayUntil([&] { return items.Size() == 20; }));
  driver.Step(2);
  // MaxIndex() equals the number of rows, 20, and is not the index of the last one, 19.
  EXPECT_EQ(driver.Get<TableView>("Panel/rows").MaxIndex(), 20);
  EXPECT_TRUE(driver.Get<TableView>("Panel/rows").IsCellVisibleAtIndex(0));
  // Stopping empties the list of rows, although the log was filled by a game that is still there.
  gameLog.Stop();
  driver.Step(2);
  EXPECT_EQ(driver.Get<TableView>("Panel/rows").MaxIndex(), 0);
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
