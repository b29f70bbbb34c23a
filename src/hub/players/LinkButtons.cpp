/*
 * Turns a press on a buddy or ignore button into an event and waits for the answer. Start disables
 * the selectable and raises the event with the button itself as argument; whoever handles it
 * reports through the callbacks, which lead to Finish. That enables the selectable again and, on
 * success, makes the graphic transparent.
 */
#include "hub/players/LinkButtons.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void BuddyButton::Describe(Engine::Fields& fields) {
  fields("selectable", _selectable);
  fields("graphic", _graphic);
  fields("AddBuddyEvent", AddBuddyEvent);
  fields("RemoveBuddyEvent", RemoveBuddyEvent);
  fields("AddToBuddy", &BuddyButton::AddToBuddy);
  fields("RemoveFromBuddy", &BuddyButton::RemoveFromBuddy);
}

void BuddyButton::Start(const BuddyEvent& event) {
  // Comes before the event because a handler may answer at once; in the other order the button
  // would stay disabled after Finish.
  if (_selectable) _selectable->SetInteractable(false);
  event(this);
}

void BuddyButton::Finish(bool success) {
  if (_selectable) _selectable->SetInteractable(true);
  if (success && _graphic) _graphic->SetAlpha(0);
}

void IgnoreButton::Describe(Engine::Fields& fields) {
  fields("selectable", _selectable);
  fields("graphic", _graphic);
  fields("AddIgnoreEvent", AddIgnoreEvent);
  fields("RemoveIgnoreEvent", RemoveIgnoreEvent);
  fields("AddToIgnored", &IgnoreButton::AddToIgnored);
  fields("RemoveFromIgnored", &IgnoreButton::RemoveFromIgnored);
}

void IgnoreButton::Start(const IgnoreEvent& event) {
  if (_selectable) _selectable->SetInteractable(false);
  event(this);
}

void IgnoreButton::Finish(bool success) {
  if (_selectable) _selectable->SetInteractable(true);
  if (success && _graphic) _graphic->SetColor(Engine::Color(0, 0, 0, 0));
}

}  // namespace Tessivar
