/*
 * Lays out equal cells in rows, with the number of columns taken from the object's present width.
 * Wishes and placement both go through ColumnsFor, so they agree on the rows as long as the width
 * stays the same.
 */
#include "engine/layout/GridGroup.h"

#include <algorithm>
#include <cmath>

namespace Engine {

int GridGroup::CountChildren() const {
  int count = 0;
  EachChild([&count](Object&) { ++count; });
  return count;
}

int GridGroup::ColumnsFor(int children) const {
  // The last column needs no spacing after it, so one spacing is added to the room: width 320,
  // cells of 100 and spacing 10 give 330 / 110 = 3 columns. The 0.001 keeps rounding from losing a
  // column that just fits.
  float room = Transform().Size().x - Padding().Sum(kHorizontal) + _spacing.x;
  float step = std::max(_cellSize.x + _spacing.x, 1.0f);
  return std::clamp(static_cast<int>(room / step + 0.001f), 1, std::max(children, 1));
}

SizeWish GridGroup::WishedSize(Axis axis) {
  int children = CountChildren();
  int columns = ColumnsFor(children), rows = (children + columns - 1) / columns;
  float fixed = Padding().Sum(axis);
  if (axis == kVertical) return {fixed + Length(axis, rows), fixed + Length(axis, rows), 0};
  // The preferred width makes the grid about square: 5 children ask for 3 columns. The minimum is
  // a single column.
  int squarest = static_cast<int>(std::ceil(std::sqrt(children)));
  return {fixed + Length(axis, 1), fixed + Length(axis, squarest), 0};
}

void GridGroup::ArrangeChildren(Axis axis) {
  int children = CountChildren();
  int columns = ColumnsFor(children), rows = (children + columns - 1) / columns;
  float used = Length(axis, axis == kHorizontal ? std::min(columns, children) : rows);
  float room = Transform().Size()[axis] - Padding().Sum(axis);
  float start = Padding().Before(axis) + (room - used) * AlignmentShare(axis);
  int index = 0;
  EachChild([&](Object& child) {
    int place = axis == kHorizontal ? index % columns : index / columns;
    Place(child, axis, start + place * (_cellSize[axis] + _spacing[axis]), _cellSize[axis]);
    ++index;
  });
}

void GridGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields("cellSize", _cellSize);
  fields("spacing", _spacing);
}

}  // namespace Engine
