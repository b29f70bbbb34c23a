/*
 * Runs the application through an AppDriver and checks the splash, the main menu, its back key,
 * the alerts and the panel beside the screens. Most tests start from a fixture that opens the main
 * scene and lets it settle. They then follow one rhythm: send input or change a setting, step some
 * frames so that animations can finish, and look at which objects exist. Preferences, the
 * signed-in account and the panel are reached through application-wide instances, so what a loop
 * changes there carries over into its next round.
 */
#include <gtest/gtest.h>

#include "analytics/SignedInAccount.h"
#include "app/Compose.h"
#include "engine/input/EventSystem.h"
#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/CommunityHubLayout.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/menu/MainScreenCanvas.h"
#include "screens/menu/MenuScreen.h"
#include "screens/menu/TutorialGame.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

// A frame lasts 0.05 seconds here, so Step(20) is one second and Step(40) is two. A different step
// would change the meaning of the frame counts in these tests.
AppDriver::Setup Open(const char* scene) { return {.scene = scene, .step = 0.05f, .compose = Compose}; }

struct MenuTest : testing::Test {
  // Declared before the driver, so it is built first and destroyed last and can catch what the
  // application logs while it starts. The reference to the menu must come after the driver it is
  // taken from.
  LogCapture log;
  AppDriver driver{Open("MainScreen")};
  MainScreenCanvas& menu = driver.Get<MainScreenCanvas>("Menu");

  MenuTest() { driver.Step(20); }
};

TEST(SplashTest, EndsInTheMenuWatchedOrSkipped) {
  struct Case {
    const char* name;
    // Watching the splash may take four seconds. A key, pad button or finger has to end it within
    // 0.3 seconds, which is six frames.
    float atMost;  // seconds
    std::function<void(AppDriver&)> skip;
  };
  const Case cases[] = {{"watched", 4, [](AppDriver&) {}},
                        {"back", 0.3f, [](AppDriver& driver) { driver.Press("Escape"); }},
                        {"key", 0.3f, [](AppDriver& driver) { driver.Press("Enter"); }},
                        {"pad", 0.3f, [](AppDriver& driver) { driver.PressPad("a"); }},
                        {"pad, back", 0.3f, [](AppDriver& driver) { driver.PressPad("b"); }},
                        {"finger", 0.3f, [](AppDriver& driver) { driver.Tap(Engine::Vec2(300, 300)); }}};
  for (auto& test : cases) {
    SCOPED_TRACE(test.name);
    LogCapture log;
    AppDriver driver(Open(kFirstScene));
    // Eight frames are 0.4 seconds: the splash must still be up then, or the skipping below would
    // prove nothing.
    driver.Step(8);
    EXPECT_FALSE(driver.IsThere("MainScreen"));
    test.skip(driver);
    // Both halves count: the menu has to be there and the splash has to be gone, since the two may
    // overlap for a while.
    EXPECT_TRUE(
        driver.WaitUntil([&] { return driver.IsThere("MainScreen") && !driver.IsThere("Splash"); }, test.atMost));
    // A condition that is never true turns WaitUntil() into a plain wait, here of 0.25 seconds or
    // five frames.
    driver.WaitUntil([] { return false; }, 0.25f);
    driver.Tap("play");  // the planks hang still
    EXPECT_TRUE(driver.WaitUntil([&] { return driver.IsThere("tutorial"); }, 1));
    EXPECT_EQ(log.Errors(), "");
  }
}

TEST_F(MenuTest, AnActionWithoutAScreenLeavesTheMenuAlone) {
  // An action that has no screen is reported in the log by its name. The menu has to stay usable,
  // so "play" is tapped afterwards.
  menu.PerformNavigationAction(NavigationAction::AroundMeGameSetup);
  driver.Step(20);
  EXPECT_TRUE(log.Has("[Error][MainScreenCanvas] Unhandled action \"AroundMeGameSetup\""));
  driver.Tap("play");
}

TEST_F(MenuTest, BackClosesThePlayMenuAndThenAsksBeforeItQuits) {
  driver.Tap("play");
  driver.Step(20);
  EXPECT_FALSE(driver.IsThere("Main/play"));
  driver.Press("Escape");
  driver.Step(20);
  // The first Escape only goes back from the play menu to the main one, without asking anything.
  // The second one, pressed there, brings the question whose "Quit" ends the application.
  EXPECT_TRUE(driver.IsThere("Main/play") && !driver.IsThere("tutorial") && !driver.IsThere("Alert"));
  driver.Press("Escape");
  driver.Step(20);
  driver.Tap("Quit");
  driver.Step(20);
  EXPECT_TRUE(driver.World().IsQuitting());
}

TEST_F(MenuTest, OfTwoFingersThatLetGoTogetherTheFirstOneCounts) {
  // What is there then.
  auto letGoOf = [&](const char* first, const char* second) {
    // Both fingers go down in one frame and come up together in a later one, so only the order of
    // the events tells them apart. The result is the names of the screens found afterwards, each
    // followed by a space, such as "Leaderboards ". Two names would mean that both buttons had
    // worked.
    std::vector<Engine::InputEvent> began, ended;
    for (auto* button : {first, second}) {
      auto middle = driver.PixelsOf(driver.Get(button)).Center();
      int finger = static_cast<int>(began.size());
      // Touches count y from the top of the screen, PixelsOf() from the bottom. On a screen 720
      // high, a button centred at 100 is touched at 620.
      began.push_back(Engine::TouchBegan{finger, {middle.x, driver.World().Screen().size.y - middle.y}});
      ended.push_back(Engine::TouchEnded{finger});
    }
    for (auto& event : began) driver.Input().Push(event);
    // The touches need a frame of their own before they end, so that the buttons are pressed when
    // the fingers let go.
    driver.Step();
    for (auto& event : ended) driver.Input().Push(event);
    driver.Step(40);
    std::string screens;
    for (auto* there : driver.World().FindAll<MainScreenCanvas>()) screens += there->Owner().Name() + " ";
    for (auto* there : driver.World().FindAll<MenuScreen>()) screens += there->Owner().Name() + " ";
    return screens;
  };
  auto goBack = [&] {
    driver.Press("Escape");
    driver.Step(40);
  };
  EXPECT_EQ(letGoOf("Menu/leaderboards", "Menu/achievements"), "Leaderboards ");
  goBack();
  menu.OnPlayLocalClicked();
  driver.Step(40);
  EXPECT_EQ(letGoOf("LocalGameSetup/leaderboards", "LocalGameSetup/back"), "Leaderboards ");
  goBack();
  // The same two buttons as before in the other order: now the way back wins and the leaderboards
  // stay closed.
  EXPECT_EQ(letGoOf("LocalGameSetup/back", "LocalGameSetup/leaderboards"), "Menu ");
}

TEST_F(MenuTest, TheTutorialSeatsTheUserAmongItsPlayers) {
  struct Case {
    std::optional<int32_t> account;
    const char *loginName, *name;
    int32_t id;
  };
  // Without an account the user is "Player 1" with id 0. An account without a login name keeps
  // that nickname but brings its id, 42; with a login name it brings both.
  for (auto& test : {Case{{}, "", "Player 1", 0}, {42, "", "Player 1", 42}, {42, "anna", "anna", 42}}) {
    if (test.account) SignedInAccount::Current().SignIn(*test.account, test.loginName);
    auto settings = TutorialGameSettings();
    // Signing out at once keeps the account from reaching the next case. The settings already hold
    // what they took from it.
    SignedInAccount::Current().SignOut();
    auto& user = *settings->playerGameData[0].playerDescriptor;
    EXPECT_EQ(user.Nickname(), test.name);
    EXPECT_EQ(user.QuenlorId(), test.id);
  }
  // The user's preferred colour goes to the first player, and the other three get colours that
  // differ from it and from each other.
  TessivarApplicationDelegate::Instance()->applicationSettings->PlayerColor().SetValue(PlayerColor::ColorType::Yellow);
  std::string colors;
  auto tutorial = TutorialGameSettings();
  for (auto& player : tutorial->playerGameData) colors += player.playerColor->Name() + " ";
  EXPECT_EQ(colors, "Yellow Purple Blue Green ");
}

TEST_F(MenuTest, FailuresAreToldWithOneButtonThatOnlyClosesTheAlert) {
  QlorTester::ReportWarning("Test", "a warning shows nothing");
  driver.Step(5);
  EXPECT_FALSE(driver.IsThere("Alert"));
  QlorTester::ReportError("Test", "something is wrong", 7);
  driver.Step(20);
  // The alert's object is named after the source and the code of the error: "Test" and 7 make
  // "Test-7".
  EXPECT_TRUE(driver.IsThere("Test-7"));
  driver.Tap("OK");
  driver.Step(20);
  EXPECT_TRUE(driver.IsThere("MainScreen") && !driver.IsThere("Alert"));
}

TEST_F(MenuTest, TheRailHasTheSizeOfTheInterface) {
  using Mode = Preferences::DisplayMode;
  for (auto [mode, bar] : {std::pair{Mode::Small, "small"}, {Mode::Big, "big"}, {Mode::Regular, "regular"}}) {
    // No frame is stepped after this, so the rail must change within the call itself. For Small,
    // "rail/small" has to be there and the other two must not.
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(mode);
    for (auto* other : {"small", "regular", "big"}) {
      EXPECT_EQ(driver.IsThere(std::string("rail/") + other), std::string(bar) == other) << bar;
    }
  }
}

// The panel beside the screens may come up at any time.
TEST_F(MenuTest, APanelThatComesUpSignsTheUserInSilently) {
  constexpr auto kSilent = "Require Online Status: InternetConnectionWithPrivateScopeTokenOptionalStatus";
  auto& launcher = *CoreApplication::Instance()->CommunityHubLauncher();
  // Stopped first, so that the launch below is a fresh one. The message is counted as a
  // difference, because it may already be in the log from the start of the application.
  launcher.StopCommunityHub();
  int before = log.Count(kSilent);
  launcher.LaunchCommunityHub();
  EXPECT_EQ(log.Count(kSilent), before + 1);
}

// What lies over a screen, and how much of it that is.
struct PanelCase {
  Engine::Vec2 screen;
  Preferences::DisplayMode mode;
  // A panel that covers the screen also lies over it, but not the other way round: at 1024 x 768
  // it hides only a part, at 1280 x 720 it stands beside the screen.
  bool liesOverScreen, coversScreen;
};
constexpr PanelCase kPanels[] = {{{1280, 720}, Preferences::DisplayMode::Regular, false, false},
                                 {{1024, 768}, Preferences::DisplayMode::Regular, true, false},
                                 {{720, 1280}, Preferences::DisplayMode::Small, true, true}};
using Panel = TessivarApplicationDelegate::CommunityHubDisplayedContentType;

TEST_F(MenuTest, APanelOverTheScreenFoldsUpForTheNextOne) {
  auto& application = *TessivarApplicationDelegate::Instance();
  auto& layout = *CoreApplication::Instance()->CommunityHub()->CommunityHubLayout();
  for (auto& test : kPanels) {
    SCOPED_TRACE(test.screen.x);
    driver.SetScreen(test.screen);
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(test.mode);
    // Sets the contents as a mask of flags, gives the layout three frames and tells whether the
    // panel is folded up.
    auto show = [&](uint32_t contents) {
      application.SetCommunityHubDisplayedContent(contents);
      driver.Step(3);
      return layout.IsCollapsed();
    };
    EXPECT_EQ(show(Panel::QuickRules), test.liesOverScreen);
    // Unfolded by hand, the panel stays open when the same contents are set again. Only a change,
    // here the added GameLog flag, folds it up once more, and only where it lies over the screen.
    layout.SetIsCollapsed(false);
    EXPECT_FALSE(show(Panel::QuickRules));
    EXPECT_EQ(show(Panel::QuickRules | Panel::GameLog), test.liesOverScreen);
  }
}

TEST_F(MenuTest, BackBelongsToAPanelThatCoversTheScreen) {
  auto& application = *TessivarApplicationDelegate::Instance();
  auto& layout = *CoreApplication::Instance()->CommunityHub()->CommunityHubLayout();
  auto goBack = [&] {
    driver.Press("Escape");
    driver.Step(20);
  };
  for (auto& test : kPanels) {
    SCOPED_TRACE(test.screen.x);
    driver.SetScreen(test.screen);
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(test.mode);
    for (uint32_t content : {Panel::QuickRules, Panel::UserAccount}) {
      application.SetCommunityHubDisplayedContent(content);
      driver.Step(3);
      layout.SetIsCollapsed(false);
      driver.Step(20);
      // Where the panel covers the screen, the first Escape folds it up and no alert appears.
      // Elsewhere the key goes to the menu, which asks at once, and the panel stays open.
      goBack();
      EXPECT_EQ(driver.IsThere("Alert"), !test.coversScreen);
      EXPECT_EQ(layout.IsCollapsed(), test.coversScreen);
      EXPECT_EQ(driver.IsThere("LoginBanner"), test.coversScreen && content == Panel::UserAccount);
      // With the covering panel out of the way, a second Escape reaches the menu, so both paths
      // arrive at the alert.
      if (test.coversScreen) goBack();
      EXPECT_TRUE(driver.IsThere("Alert"));
      // Closes the alert again, since the next round expects to begin without one.
      goBack();
    }
  }
}

}  // namespace
