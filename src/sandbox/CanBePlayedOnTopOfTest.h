#pragma once

#include "sandbox/CardButton.h"
#include "screens/cards/HandDisplay.h"

namespace Tessivar {

// Which combinations a hand may play on the one on the table. Both are put together from the box, and a touched card of
// the table goes back there.
class CanBePlayedOnTopOfTest : public Engine::Component {
 public:
  void OnResetButtonClicked();
  void OnMustPlayM1ButtonClicked();
  void OnNextPlayerHasOneCardButtonClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  void SetNeedsUpdate() { _needsUpdate = true; }
  void FillGameBox(const Engine::Ref<Engine::Object>& gameBox, const Engine::Ref<HandDisplay>& handDisplay);
  void TakeSelectedCardsFromTable();
  void ShowGameBoxes();
  void ShowCombinations();
  void ShowWhetherItCanBePlayed();

  Engine::Template<CardButton> _cardButton;
  Engine::Ref<HandDisplay> _tableHandDisplay, _playerHandDisplay;
  Engine::Ref<Engine::Object> _tableSideGameBox, _playerSideGameBox;  // both offer the cards that are in neither hand
  Engine::Ref<Engine::Image> _mustPlayM1Indicator, _nextPlayerHasOneCardIndicator;
  Engine::Ref<Engine::Label> _tableHandCombinationLabel, _playerHandCombinationLabel;
  Engine::Ref<Engine::Object> _canBePlayedOnTopOfIndicator;
  Engine::Asset<CardSkin> _skin;
  bool _mustPlayM1 = false, _nextPlayerHasOneCard = false, _needsUpdate = true;
};

}  // namespace Tessivar
