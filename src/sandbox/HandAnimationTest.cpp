/*
 * Sends cards between one's own hand, two seats and the table, with an animation for each journey.
 * Cards leave their hand when the flight is queued, and a callback puts them into their new place
 * later. For one's own cards the path has two steps: RemoveSelectedCards() notes the combination,
 * and the display's notice of the removal picks it up and queues the flight. Cards under way to a
 * hand are kept in two sets, so that they count towards its limit before they land.
 */
#include "sandbox/HandAnimationTest.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Fields.h"
#include "rules/Deck.h"
#include "rules/GameBox.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/Easing.h"

namespace Tessivar {

using RulesEngine::Card;
using RulesEngine::CardSet;
using RulesEngine::Hand;
using RulesEngine::PlayerDescriptor;

namespace {

struct Played {
  Hand::Combination combination;
  const char* button;
};
// The position in this table is also the index in _combinationButtons and the number
// OnPlayHandAnimationButtonClicked() receives: 3, for example, is Straight. A new row needs a
// larger array in the header.
constexpr Played kPlayed[] = {
    {Hand::Combination::Single, "singleCardAnimationButton"},
    {Hand::Combination::Pair, "pairAnimationButton"},
    {Hand::Combination::ThreeOfAKind, "threeOfAKindAnimationButton"},
    {Hand::Combination::Straight, "straightAnimationButton"},
    {Hand::Combination::Flush, "flushAnimationButton"},
    {Hand::Combination::FullHouse, "fullHouseAnimationButton"},
    {Hand::Combination::StraightFlush, "straightFlushAnimationButton"},
    {Hand::Combination::Tessivar, "tessivarAnimationButton"},
    {Hand::Combination::BrakkOfFive, "brakkOfFiveAnimationButton"},
    {Hand::Combination::BrakkOfSix, "brakkOfSixAnimationButton"},
    {Hand::Combination::BrakkOfSeven, "brakkOfSevenAnimationButton"},
};

CardSet CardsOf(const HandDisplay::CardControllers& cardControllers) {
  CardSet cards;
  for (auto* view : cardControllers) cards |= view->Card();
  return cards;
}

void Sit(PlayerController& seat, const std::string& name, PlayerColor::ColorType color, CardSet cards) {
  auto player = std::make_shared<RulesEngine::Player>(nullptr, name);
  player->Hand().AddCards(cards);
  auto& palette = TessivarApplicationDelegate::Instance()->PlayerColorPalette();
  auto descriptor = std::make_shared<PlayerDescriptor>(PlayerDescriptor::PlayerType::Human, name, 0);
  seat.SetPlayerGameData({player, descriptor, palette.ColorByType(color)});
}

// A reference to the player's own hand, so changes made through it last.
Hand& HandOf(const PlayerController& seat) { return seat.PlayerGameData().player->Hand(); }

}  // namespace

void HandAnimationTest::Describe(Engine::Fields& fields) {
  fields("skin", _skin);
  fields("handDisplay", _handDisplay);
  fields("cardSelector", _cardSelector);
  fields("cardAnimationsController", _cardAnimationsController);
  fields("playerControllerA", _playerControllerA);
  fields("playerControllerB", _playerControllerB);
  fields("giveOneCardAnimationButton", _giveOneCardAnimationButton);
  fields("receiveOneCardAnimationButton", _receiveOneCardAnimationButton);
  for (size_t i = 0; i < std::size(kPlayed); ++i) fields(kPlayed[i].button, _combinationButtons[i]);
  fields("OnPlayHandAnimationButtonClicked", &HandAnimationTest::OnPlayHandAnimationButtonClicked);
  fields("OnGiveCardAnimationButtonClicked", &HandAnimationTest::OnGiveCardAnimationButtonClicked);
  fields("OnOpponentPlays", &HandAnimationTest::OnOpponentPlays);
  fields("OnResetButtonClicked", &HandAnimationTest::OnResetButtonClicked);
}

void HandAnimationTest::OnStarted() {
  _animationManager = Owner().Find<AnimationManager>();
  _handDisplay->SetSkin(_skin.Get());
  _cardSelector->SetSkin(_skin.Get());
  // Subscribed before the hands are dealt, so that the changes made by dealing are heard too.
  _cardSelector->HandDisplayWillRemoveCardControllers.Subscribe(
      this, &HandAnimationTest::HandDisplayWillRemoveCardControllers);
  _cardSelector->HandDisplayDidChange.Subscribe(this, [this] { HandDisplayDidChange(); });
  _cardAnimationsController->SetCardInstantiator(_cardSelector.Get());
  SetupDefaultHands();
}

void HandAnimationTest::SetupDefaultHands() {
  RulesEngine::Deck deck;
  deck.FillWithContentOfGameBox(RulesEngine::GameBox());
  LCGRandomGenerator random;
  deck.ShuffleCards(random);
  RulesEngine::CardList cards = deck.Cards();
  // next lives inside the lambda and moves on with each call, so no card is dealt twice: 16 cards
  // go to one's own hand, the next 10 to A and the 10 after those to B. Nothing checks for the
  // end, so the deck must hold at least 36.
  auto deal = [next = cards.begin()](int count) mutable {
    CardSet dealt;
    for (; count > 0; --count) dealt |= *next++;
    return dealt;
  };
  _cardSelector->Hand()->AddCards(deal(16));
  Sit(*_playerControllerA, "Player A", PlayerColor::ColorType::Blue, deal(10));
  Sit(*_playerControllerB, "Player B", PlayerColor::ColorType::Yellow, deal(10));
}

// Flights end first: their cards may be dealt again.
void HandAnimationTest::OnResetButtonClicked() {
  _animationManager->Clear(AnimationManager::AllAnimations);
  TransformExtension::RemoveAllChildren(_cardAnimationsController->Owner());
  // Emptied before the hands are replaced, so that cards vanishing with the old hand do not start
  // a flight.
  _animationCombination.reset();
  // Otherwise flights that were dropped would go on taking up room in the hands.
  _arrivingCards = _passedCards = {};
  _handDisplay->SetHand(std::make_shared<Hand>());
  _cardSelector->SetSelection(std::make_shared<Hand>());
  _cardSelector->SetHand(std::make_shared<Hand>());
  SetupDefaultHands();
}

void HandAnimationTest::OnUpdate() {
  auto& selection = *_cardSelector->Selection();
  _giveOneCardAnimationButton->SetInteractable(selection.Count() == 1);
  _receiveOneCardAnimationButton->SetInteractable(CanReceiveCard());
  // A button reacts just while the selection forms exactly its combination. Whether it is visible
  // at all is decided in HandDisplayDidChange().
  for (size_t i = 0; i < std::size(kPlayed); ++i) {
    _combinationButtons[i]->SetInteractable(selection.CombinationType() == kPlayed[i].combination);
  }
  // The players' hands are changed directly, without a word to the seats, so each seat is given
  // its own data again on every update.
  for (auto& seat : {_playerControllerA, _playerControllerB}) seat->SetPlayerGameData(seat->PlayerGameData());
}

// Only what the hand can form is offered.
void HandAnimationTest::HandDisplayDidChange() {
  // Null stands for no hand to beat, so the list is not narrowed by what lies on the table.
  auto combinations = _cardSelector->Hand()->AllCombinationsOnTopOf(nullptr, false, false);
  for (size_t i = 0; i < std::size(kPlayed); ++i) {
    bool isThere =
        std::ranges::any_of(combinations, [&](auto& hand) { return hand.CombinationType() == kPlayed[i].combination; });
    _combinationButtons[i]->Owner().SetActive(isThere);
  }
}

// --- Cards that leave one's own hand

void HandAnimationTest::RemoveSelectedCards(Combination combination) {
  auto cards = _cardSelector->Selection()->Set();
  // Leaves before the combination is noted; otherwise it would wait there and be applied to some
  // later removal.
  if (cards.Empty()) return;
  // Has to be set before RemoveCards(), since the notice of the removal reads it to choose the
  // flight.
  _animationCombination = combination;
  _cardSelector->Selection()->Clear();
  _cardSelector->Hand()->RemoveCards(cards);
}

void HandAnimationTest::OnPlayHandAnimationButtonClicked(int32_t idx) {
  // Tested before the table is read; 0 to 10 are valid.
  bool isKnown = idx >= 0 && idx < static_cast<int32_t>(std::size(kPlayed));
  RemoveSelectedCards(isKnown ? kPlayed[idx].combination : Combination::None);
  if (!isKnown) Engine::Log::Error("Unhandled");
}

void HandAnimationTest::HandDisplayWillRemoveCardControllers(const CardControllers& cardControllers) {
  // Read and emptied in one step, so a combination serves a single removal. Removals that nobody
  // announced, such as those of a reset, find nothing here and start no flight.
  auto combination = std::exchange(_animationCombination, std::nullopt);
  if (!combination) return;
  if (*combination != Combination::None) {
    // Cards and provider are captured by value, because the animation may call this after the
    // method has returned and its arguments are gone.
    auto show = [this, cards = CardsOf(cardControllers), provider = HandDisplay::ProviderOf(cardControllers)] {
      ShowOnTable(cards, provider);
    };
    _animationManager->QueueAnimation(
        _cardAnimationsController->MakeLocalPlayerPlayHandAnimation(cardControllers, Guarded(show)));
  } else if (cardControllers.size() == 1) {
    // None means giving away, and this flight takes one card: a larger selection simply leaves the
    // hand. No callback is passed, so nothing here adds the card to player A's hand.
    _animationManager->QueueAnimation(
        _cardAnimationsController->MakeCardGivingFromLocalPlayerToPlayerControllerAnimation(
            *cardControllers.front(), *_playerControllerA, nullptr));
  }
}

void HandAnimationTest::ShowOnTable(CardSet cards, const HandDisplay::CardControllerProvider& provider) {
  _handDisplay->SetHand(std::make_shared<Hand>(cards));
  _handDisplay->UpdateWithCardControllerProvider(provider);
}

// --- Cards of the others

void HandAnimationTest::OnGiveCardAnimationButtonClicked(int32_t idx) {
  // Happens for every idx, and first, so that the place of a card given away is already free for
  // one coming in. After that 0 does nothing more, 1 brings a card from A and 2 sends one from A
  // to B.
  RemoveSelectedCards(Combination::None);
  if (idx == 1) {
    ReceiveCard();
  } else if (idx == 2) {
    PassCard();
  } else if (idx != 0) {
    Engine::Log::Error("Unhandled");
  }
}

bool HandAnimationTest::CanReceiveCard() const {
  // Cards in the air count as if they had landed. With two places left and one card under way, one
  // more may start; then the sum reaches the limit and the next is refused.
  return _cardSelector->Hand()->Count() + _arrivingCards.Count() < Hand::kMaxHandSize;
}

// None when there is none left.
const Card* HandAnimationTest::TakeCardOfPlayerA() {
  auto& hand = HandOf(*_playerControllerA);
  const Card* card = hand.Set().Lowest();
  // Taken out at once and not on landing, so a second click during the flight gets the next lowest
  // card and not the same one.
  if (card) hand.RemoveCard(card);
  return card;
}

void HandAnimationTest::ReceiveCard() {
  const Card* card = CanReceiveCard() ? TakeCardOfPlayerA() : nullptr;
  if (!card) return;
  _arrivingCards |= card;
  auto receive = [this, card](const CardControllers& views) {
    // The card moves from the set to the hand in one go, so the sum in CanReceiveCard() is the
    // same before and after landing.
    _arrivingCards -= card;
    _cardSelector->Hand()->AddCard(card);
    _cardSelector->UpdateWithCardControllerProvider(HandDisplay::ProviderOf(views));
  };
  _animationManager->QueueAnimation(_cardAnimationsController->MakeCardGivingFromPlayerControllerToLocalPlayerAnimation(
      *_playerControllerA, card, Guarded(receive)));
}

void HandAnimationTest::PassCard() {
  bool isRoom = HandOf(*_playerControllerB).Count() + _passedCards.Count() < Hand::kMaxHandSize;
  const Card* card = isRoom ? TakeCardOfPlayerA() : nullptr;
  if (!card) return;
  _passedCards |= card;
  // Holds the player and not the seat: the card reaches whoever sat there when it set off, even if
  // the seat has been given to another since.
  auto receive = [this, card, player = _playerControllerB->PlayerGameData().player] {
    _passedCards -= card;
    player->Hand().AddCard(card);
  };
  _animationManager->QueueAnimation(
      _cardAnimationsController->MakeCardGivingFromPlayerControllerToPlayerControllerAnimation(
          *_playerControllerA, *_playerControllerB, card, Guarded(receive)));
}

void HandAnimationTest::OnOpponentPlays() {
  auto& hand = HandOf(*_playerControllerA);
  auto combinations = hand.AllCombinations();
  if (combinations.empty()) return;
  // A copy of the first combination found, with no choice by strength. It leaves the hand before
  // the flight, so the next play starts from the cards that remain.
  auto played = combinations.front();
  hand.RemoveCards(played);
  // The table's hand is rebuilt from the views that arrive, so what lies there matches what flew.
  auto show = [this](const CardControllers& views) { ShowOnTable(CardsOf(views), HandDisplay::ProviderOf(views)); };
  _animationManager->QueueAnimation(
      _cardAnimationsController->MakePlayerControllerPlayHandAnimation(*_playerControllerA, played, Guarded(show)));
}

}  // namespace Tessivar
