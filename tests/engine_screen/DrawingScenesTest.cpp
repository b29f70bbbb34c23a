/*
 * Builds small object trees in a World with a screen of 1000 by 500 and checks what SceneDrawing
 * puts into its frame and what ScenePicker finds at a pixel, with a NullRenderer in place of a
 * real one. Colours and vertices are read from the frame after a step of the world, while At asks
 * the picker without stepping. Pixels count from the lower left corner.
 */
#include <gmock/gmock.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/BoxCollider.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/CanvasGroup.h"
#include "engine/drawing/CanvasScaler.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Mask.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/drawing/ScenePicker.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class DrawingScenes : public testing::Test {
 protected:
  DrawingScenes() { world.SetScreen({{1000, 500}, 96, {0, 0, 1000, 500}}); }

  Canvas& MakeCanvas(const char* name, int order = 0) {
    auto& canvas = Object::Create(name).Add<Canvas>();
    canvas.SetOrder(order);
    return canvas;
  }
  // A plain area of one colour, its rectangle counted from the parent's lower left corner.
  Image& MakeArea(Object& parent, const char* name, Rect rect, Color color = kWhite) {
    auto& image = Object::Create(name, &parent).Add<Image>();
    auto& transform = image.Transform();
    // Both anchors on the parent's corner make the offsets plain distances from it, whatever the
    // parent's size.
    transform.SetAnchors(Vec2(0), Vec2(0));
    transform.SetOffsets({rect.x, rect.y}, {rect.Right(), rect.Top()});
    image.SetColor(color);
    return image;
  }
  // The colours of the frame's pieces in drawing order.
  std::vector<Pixel> Colors() {
    world.Step(0.1f);
    std::vector<Pixel> colors;
    // Neighbours of equal colour merge into one entry, which also folds the vertices of a single
    // piece; tests therefore give adjacent pieces different colours.
    for (auto& vertex : drawing.Frame().Vertices()) {
      if (colors.empty() || colors.back() != vertex.color) colors.push_back(vertex.color);
    }
    return colors;
  }
  std::string At(float x, float y) {
    auto* object = picker.ObjectAt({x, y});
    return object ? object->Name() : "";
  }

  World world;
  NullRenderer renderer;
  SceneDrawing drawing{renderer};
  ScenePicker picker;
};

TEST_F(DrawingScenes, ACanvasCoversTheScreenInItsOwnUnits) {
  // The screen is 2.5 times as wide as the reference and 1.25 times as high. Expand divides by the
  // smaller factor, which gives 1000 / 1.25 = 800 by 400, and Shrink by the larger, which gives
  // 400 by 200.
  struct Case {
    CanvasScaler::Match match;
    Vec2 size;
  } cases[] = {{CanvasScaler::Match::Expand, {800, 400}}, {CanvasScaler::Match::Shrink, {400, 200}}};
  // The tilted camera and the moved parent must not matter: the canvas fills the screen in both
  // modes.
  auto& camera = Object::Create("Camera").Add<Camera>();
  camera.Transform().SetPosition({5, 6, 7});
  camera.Transform().SetLocalEulerAngles({10, 20, 30});
  auto& around = Object::Create("Around");
  around.Transform().SetPosition({3, 2, 1});
  auto& canvas = Object::Create("Canvas", &around).Add<Canvas>();
  auto& scaler = canvas.Owner().Add<CanvasScaler>();
  scaler.SetReferenceResolution({400, 400});
  for (auto mode : {Canvas::Mode::Overlay, Canvas::Mode::Camera}) {
    canvas.SetDrawingMode(mode);
    canvas.SetCamera(&camera);
    for (auto& test : cases) {
      scaler.SetScreenMatch(test.match);
      Vec2 size = canvas.Transform().Size(), half = size / 2.0f;
      EXPECT_NEAR(size.x, test.size.x, 0.01f);
      EXPECT_NEAR(size.y, test.size.y, 0.01f);
      // The canvas has its origin in the middle, so half its size is the upper right corner of the
      // screen.
      Vec2 corner = ScenePicker::PixelOf(canvas.Owner(), Vec3(half, 0));
      EXPECT_NEAR(corner.x, 1000, 0.1f);
      EXPECT_NEAR(corner.y, 500, 0.1f);
      Vec2 back = picker.PointIn(canvas.Owner(), {0, 500});
      EXPECT_NEAR(back.x, -half.x, 0.1f);
      EXPECT_NEAR(back.y, half.y, 0.1f);
    }
  }
}

TEST_F(DrawingScenes, DrawsByOrderThenDownTheTreeAndSurvivorsLast) {
  // The names give the expected drawing order, which differs from the order of creation. Survivor
  // shares order 0 with Middle and was made first, yet comes after it because it is kept across
  // scenes.
  constexpr Color kColors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 0, 1}, {0, 1, 1, 1}};
  auto& survivor = MakeCanvas("Survivor").Owner();
  MakeArea(survivor, "4", {0, 0, 10, 10}, kColors[3]);
  world.KeepAcrossScenes(survivor);
  MakeArea(MakeCanvas("Front", 1).Owner(), "5", {0, 0, 10, 10}, kColors[4]);
  auto& middle = MakeCanvas("Middle").Owner();
  auto& parent = MakeArea(middle, "2", {0, 0, 10, 10}, kColors[1]).Owner();
  MakeArea(parent, "3", {0, 0, 10, 10}, kColors[2]);
  MakeArea(MakeCanvas("Back", -1).Owner(), "1", {0, 0, 10, 10}, kColors[0]);
  auto& hidden = MakeCanvas("Hidden");
  MakeArea(hidden.Owner(), "6", {0, 0, 10, 10});
  hidden.SetEnabled(false);

  std::vector<Pixel> expected;
  for (auto& color : kColors) expected.push_back(PackPixel(color));
  EXPECT_EQ(Colors(), expected);
  EXPECT_EQ(At(5, 5), "5");
  EXPECT_EQ(drawing.Frame().Batches().size(), 1u);
}

TEST_F(DrawingScenes, GroupsFadeAndLetThePointerThrough) {
  auto& canvas = MakeCanvas("Canvas").Owner();
  MakeArea(canvas, "Below", {0, 0, 100, 100}, kBlack);
  auto& panel = MakeArea(canvas, "Panel", {0, 0, 100, 100}).Owner();
  MakeArea(panel, "Button", {0, 0, 50, 50});
  auto& group = panel.Add<CanvasGroup>();
  auto& inner = panel.Child(0).Add<CanvasGroup>();
  group.SetAlpha(0.5f);
  inner.SetAlpha(0.5f);
  // Alpha multiplies down the tree and into the colour channels: 0.5 of 255 rounds to 0x80, and
  // 0.5 * 0.5 of it to 0x40.
  EXPECT_THAT(Colors(), ElementsAre(0xff000000, 0x80808080, 0x40404040));
  EXPECT_EQ(At(25, 25), "Button");
  EXPECT_EQ(At(75, 75), "Panel");
  EXPECT_EQ(At(150, 75), "");

  group.SetBlocksInput(false);
  group.SetInteractable(false);
  // The outer group's settings reach the button although its own group was left alone, so the
  // pointer passes both.
  EXPECT_EQ(At(25, 25), "Below");
  EXPECT_FALSE(CanvasGroup::AllowInteraction(panel.Child(0)));
  group.SetAlpha(7);
  EXPECT_EQ(group.Alpha(), 1);
}

TEST_F(DrawingScenes, MasksInMasksShowTheirOverlap) {
  auto& outer = MakeArea(MakeCanvas("Canvas").Owner(), "Outer", {0, 0, 100, 100}).Owner();
  auto& inner = MakeArea(outer, "Inner", {50, 50, 200, 200}).Owner();
  MakeArea(inner, "Content", {-100, -100, 500, 500});
  outer.Add<Mask>();
  inner.Add<Mask>();
  // At half scale, Inner covers 50 to 150 and Content 0 to 250. Content shows only where both
  // masks overlap, from 50 to 100: 25 is outside Inner, and 120 is outside Outer.
  inner.Transform().SetLocalScale({0.5f, 0.5f, 1});
  inner.Transform().SetPivot({0, 0});
  inner.Transform().SetAnchoredPosition({50, 50});
  EXPECT_EQ(At(75, 75), "Content");
  EXPECT_EQ(At(25, 25), "Outer");
  EXPECT_EQ(At(120, 120), "");
}

TEST_F(DrawingScenes, PicturesKeepTheirBordersAndRepeat) {
  auto& image = MakeArea(MakeCanvas("Canvas").Owner(), "Image", {0, 0, 100, 50});
  Sprite sprite(std::make_shared<Texture>(20, 20));
  sprite.size = {40, 40};
  sprite.borders = {10, 0, 10, 0};
  image.SetSprite(sprite);
  auto columns = [&] {
    world.Step(0.1f);
    std::vector<Vec2> columns;  // where each begins, and its texture coordinate
    auto vertices = drawing.Frame().Vertices();
    for (size_t i = 0; i < vertices.size(); i += 4) columns.push_back({vertices[i].position.x, vertices[i].uv.x});
    return columns;
  };
  // The borders keep their 10 units, and 10 of the sprite's 40 gives the coordinate 0.25.
  EXPECT_THAT(columns(), ElementsAre(Vec2(0, 0), Vec2(10, 0.25f), Vec2(90, 0.75f)));
  image.SetTiled(true);
  // The middle, 20 wide in the sprite, fits four times into 80; with the borders that is 6
  // columns. A height of 50 over 40 needs two rows.
  EXPECT_EQ(columns().size(), 6u * 2);
  image.SetTiled(false);
  image.Transform().SetWidth(10);
  // Only 10 units are left for 20 of borders, so each shrinks to 5 and the middle vanishes. The
  // image narrows around its centre at 50.
  EXPECT_THAT(columns(), ElementsAre(Vec2(45, 0), Vec2(50, 0.75f)));
}

TEST_F(DrawingScenes, ARayHitsTheClosestBoxAndOfEqualOnesTheLastDrawn) {
  auto& camera = Object::Create("Camera").Add<Camera>();
  auto makeBox = [&](const char* name, Vec3 position, int layer) {
    auto& box = Object::Create(name).Add<BoxCollider>();
    box.SetSize({10, 10, 0});
    box.Transform().SetPosition(position);
    box.Owner().SetLayer(layer);
    return &box;
  };
  auto* far = makeBox("Far", {0, 0, 200}, 3);
  makeBox("First", {0, 0, 100}, 2);
  auto* second = makeBox("Second", {4, 0, 100}, 2);
  auto hit = [&](Vec2 pixel, uint32_t mask) { return BoxCollider::Cast(camera.RayThrough(pixel), mask).collider; };
  // First and Second are equally far, so the later one wins. Each bit of the mask admits one
  // layer.
  EXPECT_EQ(hit({500, 250}, ~0u), second);
  EXPECT_EQ(hit({500, 250}, 1 << 3), far);
  EXPECT_EQ(hit({500, 250}, 1 << 4), nullptr);
  EXPECT_EQ(hit({0, 0}, ~0u), nullptr);
  // x = 8.9 is beyond First, which ends at 5, but within Second, which ends at 9.
  EXPECT_EQ(hit(camera.ToPixels({8.9f, 4.9f, 100}), ~0u), second);

  second->Transform().SetLocalEulerAngles({0, 0, 90});
  second->SetSize({10, 2, 4});
  Vec3 size = second->WorldBounds().Size();
  EXPECT_NEAR(size.x, 2, 1e-4f);
  EXPECT_NEAR(size.y, 10, 1e-4f);
}

TEST_F(DrawingScenes, MeshesNeedAMaterialAndTheOverlayComesOnceAFrameInAnyCase) {
  struct Cover : Entity {
    int count = 0;
    void OnOverlay(OverlayPass& pass) {
      ++count;
      pass.FillScreen(nullptr, {0, 0, 1, 1});
    }
  } cover;
  drawing.overlay.Subscribe(&cover, &Cover::OnOverlay);
  Object::Create("Camera").Add<Camera>();
  auto& object = Object::Create("Mesh");
  object.Transform().SetPosition({0, 0, 10});
  auto& mesh = object.Add<MeshHolder>().Mesh();
  auto& renderer = object.Add<MeshRenderer>();
  mesh.SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
  mesh.SetTriangles({0, 1, 2});
  EXPECT_THROW(mesh.SetTriangles({0, 1, 3}), std::out_of_range);
  // Without a material nothing of the mesh is drawn, yet the overlay's blue still comes. The
  // rejected triangles leave the earlier ones in place, as the red in the next frame shows.
  EXPECT_THAT(Colors(), ElementsAre(0xffff0000));
  renderer.SetMaterial(std::make_shared<Material>(Material{Material::Kind::Flat, {1, 0, 0, 1}, nullptr}));
  EXPECT_THAT(Colors(), ElementsAre(0xff0000ff, 0xffff0000));
  renderer.SetShown(false);
  EXPECT_THAT(Colors(), ElementsAre(0xffff0000));
  EXPECT_EQ(cover.count, 3);
}

}  // namespace
}  // namespace Engine
