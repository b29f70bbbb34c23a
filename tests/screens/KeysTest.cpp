/*
 * Plays the table through focus devices, without a pointer. Both tests run once per entry of
 * kFocusDevices and use its next, back and Press to move the focus and trigger controls. One goes
 * from a nearly finished game to the rematch, the other through the open menu.
 */
#include <gtest/gtest.h>

#include <set>

#include "tests/support/FocusDevice.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

constexpr std::array kSolo{PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};

// Any card gives the same answer, so the tests do not depend on which one has the focus.
std::string Focused() {
  auto* focusable = UINavigationManager::Current()->CurrentFocusable();
  if (!focusable) return "nothing";
  return focusable->Owner().Find<CardController>() ? "a card" : focusable->Owner().Name();
}

TEST(KeysTest, AGameIsPlayedToTheRematchWithoutAPointer) {
  for (auto& device : kFocusDevices) {
    SCOPED_TRACE(device.name);
    NearlyFinishedGame game(kSolo, 21);
    LogCapture log;
    TablePlayer table;
    table.SetFast(true);
    table.Show(game.Resume());
    auto press = [&](const char* control) { return device.Press(table.driver, control); };
    auto isOver = [&] { return table.driver.IsThere("Podium") && table.CanPress("rematch"); };
    std::set<std::string> beginnings;
    device.next(table.driver);
    for (int frame = 0; frame < 10000 && !isOver(); ++frame) {
      // The order matters: nextButton selects something, and playButton can then be pressed in the
      // same round.
      for (auto* control : {"giveButton", "nextButton", "playButton", "passButton"}) {
        if (!table.CanPress(control)) continue;
        table.driver.Step();
        bool canPlay = table.CanPress("nextButton") || table.CanPress("giveButton");
        // The play button is left out, as the focus was moved by the press before it and does not
        // show where a turn began.
        if (control != std::string("playButton")) beginnings.insert(Focused() + (canPlay ? "" : ", without a choice"));
        press(control);
      }
      table.driver.Step();
    }
    ASSERT_TRUE(isOver());
    // Both kinds of turn must have come up: with a choice the focus begins on a card, without one
    // on the pass button.
    EXPECT_EQ(beginnings, (std::set<std::string>{"a card", "passButton, without a choice"}));
    EXPECT_TRUE(press("table"));
    table.driver.Step(6);
    EXPECT_TRUE(press("close"));
    table.driver.Step(6);
    EXPECT_TRUE(press("rematch"));
    EXPECT_TRUE(table.driver.WaitUntil([&] { return !table.driver.IsThere("Podium"); }));
    table.driver.Step(20);
    EXPECT_TRUE(press("scoresShortcut"));
    table.driver.Step(20);
    EXPECT_TRUE(press("close"));
    EXPECT_EQ(log.Errors(), "");
  }
}

// While it is open, a button pressed in a hurry changes nothing behind it.
TEST(KeysTest, TheMenuOfTheTableKeepsTheFocusWhileItIsOpen) {
  for (auto& device : kFocusDevices) {
    SCOPED_TRACE(device.name);
    TablePlayer table;
    ASSERT_TRUE(table.driver.WaitUntil([&] { return table.CanPress("passButton"); }, 60));
    device.next(table.driver);
    auto beginning = Focused();
    // The second press follows at once and must not close the menu again.
    for (int i = 0; i < 2; ++i) device.back(table.driver);
    table.driver.Step(6);
    ASSERT_TRUE(table.CanPress("panel/quit"));
    // With some devices nothing may have the focus yet; one step then enters the menu.
    if (Focused() == "nothing") device.next(table.driver);
    std::string round;
    // Six entries for five controls: the last repeats the first, so the focus went round without
    // leaving the menu.
    for (int i = 0; i < 6; ++i, device.next(table.driver)) round += Focused() + " ";
    EXPECT_EQ(round, "scores rules settings quit toggle scores ");
    EXPECT_TRUE(device.Press(table.driver, "toggle"));
    table.driver.Step(6);
    EXPECT_FALSE(table.CanPress("panel/quit"));
    EXPECT_EQ(Focused(), beginning);
  }
}

}  // namespace
