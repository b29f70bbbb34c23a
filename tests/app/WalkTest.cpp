/*
 * Plays through a first visit with each focus device instead of a pointer: it reads the rules and
 * credits, starts a local game, leaves and resumes it, deletes it and quits. Walker waits for a
 * control to become pressable before it uses the device, so the steps depend on what the previous
 * ones have opened and cannot be reordered.
 */
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/widgets/Button.h"
#include "screens/table/GameScreen.h"
#include "tests/support/FocusDevice.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

// Somebody who opens the game for the first time, and has no pointer.
struct Walker {
  const FocusDevice& device;
  AppDriver app{{.scene = kFirstScene, .step = 0.05f, .compose = Compose}};

  // Looks for the button from the named object upwards. An object that is not there gives false,
  // which lets this serve as a condition to wait for.
  bool CanPress(const std::string& control) {
    auto* object = app.Find(control);
    auto* button = object ? object->FindInParents<Engine::Button>() : nullptr;
    return button && button->IsInteractable();
  }
  void Press(const std::string& control) {
    // A failed ASSERT_TRUE leaves only this method, and needs it to return void.
    ASSERT_TRUE(app.WaitUntil([&] { return CanPress(control); }, 60)) << control;
    app.Step(15);  // what moves comes to rest
    ASSERT_TRUE(device.Press(app, control)) << control;
    app.Step();
  }
  // What the arrows offer, if anything does.
  void MakeMove() {
    ASSERT_TRUE(app.WaitUntil([&] { return CanPress("Table/nextButton") || CanPress("Table/passButton"); }, 60));
    // With no move to step to, passing is what is left, since one of the two buttons was pressable
    // above.
    if (!CanPress("Table/nextButton")) return Press("Table/passButton");
    Press("Table/nextButton");
    Press("Table/playButton");
  }
  // A control that has the focus loses it first.
  void GoBackUntil(const std::function<bool()>& condition) {
    // The condition comes first, so nothing is pressed if it already holds; otherwise back is
    // pressed five times at most.
    for (int i = 0; i < 5 && !condition(); ++i) {
      device.back(app);
      app.WaitUntil(condition, 1);
    }
    ASSERT_TRUE(condition());
  }
};

// From the first chapter to the last, and the terms of service.
void ReadEverything(Walker& player) {
  player.Press("Menu/rules");
  int pages = 1;
  // The count starts with the page already open, so more than 5 pages means at least five presses
  // of next.
  for (player.app.Step(15); player.CanPress("RulesBook/next"); ++pages) player.Press("RulesBook/next");
  EXPECT_GT(pages, 5);
  player.GoBackUntil([&] { return !player.app.IsThere("RulesBook"); });
  player.Press("Menu/creditsEntry");
  player.Press("Credits/terms");
  player.GoBackUntil([&] { return !player.app.IsThere("Credits/view"); });
}

bool IsAtTable() { return GameScreen::FindGameScreen() != nullptr; }

TEST(WalkTest, ANewPlayerFindsHisWayWithoutAPointer) {
  for (auto& device : kFocusDevices) {
    SCOPED_TRACE(device.name);
    LogCapture log;
    Walker player{device};
    player.app.Step(10);
    device.press(player.app);  // the splash
    ReadEverything(player);
    player.Press("Menu/play");
    player.Press("Menu/local");
    player.Press("LocalGameSetup/play");
    player.MakeMove();
    player.GoBackUntil([&] { return player.app.IsThere("MainScreen") && !IsAtTable(); });

    // Leaving the table has kept the game, which is why it can be resumed here and deleted below.
    player.Press("LocalGameSetup/resume");
    player.MakeMove();
    player.GoBackUntil([&] { return player.app.IsThere("MainScreen") && !IsAtTable(); });
    player.Press("LocalGameSetup/delete");
    player.GoBackUntil([&] { return player.CanPress("Menu/play"); });
    player.Press("Menu/quit");
    player.Press("Quit");
    EXPECT_TRUE(player.app.WaitUntil([&] { return player.app.World().IsQuitting(); }));
    EXPECT_EQ(log.Errors(), "");
  }
}

}  // namespace
