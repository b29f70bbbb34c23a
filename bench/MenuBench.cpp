#include <benchmark/benchmark.h>

#include "app/Compose.h"
#include "engine/window/Application.h"
#include "tests/support/TestFolder.h"

namespace {

// One iteration: a frame of the main menu while nobody touches it, up to the renderer, which only records.
void IdleMenuFrame(benchmark::State& state) {
  TestFolder folder;
  Engine::Application application;
  Tessivar::Compose();
  auto& world = application.World();
  auto loading = world.LoadScene("MainScreen");
  while (!loading->IsDone()) world.Step(0.1f);
  for (int i = 0; i < 20; ++i) world.Step(0.1f);
  for (auto _ : state) world.Step(1 / 60.0f);
}
BENCHMARK(IdleMenuFrame)->Unit(benchmark::kMillisecond);

}  // namespace
