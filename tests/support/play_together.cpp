// Whole online games between four people, each with an application of his own, to whom everything happens that may.
#include <fstream>
#include <iostream>
#include <mutex>
#include <random>
#include <thread>

#include "tests/support/Moves.h"
#include "tests/support/RemotePlayer.h"
#include "tests/support/StandIns.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

// In the order of the seats; the first one is the host. The size is also the number of seats at a
// table.
constexpr std::array kNames{"Annie", "Benno", "Chloe", "David"};
constexpr double kDay = 86'400;
// Real time on the steady clock, not time in the game.
constexpr std::chrono::seconds kPatience{90};

enum class Event { LosesLink, AllLoseLinks, Crashes, ChangesDevice, RunsOutOfTime };
// Indexed by the value of Event, so both must keep the same order. The texts also become part of
// the names of pictures.
constexpr std::array kEventNames{"loses his link", "and all others lose their links", "crashes", "changes his device",
                                 "runs out of time"};
// Due as soon as the game has reached this turn, not exactly at it.
struct Mishap {
  int turn = 0;
  Event event{};
};

// Guards the output and also the list of faults in PlayGame, as the guests play in threads of
// their own.
std::mutex telling;
void Tell(const std::string& line) {
  std::lock_guard lock(telling);
  std::cout << line << std::endl;
}

struct Evening {
  TestFolder folder;
  StandIns standIns;
  std::string pictures;

  Evening() { folder.Write("services.xml", standIns.Services()); }

  // A copy of the latest report, which doesn't follow the game: whoever waits for a change must
  // fetch it again. There must be a report already.
  async::StatusReport Game() { return standIns.games.Reports().back(); }
  // A player has two numbers: the local one within this game, which turn_id uses, and that of his
  // account, which CutLinks takes. 0 if nobody has the name.
  static int32_t AccountOf(const async::StatusReport& game, const std::string& name, bool isLocal) {
    for (auto& player : game.players()) {
      if (player.name() == name) return isLocal ? player.id() : player.w_w_w_id();
    }
    return 0;
  }
};

// The last device is the one in use. There are two for a while when he changes, and TakeDevice
// must come before the first Now.
struct Guest {
  Evening& evening;
  std::string name;
  int device = 0;
  std::vector<std::unique_ptr<RemotePlayer>> devices;

  RemotePlayer& Now() { return *devices.back(); }
  void TakeDevice() {
    // Each device gets a folder of its own, such as Annie1 and then Annie2, so a new one starts
    // without the files of the old one.
    auto folder = evening.folder.path / (name + std::to_string(++device));
    devices.push_back(std::make_unique<RemotePlayer>(name, folder));
    Now().SignIn();
  }
  // A link that ends on the way leads back to the menu: he starts again.
  void ComeBack(const std::string& game) {
    for (int tries = 1;; ++tries) {
      try {
        Now().GoOnline();
        return Now().Resume(game);
      } catch (const std::runtime_error& error) {
        // The third failure goes up to the thread of the guest and becomes a fault of the game;
        // after the first two the application is ended and started over.
        if (tries == 3) throw;
        Tell("  " + name + " tries again after: " + error.what());
        Now().Crash();
      }
    }
  }
  void Picture(const std::string& what) {
    if (!evening.pictures.empty()) Now().Do({"save \"" + evening.pictures + "/" + name + " " + what + ".png\""});
  }

  void Suffer(Event event) {
    auto game = evening.Game();
    auto title = game.configuration().name();
    auto& server = evening.standIns.games;
    Tell("  turn " + std::to_string(game.turn_index()) + ": " + name + " " + kEventNames[static_cast<size_t>(event)]);
    switch (event) {
      case Event::LosesLink:
        return server.CutLinks(Evening::AccountOf(game, name, false));
      case Event::AllLoseLinks:
        return server.CutLinks();
      case Event::Crashes:
        Now().Crash();
        return ComeBack(title);
      case Event::ChangesDevice:
        TakeDevice();
        ComeBack(title);
        // The old device goes only after the new one has resumed the game, so for a while both
        // exist for the same account. Now is the last entry, which erasing the first leaves in
        // place.
        devices.erase(devices.begin());
        return;
      case Event::RunsOutOfTime:
        int32_t me = Evening::AccountOf(game, name, true);
        // He goes on with steps but makes no moves, so that the turn stays his once it comes. The
        // game may end before that, and then no time is skipped.
        while (game.status() == async::IN_PROGRESS && game.turn_id() != me) {
          Now().Do({"step 10"});
          game = evening.Game();
        }
        if (game.status() == async::IN_PROGRESS) server.Sleep(kDay);
    }
  }
  void Play(std::vector<Mishap> mishaps) {
    using Clock = std::chrono::steady_clock;
    // The mishaps are sorted with the latest first, so the next one due is at the back and
    // pop_back removes it cheaply.
    Now().Do({"wait Table 1000", "clock 0.1"});
    int32_t turn = 0;
    auto lastMove = Clock::now();
    while (!Now().Sees("Podium")) {
      Now().Do({"play 3"});
      if (std::exchange(turn, evening.Game().turn_index()) != turn) lastMove = Clock::now();
      if (Clock::now() - lastMove > kPatience) {
        // Taken before the throw, which ends this guest's evening.
        Picture("stuck");
        throw std::runtime_error(name + " waits for ever at turn " + std::to_string(turn));
      }
      // At most one mishap for each round of play: a second one that is due waits until after the
      // next "play 3". Those still left at the podium don't happen.
      if (mishaps.empty() || turn < mishaps.back().turn) continue;
      Suffer(mishaps.back().event);
      Picture(kEventNames[static_cast<size_t>(mishaps.back().event)]);
      mishaps.pop_back();
      // Given again because Now may be a new device by this time, which hasn't had the command
      // yet.
      Now().Do({"clock 0.1"});
    }
    Now().Do({"step 60"});
  }
};

// The other seats are for the computer, from the start or because nobody else came.
struct Table {
  size_t people = 4;
  bool startsEarly = false, isInstant = false;

  void Open(RemotePlayer& host) const {
    host.Do({"tap \"New game\"", "step 60", "tap advancedTab", "step 60"});
    // With two people, seats 2 and 3 go to the computer. If the table starts early they stay open,
    // and the host taps "Start now" later.
    for (size_t bot = people; bot < kNames.size() && !startsEarly; ++bot) {
      host.Do({"tap advanced/seat#" + std::to_string(bot), "step 60", "tap tiger", "step 30", "tap OK", "step 60"});
    }
    if (isInstant) host.Do({"tap robot", "step 10"});
    host.Do({"tap advanced/play"});
    if (people > 1) host.Do({"wait GameDetails 300", "step 60"});
  }
};

// Each at a time of his own. Who runs out of time may not come back.
std::map<std::string, std::vector<Mishap>> Mishaps(std::mt19937& random, size_t people) {
  std::map<std::string, std::vector<Mishap>> mishaps;
  // The one who will run out of time. Crash and change of device go to his neighbour, since both
  // need a game that can be resumed; with one person there is no running out of time, and he gets
  // both.
  size_t late = random() % people;
  auto add = [&](Event event, size_t person) {
    // Between turn 1 and 100 for each person, so up to 200 for two people. A turn beyond the end
    // of the game is harmless: Play stops at the podium.
    mishaps[kNames[person]].push_back({static_cast<int>(1 + random() % (100 * people)), event});
  };
  for (auto event : {Event::Crashes, Event::ChangesDevice}) add(event, people > 1 ? (late + 1) % people : 0);
  if (people > 1) add(Event::RunsOutOfTime, late);
  for (int i = 0; i < 4; ++i) add(i % 2 ? Event::LosesLink : Event::AllLoseLinks, random() % people);
  for (auto& [name, list] : mishaps) {
    std::sort(list.begin(), list.end(), [](auto& a, auto& b) { return a.turn > b.turn; });
  }
  return mishaps;
}

// What went wrong.
std::vector<std::string> PlayGame(const Table& table, std::mt19937& random, const std::string& pictures) {
  // Declared before the guests and so destroyed after them: each guest keeps a reference to it.
  Evening evening;
  evening.pictures = pictures;
  std::vector<std::unique_ptr<Guest>> guests;
  for (size_t i = 0; i < table.people; ++i) guests.push_back(std::make_unique<Guest>(evening, kNames[i]));
  std::vector<std::string> faults;
  // Runs the work for all guests at once and returns when the last is done. Exceptions are caught
  // within each thread, where they would otherwise end the whole program, and the faults can be
  // read without the lock after the joins.
  auto all = [&](auto work) {
    std::vector<std::thread> threads;
    for (auto& guest : guests) {
      threads.emplace_back([&, &guest = *guest] {
        try {
          work(guest);
        } catch (const std::exception& error) {
          std::lock_guard lock(telling);
          faults.push_back(error.what());
        }
      });
    }
    for (auto& thread : threads) thread.join();
  };
  all([](Guest& guest) {
    guest.TakeDevice();
    guest.Now().GoOnline();
  });
  if (!faults.empty()) return faults;
  auto& host = guests.front()->Now();
  host.Do({"step " + std::to_string(random() % 100)});  // the deal depends on it
  table.Open(host);
  for (size_t i = 1; i < guests.size(); ++i) guests[i]->Now().Join("Annie’s game");
  if (table.startsEarly) host.Do({"wait \"Start now\" 300", "step 60", "tap \"Start now\""});
  auto mishaps = Mishaps(random, table.people);
  all([&](Guest& guest) { guest.Play(mishaps[guest.name]); });
  if (!faults.empty()) return faults;

  auto game = evening.Game();
  auto moves = MovesOf(game);
  std::string podium;
  for (auto& guest : guests) {
    auto own = guest->Now().Do({"moves"});
    if (own != moves) {
      // Both texts are cut at the first difference: "a b c" against "a b d" is told as "c; there
      // d".
      auto place = std::mismatch(own.begin(), own.end(), moves.begin(), moves.end()).first - own.begin();
      faults.push_back(guest->name + " has other moves than the server: " + own.substr(place) + "; there " +
                       moves.substr(place));
    }
    std::string texts;
    for (auto& text : guest->Now().Podium()) texts += text + " | ";
    if (podium.empty()) podium = texts;
    if (podium != texts) faults.push_back(guest->name + " sees another podium: " + texts);
  }
  Tell("  " + std::to_string(game.turn_index()) + " moves; " + podium);
  return faults;
}

}  // namespace

// Arguments: the number of games, the first seed, and a folder for pictures. Each game has the
// next seed, so the third game from seed 5 can be repeated alone with "1 7".
int main(int count, char** arguments) {
  int games = count > 1 ? std::stoi(arguments[1]) : 1, failed = 0;
  unsigned seed = count > 2 ? static_cast<unsigned>(std::stoul(arguments[2])) : 1;
  for (int i = 0; i < games; ++i, ++seed) {
    std::mt19937 random(seed);
    // Seeds 1, 2, 3 and 4 give 3, 2, 1 and 4 people. Of each eight seeds, those with remainder 5
    // and 6 start early, with 3 and 2 people; remainder 7 is left out because he would be alone.
    Table table{4 - seed % 4, seed % 4 != 3 && seed % 8 > 4, random() % 2 == 0};
    Tell("Game " + std::to_string(seed) + ", " + std::to_string(table.people) + " people" +
         (table.startsEarly ? ", starts early" : "") + (table.isInstant ? ", the computer steps in at once" : ""));
    auto faults = PlayGame(table, random, count > 3 ? arguments[3] : "");
    for (auto& fault : faults) Tell("  FAILED " + fault);
    failed += !faults.empty();
  }
  Tell(std::to_string(games) + " games, " + std::to_string(failed) + " failed");
  return failed > 0;
}
