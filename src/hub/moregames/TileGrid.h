#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace Tessivar {

// Which cells of a wall of tiles are taken.
class TileGrid {
 public:
  static constexpr int32_t kRows = 100;
  struct Cell {
    int32_t column, row;
  };

  explicit TileGrid(int32_t columns) : _columns(columns), _taken(columns * kRows) {}

  // The topmost place with room for a tile, and there the leftmost; none for a tile that fits nowhere.
  std::optional<Cell> Take(int32_t width, int32_t height);

 private:
  bool IsFree(Cell cell, int32_t width, int32_t height) const;

  const int32_t _columns;
  std::vector<bool> _taken;
};

}  // namespace Tessivar
