/*
 * Compares a selection from the player's hand with the hand on the table and shows whether the
 * rules allow it on top. Buttons and hand changes mostly just raise _needsUpdate, and OnUpdate()
 * then redraws everything in one pass, however many changes came before it. The game boxes are
 * filled once at the start, and from then on their buttons are shown or hidden as cards move.
 */
#include "sandbox/CanBePlayedOnTopOfTest.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Fields.h"

namespace Tessivar {

using RulesEngine::kCards;

void CanBePlayedOnTopOfTest::Describe(Engine::Fields& fields) {
  fields("cardButton", _cardButton);
  fields("tableHandDisplay", _tableHandDisplay);
  fields("tableSideGameBox", _tableSideGameBox);
  fields("playerHandDisplay", _playerHandDisplay);
  fields("playerSideGameBox", _playerSideGameBox);
  fields("mustPlayM1Indicator", _mustPlayM1Indicator);
  fields("nextPlayerHasOneCardIndicator", _nextPlayerHasOneCardIndicator);
  fields("tableHandCombinationLabel", _tableHandCombinationLabel);
  fields("playerHandCombinationLabel", _playerHandCombinationLabel);
  fields("skin", _skin);
  fields("canBePlayedOnTopOfIndicator", _canBePlayedOnTopOfIndicator);
  fields("OnResetButtonClicked", &CanBePlayedOnTopOfTest::OnResetButtonClicked);
  fields("OnMustPlayM1ButtonClicked", &CanBePlayedOnTopOfTest::OnMustPlayM1ButtonClicked);
  fields("OnNextPlayerHasOneCardButtonClicked", &CanBePlayedOnTopOfTest::OnNextPlayerHasOneCardButtonClicked);
}

void CanBePlayedOnTopOfTest::OnStarted() {
  for (auto& display : {_tableHandDisplay, _playerHandDisplay}) {
    display->SetSkin(_skin.Get());
    display->HandDisplayDidChange.Subscribe(this, [this] { SetNeedsUpdate(); });
  }
  FillGameBox(_tableSideGameBox, _tableHandDisplay);
  FillGameBox(_playerSideGameBox, _playerHandDisplay);
}

// A full hand takes no more.
void CanBePlayedOnTopOfTest::FillGameBox(const Engine::Ref<Engine::Object>& gameBox,
                                         const Engine::Ref<HandDisplay>& handDisplay) {
  // Asks the display for its hand at each click and not once here, so a hand that was replaced in
  // the meantime is still the one that grows.
  auto add = [handDisplay](const RulesEngine::Card* card) {
    auto& hand = *handDisplay->Hand();
    if (hand.Count() < hand.MaxHandSize()) hand.AddCard(card);
  };
  // The reference matters: each button keeps &card, which must point into kCards and not at a copy
  // that ends with the loop.
  for (auto& card : kCards) _cardButton.Instantiate(gameBox.Get()).Setup(&card, add);
}

void CanBePlayedOnTopOfTest::OnResetButtonClicked() {
  // The two switches for the rules are not touched and keep their state through a reset.
  for (auto& display : {_tableHandDisplay, _playerHandDisplay}) {
    display->Selection()->Clear();
    display->Hand()->Clear();
  }
}

void CanBePlayedOnTopOfTest::OnMustPlayM1ButtonClicked() {
  _mustPlayM1 = !_mustPlayM1;
  SetNeedsUpdate();
}

void CanBePlayedOnTopOfTest::OnNextPlayerHasOneCardButtonClicked() {
  _nextPlayerHasOneCard = !_nextPlayerHasOneCard;
  SetNeedsUpdate();
}

void CanBePlayedOnTopOfTest::OnUpdate() {
  if (!_needsUpdate) return;
  // Comes first, so that the cards taken off the table already count as free when the boxes are
  // drawn.
  TakeSelectedCardsFromTable();
  ShowGameBoxes();
  ShowCombinations();
  ShowWhetherItCanBePlayed();
  // Lowered last: if taking cards off the table raises the flag again, the steps after it have
  // already shown the new state, and no second pass is needed.
  _needsUpdate = false;
}

void CanBePlayedOnTopOfTest::TakeSelectedCardsFromTable() {
  auto& selection = *_tableHandDisplay->Selection();
  // Copied before the selection is cleared, because afterwards it no longer tells which cards to
  // remove.
  auto cards = selection.Set();
  selection.Clear();
  _tableHandDisplay->Hand()->RemoveCards(cards);
}

void CanBePlayedOnTopOfTest::ShowGameBoxes() {
  auto taken = _tableHandDisplay->Hand()->Set() | _playerHandDisplay->Hand()->Set();
  // Child i belongs to kCards[i], because FillGameBox() creates the buttons in that order. The
  // boxes must hold no other children in front of them.
  for (size_t i = 0; i < kCards.size(); ++i) {
    for (auto& gameBox : {_tableSideGameBox, _playerSideGameBox})
      gameBox->Child(i).SetActive(!taken.Contains(&kCards[i]));
  }
}

void CanBePlayedOnTopOfTest::ShowCombinations() {
  auto nameOf = [](const RulesEngine::Hand& hand) { return Engine::NameOf(hand.CombinationType()); };
  // The table is named by its whole hand, the player just by the cards selected.
  _tableHandCombinationLabel->SetText("Table: " + nameOf(*_tableHandDisplay->Hand()));
  _playerHandCombinationLabel->SetText("Player: " + nameOf(*_playerHandDisplay->Selection()));
}

void CanBePlayedOnTopOfTest::ShowWhetherItCanBePlayed() {
  const Engine::Color kGreen(0, 1, 0, 1), kRed(1, 0, 0, 1);
  _mustPlayM1Indicator->SetColor(_mustPlayM1 ? kGreen : kRed);
  _nextPlayerHasOneCardIndicator->SetColor(_nextPlayerHasOneCard ? kGreen : kRed);
  auto allowed = _playerHandDisplay->Hand()->AllCombinationsOnTopOf(_tableHandDisplay->Hand().get(),
                                                                    _nextPlayerHasOneCard, _mustPlayM1);
  Engine::Log::Info(fmt::format("{} allowed combinations", allowed.size()));
  // The selection has to equal one allowed combination as a whole; being part of a larger one is
  // not enough.
  bool canBePlayed = std::ranges::find(allowed, *_playerHandDisplay->Selection()) != allowed.end();
  _canBePlayedOnTopOfIndicator->SetActive(canBePlayed);
}

}  // namespace Tessivar
