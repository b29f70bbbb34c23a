/*
 * Keeps the last picture in a framebuffer and redraws with OpenGL only the areas that ChangedAreas
 * reports. Draw compares the frame, uploads textures, redraws the areas and only then accepts the
 * frame; CopyToWindow and ReadFrame take the finished picture from _resolved. When _isFine is set,
 * drawing goes to the multisampled _sampled, and the areas are resolved from there. Uploaded
 * textures are cached by address with a weak reference, so the cache keeps none alive.
 * Constructing, drawing and destroying need the OpenGL context to be current.
 */
#include "engine/drawing/GlRenderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace Engine {
namespace {

constexpr int kSamples = 4;
constexpr int kTile = 32;
// Software renderers keep samples in tiles of this size, and draw a part of one wrongly.
constexpr int kSampledTile = 64;

// Quads give their upper corners the greater uv.y, while the first uploaded row lies at v = 0;
// turning v round puts that row at the top.
constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 mask;
uniform mat4 view;
out highp vec2 at;
out vec4 tint;
out highp vec4 inside;
void main() {
  gl_Position = view * vec4(position, 1.0);
  at = vec2(uv.x, 1.0 - uv.y);
  tint = color;
  inside = mask;
})";

constexpr const char* kFragmentShader = R"(#version 300 es
precision mediump float;
uniform sampler2D page;
in highp vec2 at;
in vec4 tint;
in highp vec4 inside;
out vec4 color;
void main() {
  highp vec2 shown = clamp(inside.zw - abs(inside.xy), 0.0, 1.0);
  vec4 texel = mix(texture(page, at), vec4(1.0), step(at.x, -1.0));
  color = texel * tint * (shown.x * shown.y);
})";

GLuint CompileShader(GLenum kind, const char* source) {
  GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  GLint isCompiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
  if (!isCompiled) {
    char message[1024] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    throw std::runtime_error(std::string("a shader does not compile: ") + message);
  }
  return shader;
}

GLuint MakeProgram() {
  GLuint program = glCreateProgram();
  for (GLuint shader :
       {CompileShader(GL_VERTEX_SHADER, kVertexShader), CompileShader(GL_FRAGMENT_SHADER, kFragmentShader)}) {
    glAttachShader(program, shader);
    // Only marks it: the shader lives on as long as the program it is attached to.
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  return program;
}

template <class Member>
const void* OffsetOf(Member DrawList::Vertex::*member) {
  static const DrawList::Vertex vertex{};
  return reinterpret_cast<const void*>(reinterpret_cast<const char*>(&(vertex.*member)) -
                                       reinterpret_cast<const char*>(&vertex));
}

}  // namespace

GlRenderer::GlRenderer(bool isFine)
    : _isFine(isFine), _changes(isFine ? kSampledTile : kTile), _program(MakeProgram()) {
  _viewUniform = glGetUniformLocation(_program, "view");
  glGenVertexArrays(1, &_vertexArray);
  glGenBuffers(1, &_vertices);
  glGenBuffers(1, &_indices);
  glBindVertexArray(_vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
  // The vertex array remembers this binding and the attributes below, but not the GL_ARRAY_BUFFER
  // one, so DrawChanges binds only that again.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
  for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
  constexpr GLsizei kStride = sizeof(DrawList::Vertex);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, kStride, OffsetOf(&DrawList::Vertex::position));
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, kStride, OffsetOf(&DrawList::Vertex::uv));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, kStride, OffsetOf(&DrawList::Vertex::color));
  glVertexAttribPointer(3, 4, GL_FLOAT, GL_FALSE, kStride, OffsetOf(&DrawList::Vertex::mask));
}

GlRenderer::~GlRenderer() {
  for (auto& [texture, uploaded] : _textures) glDeleteTextures(1, &uploaded.name);
  DropFramebuffers();
  glDeleteBuffers(1, &_vertices);
  glDeleteBuffers(1, &_indices);
  glDeleteVertexArrays(1, &_vertexArray);
  glDeleteProgram(_program);
}

bool GlRenderer::IsSoftware() {
  std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  for (auto* software : {"llvmpipe", "softpipe", "SwiftShader"}) {
    if (name.find(software) != name.npos) return true;
  }
  return false;
}

void GlRenderer::Draw(const DrawList& frame, int width, int height, const Color& background) {
  if (width < 1 || height < 1) return;
  if (width != _width || height != _height) {
    MakeFramebuffers(width, height);
    ChooseDetail();
  }
  _changes.Compare(frame, width, height, background);
  // Ornaments that wait are not accepted, so they differ again next time and are drawn once
  // something else changes too or they need wait no more.
  if (_changes.Areas().empty() || (_ornamentsWait && _changes.AreOrnaments())) return;
  UploadTextures(frame);
  DrawChanges(frame, background);
  _changes.Accept();
  _hasNews = true;
}

void GlRenderer::DrawChanges(const DrawList& frame, const Color& background) {
  std::vector<uint32_t> indices;
  std::vector<ChangedAreas::Run> runs;
  // Areas with 2, 0 and 3 runs give ends of 2, 2 and 5.
  std::vector<size_t> ends;  // of each area's runs
  for (auto& area : _changes.Areas()) {
    _changes.CollectTriangles(frame, area, indices, runs);
    ends.push_back(runs.size());
  }

  glBindFramebuffer(GL_FRAMEBUFFER, _isFine ? _sampled : _resolved);
  glViewport(0, 0, _width, _height);
  glClearColor(background.r, background.g, background.b, 1);
  glUseProgram(_program);
  glEnable(GL_BLEND);
  // The source is taken as it is, so colours must come multiplied by their alpha. An alpha of 0
  // makes them purely added, which Blend::Light relies on.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glFrontFace(GL_CW);
  glBindVertexArray(_vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
  glBufferData(GL_ARRAY_BUFFER, frame.Vertices().size_bytes(), frame.Vertices().data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof indices[0], indices.data(), GL_STREAM_DRAW);

  glEnable(GL_SCISSOR_TEST);
  size_t next = 0;
  for (size_t i = 0; i < ends.size(); ++i) {
    auto& area = _changes.Areas()[i];
    glScissor(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
    // The scissor limits the clearing too. The area is then empty, so its unchanged triangles have
    // to be drawn again as well, which is why CollectTriangles picks by place and not by change.
    glClear(GL_COLOR_BUFFER_BIT);
    while (next < ends[i]) Draw(frame, runs[next++]);
  }
  // Blits are cut by the scissor as well, so it must be off before the areas are copied.
  glDisable(GL_SCISSOR_TEST);

  if (!_isFine) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _sampled);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _resolved);
  for (auto& area : _changes.Areas()) {
    // Resolving samples needs equal rectangles on both sides.
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, area.bottom, area.right, area.top,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
}

void GlRenderer::Draw(const DrawList& frame, const ChangedAreas::Run& run) {
  // UploadTextures has given each batch's texture a name by now. A batch without one leaves the
  // last texture bound; its uv makes the shader ignore it.
  if (run.batch->texture) glBindTexture(GL_TEXTURE_2D, _textures[run.batch->texture.get()].name);
  if (run.batch->isCulled) {
    glEnable(GL_CULL_FACE);
  } else {
    glDisable(GL_CULL_FACE);
  }
  glUniformMatrix4fv(_viewUniform, 1, GL_FALSE, &frame.Views()[run.batch->view][0][0]);
  // With an index buffer bound, the pointer is an offset in bytes: index 6 lies at 24.
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(run.indexCount), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(run.firstIndex * sizeof(uint32_t)));
}

void GlRenderer::CopyToWindow(int windowWidth, int windowHeight) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _resolved);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  bool isStretched = windowWidth != _width || windowHeight != _height;
  glBlitFramebuffer(0, 0, _width, _height, 0, 0, windowWidth, windowHeight, GL_COLOR_BUFFER_BIT,
                    isStretched ? GL_LINEAR : GL_NEAREST);
  _hasNews = false;
}

Picture GlRenderer::ReadFrame() const {
  Picture picture{_width, _height, std::vector<Pixel>(static_cast<size_t>(_width) * _height)};
  glBindFramebuffer(GL_FRAMEBUFFER, _resolved);
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  // OpenGL gives the lowest row first; swapping the rows in pairs puts the top one first. With 5
  // rows, 0 and 4 and then 1 and 3 change places, and row 2 stays.
  for (int y = 0; y < _height / 2; ++y) {
    auto row = picture.pixels.begin() + static_cast<ptrdiff_t>(y) * _width;
    std::swap_ranges(row, row + _width, picture.pixels.end() - static_cast<ptrdiff_t>(y + 1) * _width);
  }
  return picture;
}

void GlRenderer::MakeFramebuffers(int width, int height) {
  // The new buffers start without defined content; the new size makes Compare report the whole
  // screen, which fills them.
  DropFramebuffers();
  _width = width;
  _height = height;

  auto make = [&](unsigned& framebuffer, unsigned& color, int samples) {
    glGenFramebuffers(1, &framebuffer);
    glGenRenderbuffers(1, &color);
    glBindRenderbuffer(GL_RENDERBUFFER, color);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
  };
  if (_isFine) make(_sampled, _sampledColor, kSamples);
  make(_resolved, _resolvedColor, 0);
}

// Packed pictures have two texels for a pixel of a screen 720 high. Such a screen does without the finest level, which
// takes three quarters of their memory.
void GlRenderer::ChooseDetail() {
  constexpr int kFineFrom = 780;
  int skipped = std::min(_width, _height) < kFineFrom ? 1 : 0;
  // 1280 by 720 skips one level, 1920 by 1080 none. Textures dropped here are uploaded anew by the
  // next UploadTextures that meets them, with the new choice of levels; those with a single level
  // stay, as Upload never skips it.
  if (std::exchange(_skippedLevels, skipped) == skipped) return;
  DropTextures([](const Uploaded& uploaded) {
    auto texture = uploaded.texture.lock();
    return !texture || texture->Levels() > 1;
  });
}

void GlRenderer::DropFramebuffers() {
  glDeleteFramebuffers(1, &_sampled);
  glDeleteFramebuffers(1, &_resolved);
  glDeleteRenderbuffers(1, &_sampledColor);
  glDeleteRenderbuffers(1, &_resolvedColor);
}

void GlRenderer::ReleaseUnused() {
  // _frame moves on only when a frame is really drawn, so unused means absent from the last one
  // drawn.
  DropTextures([this](const Uploaded& uploaded) { return uploaded.lastFrame != _frame; });
}

template <class Test>
void GlRenderer::DropTextures(Test test) {
  std::erase_if(_textures, [&](auto& entry) {
    if (!test(entry.second)) return false;
    glDeleteTextures(1, &entry.second.name);
    return true;
  });
}

void GlRenderer::UploadTextures(const DrawList& frame) {
  // Has to come first: a new texture may lie at the address of a dead one and would otherwise
  // inherit its entry.
  DropTextures([](const Uploaded& uploaded) { return uploaded.texture.expired(); });
  ++_frame;
  for (auto& batch : frame.Batches()) {
    if (!batch.texture) continue;
    auto& texture = *batch.texture;
    auto& uploaded = _textures[&texture];
    uploaded.lastFrame = _frame;
    uint64_t version = std::exchange(uploaded.version, texture.Version());
    if (uploaded.name == 0) {
      uploaded.texture = batch.texture;
      uploaded.name = Upload(texture);
    } else if (version != texture.Version()) {
      auto written = texture.RowsWrittenSince(version);
      glBindTexture(GL_TEXTURE_2D, uploaded.name);
      // Only the rows written are sent: for rows 10 to 13, `first` is 10, `end` is 14 and the data
      // begins 10 widths in.
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, written.first, texture.Width(), written.end - written.first, GL_RGBA,
                      GL_UNSIGNED_BYTE, &texture.KeptPixels()[static_cast<size_t>(written.first) * texture.Width()]);
    }
  }
}

unsigned GlRenderer::Upload(const Texture& texture) const {
  GLuint name = 0;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  // With one level skipped, a 2048 by 1024 texture is stored from 1024 by 512 down.
  int levels = texture.Levels(), first = levels > 1 ? _skippedLevels : 0;
  glTexStorage2D(GL_TEXTURE_2D, levels - first, GL_RGBA8, std::max(1, texture.Width() >> first),
                 std::max(1, texture.Height() >> first));
  auto pixels = texture.LoadPixels();
  auto* level = pixels.data();
  for (int i = 0; i < levels; ++i) {
    int width = std::max(1, texture.Width() >> i), height = std::max(1, texture.Height() >> i);
    if (i >= first) glTexSubImage2D(GL_TEXTURE_2D, i - first, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, level);
    // The levels lie one after another, the largest first, so a skipped one still has to be
    // stepped over.
    level += static_cast<size_t>(width) * height;
  }
  int filter = levels == 1 ? GL_LINEAR : _isFine ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Pages have levels instead. Software renderers sample with so little care here that a page's two layers of one
  // picture would no longer match.
  if (levels == 1 && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
    glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 16);
  }
  return name;
}

}  // namespace Engine
