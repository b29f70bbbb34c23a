/*
 * Measures the diagonal in inches from the size in pixels and the dots per inch.
 */
#include "foundation/ScreenExtension.h"

#include "engine/scene/World.h"

namespace Tessivar {

float ScreenExtension::DiagonalLengthInch() {
  auto& screen = Engine::World::Current().Screen();
  // A density outside 25 to 1000 is replaced by 150: 900 by 1200 pixels reported with 0 dpi give
  // 1500 / 150 = 10 inches.
  bool isCredible = screen.dpi >= 25 && screen.dpi <= 1000;
  return glm::length(screen.size) / (isCredible ? screen.dpi : 150);
}

}  // namespace Tessivar
