#include "engine/drawing/Mask.h"

#include <algorithm>
#include <glm/matrix.hpp>

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {
namespace {

// A mask inside another one shows what both do. They lie in the same plane, so their overlap is a rectangle, too.
void Narrow(MaskArea& area, const MaskArea& outer) {
  auto outerToInner = area.worldToMask * glm::inverse(outer.worldToMask);
  auto toInner = [&](float x, float y) { return Vec2(outerToInner * Vec4(x, y, 0, 1)); };
  Vec2 a = toInner(outer.rect.x, outer.rect.y), b = toInner(outer.rect.Right(), outer.rect.Top());
  float left = std::max(area.rect.x, std::min(a.x, b.x)), right = std::min(area.rect.Right(), std::max(a.x, b.x));
  float bottom = std::max(area.rect.y, std::min(a.y, b.y)), top = std::min(area.rect.Top(), std::max(a.y, b.y));
  area.rect = {left, bottom, std::max(0.0f, right - left), std::max(0.0f, top - bottom)};
}

}  // namespace

void Mask::SurroundChildren(Surroundings& around, const Mat4& localToWorld) {
  if (!IsActiveAndEnabled()) return;
  _area = {glm::inverse(localToWorld), Transform().Rect(), _softness};
  if (around.mask) Narrow(_area, *around.mask);
  around.mask = &_area;
}

void Mask::Describe(Fields& fields) { fields("softness", _softness); }

}  // namespace Engine
