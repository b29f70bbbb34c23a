/*
 * Starts other programs through a shell, reads their output line by line and measures them from
 * outside: in real time up to the first drawn frame, or by the processor time they use while idle.
 * A Program owns its process, so its scope decides when the process ends. The driver takes its
 * commands from a file, which must be written before the start, and its answers tell how far it
 * has come.
 */
#include <benchmark/benchmark.h>

#include <signal.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <thread>

namespace {

namespace fs = std::filesystem;

// Another program, ended with its object.
class Program {
 public:
  // The shell prints its own process id and then exec puts the command in its place under the same
  // id. So the first line read is the id of the program itself, which kill and /proc need.
  explicit Program(const std::string& command) : _output(popen(("echo $$; exec " + command).c_str(), "r")) {
    _id = std::stoi(ReadLine());
  }
  ~Program() {
    // The signal comes first, because pclose waits for the program to end.
    kill(_id, SIGTERM);
    pclose(_output);
  }
  // A copy would signal and close the same process twice.
  Program(const Program&) = delete;

  // Empty once it has ended.
  std::string ReadLine() {
    char line[200] = "";
    std::string text = std::fgets(line, sizeof line, _output) ? line : "";
    return text.substr(0, text.find('\n'));
  }
  // Reads past other lines and returns false at the end of the output. An empty line counts as the
  // end too, so none may come before the line that is sought.
  bool ReadUntil(std::string_view start) {
    std::string line;
    do line = ReadLine();
    while (!line.empty() && !line.starts_with(start));
    return !line.empty();
  }

  // Of all its threads.
  double ProcessorSeconds() const {
    std::ifstream stream("/proc/" + std::to_string(_id) + "/stat");
    std::string text;
    std::getline(stream, text);
    // The program's name stands in parentheses and may itself contain spaces or parentheses, so
    // counting starts from the last one. Four characters further, past ") S ", begins the parent's
    // id.
    std::istringstream numbers(text.substr(text.rfind(')') + 4));
    double skipped = 0, user = 0, system = 0;
    // Ten fields lie between the state and the two times, user and system, which are given in
    // clock ticks. With 100 ticks a second, 150 + 50 ticks are 2 seconds.
    for (int i = 0; i < 10; ++i) numbers >> skipped;
    numbers >> user >> system;
    return (user + system) / static_cast<double>(sysconf(_SC_CLK_TCK));
  }

 private:
  FILE* _output;
  pid_t _id;
};

std::string Quoted(const fs::path& path) {
  std::ostringstream quoted;
  // A path streams itself in double quotes, so the shell keeps one with spaces together.
  quoted << path;
  return quoted.str();
}

// The app driver with commands from a file.
std::string Driver(const fs::path& folder, const char* commands) {
  fs::create_directories(folder);
  std::ofstream(folder / "commands") << commands;
  auto driver = fs::read_symlink("/proc/self/exe").parent_path() / "driver";
  return Quoted(driver) + " 2>/dev/null < " + Quoted(folder / "commands");
}

constexpr const char* kScene = R"(<scene>
  <object name="Eye"><Camera/></object>
  <object name="Canvas"><Canvas/>
    <object name="Panel" rect="stretch"><Image sprite="panel-sea"/></object>
    <object name="Button" size="300 90"><Image sprite="button"/></object>
  </object>
</scene>)";

// One iteration: the whole program from its start to the first drawn frame, in real time.
void RunToFirstFrame(benchmark::State& state, const std::string& command) {
  for (auto _ : state) {
    Program driver(command);
    bool isDrawn = driver.ReadUntil("ok draw");
    state.PauseTiming();
    if (!isDrawn) state.SkipWithError("the driver drew nothing");
    state.ResumeTiming();
  }
}

void FirstFrameOfASimpleScene(benchmark::State& state) {
  auto folder = fs::temp_directory_path() / "first-frame-bench";
  fs::create_directories(folder / "scenes");
  std::ofstream(folder / "scenes/Simple.xml") << kScene;
  // exec expects a program and not an assignment, so env sets the variable and then becomes the
  // driver.
  RunToFirstFrame(state, "env GAME_ASSETS=" + Quoted(folder) + " " + Driver(folder, "start Simple\ndraw\n"));
  fs::remove_all(folder);
}
BENCHMARK(FirstFrameOfASimpleScene)->UseRealTime()->Unit(benchmark::kMillisecond);

void FirstFrameOfTheSplash(benchmark::State& state) {
  auto folder = fs::temp_directory_path() / "splash-bench";
  RunToFirstFrame(state, Driver(folder, "start Splash\ndraw\n"));
  fs::remove_all(folder);
}
BENCHMARK(FirstFrameOfTheSplash)->UseRealTime()->Unit(benchmark::kMillisecond);

// One iteration: the processor time that ten seconds of a scene take while nobody touches anything, in a window that
// the processor draws.
void Idle(benchmark::State& state, const std::string& scene) {
  Program screen("Xvfb -displayfd 1 -screen 0 1280x720x24 2>/dev/null");
  // Xvfb picks a free display and writes its number to descriptor 1, its output. This is the
  // second line, as the constructor has taken the first; a 5 becomes DISPLAY=:5.
  auto display = screen.ReadLine();
  if (display.empty()) return state.SkipWithError("there is no Xvfb");
  auto folder = fs::temp_directory_path() / "idle-bench";
  // Declared after the screen and so destroyed before it: the driver never outlives its display.
  Program driver("env DISPLAY=:" + display + " " +
                 Driver(folder, ("clock 0.1\nstart " + scene + "\nstep 200\nshow\n").c_str()));
  if (!driver.ReadUntil("ok step")) return state.SkipWithError("the driver showed nothing");
  std::this_thread::sleep_for(std::chrono::seconds(7));  // until all pictures are read, and ornaments rest
  for (auto _ : state) {
    double before = driver.ProcessorSeconds();
    std::this_thread::sleep_for(std::chrono::seconds(10));
    // Only the difference counts, so start and loading are left out. With several busy threads it
    // can exceed the ten seconds that pass.
    state.SetIterationTime(driver.ProcessorSeconds() - before);
  }
  fs::remove_all(folder);
}
void IdleTable(benchmark::State& state) { Idle(state, "GameScreen"); }
BENCHMARK(IdleTable)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void IdleMenu(benchmark::State& state) { Idle(state, "MainScreen"); }
BENCHMARK(IdleMenu)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
