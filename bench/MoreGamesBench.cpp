/*
 * Finds the longest single frame while the popup fills with 60 tiles, as that is what a person
 * feels as a stutter. A local server hands out the list and the pictures; the popup is opened anew
 * for each iteration, and the longest step becomes its time.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "bench/ThreadSeconds.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "hub/moregames/MoreGamesPopup.h"
#include "tests/support/MoreGamesApp.h"

using namespace Tessivar;

namespace {

// The longest frame of the main thread from the press on "More games" until 60 tiles have their pictures: from the web,
// then (1) from the device.
void SixtyTilesArrive(benchmark::State& state) {
  constexpr size_t kTiles = 60;
  MoreGamesApp game;
  auto games = MoreGamesApp::Json::array();
  for (size_t i = 0; i < kTiles; ++i) games.push_back(game.Game(i, 1, 1, "/picture/" + std::to_string(i) + ".png"));
  game.Serve("featured", games);
  auto& world = game.app.World();
  auto areShown = [&world] {
    auto tiles = world.FindAll<TileContainer>();
    // The count has to be checked as well: all_of is true for an empty list, before any tile
    // exists.
    return tiles.size() == kTiles &&
           std::all_of(tiles.begin(), tiles.end(), [](auto* tile) { return tile->IsLoaded(); });
  };
  auto open = [&] {
    auto& page = MoreGamesPopup::InstantiateMoreGames();
    double longest = 0;
    while (!areShown()) {
      double begin = ThreadSeconds();
      world.Step(1 / 60.0f);
      longest = std::max(longest, ThreadSeconds() - begin);
      // Gives other threads time to load; the pause lies outside the measured span.
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    page.Owner().Destroy();
    game.app.Step(2);
    return longest;
  };
  game.app.Step(60);
  // One opening that is not timed fills the cache for the run from the device.
  if (state.range(0)) open();
  for (auto _ : state) {
    // Without the cached files each opening has to fetch the pictures again.
    if (!state.range(0)) std::filesystem::remove_all(CrossPromoCacheManager::BasePath());
    state.SetIterationTime(open());
  }
}
BENCHMARK(SixtyTilesArrive)->Arg(0)->Arg(1)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace
