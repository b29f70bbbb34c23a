#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// The keyboard that a handheld device shows at the foot of its screen while a field is open for typing.
class ScreenKeyboard {
 public:
  static bool IsShown();
  // Pressing a button closes it: what gave way to it stays until the button is let go, or it would slip away.
  static bool MayHaveChanged();
  // Which share of the screen's height it covers; 0 while there is none.
  static float Height();
};

// Keeps the lower edge of its rectangle above the keyboard on the screen.
class AboveKeyboard : public Engine::Component {
 protected:
  void OnLateUpdate() override;

 private:
  float CoveredHeight() const;

  float _raisedBy = 0;
};

}  // namespace Tessivar
