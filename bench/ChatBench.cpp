/*
 * Measures frames of the main loop with a full chat panel: idle, scrolling, hearing a new line,
 * and opening the panel. LongChat signs in, opens the chat, waits, then feeds 60 lines straight
 * into the connection's handler, so no network time is in the loops. Each benchmark builds its own
 * LongChat, and time moves on only through Step(), which runs the world by fixed sixtieths of a
 * second.
 */
#include <benchmark/benchmark.h>

#include "engine/drawing/Canvas.h"
#include "hub/ChatContent.h"
#include "hub/ChatContentController.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;

namespace {

constexpr float kFrame = 1 / 60.0f;

// A chat as long as it gets, on the screen.
struct LongChat : SignedInApp {
  ChatContent content;
  Engine::Object& panel = Engine::Object::Create("Panel");

  LongChat() {
    if (!SignIn() || !EnterLobby()) throw std::runtime_error("nobody is in the lobby");
    panel.Add<Engine::Canvas>().SetOrder(100);
    Open();
    Await([] { return false; }, 100);  // until the server has sent its own history
    for (int i = 0; i < 60; ++i) Hear(i);
    Step(60);
  }
  // Runs before the members and the SignedInApp base are destroyed, so the panel's content goes
  // while the application still exists.
  ~LongChat() { content.DisposeDisplayedContent(); }

  void Open() {
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    content.DisplayedContent()->SetAnchors({0.75f, 0}, {1, 0.875f});
    content.Controller()->Owner().SetParent(&panel, false);
    Step();
  }
  void Hear(int number) {
    constexpr const char* kLines[] = {"Anyone for a quick one? Two places free.",
                                      "Only if the dragon stays in the box.",
                                      "Coming! Save me the seat by the window. :D", "<3"};
    async::ClientChatRequest line;
    line.set_text(kLines[number % 4]);
    line.mutable_sender()->set_name("Player " + std::to_string(number));
    // Every fifth line comes from Anna herself, the others from differing senders: number 10 gives
    // kAnna, number 7 gives 107.
    line.mutable_sender()->set_w_w_w_id(number % 5 ? number + 100 : kAnna);
    application.OstrelayManager()->ServerConnection()->Received<async::ClientChatRequest>()(line, 0);
  }
  void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i) driver.World().Step(kFrame);
  }
};

void IdleFrameWithChat(benchmark::State& state) {
  LongChat chat;
  // With 0 the chat stays loaded but its panel is inactive, so the two results differ by what
  // showing it costs.
  if (state.range(0) == 0) chat.panel.SetActive(false);
  for (auto _ : state) chat.Step();
}
BENCHMARK(IdleFrameWithChat)->ArgName("shown")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// So many pixels a frame.
void ScrollThroughChat(benchmark::State& state) {
  LongChat chat;
  auto& view = *chat.content.Controller()->Owner().FindInChildren<TableView>()->Owner().Find<Engine::ScrollView>();
  // Turns pixels into a share of the content's height: 30 pixels of 3000 are 0.01 a frame. The
  // position runs from 1 down and starts again at 1 before it would fall below 0.
  float step = static_cast<float>(state.range(0)) / view.Content()->Transform().Size().y, position = 1;
  for (auto _ : state) {
    position = position < step ? 1 : position - step;
    view.SetVerticalPosition(position);
    chat.Step();
  }
}
BENCHMARK(ScrollThroughChat)->Arg(30)->Arg(200)->Unit(benchmark::kMillisecond);

// The frame in which a line comes and the oldest one goes.
void HearOneMoreLine(benchmark::State& state) {
  LongChat chat;
  int number = 0;
  for (auto _ : state) {
    chat.Hear(number++);
    chat.Step();
  }
}
BENCHMARK(HearOneMoreLine)->Unit(benchmark::kMillisecond);

void OpenChat(benchmark::State& state) {
  LongChat chat;
  for (auto _ : state) {
    // Closing the old panel, and the two frames after it, stay out of the time; Open() already
    // includes the first frame of the new one.
    state.PauseTiming();
    chat.content.DisposeDisplayedContent();
    chat.Step(2);
    state.ResumeTiming();
    chat.Open();
  }
}
BENCHMARK(OpenChat)->Unit(benchmark::kMillisecond)->Iterations(50);

}  // namespace
