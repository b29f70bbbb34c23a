/*
 * Drives the composed app through its menus and its online forms at six screen shapes, and after
 * each tap measures where the usable controls lie. Both tests end in ExpectToFit, which reads the
 * live scene, so the driver has to step first until panels have moved and the layout has followed
 * the new screen.
 */
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/drawing/Mask.h"
#include "foundation/CoreApplication.h"
#include "tests/support/AppDriver.h"
#include "tests/support/OnlineScreens.h"
#include "ui/Focusable.h"

using namespace Tessivar;

namespace {

struct Shape {
  Engine::Vec2 screen;
  Preferences::DisplayMode mode;
};
// The widths all differ, so the width alone tells in a trace which shape failed.
constexpr Shape kShapes[] = {
    {{1280, 720}, Preferences::DisplayMode::Regular}, {{3840, 1080}, Preferences::DisplayMode::Regular},
    {{1024, 768}, Preferences::DisplayMode::Small},   {{720, 1280}, Preferences::DisplayMode::Small},
    {{780, 1688}, Preferences::DisplayMode::Small},   {{1080, 2400}, Preferences::DisplayMode::Small}};

// A cross lies on what it takes away.
bool IsCrossOf(const Engine::Object& a, const Engine::Object& b) {
  return a.Name() == "close" && a.Parent() == b.Parent();
}
// Has to give the same answer either way round: ExpectToFit takes each pair in the order of its
// pointers, which does not tell who is the parent or the cross.
bool AreRelated(const Engine::Object& a, const Engine::Object& b) {
  return a.IsInside(b) || b.IsInside(a) || IsCrossOf(a, b) || IsCrossOf(b, a);
}

bool Overlap(const Engine::Rect& a, const Engine::Rect& b) {
  // Rectangles that share up to this much count as touching. One from 0 to 100 and one from 97
  // share 3 and pass, while one from 96 shares 4 and overlaps, if the other axis does too.
  constexpr float kTouch = 3;  // pixels
  return std::min(a.Right(), b.Right()) - std::max(a.x, b.x) > kTouch &&
         std::min(a.Top(), b.Top()) - std::max(a.y, b.y) > kTouch;
}

// What can be pressed is on the screen, and clear of its neighbours. What scrolls may lie anywhere.
void ExpectToFit(AppDriver& driver) {
  std::vector<const Focusable*> controls;
  for (auto& root : driver.World().ActiveScene().Roots()) {
    for (auto* control : root->FindAllInChildren<Focusable>()) {
      if (control->IsUsable() && !control->Owner().FindInParents<Engine::Mask>()) controls.push_back(control);
    }
  }
  // Three pixels of slack on each side: a width of 1280 becomes the range from -3 to 1283.
  Engine::Rect screen{-3, -3, driver.World().Screen().size.x + 6, driver.World().Screen().size.y + 6};
  for (auto* control : controls) {
    auto place = driver.PixelsOf(control->Owner());
    EXPECT_TRUE(place.x >= screen.x && place.y >= screen.y && place.Right() <= screen.Right() &&
                place.Top() <= screen.Top())
        << control->Owner().Name() << " is not whole";
    for (auto* other : controls) {
      bool areNeighbours =
          control < other && !AreRelated(control->Owner(), other->Owner()) &&
          control->Owner().FindInParents<FocusableLayer>() == other->Owner().FindInParents<FocusableLayer>();
      EXPECT_FALSE(areNeighbours && Overlap(place, driver.PixelsOf(other->Owner())))
          << control->Owner().Name() << " lies on " << other->Owner().Name();
    }
  }
}

TEST(FitTest, EveryControlOfTheMenusHasRoom) {
  for (auto& shape : kShapes) {
    AppDriver driver({.scene = "MainScreen", .screen = shape.screen, .step = 0.05f, .compose = Compose});
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(shape.mode);
    driver.Step(30);
    // The order is a path: a page that is opened is closed by the next entry before the menu is
    // tapped again.
    for (auto* control : {"Menu/settingsEntry", "Settings/ok", "Menu/rules", "RulesBook/close", "Menu/creditsEntry",
                          "Credits/close", "Menu/achievements", "Achievements/back", "Menu/leaderboards",
                          "Leaderboards/back", "Menu/play", "Menu/local", "seat1/change", "AvatarSelector/ok"}) {
      SCOPED_TRACE(std::string(control) + " " + std::to_string(shape.screen.x));
      driver.Tap(control);
      driver.Step(30);
      ExpectToFit(driver);
    }
  }
}

struct OnlineFitTest : OnlineScreens {
  static void TearDownTestSuite() { Engine::DataAsset::ForgetAll(); }  // where its servers were
};

TEST_F(OnlineFitTest, EveryControlOfTheFormsHasRoom) {
  Open();
  auto show = [&](const Shape& shape) {
    driver.SetScreen(shape.screen);
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(shape.mode);
    driver.Step(60);
  };
  for (auto* control : {"OnlineGameSetup/new/go", "advancedTab", "inviteTab", "back", "OnlineGameSetup/join/go"}) {
    // The inner loop leaves the screen at 1080x2400, so the wide shape is put back before each
    // tap.
    show(kShapes[0]);  // where the panel has its own room
    driver.Tap(control);
    for (auto& shape : kShapes) {
      SCOPED_TRACE(std::string(control) + " " + std::to_string(shape.screen.x));
      show(shape);
      ExpectToFit(driver);
    }
  }
}

}  // namespace
