/*
 * Builds the animations for playing, giving and clearing away cards; the caller runs them. Views
 * and layers are created or parented as soon as a Make method is called, while the flights happen
 * later, so the callbacks hold Refs and test them. For playing and giving, a layer is instantiated
 * from a template and bound to the views, moves are queued, and at the end the completion receives
 * the cards before the layer is removed. Fast animation shortens most of these queues but keeps
 * the step that calls the completion.
 */
#include "screens/cards/CardAnimationsController.h"

#include "engine/core/EnumNames.h"
#include "engine/drawing/CanvasGroup.h"
#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/cards/HandDisplay.h"
#include "screens/seats/PlayerController.h"

namespace Tessivar {

using Engine::Ref;
using Engine::Vec3;
using RulesEngine::Card;
using RulesEngine::Hand;
using Timing = LambdaAnimation::TimingFunction;

namespace {

// Flies to the layer's targets.
std::shared_ptr<LambdaAnimation> Move(const char* name, float duration, Ref<CardAnimationLayer> layer, bool uncovers,
                                      Timing timing = Timing::EaseOut) {
  return std::make_shared<LambdaAnimation>(
      name, duration,
      [layer](AnimationBase&) {
        // The start is stored when the animation begins, not when it is built, so the flight
        // leaves from wherever earlier steps in the queue have brought the cards.
        if (layer) layer->StoreOriginalReferences();
      },
      [layer, uncovers](LambdaAnimation&, float progress) {
        if (!layer) return;
        layer->LerpPosition(progress);
        // Takes the overlap down to 0 along with the flight, so that the cards are uncovered on
        // arrival.
        if (uncovers) layer->LerpOverlapRatio(progress, 0);
      },
      nullptr, timing);
}

// Whatever is still parented to the layer goes with it. The completion must have taken the views
// out before this is called.
void Remove(Ref<CardAnimationLayer> layer) {
  if (layer) layer->Owner().Remove();
}

// Views may have been removed while the animation ran, so the result can be shorter than the list
// of Refs, or empty. Its plain pointers are meant for use at once.
CardAnimationsController::CardControllers StillThere(const std::vector<Ref<CardController>>& refs) {
  CardAnimationsController::CardControllers views;
  for (auto& ref : refs) {
    if (ref) views.push_back(ref.Get());
  }
  return views;
}

}  // namespace

void CardAnimationsController::CardAnimationTemplate::Describe(Engine::Fields& fields) {
  fields("combination", combination);
  fields("layer", layer);
}

void CardAnimationsController::Describe(Engine::Fields& fields) {
  fields("movingCardAnimationDuration", _movingCardAnimationDuration);
  fields("cardPresentationDuration", _cardPresentationDuration);
  fields("templates", _cardAnimationTemplates);
  fields("giveCardTemplate", _giveCardAnimationTemplate);
}

void CardAnimationsController::OnStarted() {
  // Stores addresses of the templates' own layers, so the list must not change afterwards. If a
  // combination is listed twice, the last one wins.
  for (auto& [combination, layer] : _cardAnimationTemplates) _templates[combination] = &layer;
  for (auto& [name, combination] : Engine::EnumNames<Hand::Combination>::kNames) {
    // None and Empty are no hands that can be played, so no layer is expected for them. For the
    // others a gap is logged here, at the start, rather than first noticed when such a hand is
    // played.
    bool isPlayable = combination != Hand::Combination::None && combination != Hand::Combination::Empty;
    if (isPlayable && !_templates.contains(combination)) {
      QlorLogger::Error("CardAnimationsController", "No layer for " + std::string(name));
    }
  }
}

bool CardAnimationsController::PlayFastAnimation() { return TessivarApplicationDelegate::FastAnimation(); }

// The views must not be null. Their cards are put into a Hand, which works out the combination.
Hand::Combination CardAnimationsController::HandCombinationForCardControllers(const CardControllers& cardControllers) {
  Hand hand;
  for (auto* view : cardControllers) hand.AddCard(view->Card());
  return hand.CombinationType();
}

CardAnimationsController::NewCards CardAnimationsController::InstantiateCardsFromPlayerController(
    PlayerController& playerController, const Hand& hand) {
  NewCards cards;
  auto& origin = playerController.CardControllerOrigin();
  // How large the seat is shown must not count: the cards end where all others lie.
  float seatScale = origin.Transform().Scale().x / (origin.Transform().LocalScale().x * Transform().Scale().x);
  for (const Card* card : hand.Cards()) {
    auto& view = _cardInstantiator->InstantiateCard(card, origin);
    // Reads the scale that the view came with, so it must precede the line that overwrites it. An
    // origin at 0.5 and a view at 0.25 give 2; with a seat scale of 1.2 the view is then set to 1
    // / 2.4, about 0.42. One value serves the whole hand, that of the last card.
    cards.containerInitialScale = origin.Transform().LocalScale().x / view.Transform().LocalScale().x;
    view.Transform().SetLocalScale(Vec3(1 / (cards.containerInitialScale * seatScale)));
    cards.views.push_back(&view);
    // The plain pointers are for binding right away, the Refs for completions that run much later.
    cards.refs.emplace_back(&view);
  }
  return cards;
}

// --- Playing

CardAnimationsController::Animation CardAnimationsController::MakePlayHandAnimation(
    const CardControllers& cardControllers, float initialScale, Completion completion) {
  // The hand must be one that has a template: at() finds nothing for None or Empty.
  Layer layer = &_templates.at(HandCombinationForCardControllers(cardControllers))->Instantiate(&Owner());
  layer->Bind(cardControllers, initialScale);
  auto queue = std::make_shared<AnimationQueue>("Play Hand");
  if (!PlayFastAnimation()) {
    queue->AddAnimation(Move("Play Hand - Extract cards", _movingCardAnimationDuration, layer, true));
    if (auto specific = layer->SpecificAnimation()) queue->AddAnimation(specific);
  }
  // The order matters: the views hang in the layer's containers, and removing the layer first
  // would take them along before the completion could move them elsewhere.
  auto handOver = [layer, completion = std::move(completion)] {
    if (completion) completion();
    Remove(layer);
  };
  // Queued outside the condition above, so that fast animation skips the flight but not the
  // handing over.
  queue->AddAnimation(
      LambdaAnimation::Step("Play Hand - Move cards to HandDisplay", handOver, _movingCardAnimationDuration));
  return queue;
}

CardAnimationsController::Animation CardAnimationsController::MakeLocalPlayerPlayHandAnimation(
    const CardControllers& cardControllers, Completion completion) {
  // The views are already on the screen at their right size, so their containers start unscaled.
  return MakePlayHandAnimation(cardControllers, 1, std::move(completion));
}

CardAnimationsController::Animation CardAnimationsController::MakePlayerControllerPlayHandAnimation(
    PlayerController& playerController, const Hand& hand, CardsCompletion completion) {
  auto cards = InstantiateCardsFromPlayerController(playerController, hand);
  // The completion is called without a test and must be set. It gets only those views that still
  // exist when the cards have arrived.
  return MakePlayHandAnimation(
      cards.views, cards.containerInitialScale,
      [refs = cards.refs, completion = std::move(completion)] { completion(StillThere(refs)); });
}

CardAnimationsController::Animation CardAnimationsController::MakeHandDisappearAnimation(HandDisplay& handDisplay) {
  auto queue = std::make_shared<AnimationQueue>("Make Hand Disappear");
  // An empty queue rather than null, so callers can treat it like any other animation.
  if (PlayFastAnimation()) return queue;
  constexpr float kShare = 0.45f;  // of a card's flight
  std::vector<Ref<Engine::Object>> roots;
  for (auto* view : handDisplay.AllCardControllers()) {
    if (view->Root()) roots.emplace_back(view->Root());
  }
  // Waiting and shrinking take 0.45 of a flight each: with a flight of 0.4 seconds, 0.18 and 0.18,
  // so the old hand is done after 0.36, before the new cards land.
  queue->AddAnimation(LambdaAnimation::Pause("Make Hand Disappear - Delay", _movingCardAnimationDuration * kShare));
  auto shrink = [roots](LambdaAnimation&, float progress) {
    for (auto& root : roots) {
      // Runs from 1 over 0.75 at half time to 0.5. The scale is set outright, not multiplied, so
      // the roots are expected to start at 1.
      if (root) root->Transform().SetLocalScale(Vec3((1 - progress) * 0.5f + 0.5f));
    }
  };
  queue->AddAnimation(std::make_shared<LambdaAnimation>("Make Hand Disappear - Scale down",
                                                        _movingCardAnimationDuration * kShare, shrink, Timing::Linear));
  return queue;
}

CardAnimationsController::Animation CardAnimationsController::MakeCardsFadeAnimation(
    const CardControllers& cardControllers) {
  auto& cards = Engine::Object::Create("Fading cards", &Owner());
  Ref<Engine::CanvasGroup> group = &cards.Add<Engine::CanvasGroup>();
  // The views change their parent now, not when the animation starts. Under one common group a
  // single alpha fades them all.
  for (auto* view : cardControllers) view->Owner().SetParent(&cards);
  return std::make_shared<LambdaAnimation>(
      "Cards fade", 0.15f, nullptr,
      [group](LambdaAnimation&, float progress) {
        if (group) group->SetAlpha(1 - progress);
      },
      [group](AnimationBase&, bool) {
        // Removes the group together with the cards in it, whatever the flag says.
        if (group) group->Owner().Remove();
      },
      Timing::EaseIn);
}

// --- Giving

CardAnimationsController::Layer CardAnimationsController::MakeGiveCardLayer(const CardControllers& cardControllers,
                                                                            float initialScale) {
  Layer layer = &_giveCardAnimationTemplate.Instantiate(&Owner());
  layer->Bind(cardControllers, initialScale);
  return layer;
}

void CardAnimationsController::AddMoveToPlayerController(AnimationQueue& queue, Layer layer,
                                                         PlayerController& recipientController, Completion completion) {
  Ref<Engine::Object> origin = &recipientController.CardControllerOrigin();
  queue.AddAnimation(std::make_shared<LambdaAnimation>(
      "Give Card - Move to PlayerController", _movingCardAnimationDuration,
      [layer, origin](AnimationBase&) {
        if (!layer) return;
        layer->StoreOriginalReferences();
        // The seat's place is read when this move starts, so a seat that has shifted since the
        // queue was built is still met. If the origin is gone, the cards fly to the template's own
        // targets. One target is enough, as a single card is given at a time.
        if (origin) layer->UpdateTargets({origin.Get()});
      },
      [layer](LambdaAnimation&, float progress) {
        if (layer) layer->LerpPosition(progress);
      },
      [layer, completion = std::move(completion)](AnimationBase&, bool) {
        // As in playing a hand, the completion comes before the layer and its contents are
        // removed.
        if (completion) completion();
        Remove(layer);
      },
      Timing::EaseOut));
}

CardAnimationsController::Animation CardAnimationsController::MakeCardGivingFromLocalPlayerToPlayerControllerAnimation(
    CardController& cardController, PlayerController& recipientController, Completion completion) {
  auto layer = MakeGiveCardLayer({&cardController}, 1);
  auto queue = std::make_shared<AnimationQueue>("Give Card");
  if (!PlayFastAnimation()) {
    queue->AddAnimation(Move("Give Card - Extract card", _movingCardAnimationDuration, layer, true));
    queue->AddAnimation(LambdaAnimation::Pause("Give Card - Present card", _cardPresentationDuration));
  }
  // With fast animation this is the whole queue: the card goes straight from the hand to the seat.
  AddMoveToPlayerController(*queue, layer, recipientController, std::move(completion));
  return queue;
}

CardAnimationsController::Animation CardAnimationsController::MakeCardGivingFromPlayerControllerToLocalPlayerAnimation(
    PlayerController& senderController, const Card* card, CardsCompletion completion) {
  // Wrapped as a hand of one card, so that the same scaling applies as to played hands.
  auto cards = InstantiateCardsFromPlayerController(senderController, Hand(RulesEngine::CardSet(card)));
  auto layer = MakeGiveCardLayer(cards.views, cards.containerInitialScale);
  auto queue = std::make_shared<AnimationQueue>("Give Card");
  bool isFast = PlayFastAnimation();
  if (!isFast) {
    queue->AddAnimation(Move("Give Card - Extract card", _movingCardAnimationDuration, layer, false, Timing::Linear));
  }
  // There is no flight into the local player's hand here: the card stays where it was presented
  // until the completion takes the view over.
  auto handOver = [layer, refs = cards.refs, completion = std::move(completion)](AnimationBase&, bool) {
    if (completion) completion(StillThere(refs));
    Remove(layer);
  };
  // Lasts 0 with fast animation, but has to be queued all the same because its end hands over the
  // card and removes the layer.
  queue->AddAnimation(std::make_shared<LambdaAnimation>(
      "Give Card - Present card", isFast ? 0 : _cardPresentationDuration, nullptr, nullptr, handOver, Timing::EaseOut));
  return queue;
}

CardAnimationsController::Animation
CardAnimationsController::MakeCardGivingFromPlayerControllerToPlayerControllerAnimation(
    PlayerController& senderController, PlayerController& recipientController, const Card* card,
    CardsCompletion completion) {
  auto cards = InstantiateCardsFromPlayerController(senderController, Hand(RulesEngine::CardSet(card)));
  auto layer = MakeGiveCardLayer(cards.views, cards.containerInitialScale);
  auto queue = std::make_shared<AnimationQueue>("Give Card");
  // Extracting, presenting and moving are queued here without asking PlayFastAnimation. The cards
  // lie apart from any hand, so nothing has to be uncovered.
  queue->AddAnimation(Move("Give Card - Extract card", _movingCardAnimationDuration, layer, false));
  queue->AddAnimation(LambdaAnimation::Pause("Give Card - Present card", _cardPresentationDuration));
  AddMoveToPlayerController(*queue, layer, recipientController,
                            [refs = cards.refs, completion = std::move(completion)] {
                              if (completion) completion(StillThere(refs));
                            });
  return queue;
}

}  // namespace Tessivar
