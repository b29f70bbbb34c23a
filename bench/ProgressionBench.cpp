#include <benchmark/benchmark.h>

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "tests/progression/Achievements.h"
#include "tests/progression/AuthoredGame.h"
#include "tests/rules/HandOf.h"

using namespace Tessivar;

namespace {

// What all achievements together make of one move at the table.
void AchievementsWatchAMove(benchmark::State& state) {
  Engine::World world;
  Engine::Input input;
  Engine::Object::Create("Application").Add<CoreApplication>();
  world.Step(0);
  auto& notifCenter = CoreApplication::Instance()->NotificationCenter();
  Achievements achievements(notifCenter);
  AuthoredGame game;
  PlayerDidPlayNotification move(game.Context(), &game.Seat(0), HandOf("3G2, 3Y, 10G, 10Y"), false);
  for (auto _ : state) notifCenter.PostNotification(move);
}
BENCHMARK(AchievementsWatchAMove)->Unit(benchmark::kMicrosecond);

}  // namespace
