/*
 * Turns quads, rounded rectangles and meshes into world-space vertices and indices, gathered into
 * batches that share a view, culling, ornament flag and texture. The transform, opacity and mask
 * set beforehand are baked into the vertices of the Add calls that follow. Each of these notes
 * _vertexCount, has Grow reserve its exact counts, then writes the new vertices and indices; the
 * pointer from Grow holds only until the next Grow, which may move the memory. Clear starts a
 * frame and keeps the vertex and index memory.
 */
#include "engine/drawing/DrawList.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/matrix.hpp>

namespace Engine {
namespace {

// Far enough below -1 that the shader takes white instead of a texel.
constexpr Vec2 kNoTexture{-4, -4};
constexpr float kHardEdge = 1 / 16.f;  // in the mask's units, below a pixel

}  // namespace

void DrawList::Clear() {
  _vertexCount = _indexCount = 0;
  _batches.clear();
  _views.clear();
  _transform = Mat4(1);
  _opacity = 1;
  _isOrnament = false;
  SetMask(nullptr);  // the next frame may have another mask at the same address
}

void DrawList::SetView(const Mat4& worldToClip) {
  // The same view twice running keeps its number, so the batch can go on; a new number makes Grow
  // start another.
  if (_views.empty() || _views.back() != worldToClip) _views.push_back(worldToClip);
}

float DrawList::PixelsPerUnit() const {
  if (_views.empty()) return 1;
  auto& view = _views.back();
  auto pixels = [&](const Vec4& world) {
    Vec4 clip = view * world;
    return Vec2(clip) / std::max(clip.w, 1e-6f) * _screen / 2.0f;
  };
  Vec2 origin = pixels(_transform[3]);
  // The transform's columns are the images of the local axes, so these are the points one unit
  // right of and above the origin.
  Vec2 right = pixels(_transform[3] + _transform[0]), up = pixels(_transform[3] + _transform[1]);
  return std::max(glm::distance(origin, right), glm::distance(origin, up));
}

void DrawList::SetMask(const MaskArea* mask) {
  if (mask == _mask) return;
  _mask = mask;
  if (!mask) {
    // With both axes 0 and a reach of 2, MaskAt gives full cover everywhere.
    _maskX = _maskY = Vec4(0);
    _maskSize = Vec2(2);
    return;
  }
  auto rows = glm::transpose(mask->worldToMask);
  auto axis = [](Vec4 row, float center, float size, float softness, float& reach) {
    float fade = std::max(softness, kHardEdge);
    row.w -= center;
    // The cover at a point is the reach minus its distance from the centre, cut to 0..1. A width
    // of 100 with softness 10 gives a reach of 5: full cover 40 from the centre (5 - 4), none at
    // 50 (5 - 5). A hard edge gets half a step more, so that its narrow fade is centred on the
    // edge.
    reach = size / 2 / fade + (softness > 0 ? 0 : 0.5f);
    return row / fade;
  };
  auto center = mask->rect.Center();
  _maskX = axis(rows[0], center.x, mask->rect.width, mask->softness.x, _maskSize.x);
  _maskY = axis(rows[1], center.y, mask->rect.height, mask->softness.y, _maskSize.y);
}

DrawList::Vertex* DrawList::Grow(const std::shared_ptr<Texture>& texture, bool isCulled, size_t vertices,
                                 size_t indices) {
  if (_views.empty()) _views.emplace_back(1);
  auto view = static_cast<uint32_t>(_views.size() - 1);
  Batch* batch = _batches.empty() ? nullptr : &_batches.back();
  // Plain and textured triangles can share a batch, because the uv of the plain ones tells the
  // shader to use white. So a batch without a texture may take one later.
  bool fits = batch && batch->view == view && batch->isCulled == isCulled && batch->isOrnament == _isOrnament &&
              (!texture || !batch->texture || batch->texture == texture);
  if (!fits) {
    _batches.push_back({texture, view, isCulled, _isOrnament, static_cast<uint32_t>(_vertexCount), 0,
                        static_cast<uint32_t>(_indexCount), 0});
    batch = &_batches.back();
  }
  if (texture && !batch->texture) batch->texture = texture;
  batch->vertexCount += static_cast<uint32_t>(vertices);
  batch->indexCount += static_cast<uint32_t>(indices);

  if (_vertices.size() < _vertexCount + vertices)
    _vertices.resize(std::max(_vertexCount + vertices, _vertices.size() * 2));
  if (_indices.size() < _indexCount + indices) _indices.resize(std::max(_indexCount + indices, _indices.size() * 2));
  auto* first = &_vertices[_vertexCount];
  _vertexCount += vertices;
  _indexCount += indices;
  return first;
}

// Whether a quad lies outside the mask altogether, as most of a long text does.
bool DrawList::IsHidden(const Vec3& corner, const Vec3& across, const Vec3& up) const {
  if (!_mask) return false;
  auto isBeyond = [&](const Vec4& axis, float reach) {
    float middle = glm::dot(axis, Vec4(corner + (across + up) / 2.0f, 1));
    float extent = std::abs(glm::dot(Vec3(axis), across)) + std::abs(glm::dot(Vec3(axis), up));
    // The nearest the quad comes to the mask's centre: with its middle at 8 and an extent of 4
    // that is 6, so a reach of 5 hides it.
    return std::abs(middle) - extent / 2 > reach;
  };
  return isBeyond(_maskX, _maskSize.x) || isBeyond(_maskY, _maskSize.y);
}

void DrawList::AddQuad(const std::shared_ptr<Texture>& texture, const Rect& rect, const Rect& uv, const Color& color,
                       Blend blend) {
  Pixel pixel = PackPixel(color, _opacity);
  if (pixel == 0) return;
  // With alpha 0 the blending leaves all of what is there and adds the colour. This comes after
  // the test above, which is for pixels with nothing to show.
  if (blend == Blend::Light) pixel &= 0xffffff;

  Vec3 corner = Vec3(_transform[3]) + Vec3(_transform[0]) * rect.x + Vec3(_transform[1]) * rect.y;
  Vec3 across = Vec3(_transform[0]) * rect.width, up = Vec3(_transform[1]) * rect.height;
  if (IsHidden(corner, across, up)) return;

  auto first = static_cast<uint32_t>(_vertexCount);
  auto* vertex = Grow(texture, false, 4, 6);
  auto put = [&](const Vec3& position, Vec2 at) {
    *vertex++ = {position, texture ? at : kNoTexture, pixel, MaskAt(position)};
  };
  put(corner, {uv.x, uv.y});
  put(corner + up, {uv.x, uv.Top()});
  put(corner + up + across, {uv.Right(), uv.Top()});
  put(corner + across, {uv.Right(), uv.y});

  auto* index = &_indices[_indexCount - 6];
  for (uint32_t offset : {0, 1, 2, 0, 2, 3}) *index++ = first + offset;
}

void DrawList::AddRounded(const std::shared_ptr<Texture>& texture, const Rect& rect, const Rect& uv, float radius,
                          const Color& color, Blend blend) {
  // A 100 by 40 rectangle takes a radius of 20 at most.
  radius = std::min({radius, std::abs(rect.width) / 2, std::abs(rect.height) / 2});
  if (radius <= 0) return AddQuad(texture, rect, uv, color, blend);
  Pixel pixel = PackPixel(color, _opacity);
  if (pixel == 0) return;
  if (blend == Blend::Light) pixel &= 0xffffff;

  // Two rings of points, half a pixel inside and outside the outline. The inner one is filled by a fan around its first
  // point; from it to the outer one the shape fades, so that it needs no samples to be smooth.
  float pixels = std::max(PixelsPerUnit(), 1e-6f), fade = 0.5f / pixels;
  int steps =
      std::clamp(static_cast<int>(std::ceil(1.6f * std::sqrt(radius * pixels))), 2, 24);  // an eighth off at most
  auto points = 4 * static_cast<uint32_t>(steps + 1), first = static_cast<uint32_t>(_vertexCount);
  // With 6 steps there are 28 points, so 56 vertices, 26 triangles in the fan and 56 in the band
  // around it. Inner points have even numbers, outer ones odd.
  auto* vertex = Grow(texture, false, 2 * points, 3 * (points - 2) + 6 * points);
  const Vec2 centers[] = {{rect.Right() - radius, rect.Top() - radius},
                          {rect.x + radius, rect.Top() - radius},
                          {rect.x + radius, rect.y + radius},
                          {rect.Right() - radius, rect.y + radius}};
  auto put = [&](Vec2 point, Pixel shown) {
    // The outer ring lies half a pixel beyond the rectangle; without the clamp it would read past
    // the given part of the texture.
    Vec2 share = glm::clamp((point - Vec2(rect.x, rect.y)) / rect.Size(), Vec2(0), Vec2(1));
    Vec3 world = _transform * Vec4(point, 0, 1);
    *vertex++ = {world, texture ? Vec2(uv.x, uv.y) + share * uv.Size() : kNoTexture, shown, MaskAt(world)};
  };
  for (int corner = 0; corner < 4; ++corner) {
    // Both ends of a quarter are put down; the straight side runs from the last point of one to
    // the first of the next.
    for (int step = 0; step <= steps; ++step) {
      float angle = (corner + static_cast<float>(step) / steps) * glm::half_pi<float>();
      Vec2 outwards{std::cos(angle), std::sin(angle)};
      put(centers[corner] + std::max(radius - fade, 0.0f) * outwards, pixel);
      put(centers[corner] + (radius + fade) * outwards, 0);
    }
  }
  auto* index = &_indices[_indexCount - 3 * (points - 2) - 6 * points];
  for (uint32_t i = 2; i < points; ++i) {
    for (uint32_t offset : {0u, 2 * (i - 1), 2 * i}) *index++ = first + offset;
  }
  for (uint32_t i = 0; i < points; ++i) {
    // The remainder joins the last point to the first and closes the band.
    uint32_t inner = 2 * i, next = 2 * ((i + 1) % points);
    for (uint32_t offset : {inner, inner + 1, next + 1, inner, next + 1, next}) *index++ = first + offset;
  }
}

void DrawList::AddMesh(const std::shared_ptr<Texture>& texture, std::span<const Vec3> positions,
                       std::span<const Vec2> uvs, std::span<const uint32_t> indices, const Color& color,
                       std::span<const float> depths) {
  Pixel pixel = PackPixel(color, _opacity);
  if (pixel == 0 || indices.empty()) return;

  auto first = static_cast<uint32_t>(_vertexCount);
  bool hasTexture = texture && uvs.size() == positions.size();
  auto* vertex = Grow(hasTexture ? texture : nullptr, true, positions.size(), indices.size());
  // The depths travel in the mask's place in the vertex, so a mask takes precedence over them.
  bool isSoft = !_mask && depths.size() == positions.size();
  float pixels = isSoft ? PixelsPerUnit() : 0;
  // Written out: most of a frame's vertices come by here.
  const Vec3 x(_transform[0]), y(_transform[1]), z(_transform[2]), origin(_transform[3]);
  for (size_t i = 0; i < positions.size(); ++i) {
    Vec3 world = x * positions[i].x + y * positions[i].y + z * positions[i].z + origin;
    // The depth in pixels serves as the reach: 0 at the outline shows nothing, 1 and more
    // everything.
    Vec4 mask = isSoft ? Vec4(0, 0, depths[i] * pixels, _maskSize.y) : MaskAt(world);
    *vertex++ = {world, hasTexture ? uvs[i] : kNoTexture, pixel, mask};
  }

  // Mirroring a mesh turns its triangles round; they are turned back.
  bool isMirrored = glm::determinant(glm::mat3(_transform)) < 0;
  auto* index = &_indices[_indexCount - indices.size()];
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    *index++ = first + indices[i];
    *index++ = first + indices[isMirrored ? i + 2 : i + 1];
    *index++ = first + indices[isMirrored ? i + 1 : i + 2];
  }
}

}  // namespace Engine
