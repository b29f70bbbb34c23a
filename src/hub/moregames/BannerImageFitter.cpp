/*
 * Sizes a banner from its parent's rectangle and sets it flush against the upper or lower edge,
 * again whenever it is enabled, the aspect changes or another position is set.
 */
#include "hub/moregames/BannerImageFitter.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void BannerImageFitter::Describe(Engine::Fields& fields) { fields("position", _position); }

void BannerImageFitter::OnEnabled() {
  WhileEnabled(
      CoreApplication::Instance()->Preferences()->AspectDidChange.Subscribe(this, &BannerImageFitter::RefreshUI));
  RefreshUI();
}

void BannerImageFitter::SetPosition(BannerPosition position) {
  if (std::exchange(_position, position) != position) RefreshUI();
}

void BannerImageFitter::RefreshUI() {
  auto room = Owner().Parent()->Transform().Size();
  // Based on the longer side, so turning the screen keeps the size: 1920 by 1080 gives 240 high
  // and 1200 wide.
  float height = std::max(room.x, room.y) / 8;
  bool isTop = _position == BannerPosition::Top;
  auto& place = Transform();
  place.SetAnchors({0.5f, isTop ? 1 : 0}, {0.5f, isTop ? 1 : 0});
  place.SetSizeDelta({5 * height, height});
  // Moves it inwards by half its height, which puts a centred pivot right for the edge: -120 at
  // the top, 120 at the bottom.
  place.SetAnchoredPosition({0, (isTop ? -1 : 1) * height / 2});
}

}  // namespace Tessivar
