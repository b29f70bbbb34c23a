#include <gtest/gtest.h>

#include "tests/support/FocusDevice.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

constexpr std::array kSolo{PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};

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
    for (int frame = 0; frame < 10000 && !isOver(); ++frame) {
      for (auto* control : {"giveButton", "nextButton", "playButton", "passButton"}) {
        if (table.CanPress(control)) press(control);
      }
      table.driver.Step();
    }
    ASSERT_TRUE(isOver());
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

}  // namespace
