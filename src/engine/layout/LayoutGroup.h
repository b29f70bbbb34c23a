#pragma once

#include "engine/core/Alignment.h"
#include "engine/layout/Layout.h"
#include "engine/scene/Fields.h"

namespace Engine {

// Written as one number for all sides, or as left, top, right, bottom.
struct Padding {
  int left = 0, top = 0, right = 0, bottom = 0;

  int Before(Axis axis) const { return axis == kHorizontal ? left : top; }
  int Sum(Axis axis) const { return axis == kHorizontal ? left + right : top + bottom; }
  bool operator==(const Padding&) const = default;
};
bool ParseField(std::string_view text, Padding& padding);

// Places its object's children, in their order. Left out are those switched off and those that ignore layout.
class LayoutGroup : public Component, public LayoutSource, public LayoutController {
 public:
  const Engine::Padding& Padding() const { return _padding; }
  void SetPadding(const Engine::Padding& padding) { _padding = padding; }
  void SetChildAlignment(Alignment alignment) { _childAlignment = alignment; }

  // Places the children along one axis now, in place of waiting for the end of the frame.
  void ArrangeNow(Axis axis) { Layout::Arrange(Owner(), axis); }

  void Describe(Fields& fields) override;

 protected:
  template <class F>
  void EachChild(F visit) const {
    for (size_t i = 0; i < Owner().ChildCount(); ++i) {
      auto& child = Owner().Child(i);
      if (TakesPart(child)) visit(child);
    }
  }
  // 0 at the left or top, 1 at the right or bottom.
  float AlignmentShare(Axis axis) const {
    return axis == kHorizontal ? HorizontalShare(_childAlignment) : 1 - VerticalShare(_childAlignment);
  }
  // `inset` is the distance from the left or upper edge.
  static void Place(Object& child, Axis axis, float inset, float size);

 private:
  static bool TakesPart(Object& child);

  Engine::Padding _padding;
  Alignment _childAlignment = Alignment::TopLeft;
};

}  // namespace Engine
