#pragma once

#include "engine/widgets/Slider.h"

namespace Engine {

// Where in its content a scroll view is. Upright unless data says otherwise; the value is 1 at the top or right end.
class Scrollbar : public Slider {
 public:
  Scrollbar() : Slider(kVertical, 1) {}
};

}  // namespace Engine
