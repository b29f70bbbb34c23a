#pragma once

#include "engine/drawing/DrawnComponent.h"

namespace Engine {

// On what always moves only to please the eye. While nothing else moves, a machine that draws slowly shows it, and all
// below it, less often.
class Ornament : public DrawnComponent {
 public:
  void Surround(Surroundings& around) override { around.isOrnament |= IsActiveAndEnabled(); }
};

}  // namespace Engine
