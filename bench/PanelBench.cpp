/*
 * Measures what the tabs beside the table cost while a game waits for a person's move: an idle
 * frame with a tab shown, and the frame in which a tab opens. Table first plays a real game to a
 * fixed length of its log, so the tabs have something to show, and both benchmarks then drive the
 * world frame by frame.
 */
#include <benchmark/benchmark.h>

#include "controller/GameLog.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;
using Delegate = TessivarApplicationDelegate;

namespace {

// A person thinks about his move, with some of the tabs beside the table.
struct Table {
  TablePlayer player;

  Table() {
    player.SetFast(true);
    player.driver.Step(2);
    player.PlayUntil([this] { return player.Screen().GameController()->GameLog().Size() == 20; });
    // The log can reach 20 entries during another player's turn, so this waits until the person
    // can act.
    player.driver.WaitUntil([this] { return player.CanPress("nextButton") || player.CanPress("passButton"); }, 60);
    Step(60);
  }
  void Show(uint32_t tabs) { Delegate::Instance()->SetCommunityHubDisplayedContent(tabs); }
  void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i) player.driver.World().Step(1 / 60.0f);
  }
};

void IdleFrameBesideTabs(benchmark::State& state) {
  Table table;
  table.Show(static_cast<uint32_t>(state.range(0)));
  table.Step(60);
  for (auto _ : state) table.Step();
}
BENCHMARK(IdleFrameBesideTabs)
    ->ArgName("tabs")
    ->Arg(Delegate::Empty)
    ->Arg(Delegate::QuickRules)
    ->Arg(Delegate::GameLog)
    ->Unit(benchmark::kMillisecond);

// From nothing to the end of its first frame.
void OpenTab(benchmark::State& state) {
  Table table;
  for (auto _ : state) {
    // Closing the tab and the three frames after it are not timed, so that each iteration opens it
    // from nothing.
    state.PauseTiming();
    table.Show(Delegate::Empty);
    table.Step(3);
    state.ResumeTiming();
    table.Show(static_cast<uint32_t>(state.range(0)));
    table.Step();
  }
}
BENCHMARK(OpenTab)
    ->ArgName("tab")
    ->Arg(Delegate::UserAccount)
    ->Arg(Delegate::QuickRules)
    ->Arg(Delegate::GameLog)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);

}  // namespace
