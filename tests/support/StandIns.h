#pragma once

#include "tests/support/GameServer.h"
#include "tests/support/WebService.h"

// What services.xml says when servers on this device play all outside services. Without a port there is no game server.
inline std::string ServicesAt(const std::string& web, int gamePort = 0) {
  std::string text = "<OutsideServices>\n  <web address=\"" + web + "\" clientId=\"game\" clientSecret=\"secret\"/>\n";
  for (auto* service : {"content", "upload"}) text += std::string("  <") + service + " address=\"" + web + "\"/>\n";
  if (gamePort != 0) {
    text += "  <game address=\"127.0.0.1\" port=\"" + std::to_string(gamePort) + "\" UseSSL=\"false\"/>\n";
  }
  return text + "</OutsideServices>\n";
}

// Both servers; whoever has an account with the web service may play.
struct StandIns {
  WebService web;
  GameServer games{[this](const std::string& accessToken) -> std::optional<GameServer::Account> {
    auto player = web.AccountOf(accessToken);
    if (!player) return {};
    return GameServer::Account{player->id,    player->name,      player->karma,   player->rank,
                               player->games, player->rankScore, player->features};
  }};
  std::string Services() const { return ServicesAt(web.Address(), games.Port()); }
};
