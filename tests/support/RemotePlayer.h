#pragma once

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

// Somebody who plays online through nothing but his screens: the app driver, in a process of its own. What fails there
// is a std::runtime_error.
class RemotePlayer {
 public:
  // The device is a folder for his data, and "services.xml" beside it says where the servers are.
  RemotePlayer(std::string name, std::filesystem::path device) : _name(std::move(name)), _device(std::move(device)) {
    signal(SIGPIPE, SIG_IGN);
    std::filesystem::create_directories(_device);
    Start();
  }
  ~RemotePlayer() { End(); }
  RemotePlayer(const RemotePlayer&) = delete;
  RemotePlayer& operator=(const RemotePlayer&) = delete;

  const std::string& Name() const { return _name; }

  // What the last command said.
  std::string Do(const std::vector<std::string>& commands) {
    std::string said;
    for (auto& command : commands) {
      fputs((command + "\n").c_str(), _commands);
      fflush(_commands);
      said.clear();
      std::string line;
      while ((line = ReadLine()) != "ok " + command + "\n") {
        said += line;
        if (line.empty()) throw std::runtime_error(_name + ": " + command + "\n" + said);
      }
    }
    return said;
  }
  bool Sees(const std::string& what) { return Do({"there \"" + what + "\""}) == "yes\n"; }

  void SignIn() {
    Do({"tap \"Sign in\"", "step 60", "tap Yes", "step 60", "tap field", "type " + _name, "tap Next",
        "wait \"Welcome back!\" 300", "step 60", "tap field", "type password", "press Enter", "wait no SignIn 300",
        "step 60"});
  }
  // Whoever loses his link on the way is told so, and tries again.
  void GoOnline() {
    Do({"tap Play", "step 60", "tap PlayMenu/online"});
    for (int i = 0; !Sees("New game"); ++i) {
      if (i > 3000) throw std::runtime_error(_name + " never gets online");
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      Do({"step"});
      if (Sees("OK")) Do({"step 30", "tap OK", "step 60", "tap PlayMenu/online"});
    }
    Do({"step 60"});
  }
  // Games of the list.
  void Join(const std::string& game) {
    Do({"tap \"Join or resume\"", "wait \"" + game + "\" 300", "step 30", "tap \"" + game + "\"", "step 30",
        "tap join"});
  }
  void Resume(const std::string& game) {
    Do({"tap \"Join or resume\"", "wait \"" + game + "\" 300", "step 30", "tap \"" + game + "\"", "step 30",
        "tap resume", "wait GameDetails 300", "step 60", "tap GameDetails/resume", "wait Table 1000"});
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

  // Without a warning; the device keeps what it has.
  void Crash() {
    kill(_process, SIGKILL);
    End();
    Start();
  }

 private:
  void Start() {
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
    Do({"services " + (_device.parent_path() / "services.xml").string(), "data " + _device.string(),
        "start MainScreen 1280x720 LinuxSettings.Core.AnimationLevel=2", "step 60"});
  }
  void End() {
    fclose(_commands);
    fclose(_answers);
    waitpid(_process, nullptr, 0);
  }
  std::string ReadLine() {
    char* text = nullptr;
    size_t room = 0;
    auto length = getline(&text, &room, _answers);
    std::string line(text, length > 0 ? static_cast<size_t>(length) : 0);
    free(text);
    return line;
  }

  std::string _name;
  std::filesystem::path _device;
  pid_t _process = 0;
  FILE *_commands = nullptr, *_answers = nullptr;
};
