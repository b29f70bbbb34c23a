#include <gtest/gtest.h>

#include "engine/drawing/Canvas.h"
#include "engine/drawing/CanvasScaler.h"
#include "hub/players/PlayerOverlayManager.h"
#include "hub/players/PlayersListsContent.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

constexpr int32_t kBen = 8, kCleo = 9, kGabriel = 10, kAbba = 11;

struct PlayersListsTest : testing::Test, SignedInApp {
  PlayersListsContent content;

  PlayersListsTest() {
    Add({.id = kBen, .name = "Ben", .karma = 85, .rank = 3, .games = 12, .rankScore = 1234.9});
    Add({.id = kCleo, .name = "<b>Cleo"});
    Add({.id = kGabriel, .name = "Gabriel"});
    Add({.id = kAbba, .name = "ABBA"});
  }
  ~PlayersListsTest() override { content.DisposeDisplayedContent(); }

  // Where the panel has it.
  void Show() {
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    ASSERT_TRUE(content.Controller());
    auto& canvas = Engine::Object::Create("Panel");
    canvas.Add<Engine::Canvas>().SetOrder(100);
    content.DisplayedContent()->SetAnchors({0.75f, 0}, {1, 0.875f});
    content.Controller()->Owner().SetParent(&canvas, false);
    driver.Step(2);
  }
  bool Sees(const std::string& text) {
    return Await([&] { return driver.IsThere(text); });
  }
  bool SeesNo(const std::string& text) {
    return Await([&] { return !driver.IsThere(text); });
  }
  LinkWithPlayer LinkWith(int32_t id) {
    com::velmarch::Player player;
    player.set_w_w_w_id(id);
    return content.Controller()->GetLinkWithPlayer(player);
  }
};

TEST_F(PlayersListsTest, AFriendIsFoundByNameAddedAndSeenToComeAndGo) {
  auto& ben = Connect(kBen);
  ASSERT_TRUE(SignIn() && EnterLobby());
  Show();
  EXPECT_TRUE(Sees("No friends yet. Find players by name, or tap one in the lobby."));
  driver.Tap("tab#4");
  driver.Tap("field");
  driver.Type("Be");
  ASSERT_TRUE(Sees("Ben"));
  driver.Tap("Ben");
  ASSERT_TRUE(Sees("Add"));
  driver.Step(30);
  driver.Tap("Add");
  EXPECT_TRUE(Sees("Remove friend") && SeesNo("Ignore"));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::Buddy);
  driver.Tap("close");

  driver.Tap("tab#0");
  ASSERT_TRUE(Sees("1 player"));
  EXPECT_TRUE(Sees("presence/away") && Sees("1234") && Sees("12 games"));
  EnterLobby(ben);
  EXPECT_TRUE(Sees("presence/here"));
  ben.ServerConnection()->Disconnect(false);
  EXPECT_TRUE(Sees("presence/absent"));

  driver.Tap("Ben");
  driver.Step(30);
  driver.Tap("Remove friend");
  ASSERT_TRUE(Sees("Add"));
  driver.Tap("Ignore");
  EXPECT_TRUE(Sees("Stop ignoring"));
  EXPECT_EQ(LinkWith(kBen), LinkWithPlayer::Ignored);
  driver.Tap("tab#3");
  EXPECT_TRUE(Sees("1 player") && Sees("Ben"));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
