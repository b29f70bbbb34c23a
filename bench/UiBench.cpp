/*
 * Times frames of a scrolling table view with a short and a very long list. The scene is built by
 * hand: a canvas, a view of 360 by 640, and a content object with a vertical group. Names supplies
 * the rows, and a few frames run before the timed loop starts.
 */
#include <benchmark/benchmark.h>

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/text/Label.h"
#include "engine/window/Application.h"
#include "ui/TableView.h"

using namespace Tessivar;
using Engine::Object;

namespace {

struct Names : ITableViewDataSource {
  int32_t count = 0;
  int32_t GetNumberOfCellsInTableView(TableView&) override { return count; }
  float GetHeightForCellIndexInTableView(TableView&, int32_t) override { return 46; }
  TableViewCell& GetCellForIndexInTableView(TableView& table, int32_t index) override {
    // Asks for a used cell first and builds a new one only if there is none; in both cases the
    // label gets its text below.
    auto* cell = table.GetReusableCell("TableViewCell");
    if (!cell) {
      auto& object = Object::Create("Cell");
      object.Add<Engine::Image>();
      Object::Create("Label", &object).Add<Engine::Label>();
      cell = &object.Add<TableViewCell>();
    }
    // The texts repeat after 20 rows, so row 25 shows "Player 5" and long lists bring no longer
    // names.
    cell->Owner().FindInChildren<Engine::Label>()->SetText("Player " + std::to_string(index % 20));
    return *cell;
  }
};

// One iteration: a frame in which a list of so many rows is scrolled to and fro.
void TableViewScroll(benchmark::State& state) {
  Engine::Application application;
  auto& canvas = Object::Create("Canvas");
  canvas.Add<Engine::Canvas>();
  auto& view = Object::Create("Table", &canvas);
  view.Transform().SetSize({360, 640});
  auto& content = Object::Create("Content", &view);
  auto& group = content.Add<Engine::VerticalGroup>();
  group.SetSpacing(5);
  group.SetControl(true, true);
  auto& scroll = view.Add<Engine::ScrollView>();
  scroll.SetContent(&content);
  auto& table = view.Add<TableView>();
  Names names;
  names.count = static_cast<int32_t>(state.range(0));
  table.SetDataSource(&names);
  auto& world = application.World();
  for (int i = 0; i < 3; ++i) world.Step(1 / 60.0f);

  constexpr float kStep = 24, kRange = 360;  // as far as the short list goes
  // A row takes 51 pixels, 46 for the cell and 5 for spacing. With 20 rows, 1020 - 640 leaves 380
  // hidden, so the range of 360 fits; with 10,000 rows it is 509,360.
  float hidden = static_cast<float>(names.count) * 51 - 640, position = 0, step = kStep;
  for (auto _ : state) {
    position += step;
    // Turns round at both ends: 15 frames of 24 pixels lead to 360, and 15 lead back to 0.
    if (position >= kRange || position <= 0) step = -step;
    scroll.SetVerticalPosition(1 - position / hidden);
    world.Step(1 / 60.0f);
  }
}
BENCHMARK(TableViewScroll)->Arg(20)->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
