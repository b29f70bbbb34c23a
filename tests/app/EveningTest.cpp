// Somebody stays for the whole evening: whatever he opens, plays and turns, nothing of it is left behind.
#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

struct Guest : TableHands {
  AppDriver app{{.scene = kFirstScene, .step = 0.05f, .compose = Compose}};
  Guest() : TableHands{app} {}

  void Press(const std::string& control) {
    ASSERT_TRUE(app.WaitUntil([&] { return CanPress(control.c_str()); }, 60)) << control;
    app.Step(20);  // what moves comes to rest
    app.Tap(control);
    app.Step(20);
  }
  void LookAround() {
    for (std::string screen : {"leaderboards", "achievements"}) {
      Press("Menu/" + screen);
      Press("Rail/back");
    }
    for (std::string popUp : {"rules", "creditsEntry"}) {
      Press("Menu/" + popUp);
      Press("close");
    }
    Press("Menu/settingsEntry");
    app.Tap("language/switch");
    Press("Settings/ok");
  }
  void FinishGame(const NearlyFinishedGame& game) {
    game.Resume()->SaveGame();
    Press("Menu/play");
    Press("PlayMenu/local");
    Press("LocalGameSetup/resume");
    app.SetStep(0.1f);
    bool isOver = false;
    for (int i = 0; i < 5000 && !isOver; ++i) {
      app.Step(5);  // looking takes longer than anything else
      CanPress("HandOver/ok") ? app.Tap("HandOver/ok") : Act();
      isOver = app.IsThere("Podium") && CanPress("Podium/quit");
    }
    ASSERT_TRUE(isOver);
    app.SetStep(0.05f);
    Press("Podium/quit");
    Press("Rail/back");
  }
  size_t CountComponents() {
    app.Step(200);  // banners have gone
    size_t count = 0;
    auto add = [&](Engine::Object& root) { count += root.FindAllInChildren<Engine::Component>(true).size(); };
    app.World().EachRoot(add);
    return count;
  }
};

struct Visit {
  Engine::Vec2 screen;
  NearlyFinishedGame game;
};

TEST(EveningTest, NothingIsLeftBehind) {
  LogCapture log;
  const Visit visits[] = {
      {{1280, 720}, {{PlayerType::Human, PlayerType::Tiger, PlayerType::Rabbit, PlayerType::Buffalo}, 5}},
      {{720, 1280}, {{PlayerType::Human, PlayerType::Human, PlayerType::Rabbit, PlayerType::Buffalo}, 6}},
      {{1024, 768}, {{PlayerType::Human, PlayerType::Rabbit, PlayerType::Tiger, PlayerType::Tiger}, 7}},
  };
  Guest guest;
  guest.app.Step(10);
  guest.app.Tap({640, 360});  // the splash
  size_t components = 0;
  for (auto& visit : visits) {
    guest.app.SetScreen(visit.screen);
    guest.LookAround();  // changes the language, too
    guest.FinishGame(visit.game);
    if (HasFatalFailure()) return;
    guest.app.SetScreen(visits[0].screen);
    auto remaining = guest.CountComponents();
    if (components == 0) components = remaining;
    EXPECT_EQ(remaining, components);
  }
  guest.Press("Menu/play");
  EXPECT_TRUE(guest.CanPress("PlayMenu/local"));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
