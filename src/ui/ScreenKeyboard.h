#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace Tessivar {

// The keyboard that a handheld device shows at the foot of its screen while a field is open for typing.
class ScreenKeyboard {
 public:
  static bool IsShown();
  // Which share of the screen's height it covers; 0 while there is none.
  static float Height();
};

// Keeps the lower edge of its rectangle above the keyboard on the screen, and hides some of it when it gets too low.
class AboveKeyboard : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnLateUpdate() override;

 private:
  float CoveredHeight() const;

  std::vector<Engine::Ref<Engine::Object>> _hidden;
  float _neededHeight = 0;  // with them
  float _raisedBy = 0;
};

}  // namespace Tessivar
