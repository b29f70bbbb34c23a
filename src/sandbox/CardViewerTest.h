#pragma once

#include "engine/widgets/Dropdown.h"
#include "screens/cards/CardController.h"

namespace Tessivar {

// One card at a time, as large as it gets.
class CardViewerTest : public Engine::Component {
 public:
  void OnCardSelected() { UpdateDisplayedCard(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  void UpdateDisplayedCard();

  Engine::Ref<Engine::Dropdown> _cardChooserMenu;
  Engine::Ref<Engine::Label> _cardDetailsText;
  Engine::Ref<Engine::Object> _cardHolder;
  Engine::Template<CardController> _cardTemplate;
  Engine::Asset<CardSkin> _skin;
};

}  // namespace Tessivar
