#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Template.h"
#include "rules/Hand.h"
#include "screens/cards/CardController.h"
#include "screens/cards/CardInstantiator.h"

namespace Tessivar {

class HandLayout;

// Shows a hand as card views, one for each card, as the children of its object and in the hand's order. It follows all
// changes of the hand, and whatever stays in it keeps its view. Others may take views away or hand some in: a card that
// is played is the same view all the way from one display to another.
class HandDisplay : public Engine::Component, public CardInstantiator {
 public:
  using SharedHand = std::shared_ptr<RulesEngine::Hand>;  // keeps alive whatever the hand belongs to
  using CardControllers = std::vector<CardController*>;
  // A view that is there already, or none.
  using CardControllerProvider = std::function<CardController*(const RulesEngine::Card*)>;
  // Finds these, as long as they are there.
  static CardControllerProvider ProviderOf(const CardControllers& cardControllers);

  // After the hand or the selection was replaced, or changed.
  Engine::Event<HandDisplay&> HandDisplayDidChange;
  // Whoever wants to keep one of them gives it another parent before this ends.
  Engine::Event<const CardControllers&> HandDisplayWillRemoveCardControllers;
  Engine::Event<const CardControllers&> HandDisplayDidAddCardControllers;

  // Either may be none.
  const SharedHand& Hand() const { return _hand; }
  void SetHand(SharedHand hand);
  // Its cards are shown raised.
  const SharedHand& Selection() const { return _selection; }
  void SetSelection(SharedHand selection);

  // In the order of the hand.
  CardControllers AllCardControllers() const { return Owner().FindAllInChildren<CardController>(true); }
  void SetSkin(CardSkin* skin) { _skin = skin; }

  // Catches up with the hand now; otherwise the next frame does.
  void Refresh();
  void UpdateWithCardControllerProvider(CardControllerProvider provider);
  void SetCardControllerProviderForNextUpdate(CardControllerProvider provider);
  // As large as the cards of this display seem to be, wherever the parent is.
  CardController& InstantiateCard(const RulesEngine::Card* card, Engine::Object& parent) override;

  Engine::Vec3 TemplateCardSize() const { return _cardTemplate.Read().CardSize(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override { Refresh(); }

 private:
  void Listen();
  void OnHandDidChange();
  void OnSelectionDidChange();
  void ReloadCards();
  void UpdateCards();
  void RemoveMissingCards();
  CardController& TakeOrInstantiate(const RulesEngine::Card* card);

  bool _needsReload = true, _needsUpdate = false;
  Engine::Subscriptions _subscriptions;  // to the hand and the selection
  Engine::Ref<HandLayout> _handLayout;
  CardControllerProvider _cardControllerProvider;
  SharedHand _hand = std::make_shared<RulesEngine::Hand>(), _selection = std::make_shared<RulesEngine::Hand>();
  Engine::Template<CardController> _cardTemplate;
  Engine::Ref<CardSkin> _skin;
};

}  // namespace Tessivar
