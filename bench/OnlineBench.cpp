#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/ThousandTables.h"
#include "bench/ThreadSeconds.h"
#include "online/setup/OnlineGameSetupCanvas.h"
#include "screens/menu/MainScreenCanvas.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

constexpr float kFrame = 1 / 60.0f;

// A lobby with a thousand open tables, whose players have pictures.
struct Lobby : SignedInApp {
  Lobby() {
    Engine::Picture picture{128, 128, std::vector<uint32_t>(128 * 128, 0xff804020)};
    auto png = Engine::EncodePng(picture);
    web.On("/face/", {200, {png.begin(), png.end()}});
    face = [this](int32_t id) { return web.Address() + "/face/" + std::to_string(id); };
    for (int i = 0; i < 3000; ++i) Add({.id = 100 + i, .name = "Player " + std::to_string(i)});
    if (!SignIn()) throw std::runtime_error("nobody is signed in");
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    Await([this] { return driver.IsThere("New game"); });
    server.Send(ThousandTables());
    auto& lobby = *application.OstrelayManager()->LobbyWorkflow();
    if (!Await([&lobby] { return lobby.LobbyGames().size() == 1000; })) throw std::runtime_error("there are no tables");
  }
  void Go(const char* place) { driver.World().Find<OnlineGameSetupCanvas>()->PerformNavigationAction(place, false); }
  bool ShowsTables() { return driver.World().Find<OnlineGameSetupJoinTableViewCell>() != nullptr; }
  // What the main thread works for a frame; nothing is painted.
  double Step() {
    double start = ThreadSeconds();
    driver.World().Step(kFrame);
    return ThreadSeconds() - start;
  }
};

// All that the main thread works from the tap until the tables are there, for the first time since the program started.
void OpenAThousandTables(benchmark::State& state) {
  for (auto _ : state) {
    Lobby lobby;
    double start = ThreadSeconds();
    lobby.Go("joinresume");
    double seconds = ThreadSeconds() - start;
    while (!lobby.ShowsTables()) {
      seconds += lobby.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    state.SetIterationTime(seconds);
  }
}
BENCHMARK(OpenAThousandTables)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// So many pixels a frame, while pictures of players come, and three times a second a new list of all tables.
void ScrollThroughAThousandTables(benchmark::State& state) {
  Lobby lobby;
  lobby.Go("joinresume");
  lobby.Await([&] { return lobby.ShowsTables(); });
  lobby.driver.Step(30);
  auto& list = lobby.driver.World().Find<OnlineGameSetupJoinTableViewCell>()->Owner();
  auto& view = *list.FindInParents<Engine::ScrollView>();
  float step = static_cast<float>(state.range(0)) / view.Content()->Transform().Size().y, position = 1;
  auto tables = ThousandTables();
  double longest = 0;
  int frame = 0;
  for (auto _ : state) {
    if (++frame % 20 == 0) lobby.server.Send(tables);
    position = position < step ? 1 : position - step;
    view.SetVerticalPosition(position);
    double seconds = lobby.Step();
    longest = std::max(longest, seconds);
    state.SetIterationTime(seconds);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  state.counters["longest ms"] = 1000 * longest;
}
BENCHMARK(ScrollThroughAThousandTables)
    ->Arg(10)
    ->Arg(60)
    ->Arg(600)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(1000);

}  // namespace
