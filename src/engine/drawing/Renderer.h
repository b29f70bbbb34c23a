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

// Only remembers what it was given: for running without a picture.
class RecordingRenderer : public Renderer {
 public:
  void Draw(const DrawList& frame, int, int, const Color&) override {
    _last = &frame;
    ++_frames;
  }
  const DrawList* LastFrame() const { return _last; }
  int FrameCount() const { return _frames; }

 private:
  const DrawList* _last = nullptr;
  int _frames = 0;
};

}  // namespace Engine
