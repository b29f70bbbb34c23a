#pragma once

#include <array>
#include <optional>

#include "engine/widgets/Button.h"
#include "screens/cards/CardAnimationsController.h"
#include "screens/cards/HandDisplay.h"
#include "screens/seats/PlayerController.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// The flights of cards across the table, without a game: between a hand of one's own, two other players and the middle.
class HandAnimationTest : public Engine::Component {
 public:
  void OnPlayHandAnimationButtonClicked(int32_t idx);
  void OnGiveCardAnimationButtonClicked(int32_t idx);
  void OnOpponentPlays();
  void OnResetButtonClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  using Combination = RulesEngine::Hand::Combination;
  using CardControllers = HandDisplay::CardControllers;

  void SetupDefaultHands();
  void RemoveSelectedCards(Combination combination);
  void HandDisplayDidChange();
  void HandDisplayWillRemoveCardControllers(const CardControllers& cardControllers);
  void ShowOnTable(RulesEngine::CardSet cards, const HandDisplay::CardControllerProvider& provider);
  void ReceiveCard();
  void PassCard();
  const RulesEngine::Card* TakeCardOfPlayerA();
  bool CanReceiveCard() const;

  Engine::Asset<CardSkin> _skin;
  Engine::Ref<HandDisplay> _handDisplay, _cardSelector;  // on the table, and one's own
  Engine::Ref<CardAnimationsController> _cardAnimationsController;
  Engine::Ref<PlayerController> _playerControllerA, _playerControllerB;
  Engine::Ref<Engine::Button> _giveOneCardAnimationButton, _receiveOneCardAnimationButton;
  std::array<Engine::Ref<Engine::Button>, 11> _combinationButtons;
  Engine::Ref<AnimationManager> _animationManager;
  std::optional<Combination> _animationCombination;   // of the cards that leave next: None if they are given away
  RulesEngine::CardSet _arrivingCards, _passedCards;  // on their way to one's own hand, and to seat B
};

}  // namespace Tessivar
