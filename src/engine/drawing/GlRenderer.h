#pragma once

#include <unordered_map>

#include "engine/drawing/Renderer.h"

namespace Engine {

// Draws with OpenGL ES 3 into a framebuffer of its own, so that the picture never depends on the window. Needs a
// current context as long as it lives (see Window).
class GlRenderer : public Renderer {
 public:
  GlRenderer();
  ~GlRenderer() override;
  GlRenderer(const GlRenderer&) = delete;
  GlRenderer& operator=(const GlRenderer&) = delete;

  void Draw(const DrawList& frame, int width, int height, const Color& background) override;
  void ReleaseUnused() override;

  // Copies the last frame to the window's own framebuffer, stretched if the sizes differ.
  void CopyToWindow(int windowWidth, int windowHeight);
  Picture ReadFrame() const;

 private:
  struct Uploaded {
    std::weak_ptr<Texture> texture;
    unsigned name = 0;
    uint64_t lastFrame = 0;
  };
  void MakeFramebuffers(int width, int height);
  void DropFramebuffers();
  void ChooseDetail();
  template <class Test>
  void DropTextures(Test test);
  void Bind(const std::shared_ptr<Texture>& texture);
  unsigned Upload(const Texture& texture) const;

  int _width = 0, _height = 0;
  int _skippedLevels = 0;  // of textures that have several
  unsigned _program = 0, _vertexArray = 0, _vertices = 0, _indices = 0;
  unsigned _sampled = 0, _sampledColor = 0, _resolved = 0, _resolvedColor = 0;
  int _viewUniform = 0;
  uint64_t _frame = 0;
  std::unordered_map<const Texture*, Uploaded> _textures;
};

}  // namespace Engine
