#include "engine/drawing/CanvasScaler.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

void CanvasScaler::OnAttached() {
  if (auto* canvas = Owner().Find<Canvas>()) canvas->_scaler = this;
}

float CanvasScaler::FactorFor(Vec2 screen) const {
  bool isUpright = screen.y > screen.x && _uprightResolution.x > 0;
  Vec2 reference = isUpright ? _uprightResolution : _referenceResolution;
  if (_match == Match::None || reference.x <= 0 || reference.y <= 0) return 1;
  Vec2 factors = glm::max(screen, Vec2(1)) / reference;
  switch (_match) {
    case Match::Expand:
      return std::min(factors.x, factors.y);
    case Match::Shrink:
      return std::max(factors.x, factors.y);
    default:
      return std::pow(factors.x, 1 - _widthOrHeight) * std::pow(factors.y, _widthOrHeight);
  }
}

void CanvasScaler::Describe(Fields& fields) {
  fields("referenceResolution", _referenceResolution);
  fields("uprightResolution", _uprightResolution);
  fields("match", _match);
  fields("widthOrHeight", _widthOrHeight);
}

}  // namespace Engine
