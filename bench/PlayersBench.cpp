/*
 * Measures the list of players in the lobby with a thousand entries: idle, scrolling and opening.
 * The players are made up here and handed straight to the lobby workflow, as if the server had
 * sent them. Lobby first waits for the server's own lists and only then shows its thousand, so
 * that a late answer does not replace them. Every frame is stepped by hand.
 */
#include <benchmark/benchmark.h>

#include "engine/drawing/Canvas.h"
#include "hub/players/PlayersListsContent.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

constexpr float kFrame = 1 / 60.0f;

// A lobby with a thousand players, on the screen.
struct Lobby : SignedInApp {
  PlayersListsContent content;
  Engine::Object& panel = Engine::Object::Create("Panel");
  LobbyWorkflow::List<com::velmarch::Player> players;

  Lobby() {
    if (!SignIn() || !EnterLobby()) throw std::runtime_error("nobody is in the lobby");
    for (int i = 0; i < 1000; ++i) {
      auto& player = *players.Add();
      player.set_name("Player " + std::to_string(i));
      // Ids start at 100. Karma repeats from 0 to 99, and the score falls as the rank grows, from
      // 2000 down to 1001.
      player.set_w_w_w_id(i + 100);
      player.set_karma(i % 100);
      player.set_rank(i);
      player.set_rank_score(2000 - i);
      player.set_nb_games(i);
    }
    panel.Add<Engine::Canvas>().SetOrder(100);
    Open();
    Await([] { return false; }, 200);  // until the server has sent its own lists
    ShowLobby();
    Step(30);
  }
  // The content must go while the application of the base class still exists; the body of a
  // destructor runs before members and bases are destroyed.
  ~Lobby() { content.DisposeDisplayedContent(); }

  void Open() {
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    content.DisplayedContent()->SetAnchors({0.75f, 0}, {1, 0.875f});
    content.Controller()->Owner().SetParent(&panel, false);
    // A newly loaded panel has to be switched to this tab and given the players again, so opening
    // includes filling the list.
    ShowLobby();
    Step();
  }
  void ShowLobby() {
    content.Controller()->ToggleValueHasChanged(1);
    application.OstrelayManager()->LobbyWorkflow()->LobbyPlayersUpdated(players);
  }
  void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i) driver.World().Step(kFrame);
  }
};

void IdleFrameWithAThousandPlayers(benchmark::State& state) {
  Lobby lobby;
  for (auto _ : state) lobby.Step();
}
BENCHMARK(IdleFrameWithAThousandPlayers)->Unit(benchmark::kMillisecond);

// So many pixels a frame.
void ScrollThroughAThousandPlayers(benchmark::State& state) {
  Lobby lobby;
  auto& view = *lobby.content.Controller()->TableView()->Owner().Find<Engine::ScrollView>();
  // The step is a share of the content's height: with a content of 40,000 pixels, 200 pixels are
  // 0.005, and one pass takes about 200 frames.
  float step = static_cast<float>(state.range(0)) / view.Content()->Transform().Size().y, position = 1;
  for (auto _ : state) {
    position = position < step ? 1 : position - step;
    view.SetVerticalPosition(position);
    lobby.Step();
  }
  state.counters["rows"] = lobby.content.Controller()->TableView()->MaxIndex();
}
BENCHMARK(ScrollThroughAThousandPlayers)->Arg(20)->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);

// The panel's tab with all that is in it, from nothing to the end of its first frame.
void OpenAThousandPlayers(benchmark::State& state) {
  Lobby lobby;
  for (auto _ : state) {
    // Taking down the old panel is timed here together with opening the new one.
    lobby.content.DisposeDisplayedContent();
    lobby.Open();
  }
}
BENCHMARK(OpenAThousandPlayers)->Unit(benchmark::kMillisecond);

}  // namespace
