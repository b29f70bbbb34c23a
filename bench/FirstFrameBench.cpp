#include <benchmark/benchmark.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

namespace {

constexpr const char* kScene = R"(<scene>
  <object name="Eye"><Camera/></object>
  <object name="Canvas"><Canvas/>
    <object name="Panel" rect="stretch"><Image sprite="panel-sea"/></object>
    <object name="Button" size="300 90"><Image sprite="button"/></object>
  </object>
</scene>)";

// One iteration: the whole program from its start to the first drawn frame of a simple scene, in real time.
void FirstFrame(benchmark::State& state) {
  auto folder = std::filesystem::temp_directory_path() / "first-frame-bench";
  std::filesystem::create_directories(folder / "scenes");
  std::ofstream(folder / "scenes/Simple.xml") << kScene;
  std::ofstream(folder / "commands") << "start Simple\ndraw\n";
  auto driver = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "driver";
  std::string command =
      "GAME_ASSETS='" + folder.string() + "' '" + driver.string() + "' < '" + (folder / "commands").string() + "'";

  char line[200];
  for (auto _ : state) {
    auto* output = popen(command.c_str(), "r");
    bool isDrawn = false;
    while (!isDrawn && std::fgets(line, sizeof line, output)) isDrawn = std::string_view(line).starts_with("ok draw");
    state.PauseTiming();
    pclose(output);
    state.ResumeTiming();
    if (!isDrawn) state.SkipWithError("the driver drew nothing");
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(FirstFrame)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
