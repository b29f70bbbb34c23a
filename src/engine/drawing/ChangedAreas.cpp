/*
 * Hashes each triangle of a frame together with its view, culling and texture version, and
 * compares the hashes with those of the last accepted frame in drawing order. Triangles without a
 * match mark the tiles they touch, and runs of marked tiles become rectangles. Compare fills _next
 * and _areas; CollectTriangles reads the boxes in _next, so it has to run after Compare, with the
 * same frame, and before Accept swaps _next into _drawn. Without Accept the old frame stays the
 * reference, so differences that were not drawn turn up again in the next Compare.
 */
#include "engine/drawing/ChangedAreas.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <utility>

namespace Engine {
namespace {

constexpr uint32_t kNone = UINT32_MAX;

uint64_t Mix(uint64_t hash, uint64_t value) {
  hash = (hash ^ value) * 0x9E3779B97F4A7C15ull;
  return hash ^ (hash >> 32);
}

template <class T>
uint64_t HashOf(const T& value) {
  // The value is hashed by its raw bytes, so its type must have no padding: stray bytes there
  // would make equal values differ.
  static_assert(sizeof(T) % sizeof(uint64_t) == 0);
  uint64_t words[sizeof(T) / sizeof(uint64_t)], hash = 1;
  std::memcpy(words, &value, sizeof words);
  for (auto word : words) hash = Mix(hash, word);
  return hash;
}

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

}  // namespace

void ChangedAreas::Compare(const DrawList& frame, int width, int height, const Color& background) {
  _next.width = width;
  _next.height = height;
  _next.background = background;
  Read(frame);
  _areas.clear();
  // _drawn starts at 0 by 0, so the first frame takes this way and is drawn whole.
  if (_drawn.width != width || _drawn.height != height || _drawn.background != background) {
    _areOrnaments = false;
    _areas.push_back({0, 0, width, height});
    return;
  }
  _areOrnaments = true;
  _columns = (width + _tileSize - 1) / _tileSize;
  _rows = (height + _tileSize - 1) / _tileSize;
  _tiles.assign(static_cast<size_t>(_columns) * _rows, false);
  MarkDifferences();
  JoinTiles();
}

void ChangedAreas::Accept() { std::swap(_drawn, _next); }

void ChangedAreas::Read(const DrawList& frame) {
  _next.triangles.clear();
  _corners.resize(frame.Vertices().size());
  auto indices = frame.Indices();
  for (auto& batch : frame.Batches()) {
    ReadCorners(frame, batch);
    // The texture counts by its version, so new pixels in it make its triangles differ even where
    // no vertex has moved.
    uint64_t surroundings = Mix(HashOf(frame.Views()[batch.view]), batch.isCulled);
    if (batch.texture) surroundings = Mix(surroundings, batch.texture->Version());
    for (uint32_t i = 0; i < batch.indexCount; i += 3) {
      _next.triangles.push_back(ReadTriangle(&indices[batch.firstIndex + i], surroundings));
      _next.triangles.back().isOrnament = batch.isOrnament;
    }
  }
}

void ChangedAreas::ReadCorners(const DrawList& frame, const DrawList::Batch& batch) {
  auto& view = frame.Views()[batch.view];
  Vec2 half = Vec2(_next.width, _next.height) / 2.0f;
  for (uint32_t i = batch.firstVertex; i < batch.firstVertex + batch.vertexCount; ++i) {
    auto& vertex = frame.Vertices()[i];
    Vec4 clip = view * Vec4(vertex.position, 1);
    // From -1..1 to pixels: 0.5 on a screen 800 wide becomes 1.5 * 400 = 600.
    _corners[i] = {HashOf(vertex), (Vec2(clip) / clip.w + 1.0f) * half, clip.w < 1e-6f};
  }
}

ChangedAreas::Triangle ChangedAreas::ReadTriangle(const uint32_t* corners, uint64_t surroundings) const {
  constexpr float kMargin = 0.1f;  // the renderer counts in parts of a pixel
  auto &a = _corners[corners[0]], &b = _corners[corners[1]], &c = _corners[corners[2]];
  Vec2 size(_next.width, _next.height);
  Triangle triangle{Mix(Mix(Mix(surroundings, a.look), b.look), c.look), {a.pixel, b.pixel, c.pixel}, {}, false};
  if (a.isBehind || b.isBehind || c.isBehind) {  // it may reach anywhere
    // This triangle covers the whole screen: its long side runs just through the upper right
    // corner.
    triangle.corners[0] = Vec2(0);
    triangle.corners[1] = {2 * size.x, 0};
    triangle.corners[2] = {0, 2 * size.y};
  }
  auto& [first, second, third] = triangle.corners;
  Vec2 low = glm::clamp(glm::floor(glm::min(first, glm::min(second, third)) - kMargin), Vec2(0), size);
  Vec2 high = glm::clamp(glm::ceil(glm::max(first, glm::max(second, third)) + kMargin), Vec2(0), size);
  if (low.x < high.x && low.y < high.y) {
    // Otherwise the box stays 0, 0, 0, 0, which Mark passes over and which overlaps no area.
    triangle.box = {static_cast<int>(low.x), static_cast<int>(low.y), static_cast<int>(high.x),
                    static_cast<int>(high.y)};
  }
  return triangle;
}

// Skips the like triangles at both ends, then walks the rest once. With A B C D drawn and A C E D
// next, A and D are skipped, C is found behind B, so B is marked as gone, and E is found nowhere
// and is marked as new. `at` only moves forward: triangles that swapped places count as changed,
// since the later one is drawn over the earlier.
void ChangedAreas::MarkDifferences() {
  auto &drawn = _drawn.triangles, &next = _next.triangles;
  size_t first = 0, drawnEnd = drawn.size(), nextEnd = next.size();
  while (first < std::min(drawnEnd, nextEnd) && drawn[first].look == next[first].look) ++first;
  while (std::min(drawnEnd, nextEnd) > first && drawn[drawnEnd - 1].look == next[nextEnd - 1].look) {
    --drawnEnd;
    --nextEnd;
  }
  IndexDrawn(first, drawnEnd);
  size_t at = first;
  for (size_t i = first; i < nextEnd; ++i) {
    size_t same = at < drawnEnd && drawn[at].look == next[i].look ? at : FindDrawn(next[i].look, at);
    if (same == kNone) {
      Mark(next[i]);
      continue;
    }
    while (at < same) Mark(drawn[at++]);
    ++at;
  }
  while (at < drawnEnd) Mark(drawn[at++]);
}

// Chains of triangles with like hashes, each in drawing order.
void ChangedAreas::IndexDrawn(size_t first, size_t end) {
  // A power of two, so that a mask picks the slot; the 1 added keeps the table from being empty
  // when no drawn triangle is left.
  _firstOfHash.assign(std::bit_ceil(end - first + 1), kNone);
  _nextOfHash.resize(_drawn.triangles.size());
  // From the back, so that each chain begins with its lowest index and FindDrawn meets the
  // earliest match first.
  for (size_t i = end; i-- > first;) {
    auto& chain = _firstOfHash[_drawn.triangles[i].look & (_firstOfHash.size() - 1)];
    _nextOfHash[i] = std::exchange(chain, static_cast<uint32_t>(i));
  }
}

size_t ChangedAreas::FindDrawn(uint64_t look, size_t from) const {
  uint32_t i = _firstOfHash[look & (_firstOfHash.size() - 1)];
  while (i != kNone && (i < from || _drawn.triangles[i].look != look)) i = _nextOfHash[i];
  return i;
}

void ChangedAreas::Mark(const Triangle& triangle) {
  auto& box = triangle.box;
  if (box.left >= box.right) return;
  _areOrnaments &= triangle.isOrnament;
  auto& corners = triangle.corners;
  // Turns the edges of clockwise triangles round, so that inside means a cross product of 0 or
  // more for both kinds.
  float side = Cross(corners[1] - corners[0], corners[2] - corners[0]) < 0 ? -1.f : 1.f;
  auto size = static_cast<float>(_tileSize);
  for (int y = box.bottom / _tileSize; y * _tileSize < box.top; ++y) {
    for (int x = box.left / _tileSize; x * _tileSize < box.right; ++x) {
      bool touches = true;
      for (int i = 0; i < 3 && touches; ++i) {
        Vec2 edge = (corners[(i + 1) % 3] - corners[i]) * side;
        // The corner of the tile that lies farthest inside, one pixel wider.
        Vec2 corner(edge.y < 0 ? (x + 1) * size + 1 : x * size - 1, edge.x > 0 ? (y + 1) * size + 1 : y * size - 1);
        touches = Cross(edge, corner - corners[i]) >= 0;
      }
      if (touches) _tiles[static_cast<size_t>(y) * _columns + x] = true;
    }
  }
}

// Each row's runs of marked tiles, joined with equal ones right below.
void ChangedAreas::JoinTiles() {
  for (int y = 0; y < _rows; ++y) {
    auto* row = &_tiles[static_cast<size_t>(y) * _columns];
    int bottom = y * _tileSize, top = std::min(bottom + _tileSize, _next.height);
    for (int x = 0; x < _columns; ++x) {
      if (!row[x]) continue;
      int left = x * _tileSize;
      while (x < _columns && row[x]) ++x;
      int right = std::min(x * _tileSize, _next.width);
      // Only an area that reached up to the row before can end at this row's bottom, so each
      // marked tile ends up in just one area.
      auto below = std::find_if(_areas.begin(), _areas.end(), [&](const Area& area) {
        return area.top == bottom && area.left == left && area.right == right;
      });
      if (below == _areas.end()) {
        _areas.push_back({left, bottom, right, top});
      } else {
        below->top = top;
      }
    }
  }
}

void ChangedAreas::CollectTriangles(const DrawList& frame, const Area& area, std::vector<uint32_t>& indices,
                                    std::vector<Run>& runs) const {
  auto all = frame.Indices();
  for (auto& batch : frame.Batches()) {
    size_t first = indices.size();
    for (uint32_t i = batch.firstIndex; i < batch.firstIndex + batch.indexCount; i += 3) {
      auto& box = _next.triangles[i / 3].box;
      if (box.left >= area.right || box.right <= area.left || box.bottom >= area.top || box.top <= area.bottom)
        continue;
      // A triangle goes into every area that its box overlaps; the caller has to clip to the area.
      indices.insert(indices.end(), {all[i], all[i + 1], all[i + 2]});
    }
    if (indices.size() > first) runs.push_back({&batch, first, indices.size() - first});
  }
}

}  // namespace Engine
