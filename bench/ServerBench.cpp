#include <benchmark/benchmark.h>
#include <zlib.h>

#include "bench/ThreadSeconds.h"
#include "tests/support/GameClient.h"
#include "tests/support/SelfSigned.h"

using namespace Tessivar;

namespace {

struct SignedIn {
  SelfSigned identity{SelfSigned::NewRsaKey()};
  GameServer server{[](auto&) { return GameServer::Account{7, "Anna"}; }, &identity};
  GameClients clients{server};
  GameClients::Device anna;

  SignedIn() : anna(Add()) {
    anna.Connection().Connect();
    clients.Await([this] { return anna.IsSignedIn(); });
  }
  GameClients::Device Add() {
    clients.parameters.UseSSL = true;
    clients.parameters.HostPinPublicKeys = {identity.PublicKey()};
    return clients.Add("Anna", 7);
  }
};

// A move of the usual size, from the call until the main thread has its answer.
void PacketRoundTrip(benchmark::State& state) {
  SignedIn player;
  async::CommitActionRequest commit;
  commit.set_next_state(std::string(2048, 'x'));
  for (auto _ : state) {
    bool isAnswered = false;
    player.anna.Connection().Ask<async::ActionCommitedRequest>(commit, [&](auto&) { isAnswered = true; });
    while (!isAnswered) player.clients.world.Step(0);
  }
}
BENCHMARK(PacketRoundTrip)->Unit(benchmark::kMicrosecond)->UseRealTime();

// What the main thread does for a list of a thousand tables.
void LobbyUpdate(benchmark::State& state) {
  SignedIn player;
  async::GameList list;
  for (int i = 0; i < 1000; ++i) {
    auto& game = *list.add_games();
    game.set_game_id(1'000'000 + i);
    game.mutable_configuration()->set_name("Table " + std::to_string(i));
    game.mutable_configuration()->set_data(std::string(60, static_cast<char>(i)));
    for (int seat = 0; seat < 3; ++seat) game.add_players()->set_name("Player " + std::to_string(3 * i + seat));
  }
  std::string bytes = list.SerializeAsString(), deflated(compressBound(bytes.size()), '\0');
  auto size = static_cast<uLongf>(deflated.size());
  compress(reinterpret_cast<Bytef*>(deflated.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
           bytes.size());
  mm::Packet packet;
  packet.mutable_payload()->set_request_number(609);
  packet.mutable_payload()->mutable_lobby_game_list_request()->set_game_list(deflated.substr(0, size));
  std::string frame = FrameReader::MakeFrame(packet.SerializeAsString());

  int count = 0;
  player.anna.manager.LobbyWorkflow()->LobbyGamesUpdated.Subscribe(&player.anna.manager, [&count] { ++count; });
  for (auto _ : state) {
    double seconds = 0;
    player.server.Send(frame);
    for (int before = count; count == before;) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      double start = ThreadSeconds();
      player.clients.world.Step(0);
      seconds += ThreadSeconds() - start;
    }
    state.SetIterationTime(seconds);
  }
}
BENCHMARK(LobbyUpdate)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(50);

}  // namespace
