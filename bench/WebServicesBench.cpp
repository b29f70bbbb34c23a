/*
 * Times the main thread's share of a web request against a local test server with canned answers.
 * The client fetches its token before the timed loop, so the iterations measure only the buddies
 * call. Waiting is left out, because the clock used counts processor time of this thread.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "bench/ThreadSeconds.h"
#include "tests/support/WebClient.h"
#include "tests/support/WebServer.h"
#include "webservices/BuddyEndpoints.h"

using namespace Tessivar;

namespace {

// What a call costs the main thread: to send it, and in the frame that completes it with a page of a hundred players.
void WebRequest(benchmark::State& state) {
  WebServer server;
  std::string players;
  for (int i = 0; i < 100; ++i) {
    players += (i ? "," : "") + std::string(R"({"id": )") + std::to_string(i) + R"(, "login_name": "somebody"})";
  }
  server.On("/main/v2/oauth/token", {200, R"({"access_token": "t", "expires_in": 999, "scope": "public private"})"});
  server.On("/main/v1/user/me/buddies", {200, R"({"data": {"total": 100, "buddies": [)" + players + "]}}"});
  WebClient client(server.Address());
  QlorLogger::SetLogLevel(QlorLogger::Severity::Warning);
  client.GetToken();
  for (auto _ : state) {
    bool isDone = false;
    double begin = ThreadSeconds();
    // Sending is measured by itself; the answer is handled later, in a step of the world.
    UserBuddiesGetListEndpoint(0, 0, client.gate.get()).Execute([&isDone](auto, auto) { isDone = true; });
    double seconds = ThreadSeconds() - begin;
    while (!isDone) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      begin = ThreadSeconds();
      client.world.Step(0.01f);
      // Only the frame that completes the call is added. Frames that found no answer yet are
      // dropped, so the result does not depend on how long the server took.
      if (isDone) seconds += ThreadSeconds() - begin;
    }
    state.SetIterationTime(seconds);
  }
}
BENCHMARK(WebRequest)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(500);

}  // namespace
