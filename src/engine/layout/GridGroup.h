#pragma once

#include "engine/layout/LayoutGroup.h"

namespace Engine {

// Children of one size in rows, filled from the upper left: as many as the width has room for.
class GridGroup : public LayoutGroup {
 public:
  void SetCellSize(Vec2 size) { _cellSize = size; }

  SizeWish WishedSize(Axis axis) override;
  void ArrangeChildren(Axis axis) override;
  void Describe(Fields& fields) override;

 private:
  int CountChildren() const;
  int ColumnsFor(int children) const;
  // The length of so many cells.
  float Length(Axis axis, int cells) const {
    return cells > 0 ? cells * (_cellSize[axis] + _spacing[axis]) - _spacing[axis] : 0;
  }

  Vec2 _cellSize{100}, _spacing{0};
};

}  // namespace Engine
