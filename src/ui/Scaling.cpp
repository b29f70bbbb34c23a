/*
 * Fits rectangles to the screen, to a parent or to a picture. SafeAreaRect and
 * AspectRatioImageWatcher compare in every update and write only on a difference, ScalerHelper
 * reacts to its own resizing, and FitInParentScaler combines a flag with a comparison of the
 * parent's size.
 */
#include "ui/Scaling.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "ui/ResponsiveModifier.h"

namespace Tessivar {

void SafeAreaRect::OnUpdate() {
  auto& screen = Engine::World::Current().Screen();
  constexpr float kTolerance = 0.01f;
  auto isNear = [](Engine::Vec2 a, Engine::Vec2 b) {
    return std::abs(a.x - b.x) <= kTolerance && std::abs(a.y - b.y) <= kTolerance;
  };
  auto& area = screen.safeArea;
  bool isSame = isNear(screen.size, _screen) && isNear({area.x, area.y}, {_safeArea.x, _safeArea.y}) &&
                isNear(area.Size(), _safeArea.Size());
  // A screen without a size isn't remembered, so the area is applied once there is one.
  if (isSame || screen.size.x <= 0 || screen.size.y <= 0) return;
  _safeArea = area;
  _screen = screen.size;
  // Anchors are shares of the screen: an area from 100 to 1900 on a height of 2000 gives 0.05 and
  // 0.95.
  Transform().SetAnchors(Engine::Vec2(area.x, area.y) / screen.size,
                         Engine::Vec2(area.Right(), area.Top()) / screen.size);
}

void ScalerHelper::Describe(Engine::Fields& fields) {
  fields("referenceSize", _referenceSize);
  fields("targets", _targets);
}

void ScalerHelper::OnResized() {
  auto share = Transform().Size() / _referenceSize;
  for (auto& target : _targets) {
    if (target) target->Transform().SetLocalScale(Engine::Vec3(std::min(share.x, share.y)));
  }
}

void FitInParentScaler::Describe(Engine::Fields& fields) { fields("size", _size); }

void FitInParentScaler::OnEnabled() {
  SetNeedsUpdate();
  if (Preferences()) WhileEnabled(Preferences()->AspectDidChange.Subscribe(this, &FitInParentScaler::SetNeedsUpdate));
}

void FitInParentScaler::OnUpdate() {
  auto* parent = Owner().Parent();
  if (!parent) return;
  auto parentSize = parent->Transform().Size();
  if (!_needUpdate && parentSize == _parentSize) return;
  _needUpdate = false;
  _parentSize = parentSize;
  // A side not given in the data is taken from the rectangle once it has a size, and then kept as
  // the natural one.
  if (_size.x <= 0 || _size.y <= 0) {
    auto own = Transform().Size();
    if (_size.x <= 0) _size.x = own.x;
    if (_size.y <= 0) _size.y = own.y;
    if (_size.x <= 0 || _size.y <= 0) return;
  }
  // Read before the anchors change and set again after, so that the rectangle itself keeps its
  // size and only the scale fits it in.
  auto size = Transform().Size();
  Transform().SetAnchors(Engine::Vec2(0.5f), Engine::Vec2(0.5f));
  Transform().SetSize(size);
  Transform().SetAnchoredPosition(Engine::Vec2(0));
  auto share = parentSize / _size;
  // The smaller share lets both sides fit: 600 by 200 in a parent of 300 by 200 gives 0.5 and 1,
  // so 0.5.
  Transform().SetLocalScale(Engine::Vec3(std::min(share.x, share.y)));
}

void AspectRatioImageWatcher::Describe(Engine::Fields& fields) {
  fields("image", _image);
  fields("fitter", _aspectRatioFitter);
}

void AspectRatioImageWatcher::OnUpdate() {
  if (!_image || !_aspectRatioFitter || !_image->Sprite()) return;
  auto size = _image->Sprite().size;
  if (size.y > 0 && std::abs(size.x / size.y - _aspectRatioFitter->Ratio()) > 1e-5f) {
    _aspectRatioFitter->SetRatio(size.x / size.y);
  }
}

}  // namespace Tessivar
