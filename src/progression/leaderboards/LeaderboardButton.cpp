/*
 * Keeps the look of a board button in step with three things: whether it can be pressed, whether
 * it is the chosen one, and what the pointer does.
 */
#include "progression/leaderboards/LeaderboardButton.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void LeaderboardButton::Describe(Engine::Fields& fields) {
  BaseGroupButtons::Describe(fields);
  fields("button", _button);
  fields("chosen", _chosen);
  fields("texts", _texts);
  fields("regularColor", _regularColor);
  fields("highlightedColor", _highlightedColor);
  fields("uninteractableColor", _uninteractableColor);
  fields("selectedAtLaunch", _selectedAtLaunch);
}

void LeaderboardButton::OnStarted() {
  if (_selectedAtLaunch) OnSubmitted();
}

void LeaderboardButton::SetInteractable(bool isInteractable) {
  _button->SetInteractable(isInteractable);
  // The colours depend on being interactable, so they are worked out again for the state it
  // already has.
  UpdateState(State());
}

void LeaderboardButton::OnSubmitted() {
  if (_button->Interactable()) BaseGroupButtons::OnSubmitted();
}

// Under the pointer it only becomes a little lighter, as all buttons do.
void LeaderboardButton::UpdateState(ButtonState state) {
  bool isInteractable = _button->Interactable();
  // A button that cannot be pressed never shows as chosen, even if IsChosen still says so.
  bool isChosen = isInteractable && (IsChosen() || state == ButtonState::Pressed);
  _chosen->SetActive(isChosen);
  for (auto& text : _texts) {
    text->SetColor(!isInteractable ? _uninteractableColor : isChosen ? _highlightedColor : _regularColor);
  }
}

}  // namespace Tessivar
