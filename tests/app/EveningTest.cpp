// Somebody stays for the whole evening: whatever he opens, plays and turns, nothing of it is left behind.
#include <gtest/gtest.h>

#include <filesystem>

#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

struct Guest : TableHands {
  AppDriver app{{.scene = kFirstScene, .step = 0.05f, .compose = Compose}};
  // A base is built before the members, so TableHands gets app before that exists and may keep the
  // reference, but not use it yet.
  Guest() : TableHands{app} {}

  // Waits until the control can be pressed, so callers needn't know how long a screen takes to
  // appear. A failed wait leaves just this method, and the caller goes on.
  void Press(const std::string& control) {
    ASSERT_TRUE(app.WaitUntil([&] { return CanPress(control.c_str()); }, 60)) << control;
    app.Step(20);  // what moves comes to rest
    app.Tap(control);
    app.Step(20);
  }
  // Every stop is left again before the next, since each path starts at the menu. The language is
  // switched once per call, so successive visits run in different ones.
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
    // The game has to be saved before the menu is used, for it is then picked up through the
    // resume button like any other.
    game.Resume()->SaveGame();
    Press("Menu/play");
    Press("PlayMenu/local");
    Press("LocalGameSetup/resume");
    app.SetStep(0.1f);
    bool isOver = false;
    // The limit turns a game that hangs into a failure, after 5000 * 5 steps at most.
    for (int i = 0; i < 5000 && !isOver; ++i) {
      app.Step(5);  // looking takes longer than anything else
      // The hand-over goes first; only when it can't be pressed is there a move to try.
      CanPress("HandOver/ok") ? app.Tap("HandOver/ok") : Act();
      isOver = app.IsThere("Podium") && CanPress("Podium/quit");
    }
    ASSERT_TRUE(isOver);
    app.SetStep(0.05f);
    Press("Podium/quit");
    Press("Rail/back");
  }
  void Sit(Engine::Vec2 screen, Preferences::DisplayMode mode) {
    app.SetScreen(screen);
    CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(mode);
  }
  struct Count {
    size_t components = 0;
    std::ptrdiff_t threads = 0;
    bool operator==(const Count&) const = default;
    friend std::ostream& operator<<(std::ostream& stream, const Count& count) {
      return stream << count.components << " components, " << count.threads << " threads";
    }
  };
  Count CountAll() {
    app.Step(200);  // banners have gone
    // Linux lists one entry per thread of the process in this folder.
    Count count{0, std::distance(std::filesystem::directory_iterator("/proc/self/task"), {})};
    auto add = [&](Engine::Object& root) {
      count.components += root.FindAllInChildren<Engine::Component>(true).size();
    };
    app.World().EachRoot(add);
    return count;
  }
};

struct Visit {
  Engine::Vec2 screen;
  Preferences::DisplayMode mode;
  NearlyFinishedGame game;
};

// Each visit ends with a count that must equal the one before. The first has nothing to compare
// with and is held against itself, so what is made once and then kept belongs to the baseline, and
// only later growth or loss fails.
TEST(EveningTest, NothingIsLeftBehind) {
  LogCapture log;
  using Mode = Preferences::DisplayMode;
  const Visit visits[] = {
      {{1280, 720},
       Mode::Regular,
       {{PlayerType::Human, PlayerType::Tiger, PlayerType::Rabbit, PlayerType::Buffalo}, 5}},
      {{720, 1280}, Mode::Big, {{PlayerType::Human, PlayerType::Human, PlayerType::Rabbit, PlayerType::Buffalo}, 6}},
      {{1024, 768}, Mode::Big, {{PlayerType::Human, PlayerType::Rabbit, PlayerType::Tiger, PlayerType::Tiger}, 7}},
  };
  Guest guest;
  guest.app.Step(10);
  guest.app.Tap({640, 360});  // the splash
  std::optional<Guest::Count> before;
  for (auto& visit : visits) {
    guest.Sit(visit.screen, visit.mode);
    guest.LookAround();  // changes the language, too
    guest.FinishGame(visit.game);
    // Back to the same screen and mode before counting, as the layout might otherwise change the
    // numbers.
    guest.Sit(visits[0].screen, visits[0].mode);
    auto remaining = guest.CountAll();
    EXPECT_EQ(remaining, before.value_or(remaining));
    before = remaining;
  }
  // After all visits the menu must still react.
  guest.Press("Menu/play");
  EXPECT_TRUE(guest.CanPress("PlayMenu/local"));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
