/*
 * Times the start of the separate driver program up to its first drawn frame, once with a tiny
 * scene written here and once with the game's own first scene. The driver reads its commands from
 * a file through the shell and answers on its output, where the line "ok draw" stops the wait.
 * Real time is measured, since the work happens in another process.
 */
#include <benchmark/benchmark.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "app/Compose.h"

namespace {

constexpr const char* kScene = R"(<scene>
  <object name="Eye"><Camera/></object>
  <object name="Canvas"><Canvas/>
    <object name="Panel" rect="stretch"><Image sprite="panel-sea"/></object>
    <object name="Button" size="300 90"><Image sprite="button"/></object>
  </object>
</scene>)";

// One iteration: the whole program from its start to the first drawn frame of a scene, in real time.
void RunToFirstFrame(benchmark::State& state, const std::string& scene, const std::string& settings) {
  auto commands = std::filesystem::temp_directory_path() / "first-frame-bench-commands";
  std::ofstream(commands) << "start " + scene + "\ndraw\n";
  // The driver is looked for beside the benchmark's own executable, so the working directory does
  // not matter.
  auto driver = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "driver";
  std::string command = settings + " '" + driver.string() + "' < '" + commands.string() + "' 2>/dev/null";

  char line[200];
  for (auto _ : state) {
    auto* output = popen(command.c_str(), "r");
    bool isDrawn = false;
    while (!isDrawn && std::fgets(line, sizeof line, output)) isDrawn = std::string_view(line).starts_with("ok draw");
    // pclose waits until the driver has ended, and its shutdown is not part of the first frame.
    state.PauseTiming();
    pclose(output);
    state.ResumeTiming();
    if (!isDrawn) state.SkipWithError("the driver drew nothing");
  }
  std::filesystem::remove(commands);
}

void FirstFrame(benchmark::State& state) {
  auto folder = std::filesystem::temp_directory_path() / "first-frame-bench";
  std::filesystem::create_directories(folder / "scenes");
  std::ofstream(folder / "scenes/Simple.xml") << kScene;
  // An assignment in front of the command makes the shell put it into the driver's environment
  // only.
  RunToFirstFrame(state, "Simple", "GAME_ASSETS='" + folder.string() + "'");
  std::filesystem::remove_all(folder);
}
BENCHMARK(FirstFrame)->UseRealTime()->Unit(benchmark::kMillisecond);

void FirstFrameOfTheGame(benchmark::State& state) { RunToFirstFrame(state, Tessivar::kFirstScene, ""); }
BENCHMARK(FirstFrameOfTheGame)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
