#include <benchmark/benchmark.h>

#include "tests/rules/HandOf.h"
#include "tests/support/BotTable.h"

using namespace Tessivar::RulesEngine;

namespace {

// One iteration: the opening of the bot that plans ahead, from the request to its move, with a freshly dealt hand whose
// search is of median size.
void SearchBotDecision(benchmark::State& state) {
  constexpr auto kBot = BotManager::BotType::Penguin1;
  BotTable table(1, {kBot, kBot, kBot, kBot});
  auto& players = table.Current().Players();
  players[0]->Hand().SetCards(HandOf("1G, 1R, 1M, 3Y, 3R, 4Y, 5Y, 5R, 6G, 6Y, 6R, 7R, 8G, 8R, 9Y, 11Y"));
  for (auto _ : state) {
    table.ManagerOf(players[0]).GameSetDidStart(table);
    players[0]->PrepareToPlay(nullptr, players[1]->Hand().Count(), false);
    if (table.AskOnly().size() != 1) state.SkipWithError("The bot did not move");
  }
}
BENCHMARK(SearchBotDecision)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
