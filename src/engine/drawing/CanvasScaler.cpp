/*
 * Computes how many pixels a canvas unit takes, and enters itself in the canvas on its object.
 */
#include "engine/drawing/CanvasScaler.h"

#include <algorithm>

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
  if (reference.x <= 0 || reference.y <= 0) return 1;
  // For 1280x720, a screen of 1920x1440 gives 1.5 and 2: Expand takes 1.5, Shrink 2. At least one
  // pixel keeps the factor above 0.
  Vec2 factors = glm::max(screen, Vec2(1)) / reference;
  return _match == Match::Expand ? std::min(factors.x, factors.y) : std::max(factors.x, factors.y);
}

void CanvasScaler::Describe(Fields& fields) {
  fields("referenceResolution", _referenceResolution);
  fields("uprightResolution", _uprightResolution);
}

}  // namespace Engine
