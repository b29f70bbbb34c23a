#include <gtest/gtest.h>

#include "online/setup/OnlineGameSetupCanvas.h"
#include "screens/menu/MainScreenCanvas.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

constexpr int32_t kBen = 8;

struct OnlineSetupTest : testing::Test, SignedInApp {
  explicit OnlineSetupTest(Engine::Vec2 screen = {1280, 720}) : SignedInApp(screen) {
    Add({.id = kBen, .name = "Ben"});
  }

  void Open() {
    ASSERT_TRUE(SignIn());
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    ASSERT_TRUE(Sees("New game"));
    driver.Step(60);
  }
  bool Sees(const std::string& text) {
    return Await([&] { return driver.IsThere(text); });
  }
  OnlineGameSetupCanvas& Canvas() { return driver.Get<OnlineGameSetupCanvas>("OnlineGameSetup"); }
};

TEST_F(OnlineSetupTest, LeadsFromTheMainMenuToTheLobbyAndBack) {
  Open();
  EXPECT_FALSE(driver.IsThere("Watch games"));
  EXPECT_EQ(application.OstrelayManager()->LobbyWorkflow()->State(), LobbyWorkflow::LobbyState::InLobby);
  driver.Tap("New game");
  EXPECT_EQ(Canvas().OnlineGameSetupController(), OnlineGameSetupCanvas::ControllerType::NewGame);
  driver.Press("Escape");
  EXPECT_EQ(Canvas().OnlineGameSetupController(), OnlineGameSetupCanvas::ControllerType::Menu);

  server.CutLinks();
  EXPECT_TRUE(Sees("Finding the game server…"));
  EXPECT_TRUE(Sees("New game"));
  driver.Tap("back");
  EXPECT_TRUE(Sees("Rules book"));
  driver.Step(60);
  EXPECT_FALSE(driver.IsThere("OnlineGameSetup"));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
