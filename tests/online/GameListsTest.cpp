#include <gmock/gmock.h>

#include "tests/support/OnlineScreens.h"

using namespace Tessivar;
using testing::ElementsAre;

namespace {

struct GameListsTest : OnlineScreens {
  OstrelayManager* ben = nullptr;

  // A table of Ben's.
  int64_t OpenTable(const std::string& name, const std::function<void(async::GameConfiguration&)>& change = {}) {
    auto table = OnlinePlayers::Table(4);
    table.set_name(name);
    table.set_rules_engine_version(1);
    if (change) change(table);
    int64_t id = 0;
    ben->LobbyWorkflow()->CreateGame([&](auto, auto* game) { id = game ? game->game_id() : -1; }, table, "");
    EXPECT_TRUE(Await([&] { return id != 0; }));
    return id;
  }
  void LetBenIn() {
    ben = &Connect(kBen);
    ASSERT_TRUE(EnterLobby(*ben));
  }
  void OpenLists(const std::string& action = "joinresume") {
    Open();
    Canvas().PerformNavigationAction(action, false);
  }
  // The names of the games that are shown.
  std::vector<std::string> Names() {
    std::vector<std::string> names;
    driver.Step(2);
    for (auto* cell : Canvas().Owner().FindAllInChildren<OnlineGameSetupJoinTableViewCell>()) {
      names.push_back(AppDriver::TextOf(*cell->Owner().FindChild("middle/words/name")));
    }
    return names;
  }
  bool Lists(const std::vector<std::string>& names) {
    return Await([&] { return Names() == names; });
  }
};

TEST_F(GameListsTest, OpenTablesAreNarrowedDownAndJoined) {
  LetBenIn();
  OpenTable("From the future", [](auto& table) { table.set_rules_engine_version(2); });
  OpenTable("Evening");
  OpenTable("Proud", [](auto& table) { table.set_rated(true); });
  OpenTable("Odd", [](auto& table) { table.set_data("written by a stranger"); });
  OpenLists();
  ASSERT_TRUE(Await([&] { return Names().size() == 4; }));
  OpenTable("Too good", [](auto& table) { table.set_min_karma(99); });
  EXPECT_TRUE(Lists({"Evening", "Proud", "Odd", "From the future"}));

  driver.Tap("ranking");
  EXPECT_THAT(Names(), ElementsAre("Proud"));
  driver.Tap("ranking");
  driver.Tap("ranking");
  driver.Tap("search");
  driver.Type("ven");
  EXPECT_THAT(Names(), ElementsAre("Evening"));
  driver.Type("ue");
  EXPECT_TRUE(driver.IsThere("No open game is like that."));
  driver.Press("Backspace");
  driver.Press("Backspace");

  EXPECT_FALSE(driver.IsThere("Join"));
  driver.Tap("Evening");
  EXPECT_TRUE(driver.IsThere("Join"));
  driver.Tap("Join");
  EXPECT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  EXPECT_EQ(CountOf("LobbyJoinGameRequest"), 1);
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
