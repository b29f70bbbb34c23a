/*
 * Builds the flights of cards between the local player, the other players and the middle of the
 * table. Cards of the local player come in as views that exist already, while those of a
 * PlayerController come as rules data, a Hand or a Card, and get their views through the
 * CardInstantiator. The methods of the second kind hand the views on in a CardsCompletion, the
 * first kind ends with a plain Completion. The layers that carry the cards come from templates,
 * chosen by combination for a played hand and from a separate one for a given card.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/Template.h"
#include "rules/Hand.h"
#include "screens/cards/CardAnimationLayer.h"
#include "screens/cards/CardInstantiator.h"

namespace Tessivar {

// Used by reference alone here, so a declaration is enough.
class HandDisplay;
class PlayerController;

// Makes the animations that carry cards across the table. Nothing moves before they are played, but the cards belong to
// them at once.
class CardAnimationsController : public Engine::Component {
 public:
  using Animation = std::shared_ptr<AnimationBase>;
  using CardControllers = std::vector<CardController*>;
  using Completion = std::function<void()>;
  // Whatever cards it leaves are destroyed.
  using CardsCompletion = std::function<void(const CardControllers&)>;

  // A hand flies to the middle. The completion takes the cards over.
  Animation MakeLocalPlayerPlayHandAnimation(const CardControllers& cardControllers, Completion completion);
  Animation MakePlayerControllerPlayHandAnimation(PlayerController& playerController, const RulesEngine::Hand& hand,
                                                  CardsCompletion completion);
  // The hand before it makes room.
  Animation MakeHandDisappearAnimation(HandDisplay& handDisplay);
  // Cards that nobody needs any more.
  Animation MakeCardsFadeAnimation(const CardControllers& cardControllers);

  Animation MakeCardGivingFromLocalPlayerToPlayerControllerAnimation(CardController& cardController,
                                                                     PlayerController& recipientController,
                                                                     Completion completion);
  Animation MakeCardGivingFromPlayerControllerToLocalPlayerAnimation(PlayerController& senderController,
                                                                     const RulesEngine::Card* card,
                                                                     CardsCompletion completion);
  // No view comes in from either side, so the caller first meets the flying one in the completion.
  Animation MakeCardGivingFromPlayerControllerToPlayerControllerAnimation(PlayerController& senderController,
                                                                          PlayerController& recipientController,
                                                                          const RulesEngine::Card* card,
                                                                          CardsCompletion completion);

  float MovingCardAnimationDuration() const { return _movingCardAnimationDuration; }
  // Kept as a plain pointer without ownership: it is null until this call, and the instantiator
  // must outlive its use here.
  void SetCardInstantiator(CardInstantiator* cardInstantiator) { _cardInstantiator = cardInstantiator; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  using Layer = Engine::Ref<CardAnimationLayer>;
  using Queue = std::shared_ptr<AnimationQueue>;
  struct CardAnimationTemplate {
    RulesEngine::Hand::Combination combination = RulesEngine::Hand::Combination::None;
    Engine::Template<CardAnimationLayer> layer;
    void Describe(Engine::Fields& fields);
  };
  // The fresh cards in two lists: plain pointers, the form that the Make methods and completions
  // take, and a Ref for each beside them.
  struct NewCards {
    CardControllers views;
    std::vector<Engine::Ref<CardController>> refs;
    float containerInitialScale = 1;
  };

  static bool PlayFastAnimation();
  static RulesEngine::Hand::Combination HandCombinationForCardControllers(const CardControllers& cardControllers);
  NewCards InstantiateCardsFromPlayerController(PlayerController& playerController, const RulesEngine::Hand& hand);
  // Takes views and a starting scale, the same two things that NewCards carries, so cards made for
  // another player fit in as well as the local player's own.
  Animation MakePlayHandAnimation(const CardControllers& cardControllers, float initialScale, Completion completion);
  Layer MakeGiveCardLayer(const CardControllers& cardControllers, float initialScale);
  void AddMoveToPlayerController(AnimationQueue& queue, Layer layer, PlayerController& recipientController,
                                 Completion completion);

  float _movingCardAnimationDuration = 0.5f, _cardPresentationDuration = 1;
  std::vector<CardAnimationTemplate> _cardAnimationTemplates;
  // The map owns no template. What its pointers refer to must stay in place while the map is in
  // use, so a vector that holds such templates must not grow or be refilled in that time.
  std::map<RulesEngine::Hand::Combination, const Engine::Template<CardAnimationLayer>*> _templates;
  Engine::Template<CardAnimationLayer> _giveCardAnimationTemplate;
  CardInstantiator* _cardInstantiator = nullptr;
};

}  // namespace Tessivar
