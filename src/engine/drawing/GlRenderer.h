#pragma once

#include <unordered_map>

#include "engine/drawing/ChangedAreas.h"
#include "engine/drawing/Renderer.h"

namespace Engine {

// Draws with OpenGL ES 3 into a framebuffer of its own, so that the picture never depends on the window, and only what
// changed is drawn anew. Needs a current context as long as it lives (see Window).
class GlRenderer : public Renderer {
 public:
  // Fine drawing has smooth edges and mixes the sizes that a picture is kept in. A processor is too slow for it.
  explicit GlRenderer(bool isFine = !IsSoftware());
  ~GlRenderer() override;
  GlRenderer(const GlRenderer&) = delete;
  GlRenderer& operator=(const GlRenderer&) = delete;

  void Draw(const DrawList& frame, int width, int height, const Color& background) override;
  void ReleaseUnused() override;

  // Whether the current context draws with the processor.
  static bool IsSoftware();
  // As long as they wait, a frame in which nothing else changed is not drawn.
  void LetOrnamentsWait(bool wait) { _ornamentsWait = wait; }

  // Whether something was drawn since the last copy.
  bool HasNews() const { return _hasNews; }
  // Copies the last frame to the window's own framebuffer, stretched if the sizes differ.
  void CopyToWindow(int windowWidth, int windowHeight);
  Picture ReadFrame() const;

 private:
  struct Uploaded {
    std::weak_ptr<Texture> texture;
    unsigned name = 0;
    uint64_t version = 0, lastFrame = 0;
  };
  void MakeFramebuffers(int width, int height);
  void DropFramebuffers();
  void ChooseDetail();
  template <class Test>
  void DropTextures(Test test);
  void UploadTextures(const DrawList& frame);
  unsigned Upload(const Texture& texture) const;
  void DrawChanges(const DrawList& frame, const Color& background);
  void Draw(const DrawList& frame, const ChangedAreas::Run& run);

  const bool _isFine;
  ChangedAreas _changes;
  bool _ornamentsWait = false, _hasNews = false;
  int _width = 0, _height = 0;
  int _skippedLevels = 0;  // of textures that have several
  unsigned _program = 0, _vertexArray = 0, _vertices = 0, _indices = 0;
  unsigned _sampled = 0, _sampledColor = 0, _resolved = 0, _resolvedColor = 0;
  int _viewUniform = 0;
  uint64_t _frame = 0;
  std::unordered_map<const Texture*, Uploaded> _textures;
};

}  // namespace Engine
