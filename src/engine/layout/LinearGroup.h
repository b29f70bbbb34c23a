#pragma once

#include <vector>

#include "engine/layout/LayoutGroup.h"

namespace Engine {

// Children in a row or a column.
//
// Along its axis, each child gets between its minimum and its preferred size, then its share of what is left over. A
// group that does not control a size leaves it as it is and only places the child.
class LinearGroup : public LayoutGroup {
 public:
  float Spacing() const { return _spacing; }
  void SetSpacing(float spacing) { _spacing = spacing; }
  // Whether the group sets its children's widths and heights.
  void SetControl(bool width, bool height) {
    _controlWidth = width;
    _controlHeight = height;
  }
  // Whether children share all the room there is, wish for it or not.
  void SetExpand(bool width, bool height) {
    _expandWidth = width;
    _expandHeight = height;
  }

  SizeWish WishedSize(Axis axis) override;
  void ArrangeChildren(Axis axis) override;
  void Describe(Fields& fields) override;

 protected:
  explicit LinearGroup(Axis axis) : _axis(axis) {}

 private:
  struct Cell {
    Object* child;
    SizeWish wish;
  };
  bool Controls(Axis axis) const { return axis == kHorizontal ? _controlWidth : _controlHeight; }
  SizeWish WishOf(Object& child, Axis axis) const;
  void ArrangeAlong();
  void ArrangeAcross(Axis axis);

  const Axis _axis;
  float _spacing = 0;
  bool _controlWidth = false, _controlHeight = false, _expandWidth = false, _expandHeight = false;
  std::vector<Cell> _cells;  // only while arranging; kept for its memory
};

class HorizontalGroup : public LinearGroup {
 public:
  HorizontalGroup() : LinearGroup(kHorizontal) {}
};

class VerticalGroup : public LinearGroup {
 public:
  VerticalGroup() : LinearGroup(kVertical) {}
};

}  // namespace Engine
