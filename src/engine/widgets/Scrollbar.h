#pragma once

#include "engine/widgets/Slider.h"

namespace Engine {

// Where in its content a scroll view is: 1 at the top.
class Scrollbar : public Slider {
 public:
  Scrollbar() : Slider(kVertical, 1) {}
};

}  // namespace Engine
