/*
 * Keeps one child view for each card of the hand, but not at the moment the hand changes: changes
 * only set flags, and Refresh acts on them in the next update or when called. A reload replaces
 * all children; an update removes and inserts just those that differ. New views come from the
 * provider if it has a fitting one, otherwise from the template.
 */
#include "screens/cards/HandDisplay.h"

#include "engine/scene/Fields.h"
#include "screens/cards/HandLayout.h"
#include "ui/Easing.h"

namespace Tessivar {

using Engine::Object;
using RulesEngine::Card;

namespace {

CardController* CardControllerOf(const Object& object) { return object.Find<CardController>(); }

}  // namespace

HandDisplay::CardControllerProvider HandDisplay::ProviderOf(const CardControllers& cardControllers) {
  std::vector<Engine::Ref<CardController>> views(cardControllers.begin(), cardControllers.end());
  return [views](const Card* card) -> CardController* {
    // Cards are compared by address, not by value. The references notice views that were destroyed
    // since, so a provider may outlive them.
    for (auto& view : views) {
      if (view && view->Card() == card) return view.Get();
    }
    return nullptr;
  };
}

void HandDisplay::Describe(Engine::Fields& fields) { fields("cardTemplate", _cardTemplate); }

void HandDisplay::OnCreated() { _handLayout = Owner().Find<HandLayout>(); }

// What happened while nobody saw it is not shown as a change.
void HandDisplay::OnEnabled() {
  Listen();
  _needsReload = true;
}

void HandDisplay::OnDisabled() { _subscriptions.End(); }

void HandDisplay::Listen() {
  // Ending the old subscriptions first lets this run after each replacement without subscribing
  // twice. While disabled it leaves none; OnEnabled calls it again.
  _subscriptions.End();
  if (!IsActiveAndEnabled()) return;
  if (_hand) _subscriptions += _hand->HandDidChange().Subscribe(this, &HandDisplay::OnHandDidChange);
  if (_selection) _subscriptions += _selection->HandDidChange().Subscribe(this, &HandDisplay::OnSelectionDidChange);
}

void HandDisplay::SetHand(SharedHand hand) {
  // From one hand to another, the views of cards in both survive. From or to no hand it takes a
  // reload: UpdateCards returns at once without a hand and would leave the old views standing.
  _needsUpdate = _hand && hand;
  _needsReload = !_needsUpdate;
  _hand = std::move(hand);
  Listen();
  HandDisplayDidChange(*this);
}

void HandDisplay::SetSelection(SharedHand selection) {
  _selection = std::move(selection);
  Listen();
  HandDisplayDidChange(*this);
}

void HandDisplay::OnHandDidChange() {
  _needsUpdate = true;
  HandDisplayDidChange(*this);
}

void HandDisplay::OnSelectionDidChange() { HandDisplayDidChange(*this); }

void HandDisplay::Refresh() {
  // Each flag is cleared before the work, so a change that a listener makes meanwhile is not lost.
  if (std::exchange(_needsReload, false)) ReloadCards();
  if (std::exchange(_needsUpdate, false)) UpdateCards();
}

void HandDisplay::UpdateWithCardControllerProvider(CardControllerProvider provider) {
  SetCardControllerProviderForNextUpdate(std::move(provider));
  Refresh();
}

void HandDisplay::SetCardControllerProviderForNextUpdate(CardControllerProvider provider) {
  _cardControllerProvider = std::move(provider);
}

void HandDisplay::ReloadCards() {
  if (auto views = AllCardControllers(); !views.empty()) HandDisplayWillRemoveCardControllers(views);
  TransformExtension::RemoveAllChildren(Owner());
  if (_hand) {
    for (const Card* card : _hand->Cards()) TakeOrInstantiate(card);
  }
  _cardControllerProvider = nullptr;
  HandDisplayDidAddCardControllers(AllCardControllers());
}

CardController& HandDisplay::TakeOrInstantiate(const Card* card) {
  auto* provided = _cardControllerProvider ? _cardControllerProvider(card) : nullptr;
  if (!provided || provided->Owner().IsDestroyed()) return InstantiateCard(card, Owner());
  provided->Owner().SetParent(&Owner());
  // Marked as known, the view glides here from where it was instead of jumping to its place.
  if (_handLayout) _handLayout->MarkCardControllerAsHandled(*provided);
  return *provided;
}

void HandDisplay::UpdateCards() {
  if (!_hand) return;
  RemoveMissingCards();
  auto& owner = Owner();
  // With the missing ones gone, an equal count means nothing to add; the provider then stays for a
  // later update.
  if (_hand->Count() <= owner.ChildCount()) return;

  CardControllers added;
  size_t place = 0;
  for (const Card* card : _hand->Cards()) {
    // With the hand A, B, C and the views A, C, place 1 holds C: B gets its view there, C moves on
    // to place 2 and matches in the next round.
    auto* present = place < owner.ChildCount() ? CardControllerOf(owner.Child(place)) : nullptr;
    if (!present || present->Card() != card) {
      auto& view = TakeOrInstantiate(card);
      view.Owner().SetSiblingIndex(place);
      added.push_back(&view);
    }
    ++place;
  }
  _cardControllerProvider = nullptr;
  HandDisplayDidAddCardControllers(added);
}

void HandDisplay::RemoveMissingCards() {
  CardControllers removed;
  for (size_t i = 0; i < Owner().ChildCount(); ++i) {
    auto* view = CardControllerOf(Owner().Child(i));
    if (view && !_hand->Contains(view->Card())) removed.push_back(view);
  }
  if (removed.empty()) return;
  std::vector<Engine::Ref<Object>> objects;
  // Detached first, so that UpdateCards counts only what remains, and held by reference, since a
  // listener may destroy them. Whatever has a parent again after the event was taken over and
  // lives on.
  for (auto* view : removed) {
    objects.emplace_back(&view->Owner());
    view->Owner().SetParent(nullptr);
  }
  HandDisplayWillRemoveCardControllers(removed);
  for (auto& object : objects) {
    if (!object || object->Parent()) continue;
    object->Remove();
  }
}

CardController& HandDisplay::InstantiateCard(const Card* card, Object& parent) {
  auto& view = _cardTemplate.Instantiate(&parent);
  view.SetSkin(_skin.Get());
  view.SetCard(card);
  view.Owner().SetName(card->ToString());
  float depth = Transform().Position().z, viewDepth = view.Transform().Position().z;
  float ratio = depth != 0 && viewDepth != 0 ? depth / viewDepth : 1;
  view.Transform().SetLocalScale((_handLayout ? _handLayout->CardScale() : Engine::Vec3(1)) * ratio);
  return view;
}

}  // namespace Tessivar
