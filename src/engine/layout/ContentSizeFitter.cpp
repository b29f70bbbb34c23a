/*
 * Sets its object's size, one axis at a time, to the minimum or preferred wish that Layout::WishOf
 * gathers from that object's components.
 */
#include "engine/layout/ContentSizeFitter.h"

#include "engine/scene/Object.h"

namespace Engine {

void ContentSizeFitter::FitSelf(Axis axis) {
  Fit fit = axis == kHorizontal ? _horizontal : _vertical;
  if (fit == Fit::None) return;
  SizeWish wish = Layout::WishOf(Owner(), axis);
  Vec2 size = Transform().Size();
  // The other axis keeps its present size.
  size[axis] = fit == Fit::Minimum ? wish.minimum : wish.preferred;
  Transform().SetSize(size);
}

void ContentSizeFitter::Describe(Fields& fields) {
  fields("horizontal", _horizontal);
  fields("vertical", _vertical);
}

}  // namespace Engine
