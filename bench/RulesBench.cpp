/*
 * Times the rules engine at three tasks: finding the combinations of a hand, playing random games
 * to their end, and replaying a saved game. Random numbers start from fixed seeds, so runs on the
 * same code work on the same hands and games. The replay benchmark first plays and saves a
 * suitable game outside the timed loop.
 */
#include <benchmark/benchmark.h>

#include "rules/Deck.h"
#include "tests/support/Playout.h"

using namespace Tessivar::RulesEngine;
using Tessivar::LCGRandomGenerator;

namespace {

void AllCombinations(benchmark::State& state) {
  LCGRandomGenerator random(1);
  std::vector<Deck> hands;
  for (int i = 0; i < 256; ++i) {
    CardList cards = GameBox().Clone();
    random.Shuffle(cards);
    // Keeps the first 16 or 48 cards of the shuffled box, as the benchmark's argument says.
    cards.resize(state.range(0));
    hands.emplace_back(cards);
  }
  size_t next = 0;
  size_t combinations = 0;
  for (auto _ : state) {
    auto found = hands[next++ % hands.size()].AllCombinations();
    combinations += found.size();
    benchmark::DoNotOptimize(found);
  }
  // kAvgIterations divides the sum by the iterations: 3000 combinations found in 100 iterations
  // are shown as 30.
  state.counters["combinations"] =
      benchmark::Counter(static_cast<double>(combinations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AllCombinations)->Arg(16)->Arg(48)->Unit(benchmark::kMicrosecond);

void RandomPlayouts(benchmark::State& state) {
  LCGRandomGenerator random(1);
  int64_t moves = 0;
  for (auto _ : state) {
    Playout playout(random.Rand());
    while (!playout.Current().IsOver()) playout.PlayRandomMove(random);
    moves += playout.MovesCount();
  }
  // Counts moves, not games, so the reported rate does not depend on how long the random games
  // last.
  state.SetItemsProcessed(moves);
}
BENCHMARK(RandomPlayouts);

// Opens a saved game of 800 moves and brings it to where it was left.
void ReplayRecord(benchmark::State& state) {
  constexpr uint32_t kMoves = 800;
  LCGRandomGenerator random(1);
  std::string saved;
  // Tries seeds from 0 upwards until a game lasts 800 moves; a shorter one leaves the text empty
  // and the loop goes on.
  for (uint32_t seed = 0; saved.empty(); ++seed) {
    Replay record;
    Playout playout;
    playout.Start(seed, &record);
    while (!playout.Current().IsOver() && playout.MovesCount() < kMoves) playout.PlayRandomMove(random);
    if (playout.MovesCount() < kMoves) continue;
    auto settings = record.Settings();
    // The seed must be saved with the game: the timed loop builds its Playout from it before the
    // recorded actions are applied.
    settings.set_seed(seed);
    record.SetSettings(settings);
    saved = record.Save().SerializeAsString();
  }
  for (auto _ : state) {
    QuenlorNetProto::GameOnDisk gameOnDisk;
    gameOnDisk.ParseFromString(saved);
    Replay record;
    record.Load(std::move(gameOnDisk));
    Playout playout(record.Settings().seed());
    for (auto& action : record.GenerateReplayActions()) action(&playout, &playout.Current());
    if (playout.MovesCount() != kMoves) state.SkipWithError("The game was not played to its end");
  }
}
BENCHMARK(ReplayRecord)->Unit(benchmark::kMicrosecond);

}  // namespace
