// The game server and the web service, on this device only, for trying online play by hand.
#include <iostream>

#include "tests/support/GameServer.h"
#include "tests/support/WebService.h"

int main() {
  WebService web;
  GameServer games([&web](const std::string& accessToken) -> std::optional<GameServer::Account> {
    auto player = web.AccountOf(accessToken);
    if (!player) return {};
    return GameServer::Account{player->id,    player->name,      player->karma,   player->rank,
                               player->games, player->rankScore, player->features};
  });
  std::string address = web.Address();
  std::cout << "<OutsideServices>\n"
            << "  <web address=\"" << address << "\" clientId=\"game\" clientSecret=\"secret\"/>\n"
            << "  <content address=\"" << address << "\"/>\n"
            << "  <upload address=\"" << address << "\"/>\n"
            << "  <game address=\"127.0.0.1\" port=\"" << games.Port() << "\" UseSSL=\"false\"/>\n"
            << "</OutsideServices>" << std::endl;
  std::cerr << "Annie, Benno, Chloe and David are there, all with the password \"password\". \"cut\" ends their links, "
               "Enter all.\n";
  for (std::string line; std::getline(std::cin, line) && line == "cut";) games.CutLinks();
}
