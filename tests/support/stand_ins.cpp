// The game server and the web service, on this device only, for trying online play by hand.
#include <iostream>
#include <sstream>

#include "tests/support/Moves.h"
#include "tests/support/StandIns.h"

int main() {
  StandIns standIns;
  auto& games = standIns.games;
  // Alone on the standard output, so that it can be redirected into a file; all other text goes to
  // the error stream. The flush matters because the program then waits for input.
  std::cout << standIns.Services() << std::flush;
  std::cerr << "Annie, Benno, Chloe and David are there, all with the password \"password\". \"cut\" ends their links, "
               "\"sleep 3600\" lets that many seconds of their clocks pass, \"moves\" tells the last game, Enter ends "
               "all.\n";
  for (std::string line; std::getline(std::cin, line) && !line.empty();) {
    std::istringstream words(line);
    std::string word;
    double seconds = 0;
    // A missing number leaves 0 seconds. Unknown words do nothing but are still answered with
    // "ok".
    words >> word >> seconds;
    if (word == "cut") games.CutLinks();
    if (word == "sleep") games.Sleep(seconds);
    if (auto reports = games.Reports(); word == "moves" && !reports.empty()) std::cerr << MovesOf(reports.back());
    std::cerr << "ok " << line << '\n';
  }
}
