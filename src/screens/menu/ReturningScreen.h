#pragma once

#include "screens/menu/NavigationAction.h"

namespace Tessivar {

// A screen that several others lead to. It goes back to the one it was opened from.
class ReturningScreen {
 public:
  virtual ~ReturningScreen() = default;
  virtual void SetBackNavigationAction(NavigationAction action) = 0;
};

}  // namespace Tessivar
