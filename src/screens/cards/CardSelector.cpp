/*
 * Turns presses and submitted cards into changes of the hand display's selection. A press is
 * followed as a ray to a box collider, a submission arrives through a subscription for each view,
 * and both end in ToggleCardSelection, which changes the selection before it raises
 * CardSelectionDidChange. A press that meets no card of the hand empties the selection without
 * that event.
 */
#include "screens/cards/CardSelector.h"

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"
#include "ui/Focusable.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "CardSelector";

}  // namespace

void CardSelector::Describe(Engine::Fields& fields) { fields("rayCastLayerMask", _rayCastLayerMask); }

void CardSelector::OnCreated() {
  _handDisplay = Owner().Find<HandDisplay>();
  // Only logged: OnEnabled and OnUpdate do nothing without a display.
  if (!_handDisplay) QlorLogger::Error(kModuleName, "Missing HandDisplay component");
}

void CardSelector::OnEnabled() {
  if (!_handDisplay) return;
  WhileEnabled(
      _handDisplay->HandDisplayWillRemoveCardControllers.Subscribe(this, &CardSelector::OnWillRemoveCardControllers));
  WhileEnabled(_handDisplay->HandDisplayDidAddCardControllers.Subscribe(this, &CardSelector::OnDidAddCardControllers));
}

bool CardSelector::IsPointerOverObject() {
  auto& system = *Engine::EventSystem::Current();
  for (auto& touch : Engine::Input::Current().Touches()) {
    // Each finger is asked for by itself, as the call without an argument below names none.
    if (system.IsPointerOverInterface(touch.finger)) return true;
  }
  return system.IsPointerOverInterface();
}

void CardSelector::OnUpdate() {
  auto& input = Engine::Input::Current();
  // The event system is checked before IsPointerOverObject, which dereferences it. Since wentDown
  // is needed, holding the pointer does not toggle a card again and again.
  if (!_handDisplay || !Engine::EventSystem::Current() || !input.Primary().wentDown || IsPointerOverObject()) return;
  auto* camera = Engine::Camera::Main();
  if (!camera) return;
  auto hit =
      Engine::BoxCollider::Cast(camera->RayThrough(input.PointerPosition()), static_cast<uint32_t>(_rayCastLayerMask));
  auto* view = hit ? hit.collider->Owner().Find<CardController>() : nullptr;
  auto& hand = _handDisplay->Hand();
  // A view whose card is not in this hand counts as a miss and leads to the branch that clears.
  if (view && hand && hand->Contains(view->Card())) {
    ToggleCardSelection(*view);
  } else if (auto selection = _handDisplay->Selection(); hand && selection && !selection->Empty()) {
    selection->Clear();
  }
}

void CardSelector::ToggleCardSelection(CardController& cardController) {
  auto* card = cardController.Card();
  auto hand = _handDisplay->Hand(), selection = _handDisplay->Selection();
  // Tested again because OnCardSubmit comes here directly, without the checks of OnUpdate.
  if (!hand || !selection || !hand->Contains(card)) return;
  // Worked out before the change, so it holds the new state that listeners receive.
  bool isSelected = !selection->Contains(card);
  QlorLogger::Trace(kModuleName, [&] {
    return isSelected ? "Add " + card->ToString() + " to selection" : "Remove " + card->ToString() + " from selection";
  });
  isSelected ? selection->AddCard(card) : selection->RemoveCard(card);
  CardSelectionDidChange(*this, card, isSelected);
}

void CardSelector::LetKeysReach(CardController& cardController, bool letsThem) {
  if (auto* focusable = cardController.Owner().Find<Focusable>()) {
    focusable->SetEnabled(letsThem);
  }
}

void CardSelector::OnDidAddCardControllers(const HandDisplay::CardControllers& cardControllers) {
  for (auto* view : cardControllers) {
    // Stored by view, so that removing one card ends its subscription and no other.
    _cardSubscriptions[view] = view->OnCardSubmit.Subscribe(this, &CardSelector::OnCardSubmit);
    if (auto* selectable = view->Owner().Find<CardSelectable>()) selectable->SetInteractable(true);
    LetKeysReach(*view, true);
  }
}

void CardSelector::OnWillRemoveCardControllers(const HandDisplay::CardControllers& cardControllers) {
  for (auto* view : cardControllers) {
    // A view without an entry yields an empty node and is passed over.
    if (auto subscription = _cardSubscriptions.extract(view)) subscription.mapped().End();
    LetKeysReach(*view, false);
  }
}

}  // namespace Tessivar
