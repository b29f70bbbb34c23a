/*
 * Keeps the bar that matches the interface display mode active, by updating on enabling and at
 * each change of the mode after that.
 */
#include "screens/menu/RollBar.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void RollBar::Describe(Engine::Fields& fields) {
  fields("small", _smallBar);
  fields("regular", _regularBar);
  fields("big", _bigBar);
}

void RollBar::OnEnabled() {
  UpdateDisplay();
  auto& changed = CoreApplication::Instance()->Preferences()->InterfaceDisplayModeDidChange;
  WhileEnabled(changed.Subscribe(this, &RollBar::UpdateDisplay));
}

void RollBar::UpdateDisplay() {
  using Mode = Preferences::DisplayMode;
  auto mode = CoreApplication::Instance()->Preferences()->InterfaceDisplayMode();
  // Each bar is set on its own, so a mode without a bar, such as Unknown, hides all three.
  _smallBar->SetActive(mode == Mode::Small);
  _regularBar->SetActive(mode == Mode::Regular);
  _bigBar->SetActive(mode == Mode::Big);
}

}  // namespace Tessivar
