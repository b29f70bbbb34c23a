#pragma once

#include <map>

#include "screens/cards/HandDisplay.h"

namespace Tessivar {

// Beside a hand display: the player picks cards up, and puts them down again, by touching them. A touch beside them
// puts all down.
class CardSelector : public Engine::Component {
 public:
  // The card, and whether it is selected now.
  Engine::Event<CardSelector&, const RulesEngine::Card*, bool> CardSelectionDidChange;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  static bool IsPointerOverObject();
  void ToggleCardSelection(CardController& cardController);
  void OnCardSubmit(CardController& cardController) { ToggleCardSelection(cardController); }
  static void LetKeysReach(CardController& cardController, bool letsThem);
  void OnWillRemoveCardControllers(const HandDisplay::CardControllers& cardControllers);
  void OnDidAddCardControllers(const HandDisplay::CardControllers& cardControllers);

  int32_t _rayCastLayerMask = -1;
  Engine::Ref<HandDisplay> _handDisplay;
  std::map<const CardController*, Engine::Subscription> _cardSubscriptions;
};

}  // namespace Tessivar
