#include <benchmark/benchmark.h>

#include "bots/HandPlanner.h"
#include "tests/rules/HandOf.h"

using namespace Tessivar::RulesEngine;

namespace {

// One iteration: the plan of a freshly dealt hand whose search is of median size.
void SearchBotDecision(benchmark::State& state) {
  Hand hand = HandOf("1G, 1R, 1M, 3Y, 3R, 4Y, 5Y, 5R, 6G, 6Y, 6R, 7R, 8G, 8R, 9Y, 11Y");
  HandPlanner planner([] { return true; });
  for (auto _ : state) benchmark::DoNotOptimize(planner.Plan(hand.Set(), false));
}
BENCHMARK(SearchBotDecision)->Unit(benchmark::kMillisecond);

}  // namespace
