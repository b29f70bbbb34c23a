// The game server and the web service, on this device only, for trying online play by hand.
#include <iostream>

#include "tests/support/StandIns.h"

int main() {
  StandIns servers;
  std::cout << servers.Services() << std::flush;
  std::cerr << "Annie, Benno, Chloe and David are there, all with the password \"password\". \"cut\" ends their links, "
               "Enter all.\n";
  for (std::string line; std::getline(std::cin, line) && line == "cut";) servers.games.CutLinks();
}
