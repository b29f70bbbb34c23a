#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/drawing/Texture.h"

namespace Engine {

// A rectangle that hides what is drawn outside it, in a space of its own. Its edges fade over `softness`, inwards.
struct MaskArea {
  Mat4 worldToMask{1};
  Rect rect;
  Vec2 softness{0, 0};
};

// One frame's triangles in drawing order. Refilled each frame in the same memory.
//
// Who walks the scene sets how things are placed, masked and faded; whatever draws then only adds quads and meshes in
// its own coordinates.
class DrawList {
 public:
  struct Vertex {
    Vec3 position;  // in the world
    Vec2 uv;        // x below -1: no texture, white
    Pixel color;
    Vec4 mask;  // inside where |xy| < zw, faded over the last 1
  };
  // Triangles that can be drawn in one call.
  struct Batch {
    std::shared_ptr<Texture> texture;
    uint32_t view = 0;
    bool isCulled = false;  // hides triangles that are counter-clockwise on the screen
    bool isOrnament = false;
    uint32_t firstVertex = 0, vertexCount = 0, firstIndex = 0, indexCount = 0;
  };
  // Draws the texture's colours tinted; Light adds them to what is there, whatever their alpha.
  enum class Blend { Over, Light };

  void Clear();

  void SetScreen(Vec2 pixels) { _screen = pixels; }
  Vec2 Screen() const { return _screen; }
  void SetView(const Mat4& worldToClip);
  void SetTransform(const Mat4& localToWorld) { _transform = localToWorld; }
  const Mat4& Transform() const { return _transform; }
  // How many pixels of the screen a unit takes at the transform's origin, along its more stretched axis.
  float PixelsPerUnit() const;
  void SetMask(const MaskArea* mask);
  void SetOpacity(float opacity) { _opacity = opacity; }
  float Opacity() const { return _opacity; }
  // What only pleases the eye may be shown later than all else.
  void SetOrnament(bool isOrnament) { _isOrnament = isOrnament; }

  // A rectangle of the local x-y plane, seen from both sides. Without a texture it has a plain colour.
  void AddQuad(const std::shared_ptr<Texture>& texture, const Rect& rect, const Rect& uv, const Color& color,
               Blend blend = Blend::Over);

  // A rectangle with round corners, which may be as large as half its sides.
  void AddRounded(const std::shared_ptr<Texture>& texture, const Rect& rect, const Rect& uv, float radius,
                  const Color& color, Blend blend = Blend::Over);

  // Triangles that are seen only where they are clockwise on the screen. Without texture coordinates they have a plain
  // colour. With the vertices' depths below their outline, that fades over a pixel unless there is a mask.
  void AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vec3> positions, std::span<const Vec2> uvs,
               std::span<const uint32_t> indices, const Color& color, std::span<const float> depths = {});

  std::span<const Vertex> Vertices() const { return {_vertices.data(), _vertexCount}; }
  std::span<const uint32_t> Indices() const { return {_indices.data(), _indexCount}; }
  std::span<const Batch> Batches() const { return _batches; }
  std::span<const Mat4> Views() const { return _views; }

 private:
  Vertex* Grow(const std::shared_ptr<Texture>& texture, bool isCulled, size_t vertices, size_t indices);
  bool IsHidden(const Vec3& corner, const Vec3& across, const Vec3& up) const;
  Vec4 MaskAt(const Vec3& world) const {
    if (!_mask) return {0, 0, _maskSize.x, _maskSize.y};
    return {glm::dot(_maskX, Vec4(world, 1)), glm::dot(_maskY, Vec4(world, 1)), _maskSize.x, _maskSize.y};
  }

  // Kept at their largest size; only the first so many count.
  std::vector<Vertex> _vertices;
  std::vector<uint32_t> _indices;
  size_t _vertexCount = 0, _indexCount = 0;
  std::vector<Batch> _batches;
  std::vector<Mat4> _views;

  Vec2 _screen{1, 1};
  Mat4 _transform{1};
  const MaskArea* _mask = nullptr;
  Vec4 _maskX{0}, _maskY{0};
  Vec2 _maskSize{2, 2};
  float _opacity = 1;
  bool _isOrnament = false;
};

}  // namespace Engine
