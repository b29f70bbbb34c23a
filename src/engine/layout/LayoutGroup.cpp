/*
 * Holds what the groups share: reading a padding, choosing the children that take part, and
 * placing a child along one axis.
 */
#include "engine/layout/LayoutGroup.h"

#include "engine/layout/LayoutElement.h"

namespace Engine {

bool ParseField(std::string_view text, Padding& padding) {
  if (text.find(' ') == text.npos) {
    int all = 0;
    if (!ParseField(text, all)) return false;
    padding = {all, all, all, all};
    return true;
  }
  Vec4 sides(0);
  if (!ParseField(text, sides)) return false;
  // Fractions are cut off, so 2.7 becomes 2.
  padding = {static_cast<int>(sides.x), static_cast<int>(sides.y), static_cast<int>(sides.z),
             static_cast<int>(sides.w)};
  return true;
}

bool LayoutGroup::TakesPart(Object& child) {
  if (!child.IsActive()) return false;
  for (auto& component : child.Components()) {
    auto* element = ComponentAs<LayoutElement>(*component);
    // A disabled element has no say, so its object takes part again.
    if (element && element->IsEnabled() && element->IgnoresLayout()) return false;
  }
  return true;
}

// Changes one axis only and keeps the other's anchors, size and position, since widths and heights
// are placed in separate passes.
void LayoutGroup::Place(Object& child, Axis axis, float inset, float size) {
  auto& transform = child.Transform();
  Vec2 min = transform.AnchorMin(), max = transform.AnchorMax();
  Vec2 position = transform.AnchoredPosition(), delta = transform.SizeDelta();
  float pivot = transform.Pivot()[axis];
  // With both anchors on one edge, the size delta is the size itself. Vertical positions grow
  // upwards from the top edge, so inset 10, size 40 and pivot 0.5 give 30 across but -30 down.
  min[axis] = max[axis] = axis == kHorizontal ? 0 : 1;
  delta[axis] = size;
  position[axis] = axis == kHorizontal ? inset + size * pivot : -inset - size * (1 - pivot);
  transform.SetAnchors(min, max);
  transform.SetSizeDelta(delta);
  transform.SetAnchoredPosition(position);
}

void LayoutGroup::Describe(Fields& fields) {
  fields("padding", _padding);
  fields("childAlignment", _childAlignment);
}

}  // namespace Engine
