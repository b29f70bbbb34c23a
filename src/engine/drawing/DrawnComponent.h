#pragma once

#include "engine/drawing/Surroundings.h"
#include "engine/scene/Object.h"

namespace Engine {

// A component that takes part in drawing: it draws something at its object's place, or changes how others are drawn.
class DrawnComponent : public Component {
 public:
  // Hides what it draws; all else goes on.
  bool IsShown() const { return _isShown; }
  void SetShown(bool isShown) { _isShown = isShown; }

  // Changes what surrounds its object and all below it, or only what is below. Called even when disabled.
  virtual void Surround(Surroundings&) {}
  virtual void SurroundChildren(Surroundings&, const Mat4& /*localToWorld*/) {}

  // Adds to the frame, in its object's space. The list has the object's place, mask and opacity.
  virtual void Draw(DrawList&) {}

 private:
  bool _isShown = true;
};

}  // namespace Engine
