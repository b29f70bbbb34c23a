/*
 * Builds one framed packet with a large lobby list as input for a benchmark. The list is
 * serialized, compressed with zlib, put into the payload and framed, in that order.
 */
#pragma once

#include <zlib.h>

#include "server/FrameReader.h"
#include "tests/support/OnlinePlayers.h"

// The lobby's list of a thousand open tables with up to three players each, as the server sends it.
inline std::string ThousandTables() {
  using namespace Tessivar;
  async::GameList list;
  auto configuration = OnlinePlayers::Table(4);
  configuration.set_rules_engine_version(1);
  for (int i = 0; i < 1000; ++i) {
    auto& game = *list.add_games();
    game.set_game_id(1'000'000 + i);
    *game.mutable_configuration() = configuration;
    game.mutable_configuration()->set_name("Table " + std::to_string(i));
    game.mutable_configuration()->set_rated(i % 3 == 0);
    // Table i gets i % 3 + 1 players. Table 5 has seats 0 to 2, with the numbers 15 to 17 in their
    // names, so no two players share one.
    for (int seat = 0; seat <= i % 3; ++seat) {
      auto& player = *game.add_players();
      player.set_name("Player " + std::to_string(3 * i + seat));
      player.set_w_w_w_id(100 + 3 * i + seat);
    }
  }
  // compressBound gives the largest size the result can have. compress then sets size to the real
  // length, and substr below drops the rest.
  std::string bytes = list.SerializeAsString(), deflated(compressBound(bytes.size()), '\0');
  auto size = static_cast<uLongf>(deflated.size());
  compress(reinterpret_cast<Bytef*>(deflated.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
           bytes.size());
  mm::Packet packet;
  packet.mutable_payload()->set_request_number(609);
  packet.mutable_payload()->mutable_lobby_game_list_request()->set_game_list(deflated.substr(0, size));
  return FrameReader::MakeFrame(packet.SerializeAsString());
}
