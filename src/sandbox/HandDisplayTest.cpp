/*
 * Lets cards be added to and removed from a shown hand through two dropdown menus. OnStarted gives
 * the display the same shared _hand that the buttons later change. After a change FillMenus
 * rebuilds both menus, because a menu position is turned back into a card by counting through the
 * set it was filled from.
 */
#include "sandbox/HandDisplayTest.h"

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

using RulesEngine::Card;
using RulesEngine::CardSet;

namespace {

constexpr uint32_t kMostCards = 16;

// The position is kept, not the card: once the card at index 3 has been added to the hand, index 3
// stands for the next remaining one.
void Fill(Engine::Dropdown& menu, CardSet cards) {
  int value = menu.Value();
  menu.ClearOptions();
  for (const Card* card : cards) menu.AddOption({card->ToString(), {}});
  menu.SetValueSilently(value);
}

// Needs a non-empty set, equal to the one the menu was last filled from; otherwise the index means
// another card.
const Card* Chosen(const Engine::Dropdown& menu, CardSet cards, std::string_view message) {
  const Card* card = *std::next(cards.begin(), menu.Value());
  QlorLogger::Debug("test", message, {{"idx", menu.Value()}, {"card", card->ToString()}});
  return card;
}

}  // namespace

void HandDisplayTest::Describe(Engine::Fields& fields) {
  fields("handDisplay", _handDisplay);
  fields("addCardChooserMenu", _addCardChooserMenu);
  fields("removeCardChooserMenu", _removeCardChooserMenu);
  fields("addButton", _addButton);
  fields("removeButton", _removeButton);
  fields("skin", _skin);
  fields("OnAddCard", &HandDisplayTest::OnAddCard);
  fields("OnRemoveCard", &HandDisplayTest::OnRemoveCard);
}

void HandDisplayTest::OnStarted() {
  _handDisplay->SetSkin(_skin.Get());
  _handDisplay->SetHand(_hand);
  FillMenus();
}

// All 64 bits set, less those of the hand.
CardSet HandDisplayTest::RemainingCards() const { return CardSet(~uint64_t{0}) - _hand->Set(); }

void HandDisplayTest::FillMenus() {
  Fill(*_addCardChooserMenu, RemainingCards());
  Fill(*_removeCardChooserMenu, _hand->Set());
  // At 16 cards adding is switched off, and at none removing, so Chosen isn't asked for a card of
  // an empty hand.
  _addButton->SetInteractable(_hand->Count() < kMostCards);
  _removeButton->SetInteractable(!_hand->Empty());
}

void HandDisplayTest::OnAddCard() {
  _hand->AddCard(Chosen(*_addCardChooserMenu, RemainingCards(), "OnAddCard"));
  FillMenus();
}

void HandDisplayTest::OnRemoveCard() {
  _hand->RemoveCard(Chosen(*_removeCardChooserMenu, _hand->Set(), "OnRemoveCard"));
  FillMenus();
}

void CardSelectorTest::Describe(Engine::Fields& fields) {
  HandDisplayTest::Describe(fields);
  fields("cardSelector", _cardSelector);
}

}  // namespace Tessivar
