/*
 * Times complete games of four Rabbit players without any drawing: once played from the start,
 * once rebuilt from a record. Both use seed 12, so that the runs can be compared.
 */
#include <benchmark/benchmark.h>

#include "tests/support/GameSetup.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar::RulesEngine;

namespace {

constexpr auto kRabbit = PlayerDescriptor::PlayerType::Rabbit;

std::shared_ptr<GameController> PlayGame(uint32_t seed) {
  auto controller = std::make_shared<GameController>();
  controller->StartGame(GameBetween({kRabbit, kRabbit, kRabbit, kRabbit}, seed));
  RunAll(*controller);
  return controller;
}

void ValueBotGame(benchmark::State& state) {
  TestFolder folder;
  for (auto _ : state) benchmark::DoNotOptimize(PlayGame(12));
}
BENCHMARK(ValueBotGame)->Unit(benchmark::kMillisecond);

void RebuildGame(benchmark::State& state) {
  TestFolder folder;
  Replay record;
  // The game is played, saved and loaded once, before the loop, so only the rebuilding is timed.
  record.Load(PlayGame(12)->Replay().Save());
  state.counters["moves"] = record.ActionsCount();
  for (auto _ : state) {
    auto controller = std::make_shared<GameController>();
    // The settings repeat those of PlayGame(12), because the recorded moves belong to that deal.
    controller->StartWithState(GameBetween({kRabbit, kRabbit, kRabbit, kRabbit}, 12), record, true, true);
  }
}
BENCHMARK(RebuildGame)->Unit(benchmark::kMillisecond);

}  // namespace
