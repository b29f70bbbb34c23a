/*
 * Stretches an object over its panel by undoing the insets of the parent's offsets, then pulls a
 * second object out to the rectangle of the grandparent. The second step depends on the first, as
 * it measures the gaps from the place just set. Both run at the start and again at each late
 * update, so the result follows changes of layout, display mode and safe area.
 */
#include "hub/PanelBackdrop.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

using Engine::Vec2;

void PanelBackdrop::Describe(Engine::Fields& fields) { fields("surround", _surround); }

void PanelBackdrop::Reach() {
  auto mode = CoreApplication::Instance()->Preferences()->InterfaceDisplayMode();
  // With -1 the parent's insets are cancelled: a lower offset of 80 there becomes -80 here. With 0
  // both offsets are zero.
  float share = mode == Preferences::DisplayMode::Small ? 0 : -1;
  auto& content = Owner().Parent()->Transform();
  Transform().SetOffsets(content.OffsetMin() * share, content.OffsetMax() * share);
  if (_surround) Surround();
}

// Only at the sides where the panel lies at the edge.
void PanelBackdrop::Surround() {
  auto& content = *Owner().Parent();
  if (!content.Parent()) return;
  constexpr float kNear = 0.02f;
  auto& screen = Engine::World::Current().Screen();
  auto& area = screen.safeArea;
  // Divided by the screen size, the safe area is in shares from 0 to 1, like the anchors it is
  // compared with.
  Vec2 safeMin = Vec2(area.x, area.y) / screen.size, safeMax = safeMin + area.Size() / screen.size;
  Vec2 anchorMin = content.Transform().AnchorMin(), anchorMax = content.Transform().AnchorMax();
  auto all = content.Parent()->Transform().Rect(), own = Transform().RectIn(content.Parent()->Transform());
  // A negative distance counts as 0, so the surround is never drawn inwards.
  auto gap = [](bool isAtEdge, float distance) { return isAtEdge ? std::max(distance, 0.0f) : 0; };
  Vec2 min(gap(anchorMin.x <= safeMin.x + kNear, own.x - all.x), gap(anchorMin.y <= safeMin.y + kNear, own.y - all.y));
  Vec2 max(gap(anchorMax.x >= safeMax.x - kNear, all.Right() - own.Right()),
           gap(anchorMax.y >= safeMax.y - kNear, all.Top() - own.Top()));
  _surround->Transform().SetOffsets(-min, max);
}

}  // namespace Tessivar
