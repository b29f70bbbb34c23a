#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "app/Compose.h"
#include "engine/window/Application.h"
#include "screens/menu/SplashScreen.h"
#include "screens/table/TableEntrance.h"
#include "tests/support/TableGame.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

constexpr float kFrame = 1 / 60.0f;

// The game without a window; its renderer only records.
struct Game {
  TestFolder folder;
  Engine::Application application;
  Engine::World& world = application.World();

  explicit Game(const char* scene) {
    Compose();
    auto loading = world.LoadScene(scene);
    while (!loading->IsDone()) world.Step(kFrame);
    for (int i = 0; i < 60; ++i) world.Step(kFrame);
  }

  // As a player waits for it: no frame ends before its time.
  double SecondsUntil(const std::function<bool()>& condition) {
    using Clock = std::chrono::steady_clock;
    auto start = Clock::now();
    while (!condition()) {
      auto frame = Clock::now();
      world.Step(kFrame);
      std::this_thread::sleep_until(frame + std::chrono::duration<double>(kFrame));
    }
    return std::chrono::duration<double>(Clock::now() - start).count();
  }
};

void IdleMenuFrame(benchmark::State& state) {
  Game game("MainScreen");
  for (auto _ : state) game.world.Step(kFrame);
}
BENCHMARK(IdleMenuFrame)->Unit(benchmark::kMillisecond);

// From the last moment of the splash to the menu's first frame.
void FromSplashToMenu(benchmark::State& state) {
  for (auto _ : state) {
    Game game("Splash");
    game.world.Find<SplashScreen>()->OnSkipAnimationClicked();
    state.SetIterationTime(game.SecondsUntil([&] { return game.world.ActiveScene().Name() == "MainScreen"; }));
  }
}
BENCHMARK(FromSplashToMenu)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// From the press on "Play" to the table's first frame; half a second of it is the fade.
void FromMenuToTable(benchmark::State& state) {
  for (auto _ : state) {
    Game game("MainScreen");
    TableEntrance::Enter(SoloGame(4), "play_button_clicked");
    state.SetIterationTime(game.SecondsUntil([&] { return game.world.ActiveScene().Name() == "GameScreen"; }));
  }
}
BENCHMARK(FromMenuToTable)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
