/*
 * Times the online path between a client and a server in the same process, over SSL. One benchmark
 * waits for the answer to a single request; the other sends a prepared lobby list and adds up the
 * processor time the main thread spends on it. Both start with a player who is already signed in.
 */
#include <benchmark/benchmark.h>

#include "bench/ThousandTables.h"
#include "bench/ThreadSeconds.h"
#include "tests/support/GameClient.h"
#include "tests/support/SelfSigned.h"

using namespace Tessivar;

namespace {

// The order of the members matters: the server takes the identity, the clients take the server,
// and Add needs both identity and clients, so anna must come last.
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
    // The callback holds a reference to a local flag; the loop below does not leave this scope
    // until the flag is set.
    player.anna.Connection().Ask<async::ActionCommitedRequest>(commit, [&](auto&) { isAnswered = true; });
    while (!isAnswered) player.clients.world.Step(0);
  }
}
BENCHMARK(PacketRoundTrip)->Unit(benchmark::kMicrosecond)->UseRealTime();

// What the main thread does for a list of a thousand tables.
void LobbyUpdate(benchmark::State& state) {
  SignedIn player;
  std::string frame = ThousandTables();
  int count = 0;
  player.anna.manager.LobbyWorkflow()->LobbyGamesUpdated.Subscribe(&player.anna.manager, [&count] { ++count; });
  for (auto _ : state) {
    double seconds = 0;
    player.server.Send(frame);
    // Steps until the subscriber has counted one more update. The sleeps leave time for the frame
    // to arrive and are not part of the sum.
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
