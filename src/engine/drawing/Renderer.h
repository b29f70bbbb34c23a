#pragma once

#include "engine/drawing/DrawList.h"

namespace Engine {

// Takes each frame's triangles. Whether they become a picture is its own business.
class Renderer {
 public:
  virtual ~Renderer() = default;
  // `width` and `height` are the screen's, in pixels. The list stays as it is until the next frame is drawn.
  virtual void Draw(const DrawList& frame, int width, int height, const Color& background) = 0;
  // Gives back the memory of textures that the last frame didn't show.
  virtual void ReleaseUnused() {}
};

// For running without a picture.
class NullRenderer : public Renderer {
 public:
  void Draw(const DrawList&, int, int, const Color&) override {}
};

}  // namespace Engine
