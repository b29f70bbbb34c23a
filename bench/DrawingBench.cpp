/*
 * Measures a whole engine frame over a scene of widgets and cards, and how many heap allocations
 * it makes. The global operator new is replaced for the entire program, so the counter runs on
 * outside the benchmark too, and WidgetsFrame works with the difference between two readings. The
 * scene is built once, before the loop, and is the same in each iteration.
 */
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/layout/LinearGroup.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/window/Application.h"

// Atomic because operator new can be called from several threads at once.
static std::atomic<size_t> allocations = 0;

// The standard array and nothrow forms call this one, so they are counted as well. It must throw
// rather than return null, and the memory comes from malloc, so both forms of delete below have to
// use free.
[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

using namespace Engine;

// Together 50 * 20 = 1,000 widgets and 70 * 9 = 630 meshes.
constexpr int kPanels = 50, kWidgetsInPanel = 20, kCards = 70, kMeshesInCard = 9;

// 50 columns with 20 widgets each: twelve images, every third of them a button, and eight labels of three words.
void MakeWidgets(Object& canvas) {
  Sprite sprite(std::make_shared<Texture>(256, 256));
  sprite.borders = {8, 8, 8, 8};
  for (int i = 0; i < kPanels; ++i) {
    auto& panel = Object::Create("Panel", &canvas);
    panel.Transform().SetAnchors({i * 1.0f / kPanels, 0}, {(i + 1.0f) / kPanels, 1});
    panel.Add<VerticalGroup>().SetControl(true, true);
    for (int k = 0; k < kWidgetsInPanel; ++k) {
      auto& widget = Object::Create("Widget", &panel);
      // Of each five widgets, 0 and 1 are labels, 2 is an image with a button, 3 and 4 are plain
      // images.
      if (k % 5 < 2) {
        widget.Add<Label>().SetText("Captain Bo wins");
        continue;
      }
      widget.Add<Image>().SetSprite(sprite);
      if (k % 5 == 2) widget.Add<Button>();
    }
  }
}

// Each mesh is a card's rounded outline of 40 corners.
void MakeCards() {
  auto mesh = std::make_shared<Mesh>();
  constexpr uint32_t kCorners = 40;
  std::vector<Vec3> corners(kCorners);
  std::vector<uint32_t> triangles;
  // 0.157 is about a fortieth of a full turn in radians, so the 40 corners go once around the
  // circle.
  for (uint32_t i = 0; i < kCorners; ++i) corners[i] = {std::sin(i * 0.157f), std::cos(i * 0.157f), 0};
  // A fan around corner 0: (0, 1, 2), (0, 2, 3) and so on, 38 triangles in all.
  for (uint32_t i = 2; i < kCorners; ++i) triangles.insert(triangles.end(), {0, i - 1, i});
  mesh->SetVertices(corners);
  mesh->SetUvs(std::vector<Vec2>(kCorners, Vec2(0.5f)));
  mesh->SetTriangles(triangles);
  auto material = std::make_shared<Material>(Material{{}, kWhite, std::make_shared<Texture>(256, 256)});
  for (int i = 0; i < kCards; ++i) {
    auto& card = Object::Create("Card");
    card.Transform().SetPosition({i * 0.1f - 3.5f, 0, 10});
    card.Transform().SetLocalEulerAngles({0, 20, 0});
    for (int k = 0; k < kMeshesInCard; ++k) {
      auto& layer = Object::Create("Layer", &card);
      // All layers of all cards share one mesh and one material.
      layer.Add<MeshHolder>().Share(mesh);
      layer.Add<MeshRenderer>().SetMaterial(material);
    }
  }
}

// One iteration: a frame with 1,000 widgets and 70 cards, updated, laid out and handed to the recording renderer.
void WidgetsFrame(benchmark::State& state) {
  Application application;
  Object::Create("Camera").Add<Camera>();
  MakeCards();
  MakeWidgets(Object::Create("Canvas").Add<Canvas>().Owner());
  // The work of the first frames, such as the first layout, is done before the allocations are
  // read.
  for (int i = 0; i < 3; ++i) application.World().Step(1 / 60.0f);
  size_t before = allocations;
  for (auto _ : state) application.World().Step(1 / 60.0f);
  state.counters["allocations"] = static_cast<double>(allocations - before) / state.iterations();
  state.counters["vertices"] = SceneDrawing::Current().Frame().Vertices().size();
}
BENCHMARK(WidgetsFrame)->Unit(benchmark::kMillisecond);

}  // namespace
