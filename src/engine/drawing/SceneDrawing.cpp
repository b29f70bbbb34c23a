/*
 * Turns the world into one DrawList per frame and hands it to the renderer. OnDraw clears the list
 * and starts the inherited walk, which calls Visit with a component and what its ancestors decide.
 * Visit sets the list's state, then lets the component add its shapes. Overlay subscribers come
 * after the walk, so they cover the scenes, and DrawAgain sends the list out.
 */
#include "engine/drawing/SceneDrawing.h"

#include "engine/drawing/BoxCollider.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/CanvasGroup.h"
#include "engine/drawing/CanvasScaler.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Mask.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Ornament.h"
#include "engine/drawing/ParticleEffect.h"
#include "engine/drawing/RawImage.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Lifecycle.h"

namespace Engine {
namespace {

SceneDrawing* current = nullptr;

}  // namespace

void OverlayPass::FillScreen(const std::shared_ptr<Texture>& texture, const Color& tint) {
  Vec2 size = World::Current().Screen().size;
  _frame.AddQuad(texture, {0, 0, size.x, size.y}, {0, 0, 1, 1}, tint);
}

SceneDrawing::SceneDrawing(Renderer& renderer) : _renderer(&renderer) {
  current = this;
  World::Current().AddModule(*this);
  World::Current().releaseUnusedAssets.Subscribe(this, [this] { _renderer->ReleaseUnused(); });
}

SceneDrawing::~SceneDrawing() {
  current = nullptr;
  if (World::Exists()) World::Current().RemoveModule(*this);
}

SceneDrawing& SceneDrawing::Current() { return *current; }
bool SceneDrawing::Exists() { return current != nullptr; }

void SceneDrawing::RegisterComponents() {
  ComponentRegistry::Add<BoxCollider>();
  ComponentRegistry::Add<Camera>();
  ComponentRegistry::Add<Canvas>();
  ComponentRegistry::Add<CanvasGroup>();
  ComponentRegistry::Add<CanvasScaler>();
  ComponentRegistry::Add<Image>();
  ComponentRegistry::Add<Mask>();
  ComponentRegistry::Add<MeshHolder>();
  ComponentRegistry::Add<MeshRenderer>();
  ComponentRegistry::Add<Ornament>();
  ComponentRegistry::Add<ParticleEffect>();
  ComponentRegistry::Add<RawImage>();
}

void SceneDrawing::OnDraw() {
  auto& world = World::Current();
  _frame.Clear();
  _frame.SetScreen(world.Screen().size);
  // The canvas remembered from the last frame may come first again with another matrix, so the
  // view has to be set anew.
  _hasView = false;
  Run(world);

  // The last component's view, transform, mask and opacity would otherwise still apply to the
  // overlay, which counts in screen pixels.
  _frame.SetView(Camera::ScreenToClip());
  _frame.SetTransform(Mat4(1));
  _frame.SetMask(nullptr);
  _frame.SetOpacity(1);
  _frame.SetOrnament(false);
  OverlayPass pass(_frame);
  overlay(pass);
  DrawAgain(*_renderer);
}

void SceneDrawing::DrawAgain(Renderer& renderer) const {
  Vec2 size = World::Current().Screen().size;
  auto* camera = Camera::Main();
  renderer.Draw(_frame, static_cast<int>(size.x), static_cast<int>(size.y), camera ? camera->Background() : kBlack);
}

void SceneDrawing::Visit(DrawnComponent& component, const Mat4& localToWorld, const Surroundings& around) {
  if (!component.IsShown() || around.opacity <= 0) return;
  // Neighbours on the same canvas share one view. A null canvas means free space, so _seenThrough
  // alone can't tell "camera view set" from "nothing set yet"; _hasView does.
  if (!_hasView || _seenThrough != around.canvas) {
    auto* camera = Camera::Main();
    // Without a main camera, what stands free in space is left out, while canvases are still
    // drawn.
    if (!around.canvas && !camera) return;
    _frame.SetView(around.canvas ? around.canvas->WorldToClip() : camera->WorldToClip());
    _seenThrough = around.canvas;
    _hasView = true;
  }
  _frame.SetTransform(localToWorld);
  _frame.SetMask(around.mask);
  _frame.SetOpacity(around.opacity);
  _frame.SetOrnament(around.isOrnament);
  Lifecycle::Call(component, "drawn", [this](Component& c) { static_cast<DrawnComponent&>(c).Draw(_frame); });
}

}  // namespace Engine
