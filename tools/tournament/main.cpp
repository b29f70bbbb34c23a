/*
 * Plays numbered games on five threads and prints totals for each persona and for the whole run. A
 * game's number settles both its seed and who sits where, so neither depends on which thread plays
 * it. Each game has its own controller and gathers its figures locally, then adds them to the
 * shared results under a mutex; failed conditions are counted there too, under the same mutex.
 * Printing takes no lock and so must wait until the threads are joined.
 */
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "foundation/QlorTester.h"
#include "tests/support/GameSetup.h"
#include "tests/support/TestFolder.h"

// Plays whole games between bots, as fast as they go, and tells who wins, how long they think, and anything that went
// wrong: tournament GAMES [PERSONA...] plays all mixes of the personas named, by default all three.
using namespace Tessivar::RulesEngine;
using PlayerType = PlayerDescriptor::PlayerType;
using Clock = std::chrono::steady_clock;

namespace {

// Games are counted by seat: a persona in two seats of one game adds two, so points a game means
// points for one seat.
struct Persona {
  int wins = 0, games = 0;
  long points = 0;
  std::vector<float> milliseconds;
};

// The mutex guards all the other members while the threads run.
struct Results {
  std::mutex mutex;
  std::map<PlayerType, Persona> personas;
  std::map<std::string, int> reports;
  long sets = 0, moves = 0;
  uint32_t longestSet = 0;
  int stalled = 0;
};

// Reads the number as digits in base personas.size(), the lowest for the first seat. With three
// personas, number 5 is 2 + 1 * 3 and seats personas 2, 1, 0, 0; after 81 games the mixes repeat.
// The list must not be empty.
std::array<PlayerType, 4> Mix(const std::vector<PlayerType>& personas, size_t number) {
  std::array<PlayerType, 4> mix;
  for (auto& seat : mix) {
    seat = personas[number % personas.size()];
    number /= personas.size();
  }
  return mix;
}

void Play(uint32_t seed, const std::array<PlayerType, 4>& mix, Results& results) {
  auto controller = std::make_shared<GameController>();
  int sets = 0;
  uint32_t setBegin = 0, longestSet = 0;
  Engine::Entity counter;
  controller->gameSetDidCompleteListener.Subscribe(&counter, [&](auto&&...) {
    ++sets;
    uint32_t moves = controller->Replay().ActionsCount();
    // The replay counts moves over the whole game, so a set's length is the difference from the
    // count at the previous set's end: 90, then 210, gives sets of 90 and 120.
    longestSet = std::max(longestSet, moves - std::exchange(setBegin, moves));
  });
  controller->StartGame(GameBetween(mix, seed));
  std::map<PlayerType, std::vector<float>> times;
  while (controller->HasGameActions()) {
    // Asked before the action runs, as the action may pass the turn to another player.
    auto* player = controller->CurrentPlayer();
    uint32_t moves = controller->Replay().ActionsCount();
    auto begin = Clock::now();
    controller->ExecuteNextGameAction();
    std::chrono::duration<float, std::milli> elapsed = Clock::now() - begin;
    // Only actions that add to the replay count as decisions; the time of others is dropped.
    if (controller->Replay().ActionsCount() > moves)
      times[mix[controller->SeatOfPlayer(player)]].push_back(elapsed.count());
  }
  // Taken once the game has been played, so games do not wait for each other while they run.
  std::lock_guard lock(results.mutex);
  for (auto& [type, list] : times) {
    auto& all = results.personas[type].milliseconds;
    all.insert(all.end(), list.begin(), list.end());
  }
  for (size_t seat = 0; seat < mix.size(); ++seat) {
    ++results.personas[mix[seat]].games;
    results.personas[mix[seat]].points += controller->PlayerGameDatas()[seat].player->Score();
  }
  results.longestSet = std::max(results.longestSet, longestSet);
  results.sets += sets;
  results.moves += controller->Replay().ActionsCount();
  if (auto* winner = controller->Game()->Winner()) {
    ++results.personas[mix[controller->SeatOfPlayer(winner)]].wins;
  } else {
    // No actions were left, yet nobody had won.
    ++results.stalled;
  }
}

void Print(Results& results, int games) {
  for (auto& [type, persona] : results.personas) {
    auto& times = persona.milliseconds;
    // Sorted so that the median, the 99% mark and the worst can be read by position: of 200 times,
    // entries 100, 198 and the last.
    std::sort(times.begin(), times.end());
    fmt::print(
        "{:8} {:6} wins, {:5.1f} points a game, {:8} decisions: median {:.3f} ms, 99% {:.3f} ms, worst {:.1f} ms\n",
        Engine::NameOf(type), persona.wins, static_cast<double>(persona.points) / persona.games, times.size(),
        times[times.size() / 2], times[times.size() * 99 / 100], times.back());
  }
  fmt::print("{} games, {:.1f} sets a game, {:.0f} moves a set, {} in the longest, {} stalled\n", games,
             static_cast<double>(results.sets) / games, static_cast<double>(results.moves) / results.sets,
             results.longestSet, results.stalled);
  for (auto& [report, count] : results.reports) fmt::print("{} x {}\n", count, report);
}

}  // namespace

int main(int count, char** words) {
  int games = count > 1 ? std::atoi(words[1]) : 100;
  std::vector<PlayerType> personas;
  for (int i = 2; i < count; ++i) {
    // A word that names no persona is passed over.
    if (auto persona = Engine::EnumFromName<PlayerType>(words[i])) personas.push_back(*persona);
  }
  if (personas.empty()) personas = PlayerDescriptor::AllowedBotTypes;

  TestFolder folder;  // finished games delete what was saved of them
  Results results;
  Tessivar::QlorTester::SetFailedConditionHandler([&](auto, auto& module, auto& message, auto) {
    std::lock_guard lock(results.mutex);
    ++results.reports[module + ": " + message];
  });
  std::atomic<int> next = 0;
  std::vector<std::jthread> threads;
  for (int i = 0; i < 5; ++i) {
    threads.emplace_back([&] {
      for (int game = next++; game < games; game = next++) Play(game + 1, Mix(personas, game), results);
    });
  }
  // Destroying the threads joins them, so the results are complete and no longer shared.
  threads.clear();
  Print(results, games);
  // The exit status is 1 if any game stalled or any condition failed, otherwise 0.
  return results.stalled || !results.reports.empty();
}
