/*
 * Times two costs of the progression code: posting one move to the achievements, and scrolling a
 * long leaderboard. Both benchmarks build their objects before the timed loop, so setup is not
 * measured. The second writes its board file, composes the application, then steps and taps
 * through the main screen until the table can be fetched and its scroll view moved once a frame.
 */
#include <benchmark/benchmark.h>

#include <fstream>

#include "app/Compose.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "tests/progression/Achievements.h"
#include "tests/progression/AuthoredGame.h"
#include "tests/rules/HandOf.h"
#include "tests/support/AppDriver.h"

using namespace Tessivar;

namespace {

// What all achievements together make of one move at the table.
void AchievementsWatchAMove(benchmark::State& state) {
  Engine::World world;
  Engine::Input input;
  Engine::Object::Create("Application").Add<CoreApplication>();
  world.Step(0);
  auto& notifCenter = CoreApplication::Instance()->NotificationCenter();
  Achievements achievements(notifCenter);
  AuthoredGame game;
  PlayerDidPlayNotification move(game.Context(), &game.Seat(0), HandOf("3G2, 3Y, 10G, 10Y"), false);
  for (auto _ : state) notifCenter.PostNotification(move);
}
BENCHMARK(AchievementsWatchAMove)->Unit(benchmark::kMicrosecond);

void WriteBoard() {
  std::ofstream board(LocalLeaderboardData::GetFullPath(GameMode::Solo));
  board << "{\"entries\":[";
  // Both ends count, so 1001 entries are written, with scores rising from 0 to 1000. A comma goes
  // before each entry but the first, which keeps the JSON valid.
  for (int i = 0; i <= 1000; ++i) {
    board << (i ? "," : "") << R"({"loginName":"Sailor )" << i << R"(","quenlorId":0,"score":)" << i << "}";
  }
  board << "]}";
}

// A board of a thousand rows, by so many pixels a frame.
void ScrollThroughALeaderboard(benchmark::State& state) {
  auto prepare = [] {
    WriteBoard();
    Compose();
  };
  AppDriver driver({.scene = "MainScreen", .compose = prepare});
  driver.Step(60);
  driver.Tap("leaderboards");
  driver.Step(60);
  auto& table = driver.Get<LeaderboardCanvas>("Leaderboards").TableView();
  auto& view = *table.Owner().Find<Engine::ScrollView>();
  // The scroll position is a fraction, so the pixels are divided by the height of the content: 200
  // pixels of 50,000 would be a step of 0.004.
  float step = static_cast<float>(state.range(0)) / view.Content()->Transform().Size().y, position = 1;
  for (auto _ : state) {
    // Goes back to 1 when less than a step is left, so the position never turns negative however
    // many iterations run.
    position = position < step ? 1 : position - step;
    view.SetVerticalPosition(position);
    driver.World().Step(1 / 60.0f);
  }
  state.counters["rows"] = table.MaxIndex();
}
BENCHMARK(ScrollThroughALeaderboard)->Arg(20)->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
