/*
 * Finds a Selectable among its parents when enabled, then follows its state at every animation
 * step with a shift and a tint.
 */
#include "engine/widgets/PressedContent.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

void PressedContent::OnEnabled() {
  _selectable = Owner().FindInParents<Selectable>();
  Follow();
}

void PressedContent::Follow() {
  if (!_selectable) return;
  auto state = _selectable->CurrentState();
  Vec2 shift = state == Selectable::State::Pressed ? _pressedShift : Vec2(0);
  // Only the difference to the shift already applied is added, so the position underneath is kept:
  // -4 when pressed, +4 afterwards.
  if (shift != _shift) Transform().SetAnchoredPosition(Transform().AnchoredPosition() + shift - _shift);
  _shift = shift;
  float alpha = state == Selectable::State::Disabled ? _disabledAlpha : 1;
  if (auto* graphic = Owner().Find<Graphic>()) graphic->SetTint(kWhite.WithAlpha(alpha));
}

void PressedContent::Describe(Fields& fields) {
  fields("pressedShift", _pressedShift);
  fields("disabledAlpha", _disabledAlpha);
}

}  // namespace Engine
