/*
 * Reserves cells for tiles: Take tries positions row by row, asks IsFree about the whole block and
 * marks it taken, in one vector where a cell's index is row * columns + column.
 */
#include "hub/moregames/TileGrid.h"

namespace Tessivar {

std::optional<TileGrid::Cell> TileGrid::Take(int32_t width, int32_t height) {
  if (width <= 0 || height <= 0) return {};
  // Subtracting on the right keeps a huge height from overflowing; one above kRows ends the loop
  // at once.
  for (int32_t row = 0; height <= kRows - row; ++row) {
    for (int32_t column = 0; width <= _columns - column; ++column) {
      if (!IsFree({column, row}, width, height)) continue;
      for (int32_t y = row; y < row + height; ++y) {
        for (int32_t x = column; x < column + width; ++x) _taken[y * _columns + x] = true;
      }
      return Cell{column, row};
    }
  }
  return {};
}

bool TileGrid::IsFree(Cell cell, int32_t width, int32_t height) const {
  for (int32_t y = cell.row; y < cell.row + height; ++y) {
    for (int32_t x = cell.column; x < cell.column + width; ++x) {
      if (_taken[y * _columns + x]) return false;
    }
  }
  return true;
}

}  // namespace Tessivar
