#include "engine/widgets/Selectable.h"

#include <algorithm>

#include "engine/drawing/CanvasGroup.h"
#include "engine/drawing/Image.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Interaction.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

void Selectable::Colors::Describe(Fields& fields) {
  fields("normal", normal);
  fields("highlighted", highlighted);
  fields("pressed", pressed);
  fields("disabled", disabled);
  fields("fadeSeconds", fadeSeconds);
}

void Selectable::Sprites::Describe(Fields& fields) {
  fields("highlighted", highlighted);
  fields("pressed", pressed);
  fields("disabled", disabled);
}

bool Selectable::IsInteractable() const { return _interactable && CanvasGroup::AllowInteraction(Owner()); }

void Selectable::SetInteractable(bool interactable) {
  if (_interactable == interactable) return;
  _interactable = interactable;
  // While it is switched off nothing is shown; OnEnabled catches up at once.
  if (IsActiveAndEnabled()) ShowState(false);
}

Selectable::State Selectable::CurrentState() const {
  // The order is the ranking: disabled hides a press, and a press hides hovering and selection.
  if (!IsInteractable()) return State::Disabled;
  if (IsPressed() || _flashLeft > 0) return State::Pressed;
  return _isHovered || _isSelected ? State::Highlighted : State::Normal;
}

Graphic* Selectable::TargetGraphic() const { return _target ? _target.Get() : Owner().Find<Graphic>(); }

void Selectable::SetStateColors(const Colors& colors) {
  _colors = colors;
  if (IsActiveAndEnabled()) ShowState(true);
}

void Selectable::SetStateSprites(const Sprites& sprites) {
  _sprites = sprites;
  if (IsActiveAndEnabled()) ShowState(true);
}

void Selectable::OnPressed(const Pointer&) {
  _isPressed = true;
  ShowState(false);
}

void Selectable::OnReleased(const Pointer&) {
  _isPressed = false;
  ShowState(false);
}

void Selectable::OnPointerEntered(const Pointer&) {
  _isHovered = true;
  ShowState(false);
}

void Selectable::OnPointerLeft(const Pointer&) {
  _isHovered = false;
  ShowState(false);
}

void Selectable::OnSelected() {
  _isSelected = true;
  ShowState(false);
}

void Selectable::OnDeselected() {
  _isSelected = false;
  ShowState(false);
}

// It may have been switched off for a moment only: then nobody tells it again.
void Selectable::OnEnabled() {
  auto* system = EventSystem::Current();
  _isSelected = system && system->Selected() == &Owner();
  _isHovered = Interaction::Current() && Interaction::Current()->IsHovered(Owner());
  ShowState(true);
}

void Selectable::OnDisabled() {
  // OnEnabled asks anew for hover and selection but not for the press, so a press held at this
  // moment would otherwise still count later.
  _isPressed = _isHovered = _isSelected = false;
  _flashLeft = 0;
}

void Selectable::Flash() {
  // At least 0.1 seconds, so that the flash lasts even where the colours change without a fade.
  _flashLeft = std::max(_colors.fadeSeconds, 0.1f);
  ShowState(false);
}

// Groups around may change at any time and tell nobody, so the state is looked at in every frame.
void Selectable::OnAnimate() {
  float seconds = World::Current().DeltaTime();
  // No event marks the end of a flash; the comparison below finds the changed state and starts the
  // fade back.
  _flashLeft = std::max(_flashLeft - seconds, 0.0f);
  if (CurrentState() != _shownState) ShowState(false);
  if (_fadeLeft <= 0) return;
  _fadeLeft = std::max(_fadeLeft - seconds, 0.0f);
  // With fadeSeconds at 0.1 and 0.025 left, done is 0.75, three quarters of the way from the old
  // tint.
  float done = 1 - _fadeLeft / _colors.fadeSeconds;
  if (auto* target = TargetGraphic()) target->SetTint(Mix(_fadeFrom, ColorOf(_shownState), done));
}

void Selectable::ShowState(bool instant) {
  State state = CurrentState();
  // An instant call goes through even for the same state, since new colours or sprites have to
  // appear without a change of state.
  if (state == _shownState && !instant) return;
  _shownState = state;
  DoStateTransition(state, instant);
}

const Color& Selectable::ColorOf(State state) const {
  // In the order of State, whose value is the index; the sprites below follow the same order.
  const Color* colors[] = {&_colors.normal, &_colors.highlighted, &_colors.pressed, &_colors.disabled};
  return *colors[static_cast<int>(state)];
}

void Selectable::DoStateTransition(State state, bool instant) {
  auto* target = TargetGraphic();
  if (!target) return;
  const Sprite kOwn, *sprites[] = {&kOwn, &_sprites.highlighted, &_sprites.pressed, &_sprites.disabled};
  if (auto* image = dynamic_cast<Image*>(target)) image->SetStandIn(*sprites[static_cast<int>(state)]);

  // Starts from the tint shown now, so a change in the middle of a fade goes on without a jump.
  _fadeFrom = target->Tint();
  _fadeLeft = instant ? 0 : _colors.fadeSeconds;
  if (_fadeLeft <= 0) target->SetTint(ColorOf(state));
}

void Selectable::Describe(Fields& fields) {
  fields("interactable", _interactable);
  fields("target", _target);
  fields("colors", _colors);
  fields("sprites", _sprites);
}

}  // namespace Engine
