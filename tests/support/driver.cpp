// The app driver as a program: one command a line from standard input. "help" lists them.

#include <unistd.h>

#include <filesystem>
#include <iomanip>
#include <iostream>
#include <sstream>
#include <thread>

#include "app/Compose.h"
#include "engine/platform/Files.h"
#include "engine/platform/PreferenceStore.h"
#include "foundation/CoreApplication.h"
#include "tests/support/AppDriver.h"
#include "tests/support/Moves.h"
#include "tests/support/OpeningLink.h"
#include "tests/support/TableGame.h"
#include "tests/support/TablePlayer.h"

using namespace Engine;

namespace {

using Words = std::vector<std::string>;

// Empty until the first start, and again if a start fails.
std::unique_ptr<AppDriver> app;
// Seconds of a frame. It outlives the application, so a clock set before a start counts for it.
float step = 1 / 60.0f;
std::string services;  // a file that says where the outside services are
std::string data;      // a folder that outlives the application

// Commands that need an application come through here, so that without one they fail with a
// message.
AppDriver& App() {
  if (!app) throw std::runtime_error("start a scene first");
  return *app;
}

// Index 0 is the command itself, its first argument has index 1.
const std::string& Word(const Words& words, size_t index) {
  if (index >= words.size()) throw std::runtime_error("something is missing; see help");
  return words[index];
}

// Takes the whole word or nothing: for "12px" stof stops at 2 of 4 characters, which is refused. A
// word that doesn't begin with a number makes stof itself throw.
float Number(const std::string& word) {
  size_t end = 0;
  float number = std::stof(word, &end);
  if (end != word.size()) throw std::runtime_error(word + " is no number");
  return number;
}

// Looks at the characters alone, to tell numbers from names. "1-2" passes here and fails later in
// Number.
bool IsNumber(const std::string& word) {
  return !word.empty() && word.find_first_not_of("-.0123456789") == std::string::npos;
}

Vec2 Pixel(const Words& words, size_t index) { return {Number(Word(words, index)), Number(Word(words, index + 1))}; }

Vec2 Size(const std::string& word) {
  auto cross = word.find('x');
  if (cross == word.npos) throw std::runtime_error("a size looks like 1280x720");
  return {Number(word.substr(0, cross)), Number(word.substr(cross + 1))};
}

void Prefer(const std::string& setting) {
  // The first "=" separates, so the value may contain others.
  auto equals = setting.find('=');
  if (equals == setting.npos) throw std::runtime_error("a setting looks like name=value");
  auto name = setting.substr(0, equals), value = setting.substr(equals + 1);
  PreferenceStore store;
  // The look of the value decides its type: "3" is stored as an integer, "3.0" as a float, "on" or
  // nothing as a string. A setting must be written the way the application reads it.
  if (!IsNumber(value)) return store.SetString(name, value);
  value.find('.') == value.npos ? store.SetInt(name, std::stoi(value)) : store.SetFloat(name, std::stof(value));
}

void Start(const Words& words) {
  AppDriver::Setup setup;
  setup.scene = Word(words, 1);
  setup.step = step;
  if (words.size() > 2) setup.screen = Size(words[2]);
  setup.compose = [&] {
    // Comes first, because services.xml below goes to whatever folder is set by then.
    if (!data.empty()) Files::SetPersistentFolder(data);
    // Settings begin after the scene and the size, so they can't be given without a size.
    for (size_t i = 3; i < words.size(); ++i) Prefer(words[i]);
    using Copy = std::filesystem::copy_options;
    if (!services.empty()) {
      // A kept folder may still have the file of an earlier start, hence the overwriting.
      std::filesystem::copy_file(services, Files::PersistentFolder() / "services.xml", Copy::overwrite_existing);
    }
    Tessivar::Compose();
  };
  // Ends the old application before the new one is built. The assignment alone would build the new
  // one first, and for a while there would be two.
  app.reset();
  app = std::make_unique<AppDriver>(setup);
  if (Tessivar::GameScreen::FindGameScreen()) GiveTableAGame();
}

// Servers take real time.
bool WaitFor(const std::function<bool()>& condition, float seconds) {
  return App().WaitUntil(
      [&] {
        bool isOpening = IsLinkOpening(Tessivar::CoreApplication::Instance()->OstrelayManager());
        // Without a pause the frames would run through the time limit before a server could
        // answer. With no services set nothing outside is waited for, and it goes at full speed.
        if (!services.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(isOpening ? 16 : 1));
        return condition();
      },
      seconds);
}

void Play(const Words& words) {
  TableHands hands{App()};
  auto& what = Word(words, 1);
  // "play 30" plays for that time, "play Result 60" until Result is there but no longer than 60,
  // and "play Result" has a limit so high that it hardly counts.
  bool isForAWhile = IsNumber(what);
  auto isDone = [&, frame = 0]() mutable {
    if (++frame % 5 != 0) return false;  // looking takes longer than anything else
    try {
      // What fails here is tried again five checks later, when the table may be free.
      hands.Act();
    } catch (const std::runtime_error&) {  // an alert came over it
    }
    // When only time was given this stays false, so WaitFor runs to its end, and that is no
    // failure below.
    return !isForAWhile && App().IsThere(what);
  };
  float seconds = isForAWhile || words.size() > 2 ? Number(words.back()) : 100000;
  if (!WaitFor(isDone, seconds) && !isForAWhile) throw std::runtime_error(what + " did not come");
}

void Wait(const Words& words) {
  // "wait no Alert 5" has its object at 2 and its time at 3; without "no" both stand one place
  // earlier. With no time given it waits 10 seconds.
  bool isGone = Word(words, 1) == "no";
  auto& what = Word(words, isGone ? 2 : 1);
  float seconds = words.size() > (isGone ? 3u : 2u) ? Number(words.back()) : 10;
  if (WaitFor([&] { return App().IsThere(what) != isGone; }, seconds)) return;
  throw std::runtime_error(what + (isGone ? " is still there" : " did not come"));
}

void Tap(const Words& words) {
  // A single number is the name or text of an object: "tap 7" taps what shows 7, "tap 7 9" a
  // point.
  words.size() > 2 && IsNumber(words[1]) ? App().Tap(Pixel(words, 1)) : App().Tap(Word(words, 1));
}

void Drag(const Words& words) {
  // Four numbers are two points. After an object, the two numbers are a way from its centre: "drag
  // Card 0 -200" goes straight up.
  if (IsNumber(Word(words, 1))) return App().Drag(Pixel(words, 1), Pixel(words, 3));
  Vec2 from = App().PixelsOf(App().Get(words[1])).Center();
  App().Drag(from, from + Pixel(words, 2));
}

void TellMoves(const Words&) {
  auto* table = Tessivar::GameScreen::FindGameScreen();
  if (!table || !table->GameController()) throw std::runtime_error("there is no game on a table");
  auto& game = *table->GameController();
  std::vector<uint32_t> scores;
  // In the order of the seats, as MovesOf gets no names with them.
  for (auto& seat : game.PlayerGameDatas()) scores.push_back(seat.player->Score());
  std::cout << MovesOf(game.Replay().Save().opaque_state(), scores);
}

// Declared early, because the table names Help and Help goes through the table.
void Help(const Words&);

// Plain function pointers hold only lambdas without captures, so commands share their state
// through the variables above.
struct Command {
  std::string_view name, use;
  void (*run)(const Words&);
};
const Command kCommands[] = {
    {"start", "SCENE [1280x720 [SETTING=VALUE ...]]   a fresh application", Start},
    {"services", "FILE.xml   where the next application finds its servers; stand_ins writes one",
     [](const Words& words) { services = Word(words, 1); }},
    {"data", "FOLDER   of the next application, kept for one that comes later",
     [](const Words& words) { data = Word(words, 1); }},
    {"clock", "SECONDS   of a frame: 0.1 for playing whole games",
     [](const Words& words) {
       step = Number(Word(words, 1));
       // The running application gets the new step at once, later ones get it in Start.
       if (app) app->SetStep(step);
     }},
    {"screen", "1280x720", [](const Words& words) { App().SetScreen(Size(Word(words, 1))); }},
    {"step", "[FRAMES]",
     [](const Words& words) { App().Step(words.size() > 1 ? static_cast<int>(Number(words[1])) : 1); }},
    {"wait", "[no] OBJECT [SECONDS]   until it is there, or no longer", Wait},
    {"play", "OBJECT [SECONDS] | SECONDS   at the table, by taps, until it is there or the time is over", Play},
    {"moves", "of the game on the table, and its scores", TellMoves},
    {"there", "OBJECT   yes or no",
     [](const Words& words) { std::cout << (App().IsThere(Word(words, 1)) ? "yes\n" : "no\n"); }},
    {"tap", "OBJECT | X Y", Tap},
    {"drag", "X Y X Y | OBJECT RIGHT DOWN", Drag},
    {"type", "TEXT", [](const Words& words) { App().Type(Word(words, 1)); }},
    {"press", "KEY   Enter, Escape, Shift+Tab", [](const Words& words) { App().Press(Word(words, 1)); }},
    {"pad", "BUTTON   a, b, leftshoulder, dpup", [](const Words& words) { App().PressPad(Word(words, 1)); }},
    {"tree", "[OBJECT]   with places, components and texts",
     [](const Words& words) { std::cout << App().Tree(words.size() > 1 ? &App().Get(words[1]) : nullptr); }},
    {"draw", "a frame, to nowhere", [](const Words&) { App().TakePicture(); }},
    {"save", "FILE.png", [](const Words& words) { App().SavePicture(Word(words, 1)); }},
    {"show", "goes on in a window, in real time, until it is closed", [](const Words&) { App().Show(); }},
    {"help", "", Help},
};

void Help(const Words&) {
  for (auto& command : kCommands) std::cout << "  " << command.name << " " << command.use << "\n";
  std::cout << "An object is named by its name, a path, or a text it shows. Words with blanks stand in quotes.\n";
}

void Run(const std::string& line) {
  std::istringstream stream(line);
  Words words;
  // Quotes keep blanks in one word: tap "New game" gives two words.
  for (std::string word; stream >> std::quoted(word);) words.push_back(word);
  // Empty lines and comments do nothing and are answered with ok.
  if (words.empty() || words[0][0] == '#') return;
  for (auto& command : kCommands) {
    if (command.name == words[0]) return command.run(words);
  }
  throw std::runtime_error("there is no command " + words[0] + "; see help");
}

}  // namespace

// Ends at the first command that fails, unless a person types them.
int main() {
  // Answers alone go to the standard output.
  Log::SetSink([](auto, auto line) { std::cerr << std::string(line) + "\n"; });
  bool isPerson = isatty(STDIN_FILENO);
  int result = 0;
  // A failure in a script ends the loop, since later commands would build on a state that never
  // came.
  for (std::string line; result == 0 && std::getline(std::cin, line);) {
    try {
      Run(line);
      // Flushed with each line, so a program that reads through a pipe gets its answer before it
      // sends the next command.
      std::cout << "ok " << line << std::endl;
    } catch (const std::exception& error) {
      std::cout << "failed " << line << ": " << error.what() << std::endl;
      if (!isPerson) result = 1;
    }
  }
  // Ended here and not with the global variables, when others that it uses might already be gone.
  app.reset();
  return result;
}
