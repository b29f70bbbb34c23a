#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/DrawList.h"

namespace Engine {

// Finds where a frame looks different from the last one that was drawn, so that only that need be drawn anew.
//
// Triangles that both frames have in the same order look the same; each other one, old or new, marks the tiles of the
// screen that it touches. The areas are made of these tiles.
class ChangedAreas {
 public:
  // In pixels, from the lower left corner.
  struct Area {
    int left = 0, bottom = 0, right = 0, top = 0;
  };
  // Indices of one batch's triangles in an area.
  struct Run {
    const DrawList::Batch* batch;
    size_t firstIndex, indexCount;
  };

  explicit ChangedAreas(int tileSize) : _tileSize(tileSize) {}

  void Compare(const DrawList& frame, int width, int height, const Color& background);
  const std::vector<Area>& Areas() const { return _areas; }
  // Whether nothing but ornaments differs.
  bool AreOrnaments() const { return _areOrnaments; }

  // What has to be drawn in an area: adds to the indices and the runs of them.
  void CollectTriangles(const DrawList& frame, const Area& area, std::vector<uint32_t>& indices,
                        std::vector<Run>& runs) const;

  // The frame that was compared is drawn: the next one is compared with it.
  void Accept();

 private:
  struct Triangle {
    uint64_t look;  // a hash of all that it is drawn with
    Vec2 corners[3];
    Area box;  // empty: out of sight
    bool isOrnament;
  };
  struct Frame {
    int width = 0, height = 0;
    Color background;
    std::vector<Triangle> triangles;
  };

  void Read(const DrawList& frame);
  void ReadCorners(const DrawList& frame, const DrawList::Batch& batch);
  Triangle ReadTriangle(const uint32_t* corners, uint64_t surroundings) const;
  void MarkDifferences();
  void IndexDrawn(size_t first, size_t end);
  size_t FindDrawn(uint64_t look, size_t from) const;
  void Mark(const Triangle& triangle);
  void JoinTiles();

  int _tileSize;
  Frame _drawn, _next;
  std::vector<Area> _areas;
  bool _areOrnaments = false;

  // Kept for their memory.
  struct Corner {
    uint64_t look;
    Vec2 pixel;
    bool isBehind;  // the viewer
  };
  std::vector<Corner> _corners;
  std::vector<uint32_t> _firstOfHash, _nextOfHash;  // of the triangles drawn
  std::vector<uint8_t> _tiles;
  int _columns = 0, _rows = 0;
};

}  // namespace Engine
