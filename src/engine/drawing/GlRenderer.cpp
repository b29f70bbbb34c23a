#include "engine/drawing/GlRenderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <stdexcept>

namespace Engine {
namespace {

constexpr int kSamples = 4;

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

GlRenderer::GlRenderer() : _program(MakeProgram()) {
  _viewUniform = glGetUniformLocation(_program, "view");
  glGenVertexArrays(1, &_vertexArray);
  glGenBuffers(1, &_vertices);
  glGenBuffers(1, &_indices);
  glBindVertexArray(_vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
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

void GlRenderer::Draw(const DrawList& frame, int width, int height, const Color& background) {
  if (width < 1 || height < 1) return;
  if (width != _width || height != _height) {
    MakeFramebuffers(width, height);
    ChooseDetail();
  }
  DropTextures([](const Uploaded& uploaded) { return uploaded.texture.expired(); });
  ++_frame;

  glBindFramebuffer(GL_FRAMEBUFFER, _sampled);
  glViewport(0, 0, width, height);
  glClearColor(background.r, background.g, background.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);

  glUseProgram(_program);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glFrontFace(GL_CW);
  glBindVertexArray(_vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
  glBufferData(GL_ARRAY_BUFFER, frame.Vertices().size_bytes(), frame.Vertices().data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, frame.Indices().size_bytes(), frame.Indices().data(), GL_STREAM_DRAW);

  for (auto& batch : frame.Batches()) {
    if (batch.texture) Bind(batch.texture);
    if (batch.isCulled) {
      glEnable(GL_CULL_FACE);
    } else {
      glDisable(GL_CULL_FACE);
    }
    glUniformMatrix4fv(_viewUniform, 1, GL_FALSE, &frame.Views()[batch.view][0][0]);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(batch.firstIndex * sizeof(uint32_t)));
  }

  glBindFramebuffer(GL_READ_FRAMEBUFFER, _sampled);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _resolved);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void GlRenderer::CopyToWindow(int windowWidth, int windowHeight) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _resolved);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, _width, _height, 0, 0, windowWidth, windowHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

Picture GlRenderer::ReadFrame() const {
  Picture picture{_width, _height, std::vector<Pixel>(static_cast<size_t>(_width) * _height)};
  glBindFramebuffer(GL_FRAMEBUFFER, _resolved);
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  for (int y = 0; y < _height / 2; ++y) {
    auto row = picture.pixels.begin() + static_cast<ptrdiff_t>(y) * _width;
    std::swap_ranges(row, row + _width, picture.pixels.end() - static_cast<ptrdiff_t>(y + 1) * _width);
  }
  return picture;
}

void GlRenderer::MakeFramebuffers(int width, int height) {
  DropFramebuffers();
  _width = width;
  _height = height;

  glGenFramebuffers(1, &_sampled);
  glGenRenderbuffers(1, &_sampledColor);
  glBindRenderbuffer(GL_RENDERBUFFER, _sampledColor);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, GL_RGBA8, width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, _sampled);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _sampledColor);

  glGenFramebuffers(1, &_resolved);
  glGenRenderbuffers(1, &_resolvedColor);
  glBindRenderbuffer(GL_RENDERBUFFER, _resolvedColor);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, _resolved);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _resolvedColor);
}

// Packed pictures have two texels for a pixel of a screen 720 high. Such a screen does without the finest level, which
// takes three quarters of their memory.
void GlRenderer::ChooseDetail() {
  constexpr int kFineFrom = 780;
  int skipped = std::min(_width, _height) < kFineFrom ? 1 : 0;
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

void GlRenderer::Bind(const std::shared_ptr<Texture>& texture) {
  auto& uploaded = _textures[texture.get()];
  auto written = texture->TakeWrittenRows();
  if (uploaded.name == 0) {
    uploaded = {texture, Upload(*texture), _frame};
    return;
  }
  uploaded.lastFrame = _frame;
  glBindTexture(GL_TEXTURE_2D, uploaded.name);
  if (written.first < written.end) {
    auto* rows = &texture->KeptPixels()[static_cast<size_t>(written.first) * texture->Width()];
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, written.first, texture->Width(), written.end - written.first, GL_RGBA,
                    GL_UNSIGNED_BYTE, rows);
  }
}

unsigned GlRenderer::Upload(const Texture& texture) const {
  GLuint name = 0;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  int levels = texture.Levels(), first = levels > 1 ? _skippedLevels : 0;
  glTexStorage2D(GL_TEXTURE_2D, levels - first, GL_RGBA8, std::max(1, texture.Width() >> first),
                 std::max(1, texture.Height() >> first));
  auto pixels = texture.LoadPixels();
  auto* level = pixels.data();
  for (int i = 0; i < levels; ++i) {
    int width = std::max(1, texture.Width() >> i), height = std::max(1, texture.Height() >> i);
    if (i >= first) glTexSubImage2D(GL_TEXTURE_2D, i - first, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, level);
    level += static_cast<size_t>(width) * height;
  }
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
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
