/*
 * Checks alerts as a player meets them. The tests open them through InstantiateAlertController,
 * let the screen's driver step, tap and press keys, and read from the string story which actions
 * ran and in which order. The steps in between matter, because an alert takes several frames to
 * come and go and runs the chosen action only at the end.
 */
#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"
#include "tests/support/Screen.h"
#include "ui/AlertController.h"
#include "ui/Focusable.h"
#include "ui/ResponsivePopUp.h"

using namespace Tessivar;
using Style = AlertController::ButtonStyle;

namespace {

struct AlertTest : testing::Test {
  Screen screen{0.02f};
  std::string story;
  bool IsShown(const char* text) { return screen.driver.IsThere(text); }
};

TEST_F(AlertTest, TheFirstTapDecidesAndTheActionRunsWhenTheAlertIsGone) {
  auto& alert = AlertController::InstantiateAlertController("Leave?", "Your game is saved.");
  alert.AddAction("Stay", Style::Cancel, [&] { story += "stay "; });
  // Looks at the screen from within the action, so the story tells whether the alert had gone by
  // then.
  alert.AddAction("Leave", Style::Destructive, [&] { story += IsShown("Leave?") ? "still there " : "leave "; });
  // An alert holds two actions; a third is refused with an exception.
  EXPECT_THROW(alert.AddAction("Third", Style::Default), std::out_of_range);
  screen.driver.Step(20);
  screen.driver.Tap("Leave");
  // Once "Leave" is tapped, neither a second tap nor the other button may count. The story is
  // still empty, as no frame has passed since.
  screen.driver.Tap("Leave");
  screen.driver.Tap("Stay");
  EXPECT_EQ(story, "");
  screen.driver.Step(20);
  EXPECT_EQ(story, "leave ");
  EXPECT_FALSE(IsShown("Leave?"));
}

TEST_F(AlertTest, AnActionMayOpenTheNextAlert) {
  // The second alert is created while the first one's action is still running, so closing the
  // first must not take the new one with it.
  AlertController::InstantiateAlertController("First", "").AddAction("Ok", Style::Default, [&] {
    AlertController::InstantiateAlertController("Second", "").AddAction("Fine", Style::Default, [&] {
      story = "fine";
    });
  });
  EXPECT_FALSE(IsShown("message"));
  screen.driver.Step(20);
  screen.driver.Tap("Ok");
  // Twice the usual 20 frames: the first alert has to go and the second to appear.
  screen.driver.Step(40);
  EXPECT_TRUE(IsShown("Second"));
  screen.driver.Tap("Fine");
  screen.driver.Step(20);
  EXPECT_EQ(story, "fine");
}

TEST_F(AlertTest, ASecondMessageTakesThePlaceOfTheFirst) {
  LogCapture log;
  AlertController::InstantiateAlertController("One", "1").AddAction("Old", Style::Default, [&] { story = "old"; });
  auto& alert = AlertController::InstantiateAlertController("Two", "2");
  EXPECT_TRUE(log.Has("Try to InstantiateAlertController twice, previous alert will be lost"));
  // Appends where the old action assigns, so an old action that ran first would show as "oldnew".
  alert.AddAction("New", Style::Default, [&] { story += "new"; });
  screen.driver.Step(20);
  EXPECT_FALSE(IsShown("Old"));
  screen.driver.Tap("New");
  screen.driver.Step(20);
  EXPECT_EQ(story, "new");
}

TEST_F(AlertTest, AFadeThatIsReversedCompletes) {
  auto& alert = AlertController::InstantiateAlertController("Quick", "");
  // After a single frame the alert is still fading in, so Dismiss has to turn the fade round and
  // yet call back.
  screen.driver.Step();
  alert.Dismiss([&] { story = "gone"; });
  screen.driver.Step(20);
  EXPECT_EQ(story, "gone");
}

// Also when a click led to it, so that nothing has the focus yet.
TEST_F(AlertTest, BackLeavesAllAsItIsAndEnterPressesTheBrightButton) {
  // Back and enter hold the index of the button that the key should press, counted in the order of
  // adding.
  struct Case {
    std::vector<Style> styles;
    const char *back, *enter;
  };
  // Escape takes the Cancel button or, without one, the button that isn't destructive. Enter
  // prefers Default, then Cancel. A lone button answers to both keys, whatever its style.
  const Case cases[] = {
      {{Style::Default, Style::Cancel}, "1", "0"},
      {{Style::Cancel, Style::Default}, "0", "1"},
      {{Style::Default, Style::Destructive}, "0", "0"},
      {{Style::Destructive, Style::Default}, "1", "1"},
      {{Style::Destructive, Style::Cancel}, "1", "1"},
      {{Style::Default}, "0", "0"},
      {{Style::Cancel}, "0", "0"},
      {{Style::Destructive}, "0", "0"},
  };
  auto pressedBy = [this](const std::vector<Style>& styles, const char* key) {
    story.clear();
    auto& alert = AlertController::InstantiateAlertController("Really?", "");
    for (size_t i = 0; i < styles.size(); ++i) {
      // All buttons bear the same text, so only the index, captured by value, tells which one was
      // pressed.
      alert.AddAction("Button", styles[i], [this, i] { story += std::to_string(i); });
    }
    screen.driver.Step(20);
    screen.driver.Press(key);
    screen.driver.Step(20);
    EXPECT_FALSE(IsShown("Really?"));
    return story;
  };
  for (auto& [styles, back, enter] : cases) {
    EXPECT_EQ(pressedBy(styles, "Escape"), back);
    EXPECT_EQ(pressedBy(styles, "Enter"), enter);
  }
}

TEST_F(AlertTest, TheNextSceneDoesNotTakeTheBackKeyFromIt) {
  AlertController::InstantiateAlertController("Sorry", "").AddAction("Ok", Style::Default, [&] { story += "ok "; });
  // The alert has to outlive the scene it was opened in. The new scene's layer is created later,
  // yet the first Escape must go to the alert and only the second to the scene.
  screen.driver.World().UnloadScene(screen.driver.World().ActiveScene());
  auto& layer = Screen::MakeCanvas().Add<FocusableLayer>();
  layer.OnBackAction.Subscribe(&layer, [&] { story += "scene "; });
  screen.driver.Step(20);
  screen.driver.Press("Escape");
  screen.driver.Step(20);
  screen.driver.Press("Escape");
  EXPECT_EQ(story, "ok scene ");
}

TEST_F(AlertTest, ALongTitleStaysOnAPhone) {
  screen.driver.SetScreen({720, 1280});
  const char* title = "Impossible de rejoindre la partie en ligne";
  AlertController::InstantiateAlertController(title, "");
  screen.driver.Step(20);
  // The title's parent is measured, not the text, so the whole plank has to fit into the 720
  // pixels.
  auto& plank = *screen.driver.Get(title).Parent();
  auto pixels = screen.driver.PixelsOf(plank);
  EXPECT_GE(pixels.x, 0);
  EXPECT_LE(pixels.Right(), 720);
}

TEST_F(AlertTest, AFadeThatIsAskedForTwiceCompletesTwice) {
  AlertController::InstantiateAlertController("Twice", "");
  auto& popup = screen.driver.Get<ResponsivePopUp>("Twice");
  // The second request comes before any frame has passed. It must not displace the first callback,
  // and both run in the order of asking.
  popup.FadeIn([&] { story += "one "; });
  popup.FadeIn([&] { story += "two "; });
  screen.driver.Step(20);
  EXPECT_EQ(story, "one two ");
}

}  // namespace
