#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Dropdown.h"
#include "screens/cards/CardSelector.h"

namespace Tessivar {

// A hand that is given cards, and loses them, one by one.
class HandDisplayTest : public Engine::Component {
 public:
  void OnAddCard();
  void OnRemoveCard();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  RulesEngine::CardSet RemainingCards() const;
  void FillMenus();

  Engine::Ref<HandDisplay> _handDisplay;
  Engine::Ref<Engine::Dropdown> _addCardChooserMenu, _removeCardChooserMenu;
  Engine::Ref<Engine::Button> _addButton, _removeButton;
  std::shared_ptr<RulesEngine::Hand> _hand = std::make_shared<RulesEngine::Hand>();
  Engine::Asset<CardSkin> _skin;
};

// The same with cards that can be selected.
class CardSelectorTest : public HandDisplayTest {
 public:
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<CardSelector> _cardSelector;
};

}  // namespace Tessivar
