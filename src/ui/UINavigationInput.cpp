/*
 * Turns one frame's presses, buttons, axes and typed text into calls on the navigation manager.
 * The requests run in a fixed order and several may act in one frame, each on the focus that the
 * one before left. Text is passed on only when none of them was made. Between frames nothing is
 * kept but one flag for each axis.
 */
#include "ui/UINavigationInput.h"

#include "engine/input/Input.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

bool DefaultUINavigationInput::HasLeftRest(float value, bool& inUse) {
  constexpr float kThreshold = 0.1f;
  // Only an exact 0 readies the axis again; other values up to 0.1 merely start no move. Readings
  // of 0, 0.6, 0.05, 0.6 give one move, at the first 0.6.
  if (value == 0) inUse = false;
  if (inUse || (value >= -kThreshold && value <= kThreshold)) return false;
  inUse = true;
  return true;
}

void DefaultUINavigationInput::ProcessInput(UINavigationManager& manager) {
  using Direction = UINavigationManager::Direction;
  auto& input = Engine::Input::Current();
  bool hasActed = false;
  auto when = [&hasActed](bool isAsked, auto act) {
    if (!isAsked) return;
    hasActed = true;
    act();
  };

  when(input.Primary().wentDown && !manager.HasPressOpenedField(), [&] { manager.LoseFocus(); });
  when(input.Button("Tab").wentDown,
       [&] { manager.MoveFocus(input.Button("Shift").isHeld ? Direction::Previous : Direction::Next); });
  when(input.Button("Previous").wentDown, [&] { manager.MoveFocus(Direction::Previous); });
  when(input.Button("Next").wentDown, [&] { manager.MoveFocus(Direction::Next); });

  when(input.Button("Submit").wentDown, [&] { manager.ValidateFocusable(); });
  when(input.Button("Cancel").wentDown, [&] { manager.CancelCurrentContext(); });
  when(input.Button("Edit").wentDown, [&] { manager.FindFocusableInputFieldAndEnterEditMode(); });
  float x = input.Axis("Horizontal"), y = input.Axis("Vertical");
  // Both axes are read even when a button has acted, so that their flags keep up with the stick.
  when(HasLeftRest(x, _horizontalAxisInUse), [&] { manager.MoveFocus(x > 0 ? Direction::Right : Direction::Left); });
  when(HasLeftRest(y, _verticalAxisInUse), [&] { manager.MoveFocus(y > 0 ? Direction::Up : Direction::Down); });
  // A key that has acted doesn't also write its text into a field.
  if (hasActed) return;
  Engine::Keystroke written{Engine::Key::None, input.TypedText()};
  for (auto& stroke : input.Keystrokes()) {
    // A paste replaces the typed text and is handed on even if its own text is empty.
    if (stroke.isCommand && stroke.key == Engine::Key::V) written = stroke;
  }
  if (written.isCommand || !written.text.empty()) manager.HandleInputString(written);
}

}  // namespace Tessivar
