#include <benchmark/benchmark.h>

#include "app/Compose.h"
#include "engine/window/Application.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "tests/support/TableGame.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

// One iteration: a frame of the table while computer players play, up to the renderer, which only records.
void TableFrame(benchmark::State& state) {
  TestFolder folder;
  Engine::Application application;
  Compose();
  auto& world = application.World();
  auto loading = world.LoadScene("GameScreen");
  while (!loading->IsDone()) world.Step(0.1f);
  GiveTableAGame();
  for (int i = 0; i < 70; ++i) world.Step(0.1f);  // the deal
  for (auto _ : state) {
    world.Step(1 / 60.0f);
    // The person passes or plays what the arrows offer first.
    auto* controller = GameScreen::FindGameScreen()->GameController().get();
    auto* player = controller ? controller->CurrentPlayer() : nullptr;
    if (!player || player != controller->LocalHumanPlayer() || controller->HasGameActions()) continue;
    state.PauseTiming();
    if (controller->AllowedCombinations().empty()) {
      controller->Pass();
    } else {
      player->HandToPlay() = controller->AllowedCombinations().front();
      HasFlag(*player->MustPlay(), RulesEngine::PlayType::GiveCard) ? controller->GiveSelectedCard()
                                                                    : controller->PlaySelectedHand();
    }
    state.ResumeTiming();
  }
}
BENCHMARK(TableFrame)->Unit(benchmark::kMillisecond)->Iterations(4000);

}  // namespace
