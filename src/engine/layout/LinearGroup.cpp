/*
 * Measures and places children in a row or a column. WishedSize adds up the wishes along the
 * group's own axis and takes the largest across it. ArrangeChildren gathers the same wishes into
 * _cells, which ArrangeAlong or ArrangeAcross then turns into positions and sizes.
 */
#include "engine/layout/LinearGroup.h"

#include <algorithm>

namespace Engine {

SizeWish LinearGroup::WishOf(Object& child, Axis axis) const {
  SizeWish wish;
  bool expands = axis == kHorizontal ? _expandWidth : _expandHeight;
  if (Controls(axis)) {
    // An expanding child that says nothing wishes for 0 here. If its present size counted, the
    // size it was stretched to would become its minimum, and it could not shrink with the group
    // again.
    wish = Layout::WishOf(child, axis, expands ? Layout::Silent::TakesWhatComes : Layout::Silent::KeepsSize);
  } else {
    wish.minimum = wish.preferred = child.Transform().Size()[axis];
    wish.flexible = 0;
  }
  if (expands) wish.flexible = std::max(wish.flexible, 1.0f);
  return wish;
}

SizeWish LinearGroup::WishedSize(Axis axis) {
  SizeWish total{0, 0, 0};
  int children = 0;
  EachChild([&](Object& child) {
    SizeWish wish = WishOf(child, axis);
    if (axis == _axis) {
      total.minimum += wish.minimum;
      total.preferred += wish.preferred;
      total.flexible += wish.flexible;
      ++children;
    } else {
      total.minimum = std::max(total.minimum, wish.minimum);
      total.preferred = std::max(total.preferred, wish.preferred);
      total.flexible = std::max(total.flexible, wish.flexible);
    }
  });
  // Spacing lies only between children: three of them have two gaps, and none have no gap.
  float fixed = Padding().Sum(axis) + _spacing * static_cast<float>(std::max(children - 1, 0));
  total.minimum += fixed;
  total.preferred += fixed;
  return total;
}

void LinearGroup::ArrangeChildren(Axis axis) {
  _cells.clear();
  EachChild([&](Object& child) { _cells.push_back({&child, WishOf(child, axis)}); });
  // ArrangeAlong counts on at least one cell, because its unsigned size() - 1 would wrap around at
  // 0.
  if (_cells.empty()) return;
  axis == _axis ? ArrangeAlong() : ArrangeAcross(axis);
}

void LinearGroup::ArrangeAlong() {
  float minimum = 0, preferred = 0, flexible = 0;
  for (auto& cell : _cells) {
    minimum += cell.wish.minimum;
    preferred += cell.wish.preferred;
    flexible += cell.wish.flexible;
  }
  float room = Transform().Size()[_axis] - Padding().Sum(_axis) - _spacing * (_cells.size() - 1);
  // Growth is how far all cells get from minimum to preferred. Two children of 50 to 100 in a room
  // of 150 get growth 0.5, so 75 each. Below a room of 100 they stay at 50 and run over the edge.
  float growth = preferred > minimum ? std::clamp((room - minimum) / (preferred - minimum), 0.0f, 1.0f) : 1;
  float surplus = std::max(room - preferred, 0.0f);
  float share = flexible > 0 ? surplus / flexible : 0;

  // Alignment moves the whole row only if no cell takes the surplus; otherwise the cells use it
  // up.
  float at = Padding().Before(_axis) + (flexible > 0 ? 0 : surplus * AlignmentShare(_axis));
  for (auto& [child, wish] : _cells) {
    float cellSize = wish.minimum + (wish.preferred - wish.minimum) * growth + wish.flexible * share;
    // A child whose size is not controlled keeps it and is aligned within its cell, which may be
    // larger when the group expands.
    float size = Controls(_axis) ? cellSize : wish.preferred;
    Place(*child, _axis, at + (cellSize - size) * AlignmentShare(_axis), size);
    at += cellSize + _spacing;
  }
}

void LinearGroup::ArrangeAcross(Axis axis) {
  float room = Transform().Size()[axis] - Padding().Sum(axis);
  for (auto& [child, wish] : _cells) {
    float size = wish.preferred;
    if (Controls(axis)) {
      // A flexible child fills the room; others stop at their preferred size. With wishes of 50
      // and 120 in a room of 200, that is 200 or 120. In a room of 30 both stay at 50.
      size = wish.flexible > 0 ? std::max(room, wish.minimum) : std::clamp(room, wish.minimum, wish.preferred);
    }
    Place(*child, axis, Padding().Before(axis) + (room - size) * AlignmentShare(axis), size);
  }
}

void LinearGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields("spacing", _spacing);
  fields("controlWidth", _controlWidth);
  fields("controlHeight", _controlHeight);
  fields("expandWidth", _expandWidth);
  fields("expandHeight", _expandHeight);
}

}  // namespace Engine
