#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"
#include "ui/UINavigationManager.h"

using namespace Tessivar;

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

constexpr std::array kSolo{PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};

struct Device {
  const char* name;
  std::function<void(AppDriver&)> next, press;
};

const Device kDevices[] = {
    {"keys", [](AppDriver& app) { app.Press("Tab"); }, [](AppDriver& app) { app.Press("Enter"); }},
    {"pad", [](AppDriver& app) { app.PressPad("rightshoulder"); }, [](AppDriver& app) { app.PressPad("a"); }},
};

// Goes round until the control has the focus, and presses it.
bool Press(TablePlayer& table, const Device& device, const std::string& control) {
  for (int i = 0; i < 30; ++i) {
    auto* focused = UINavigationManager::Current()->CurrentFocusable();
    if (focused && focused->Owner().Name() == control) {
      device.press(table.driver);
      return true;
    }
    device.next(table.driver);
  }
  return false;
}

TEST(KeysTest, AGameIsPlayedToTheRematchWithoutAPointer) {
  for (auto& device : kDevices) {
    SCOPED_TRACE(device.name);
    NearlyFinishedGame game(kSolo, 21);
    LogCapture log;
    TablePlayer table;
    table.SetFast(true);
    table.Show(game.Resume());
    auto press = [&](const char* control) { return Press(table, device, control); };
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
