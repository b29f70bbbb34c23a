// People play with each other, each with an application of his own, through nothing but their screens.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "tests/support/StandIns.h"
#include "tests/support/TestFolder.h"

namespace {

// The app driver in a process of its own.
class Player {
 public:
  Player(std::string name, const std::filesystem::path& services) : _name(std::move(name)) {
    int commands[2], answers[2];
    if (pipe2(commands, O_CLOEXEC) != 0 || pipe2(answers, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    auto driver = (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "driver").string();
    _process = fork();
    if (_process == 0) {
      dup2(commands[0], STDIN_FILENO);
      dup2(answers[1], STDOUT_FILENO);
      execl(driver.c_str(), driver.c_str(), nullptr);
      _exit(1);
    }
    close(commands[0]);
    close(answers[1]);
    _commands = fdopen(commands[1], "w");
    _answers = fdopen(answers[0], "r");
    Do({"services " + services.string(), "start MainScreen", "step 60"});
  }
  ~Player() {
    fclose(_commands);
    fclose(_answers);
    waitpid(_process, nullptr, 0);
  }

  // What the last one said. The first that fails ends it all.
  std::string Do(const std::vector<std::string>& commands) {
    std::string said;
    for (auto& command : commands) {
      if (!_isWell) return {};
      fputs((command + "\n").c_str(), _commands);
      fflush(_commands);
      said.clear();
      std::string line;
      while ((line = ReadLine()) != "ok " + command + "\n") {
        said += line;
        _isWell = !line.empty();
        if (_isWell) continue;
        ADD_FAILURE() << _name << ": " << command << "\n" << said;
        return {};
      }
    }
    return said;
  }
  void SignIn() {
    Do({"tap \"Sign in\"", "step 60", "tap Yes", "step 60", "tap field", "type " + _name, "tap Next",
        "wait \"Welcome back!\" 300", "step 60", "tap field", "type password", "press Enter", "wait no SignIn 300",
        "step 60", "tap Play", "step 60", "tap PlayMenu/online", "wait \"New game\" 300", "step 60"});
  }
  // Names, scores and ranks, as the podium shows them.
  std::vector<std::string> Podium() {
    std::vector<std::string> texts;
    auto tree = Do({"tree Podium"});
    for (size_t start = 0; (start = tree.find('"', start)) != tree.npos;) {
      auto end = tree.find('"', start + 1);
      texts.push_back(tree.substr(start + 1, end - start - 1));
      start = end + 1;
    }
    return texts;
  }

 private:
  std::string ReadLine() {
    char* text = nullptr;
    size_t room = 0;
    auto length = getline(&text, &room, _answers);
    std::string line(text, length > 0 ? static_cast<size_t>(length) : 0);
    free(text);
    return line;
  }

  std::string _name;
  pid_t _process = 0;
  FILE *_commands = nullptr, *_answers = nullptr;
  bool _isWell = true;
};

TEST(PlayTogetherTest, ThroughBrokenLinksToTheSamePodium) {
  signal(SIGPIPE, SIG_IGN);
  TestFolder folder;
  StandIns servers;
  auto services = folder.Write("services.xml", servers.Services());

  Player annie("Annie", services), benno("Benno", services);
  annie.SignIn();
  benno.SignIn();
  annie.Do({"tap \"New game\"", "step 60", "tap Play", "wait GameDetails 300", "step 60"});
  benno.Do({"tap \"Join or resume\"", "wait \"Annie’s game\" 300", "step 30", "tap \"Annie’s game\"", "step 30",
            "tap join", "wait GameDetails 300"});
  annie.Do({"wait \"Start now\" 300", "step 30", "tap \"Start now\""});

  auto play = [](Player& player) { player.Do({"wait Table 1000", "clock 0.1", "play Podium 6000", "step 60"}); };
  std::thread others([&] { play(benno); });
  std::atomic<bool> isOver = false;
  std::thread cutter([&] {
    for (int i = 0; !isOver; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
      if (i == 10 || i == 25 || i == 40) servers.games.CutLinks();
    }
  });
  play(annie);
  others.join();
  isOver = true;
  cutter.join();
  auto podium = annie.Podium();
  EXPECT_GT(podium.size(), 12u);
  EXPECT_EQ(podium, benno.Podium());
}

}  // namespace
