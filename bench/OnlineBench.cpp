#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/ThousandTables.h"
#include "bench/ThreadSeconds.h"
#include "online/OnlineTableEntrance.h"
#include "online/setup/OnlineGameSetupCanvas.h"
#include "screens/menu/MainScreenCanvas.h"
#include "screens/table/GameScreen.h"
#include "tests/support/HeadlessTable.h"
#include "tests/support/Playout.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

constexpr float kFrame = 1 / 60.0f;

// A lobby with a thousand open tables, whose players have pictures.
struct Lobby : SignedInApp {
  Lobby() {
    Engine::Picture picture{128, 128, std::vector<uint32_t>(128 * 128, 0xff804020)};
    auto png = Engine::EncodePng(picture);
    web.On("/face/", {200, {png.begin(), png.end()}});
    face = [this](int32_t id) { return web.Address() + "/face/" + std::to_string(id); };
    for (int i = 0; i < 3000; ++i) Add({.id = 100 + i, .name = "Player " + std::to_string(i)});
    if (!SignIn()) throw std::runtime_error("nobody is signed in");
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    Await([this] { return driver.IsThere("New game"); });
    server.Send(ThousandTables());
    auto& lobby = *application.OstrelayManager()->LobbyWorkflow();
    if (!Await([&lobby] { return lobby.LobbyGames().size() == 1000; })) throw std::runtime_error("there are no tables");
  }
  void Go(const char* place) { driver.World().Find<OnlineGameSetupCanvas>()->PerformNavigationAction(place, false); }
  bool ShowsTables() { return driver.World().Find<OnlineGameSetupJoinTableViewCell>() != nullptr; }
  // What the main thread works for a frame; nothing is painted.
  double Step() {
    double start = ThreadSeconds();
    driver.World().Step(kFrame);
    return ThreadSeconds() - start;
  }
};

// All that the main thread works from the tap until the tables are there, for the first time since the program started.
void OpenAThousandTables(benchmark::State& state) {
  for (auto _ : state) {
    Lobby lobby;
    double start = ThreadSeconds();
    lobby.Go("joinresume");
    double seconds = ThreadSeconds() - start;
    while (!lobby.ShowsTables()) {
      seconds += lobby.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    state.SetIterationTime(seconds);
  }
}
BENCHMARK(OpenAThousandTables)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// So many pixels a frame, while pictures of players come, and three times a second a new list of all tables.
void ScrollThroughAThousandTables(benchmark::State& state) {
  Lobby lobby;
  lobby.Go("joinresume");
  lobby.Await([&] { return lobby.ShowsTables(); });
  lobby.driver.Step(30);
  auto& list = lobby.driver.World().Find<OnlineGameSetupJoinTableViewCell>()->Owner();
  auto& view = *list.FindInParents<Engine::ScrollView>();
  float step = static_cast<float>(state.range(0)) / view.Content()->Transform().Size().y, position = 1;
  auto tables = ThousandTables();
  double longest = 0;
  int frame = 0;
  for (auto _ : state) {
    if (++frame % 20 == 0) lobby.server.Send(tables);
    position = position < step ? 1 : position - step;
    view.SetVerticalPosition(position);
    double seconds = lobby.Step();
    longest = std::max(longest, seconds);
    state.SetIterationTime(seconds);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  state.counters["longest ms"] = 1000 * longest;
}
BENCHMARK(ScrollThroughAThousandTables)
    ->Arg(10)
    ->Arg(60)
    ->Arg(600)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(1000);

// Two states of a game between Anna and Ben: after 800 moves, and one move later.
struct LongGame {
  static constexpr uint32_t kMoves = 800;
  async::StatusReport report;
  std::array<std::string, 2> states;

  LongGame() {
    using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
    report.set_game_id(1'000'000);
    *report.mutable_configuration() =
        TableFor({PlayerType::Human, PlayerType::Unknown, PlayerType::Rabbit, PlayerType::Rabbit});
    for (auto& [name, id] : {std::pair("Anna", SignedInApp::kAnna), {"Ben", 8}}) {
      auto& player = *report.add_players();
      player.set_name(name);
      player.set_w_w_w_id(id);
    }
    LCGRandomGenerator random(1);
    for (uint32_t seed = 0; states[1].empty(); ++seed) Play(seed, random);
    report.set_data(states[0]);
    report.set_status(async::IN_PROGRESS);
    report.set_active_player(2);
  }

 private:
  void Play(uint32_t seed, RandomGenerator& random) {
    RulesEngine::Replay record;
    Playout game;
    game.Start(seed, &record);
    auto settings =
        *OnlineGameBridge::FinalizeSettings(*OnlineGameSettings::Read(report.configuration().data()), report.players());
    settings.set_seed(seed);
    while (!game.Current().IsOver() && game.MovesCount() <= kMoves) {
      game.PlayRandomMove(random);
      if (game.MovesCount() < kMoves) continue;
      record.SetSettings(settings);
      record.SetGameId(report.game_id());
      states[game.MovesCount() - kMoves] = record.Save().SerializeAsString();
    }
  }
};

// From the moment at which the server sends a move of Ben's until the end of the first frame that shows it. Frames come
// sixty times a second. The game is rebuilt for each move: a frame has no time for that.
void ShowSomebodysMove(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  LongGame game;
  SignedInApp app;
  if (!app.SignIn() || !app.EnterLobby()) throw std::runtime_error("nobody is in the lobby");
  OnlineGameBridge::Current().SwitchToGame(game.report);
  OnlineTableEntrance::Enter();
  auto shown = [] {
    auto* screen = GameScreen::FindGameScreen();
    return screen ? screen->GameController().get() : nullptr;
  };
  if (!app.Await([&] { return shown() != nullptr; })) throw std::runtime_error("the table is empty");
  double longest = 0, rebuilding = 0;
  size_t next = 1;
  for (auto _ : state) {
    app.driver.Step(300);  // until all that moves has come to rest
    mm::Packet packet;
    packet.mutable_payload()->set_request_number(568);
    auto& news = *packet.mutable_payload()->mutable_game_state_updated_request();
    news.set_game_id(game.report.game_id());
    news.set_state(game.states[next]);
    next = 1 - next;
    auto frame = FrameReader::MakeFrame(packet.SerializeAsString());
    auto* before = shown();
    auto sent = Clock::now(), frameEnd = sent;
    app.server.Send(frame);
    while (shown() == before) {
      std::this_thread::sleep_until(frameEnd += std::chrono::microseconds(16667));
      double start = ThreadSeconds();
      app.driver.World().Step(kFrame);
      longest = std::max(longest, ThreadSeconds() - start);
    }
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - sent).count());
    rebuilding += shown()->LastReplayDuration();
  }
  state.counters["longest frame ms"] = 1000 * longest;
  state.counters["rebuilding ms"] = benchmark::Counter(rebuilding, benchmark::Counter::kAvgIterations);
}
BENCHMARK(ShowSomebodysMove)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

}  // namespace
