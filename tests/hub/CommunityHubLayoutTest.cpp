/*
 * Runs the main screen and checks where the community hub puts its panel, tab bar and button, and
 * how much room it leaves the game. The fixture swaps the application's contents for its own, sets
 * the display mode and screen size, steps the app and reads back the anchors. The tests go from
 * fixed places for many screens to changes between them, then to tabs and the folding panel. A
 * layout needs a few steps to settle, so the driver is stepped before results are read.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/drawing/Image.h"
#include "foundation/CoreApplication.h"
#include "hub/AutoLayoutRectTransform.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/CommunityHubLayout.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;
using Mode = Preferences::DisplayMode;

namespace {

// A content that the tests can recognize by name, with a layout and background activity of their
// choosing. It counts how often it is really loaded.
struct TestContent : CommunityHubContent {
  std::string name;
  Layout layout;
  ActivityType activity = ActivityType::Inactive;
  int loads = 0;

  explicit TestContent(std::string called, Layout place = Layout::Tab) : name(std::move(called)), layout(place) {}
  Layout DisplayedLayout() const override { return layout; }
  ActivityType BackgroundActivity() const override { return activity; }
  void LoadDisplayedContent(Mode) override {
    // Loading again is harmless while a root is there. A further load counts once the root has
    // been taken away, as happens after a change of display mode.
    if (_root) return;
    ++loads;
    _root = &Engine::Object::Create(name);
    _root->Add<Engine::Image>();
    _root->Transform().SetPivot({1, 1});
    _root->Transform().SetSizeDelta({200, 100});
  }
};

// Three significant digits hide rounding: the game's share beside a bar of 90 is 1190 / 1280 =
// 0.9297 and reads "0.93".
std::string Text(Engine::Vec2 point) { return fmt::format("{:.3g} {:.3g}", point.x, point.y); }

struct CommunityHubLayoutTest : testing::Test {
  LogCapture log;
  AppDriver driver{{.scene = "MainScreen", .compose = Compose}};
  // The references need the running application, so the driver has to be declared before them.
  CommunityHub& hub = *CoreApplication::Instance()->CommunityHub();
  CommunityHubLayout& layout = *hub.CommunityHubLayout();
  TestContent first{"First"}, second{"Second"}, banner{"Banner", CommunityHubContent::Layout::Header};

  CommunityHubLayoutTest() {
    layout.SetTabBarAlignment(static_cast<TabBar::TabAlignment>(TabBar::Right | TabBar::Bottom));
    // These limits decide for which shapes of screen the panel finds room beside the game. The
    // expected places in the table below hold for these values.
    layout.regularAspectRatioLimitVertical = 0.75f;
    layout.compactAspectRatioLimitHorizontal = 1.25f;
    layout.compactAspectRatioLimitVertical = 0.8f;
    // Drops what the composed application has put into the hub, so that the number of tabs is up
    // to the test.
    hub.RemoveAllContent();
  }
  ~CommunityHubLayoutTest() override {
    // The hub refers to contents that are members here and are destroyed before the driver. They
    // must be taken out while they still exist.
    CoreApplication::Instance()->CommunityHub()->RemoveAllContent();
    EXPECT_EQ(log.Errors(), "");
  }

  void Show(Mode mode, Engine::Vec2 screen) {
    driver.SetScreen(screen);
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(mode);
    driver.Step(3);
  }
  // What the game has, where the panel is, and what else can be seen.
  std::string Places() {
    auto text = "game " + Text(hub.LayoutSafeAreaAnchorMin()) + " to " + Text(hub.LayoutSafeAreaAnchorMax());
    // Without contents there is no panel, and its part of the text is left out.
    if (auto* panel = first.DisplayedContent()) {
      text += ", panel " + Text(panel->AnchorMin()) + " to " + Text(panel->AnchorMax());
      // OffsetMax is negative where the panel stops short of its anchor. Turned round, a panel
      // that ends 90 below the top reads "less 0 90".
      text += " less " + Text(Engine::Vec2(0) - panel->OffsetMax());
    }
    if (driver.IsThere("TabBar/lying")) text += ", tabs lie";
    if (driver.IsThere("TabBar/standing")) text += ", tabs stand";
    if (driver.IsThere("ExpandCollapse")) text += ", button";
    return text;
  }
};

// The tab bar is 90 thick; the screen's longer side measures 1280.
TEST_F(CommunityHubLayoutTest, FindsThePlaceForEveryScreen) {
  enum Tabs { None, One, Two };
  // isCollapsed is what the test asks for, not what must come of it: a panel beside the game stays
  // where it is.
  struct Case {
    Mode mode;
    Engine::Vec2 screen;
    Tabs tabs;
    bool isCollapsed;
    const char* places;
  };
  // Take 1280 by 720 in regular mode: the panel gets the right quarter, 0.75 to 1, and the game
  // the rest. At 1024 by 768 it lies over the game instead, and folded up it moves out by its own
  // width, to 1 to 1.25. In small mode the panel fills the screen, and the bar's 90 of 1280 leave
  // the game 0.93. A single tab has no bar in regular mode but has one in small mode.
  const Case cases[] = {
      {Mode::Regular, {1280, 720}, None, false, "game 0 0 to 1 1"},
      {Mode::Regular, {1280, 720}, One, false, "game 0 0 to 0.75 1, panel 0.75 0 to 1 1 less 0 0"},
      {Mode::Regular, {1280, 720}, Two, false, "game 0 0 to 0.75 1, panel 0.75 0 to 1 1 less 0 90, tabs lie"},
      {Mode::Regular, {1280, 720}, Two, true, "game 0 0 to 0.75 1, panel 0.75 0 to 1 1 less 0 90, tabs lie"},
      {Mode::Big, {1450, 1000}, Two, true, "game 0 0 to 0.75 1, panel 0.75 0 to 1 1 less 0 90, tabs lie"},
      {Mode::Regular, {1024, 768}, Two, true, "game 0 0 to 1 1, panel 1 0 to 1.25 1 less 0 0, button"},
      {Mode::Big, {1024, 768}, Two, false, "game 0 0 to 1 1, panel 0.75 0 to 1 1 less 0 90, tabs lie, button"},
      {Mode::Regular, {800, 1000}, Two, true, "game 0 0 to 1 1, panel 0 1 to 1 1.25 less 0 0, button"},
      {Mode::Regular, {800, 1000}, Two, false, "game 0 0 to 1 1, panel 0 0.75 to 1 1 less 90 0, tabs stand, button"},
      {Mode::Regular, {768, 1024}, Two, false, "game 0 0 to 1 0.75, panel 0 0.75 to 1 1 less 90 0, tabs stand"},
      {Mode::Small, {1280, 720}, One, true, "game 0 0 to 0.93 1, panel 1 0 to 2 1 less 0 0, tabs stand"},
      {Mode::Small, {1280, 720}, One, false, "game 0 0 to 0.93 1, panel 0 0 to 1 1 less 90 0, tabs stand"},
      {Mode::Small, {720, 1280}, Two, true, "game 0 0 to 1 0.93, panel 0 1 to 1 2 less 0 0, tabs lie"},
      {Mode::Small, {720, 1280}, Two, false, "game 0 0 to 1 0.93, panel 0 0 to 1 1 less 0 90, tabs lie"},
      {Mode::Small, {1024, 768}, Two, true, "game 0 0 to 1 1, panel 1 0 to 2 1 less 0 0, button"},
      {Mode::Small, {1024, 768}, Two, false, "game 0 0 to 1 1, panel 0 0 to 1 1 less 90 0, tabs stand"},
  };
  for (auto& test : cases) {
    SCOPED_TRACE(fmt::format("{} {} tabs {} {}", Engine::NameOf(test.mode), Text(test.screen), int(test.tabs),
                             test.isCollapsed ? "collapsed" : "expanded"));
    hub.RemoveAllContent();
    if (test.tabs >= One) hub.AddContent(first);
    if (test.tabs >= Two) hub.AddContent(second);
    Show(test.mode, test.screen);
    // Comes after Show because a change of screen can fold the panel up by itself, which would
    // undo an earlier choice.
    layout.SetIsCollapsed(test.isCollapsed);
    driver.Step(2);
    EXPECT_EQ(Places(), test.places);
  }
}

TEST_F(CommunityHubLayoutTest, APanelThatWasBesideTheGameNeverComesToLieOverIt) {
  hub.AddContent(first);
  hub.AddContent(second);
  // On both of these screens the panel is beside the game. Going from either to 1024 by 768, where
  // it would cover the game, must fold it up, and the way back must open it again.
  for (Engine::Vec2 screen : {Engine::Vec2{1280, 720}, {768, 1024}}) {
    Show(Mode::Regular, screen);
    EXPECT_FALSE(layout.IsCollapsed());
    Show(Mode::Regular, {1024, 768});
    EXPECT_TRUE(layout.IsCollapsed());
  }
  auto& game = Engine::Object::Create("Game").Add<AutoLayoutRectTransform>().Transform();
  Show(Mode::Regular, {1280, 720});
  EXPECT_EQ(Text(game.AnchorMax()), "0.75 1");
  CoreApplication::Instance()->CommunityHubLauncher()->StopCommunityHub();
  driver.Step();
  EXPECT_EQ(Text(game.AnchorMax()), "1 1");
  // Stopping gave the game the whole screen. The hub is launched again so that the test ends with
  // it running, as it began.
  CoreApplication::Instance()->CommunityHubLauncher()->LaunchCommunityHub();
}

TEST_F(CommunityHubLayoutTest, TabsBringTheirContentToTheFront) {
  // An active content stays visible behind the other one, whereas an inactive one disappears.
  second.activity = CommunityHubContent::ActivityType::Active;
  hub.AddContent(first);
  hub.AddContent(second);
  Show(Mode::Regular, {1280, 720});
  // For the first content it is enough to see whether it is there, since it vanishes when it goes
  // behind. The second stays either way and the layout has to be asked. If both were in front the
  // answer would be "firstsecond".
  auto front = [&] {
    return std::string(driver.IsThere("First") ? "first" : "") + (layout.IsInFront(second) ? "second" : "");
  };
  EXPECT_EQ(front(), "first");
  EXPECT_TRUE(driver.IsThere("Second"));  // it goes on behind
  driver.Tap(Engine::Vec2(1160, 48));     // the first tab is at the right end
  driver.Step(2);
  EXPECT_EQ(front(), "second");
  layout.SelectTabContent(first);
  driver.Step(2);
  EXPECT_EQ(front(), "first");
  // Choosing a content in code has to move the tab along with it.
  EXPECT_TRUE(driver.Get<Tab>("TabBar/Tab").IsOn());

  hub.RemoveContent(first);
  driver.Step(2);
  EXPECT_EQ(front(), "second");
  EXPECT_EQ(first.Root(), nullptr);
  CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(Mode::Big);
  driver.Step(2);
  EXPECT_EQ(second.loads, 2);  // with the templates of its mode
}

TEST_F(CommunityHubLayoutTest, FoldsUpAndOpensWhereItLiesOverTheGame) {
  struct Case {
    Mode mode;
    Engine::Vec2 screen, fold, tab;  // what to press
  };
  hub.AddContent(first);
  hub.AddContent(second);
  for (auto& test : {Case{Mode::Regular, {1280, 960}, {1230, 48}, {910, 48}},
                     {Mode::Small, {1280, 720}, {1230, 670}, {1230, 600}},
                     {Mode::Small, {720, 1280}, {670, 48}, {600, 48}}}) {
    SCOPED_TRACE(Text(test.screen));
    Show(test.mode, test.screen);
    layout.SetIsCollapsed(true);
    driver.Step(2);
    // The place outside the screen, kept to show that the panel returns to exactly this spot.
    auto outside = first.DisplayedContent()->AnchorMin();
    driver.Tap(test.fold);
    EXPECT_FALSE(layout.IsCollapsed());
    driver.Step(1);
    // One step into the movement, the panel must be neither outside nor fully open, or it would
    // have jumped.
    auto moving = first.DisplayedContent()->AnchorMin();
    // The condition is never met, so this waits the full time and lets the movement end.
    driver.WaitUntil([] { return false; }, 1.5f);
    auto open = first.DisplayedContent()->AnchorMin();
    EXPECT_NE(moving, outside);
    EXPECT_NE(moving, open);
    // In small mode the same button opens and closes. In regular mode it is the tab that folds the
    // panel up.
    driver.Tap(test.mode == Mode::Small ? test.fold : test.tab);
    driver.WaitUntil([] { return false; }, 1.5f);
    EXPECT_TRUE(layout.IsCollapsed());
    EXPECT_EQ(first.DisplayedContent()->AnchorMin(), outside);
    if (test.mode != Mode::Small) continue;
    // The bar stays on the screen in small mode, so a tab can be pressed while the panel is folded
    // up, and that opens it.
    driver.Tap(test.tab);
    EXPECT_FALSE(layout.IsCollapsed());
  }
}

}  // namespace
