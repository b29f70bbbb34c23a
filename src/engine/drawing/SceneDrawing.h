#pragma once

#include "engine/core/Event.h"
#include "engine/drawing/DrawingWalk.h"
#include "engine/drawing/Renderer.h"
#include "engine/scene/World.h"

namespace Engine {

// The last pass of every frame, over all else: for covering the screen while scenes change. It comes once a frame,
// whether or not a picture is drawn.
class OverlayPass {
 public:
  explicit OverlayPass(DrawList& frame) : _frame(frame) {}
  void FillScreen(const std::shared_ptr<Texture>& texture, const Color& tint);

 private:
  DrawList& _frame;
};

// Hands the whole world to a renderer at the end of each frame.
class SceneDrawing : public Entity, public FrameModule, private DrawingWalk {
 public:
  explicit SceneDrawing(Renderer& renderer);
  ~SceneDrawing() override;
  static SceneDrawing& Current();
  static bool Exists();
  static void RegisterComponents();

  Event<OverlayPass&> overlay;

  // Takes effect with the next frame.
  void SetRenderer(Renderer& renderer) { _renderer = &renderer; }
  const DrawList& Frame() const { return _frame; }
  // Draws the present frame once more: for a picture of it where none was drawn.
  void DrawAgain(Renderer& renderer) const;

  void OnDraw() override;

 private:
  void Visit(DrawnComponent& component, const Mat4& localToWorld, const Surroundings& around) override;

  Renderer* _renderer;
  DrawList _frame;
  const Canvas* _seenThrough = nullptr;
  bool _hasView = false;
};

}  // namespace Engine
