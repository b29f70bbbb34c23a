// How the moves of a game are shown.
#include <array>

#include "engine/scene/World.h"
#include "foundation/Text.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

using Engine::Ref;
using Engine::Vec3;
using RulesEngine::Hand;
using Timing = LambdaAnimation::TimingFunction;

namespace {

// Turns what the rules report into sounds, pauses and flights of cards, and appends them to the
// queue of _animationManager, so that moves are seen in the order they were made. A played hand or
// a given card starts from the views in _cardSelector when the local player owned it and they were
// shown, and from a seat's PlayerController otherwise. On arrival a played hand becomes that of
// _handDisplay. Messages about gifts appear at once, but go through the queue. A deal hides hands
// and actions first and gives them back in FinishDeal.
const char* SoundOf(Hand::Combination combination) {
  switch (combination) {
    case Hand::Combination::Pair:
      return "sliding-many-cards";
    case Hand::Combination::ThreeOfAKind:
      return "sliding-several-cards";
    case Hand::Combination::Straight:
      return "hand-level-1";
    case Hand::Combination::Flush:
      return "hand-level-2";
    case Hand::Combination::FullHouse:
      return "hand-level-3";
    case Hand::Combination::StraightFlush:
      return "hand-level-4";
    case Hand::Combination::Tessivar:
      return "hand-level-5";
    case Hand::Combination::BrakkOfFive:
      return "hand-level-6";
    case Hand::Combination::BrakkOfSix:
      return "hand-level-7";
    case Hand::Combination::BrakkOfSeven:
      return "hand-level-8";
    // Covers Single, which OnPlayerDidGiveCard asks for too, and whatever combination has no case
    // above.
    default:
      return "sliding-one-card";
  }
}

// The step keeps the pointer and not the characters, so the sound's name must outlive the
// animation, as a string literal does.
std::shared_ptr<LambdaAnimation> Sound(const char* name, const char* sound) {
  return LambdaAnimation::Step(name, [sound] { TessivarApplicationDelegate::PlaySound(sound); });
}

}  // namespace

// Goes before the moves of others, so that they don't follow each other without a break. The local
// player's own moves skip it.
void GameScreen::AddDelayAnimation() {
  _animationManager->QueueAnimation(
      LambdaAnimation::Pause("Delay", TessivarApplicationDelegate::FastAnimation() ? 0.6f : 0.75f));
}

// --- Playing

void GameScreen::OnPlayerDidPlay(const PlayerDidPlayNotification& notification) {
  if (IsLocal(notification.Player())) return AnimateLocalPlayerPlayHand(notification.PlayedHand());
  AddDelayAnimation();
  AnimatePlayerControllerPlayHand(PlayerControllerForPlayer(notification.Player()), notification.PlayedHand());
}

// Other cards may leave with them: those of the game, or of the set, that was shown before.
bool GameScreen::TakeLocalCards(RulesEngine::CardSet cards,
                                const std::function<void(const HandDisplay::CardControllers&)>& use) {
  // The handler runs inside Refresh, while the views are leaving, and that is the only moment to
  // get hold of them. It works on its own copy of the list. True means that every card asked for
  // had a view: if two are played and three views leave, one of them old, two remain and are used;
  // if only one of the two was shown, use is not called and the caller must animate in another
  // way.
  bool areTaken = false;
  auto subscription = _cardSelector->HandDisplayWillRemoveCardControllers.Subscribe(
      this, [&](HandDisplay::CardControllers cardControllers) {
        std::erase_if(cardControllers, [&](auto* view) { return !cards.Contains(view->Card()); });
        areTaken = cardControllers.size() == cards.Count();
        if (areTaken) use(cardControllers);
      });
  _cardSelector->Refresh();
  // The handler refers to locals of this call, so it must not stay subscribed after it.
  subscription.End();
  return areTaken;
}

void GameScreen::AnimateLocalPlayerPlayHand(const Hand& playedHand) {
  auto fly = [&](const HandDisplay::CardControllers& cardControllers) {
    // This runs when the flight delivers the cards, long after the notification is gone, so it
    // holds the hand and the provider of the views by value. The outer lambda can use references,
    // as TakeLocalCards calls it before returning.
    auto show = [this, playedHand, views = HandDisplay::ProviderOf(cardControllers)] {
      ShowOnTable(playedHand, views);
    };
    auto flight = _cardAnimationsController->MakeLocalPlayerPlayHandAnimation(cardControllers, show);
    AnimatePlayHand("Local Player Play Hand", playedHand.CombinationType(), std::move(flight));
  };
  // A game may be opened on the user's own last move: then his hand never showed these cards.
  if (TakeLocalCards(playedHand.Set(), fly)) return;
  // Without views to take, the cards start from the local player's seat, as those of others do.
  AnimatePlayerControllerPlayHand(PlayerControllerForPlayer(_localHumanPlayer.Get()), playedHand);
}

void GameScreen::AnimatePlayerControllerPlayHand(PlayerController& playerController, const Hand& hand) {
  // The flight makes the views itself here and passes them on, whereas a local hand brings its
  // own.
  auto show = [this, hand](const HandDisplay::CardControllers& views) {
    ShowOnTable(hand, HandDisplay::ProviderOf(views));
  };
  auto flight = _cardAnimationsController->MakePlayerControllerPlayHandAnimation(playerController, hand, show);
  AnimatePlayHand("Player Controller Play Hand", hand.CombinationType(), std::move(flight));
}

void GameScreen::AnimatePlayHand(const char* name, Hand::Combination combination, Animation flight) {
  // A group, so that the old hand leaves the table while the new one flies in, with the sound. The
  // next thing in the queue waits for all three.
  auto group = std::make_shared<AnimationGroup>(name);
  group->AddAnimation(Sound("Play Hand Sound", SoundOf(combination)));
  group->AddAnimation(_cardAnimationsController->MakeHandDisappearAnimation(*_handDisplay));
  group->AddAnimation(std::move(flight));
  _animationManager->QueueAnimation(std::move(group));
}

// The cards that have arrived become those of the table.
void GameScreen::ShowOnTable(const Hand& hand, const HandDisplay::CardControllerProvider& views) {
  // The hand comes first, as the update then matches the views with its cards. The display gets a
  // copy of its own, since the caller's hand lives only as long as the animation.
  _handDisplay->SetHand(std::make_shared<Hand>(hand));
  _handDisplay->UpdateWithCardControllerProvider(views);
}

void GameScreen::OnPlayerDidPass(const PlayerDidPassNotification& notification) {
  bool isLocal = IsLocal(notification.Player());
  if (!isLocal) AddDelayAnimation();
  _animationManager->QueueAnimation(Sound("Play Pass Sound", "knock-knock-wood"));
  // Three cases: the local player gets the knock and a pause of 0.5; another player at normal
  // speed gets the delay of 0.75, the knock, AnimatePass and a pause of only 0.1; with fast
  // animation it is 0.6, the knock and 0.5.
  bool showsPopup = !isLocal && !TessivarApplicationDelegate::FastAnimation();
  if (showsPopup) AnimatePass(PlayerControllerForPlayer(notification.Player()));
  _animationManager->QueueAnimation(LambdaAnimation::Pause("Pass pause", showsPopup ? 0.1f : 0.5f));
}

// --- Exchanging cards

// Says who gives what, and why. It stays until the card has left, or arrived.
void GameScreen::OnPlayerIsExpectedToGiveCard(const PlayerIsExpectedToGiveCardNotification& notification) {
  ShowGift(notification.Context().CurrentPlayer(), notification.Recipient(), notification.GiveBestCard());
}

// Again for whoever has got the device to choose the card.
void GameScreen::OnMustGiveCard(const MustGiveCardNotification& notification) {
  // Passing false selects the words for a card of the giver's choice.
  ShowGift(notification.Context().CurrentPlayer(), notification.Recipient(), false);
}

// Shown at once and not queued. Neither player may be null. When there are no words for this
// reader, a message already on display stays.
void GameScreen::ShowGift(const Player* giver, const Player* recipient, bool isBest) {
  if (auto words = GiftWords(*giver, *recipient, isBest)) _localPlayerMessageController->DisplayMessage(words);
}

// As the one reads it who holds the device; none when neither of the two sits at it.
LocalPlayerMessageController::Words GameScreen::GiftWords(const Player& giver, const Player& recipient,
                                                          bool isBest) const {
  // Gives back a function that makes the text when it is called, with the keys and names captured
  // by value. The first key is for the best card, the second for one that is chosen.
  auto words = [isBest](const char* best, const char* choice, auto... names) {
    return [=] { return Text(isBest ? best : choice, names...); };
  };
  // The local player reads if there is one, otherwise whoever last confirmed that he holds the
  // device. Players are compared by address, not by name.
  auto& reader = _localHumanPlayer ? _localHumanPlayer : _deviceHolder;
  if (reader == &giver) return words("Gift.YourBestCard.Format", "Gift.YourChoice.Format", recipient.Name());
  if (reader == &recipient) return words("Gift.BestCardForYou.Format", "Gift.CardForYou.Format", giver.Name());
  // Reached when the reader is neither of the two. In pass-and-play, if A holds the device and B
  // gives to C, both are named, unless B and C are both bots. In other modes nothing is said.
  bool areBots = _gameController->IsBot(&giver) && _gameController->IsBot(&recipient);
  if (_gameController->GameMode() != GameMode::PassAndPlay || areBots) return {};
  return words("Gift.BestCard.Format", "Gift.Card.Format", giver.Name(), recipient.Name());
}

// A game that is rebuilt has said all this before it came here.
void GameScreen::ShowExpectedGift() {
  auto* giver = _gameController->CurrentPlayer();
  // Without a current player there is nothing that must be played, and the message is dismissed
  // like that of any game where no gift is due. Otherwise words of the game shown before could
  // remain.
  auto mustPlay = giver ? giver->MustPlay() : std::nullopt;
  using RulesEngine::PlayType;
  bool isBest = mustPlay == PlayType::GiveBestCard;
  if (isBest || mustPlay == PlayType::GiveCard) {
    ShowGift(giver, _gameController->Recipient(), isBest);
  } else {
    _localPlayerMessageController->Dismiss();
  }
}

void GameScreen::DismissMessage() {
  // Queued, so that the message stays until the animations added before it are over.
  auto dismiss = Guarded([this] { _localPlayerMessageController->Dismiss(); });
  _animationManager->QueueAnimation(LambdaAnimation::Step("Dismiss message", dismiss));
}

// The card takes one of three ways: from the views of the local hand to a seat, from seat to seat,
// or from a seat to the local player. The first two dismiss the message here; the third leaves
// that to OnPlayerDidReceiveCard, as the card has yet to join the hand.
void GameScreen::OnPlayerDidGiveCard(const PlayerDidGiveCardNotification& notification) {
  bool isGiver = IsLocal(notification.Player());
  if (!isGiver) AddDelayAnimation();
  _animationManager->QueueAnimation(Sound("Play Hand Sound", SoundOf(Hand::Combination::Single)));

  auto& giver = PlayerControllerForPlayer(notification.Player());
  auto& recipient = PlayerControllerForPlayer(notification.Recipient());
  auto give = [&](const HandDisplay::CardControllers& cardControllers) {
    // There is exactly one view: TakeLocalCards calls this only when the count matches the set,
    // which holds a single card.
    _animationManager->QueueAnimation(
        _cardAnimationsController->MakeCardGivingFromLocalPlayerToPlayerControllerAnimation(*cardControllers.front(),
                                                                                            recipient, nullptr));
  };
  if (isGiver && TakeLocalCards(RulesEngine::CardSet(notification.Card()), give)) return DismissMessage();
  // Also the way of a local giver whose hand never showed the card.
  if (!IsLocal(notification.Recipient())) {
    _animationManager->QueueAnimation(
        _cardAnimationsController->MakeCardGivingFromPlayerControllerToPlayerControllerAnimation(
            giver, recipient, notification.Card(), nullptr));
    return DismissMessage();
  }
  // The card waits in the air until it belongs to the local hand.
  auto receive = [this](const HandDisplay::CardControllers& views) {
    // The views move under the animations' owner, and the hand's next update is told to use them,
    // so that the card seen in flight is the one that joins the hand.
    for (auto* view : views) view->Owner().SetParent(&_cardAnimationsController->Owner());
    _cardSelector->SetCardControllerProviderForNextUpdate(HandDisplay::ProviderOf(views));
  };
  _animationManager->QueueAnimation(_cardAnimationsController->MakeCardGivingFromPlayerControllerToLocalPlayerAnimation(
      giver, notification.Card(), receive));
}

void GameScreen::OnPlayerDidReceiveCard(const PlayerDidReceiveCardNotification& notification) {
  // For other recipients the message was dismissed when the card was given.
  if (!IsLocal(notification.Player())) return;
  _animationManager->QueueAnimation(LambdaAnimation::Pause("Give Card Hand - Move cards to HandDisplay",
                                                           _cardAnimationsController->MovingCardAnimationDuration()));
  DismissMessage();
}

void GameScreen::OnGameTurnDidComplete(const GameTurnDidCompleteNotification& notification) {
  TessivarApplicationDelegate::PlaySound("rope-sliding");
  ClearTrick();
  // A negative index becomes a huge one by the cast, which at() rejects instead of reading outside
  // the list.
  auto winner = static_cast<size_t>(notification.WinnerIndex());
  _endOfTurnPopup->Display(*_animationManager, _gameController->PlayerGameDatas().at(winner));
}

// The rules have done with the cards; they are seen until the rope has come.
void GameScreen::ClearTrick() {
  // Played at once instead of queued, because the views are being removed during this very call.
  auto leave = [this](const HandDisplay::CardControllers& cardControllers) {
    _animationManager->PlayAnimation(_cardAnimationsController->MakeCardsFadeAnimation(cardControllers));
  };
  // Subscribed for this one refresh only, so that cards which leave the table in other ways don't
  // get this fade.
  auto subscription = _handDisplay->HandDisplayWillRemoveCardControllers.Subscribe(this, leave);
  _handDisplay->SetHand(nullptr);
  _handDisplay->Refresh();
  subscription.End();
}

// --- Dealing

void GameScreen::OnGameSetDidStart(const GameSetDidStartNotification&) {
  UpdatePlayerControllers();
  AnimateCardsDealing();
}

// Half the cards are enough to show that all are dealt.
void GameScreen::AnimateCardsDealing() {
  constexpr size_t kCards = 32;
  bool isFast = TessivarApplicationDelegate::FastAnimation();
  // The duration covers both the spread of the departures and one flight: normally 1 + 1, fast 0.5
  // + 0.5. The last card leaves at about 0.95 of the spread, so it lands just before the end.
  float duration = isFast ? 1 : 2, flight = isFast ? 0.5f : 1;
  ShowHands(false);

  // Cards of an earlier deal that never got to FinishDeal would otherwise lie in the deck.
  _tableDeckContainer->DestroyChildren();
  std::array<Engine::Object*, kCards> cards;
  for (auto*& card : cards) {
    card = &_cardFlipTemplate.Instantiate(_tableDeckContainer.Get());
    auto& rect = card->Transform();
    // Makes each card as high as the deck's container, keeping its proportions: 300 for the
    // container and 200 for the card give 1.5.
    rect.SetLocalScale(Vec3(_tableDeckContainer->Transform().Size().y / rect.Size().y));
  }

  auto deal = std::make_shared<AnimationQueue>("Deal Cards");
  deal->AddAnimation(LambdaAnimation::Pause("Pause", 1));
  auto showDeck = Guarded([this] { _tableDeckContainer->SetActive(true); });
  deal->AddAnimation(
      std::make_shared<AnimatorAnimation>("Display Deck", Owner(), _displayTableDeckAnimationClip, showDeck));
  auto all = std::make_shared<AnimationGroup>("Deal Cards");
  for (size_t i = 0; i < kCards; ++i) {
    // The card made last leaves first: i = 0 takes cards[31].
    all->AddAnimation(MakeDealtCard(*cards[kCards - 1 - i], i, duration - flight, flight));
  }
  deal->AddAnimation(std::move(all));
  deal->AddAnimation(LambdaAnimation::Step("Pause", Guarded(&GameScreen::FinishDeal), duration));
  _animationManager->QueueAnimation(std::move(deal));
}

GameScreen::Animation GameScreen::MakeDealtCard(Engine::Object& card, size_t index, float spread, float flight) {
  auto queue = std::make_shared<AnimationQueue>("Deal Card");
  auto place = static_cast<float>(index);
  // With a spread of 1, card 0 leaves at 0, card 16 at 0.255 and card 31 at about 0.95. The gaps
  // between departures grow with the index, from about 0.001 to 0.06.
  float delay = spread / 3200 * place * (place * 100 * 0.03125f + 1);  // slow at first, then faster
  auto sound = [index](AnimationBase&, bool) {
    // Cards 0, 6, 12, 18, 24 and 30 are heard; a sound for each of the 32 would run together.
    if (index % 6 == 0) TessivarApplicationDelegate::PlaySound("sliding-one-card");
  };
  queue->AddAnimation(std::make_shared<LambdaAnimation>("Delay", delay, nullptr, nullptr, sound, Timing::Linear));

  // Card and seat may be destroyed while the animation still waits or runs, so both are held as
  // references that the move checks at each step.
  Ref<Engine::Object> flying = &card;
  // Goes round the table, beginning with the local player's seat, which is the first in
  // _playerControllers.
  Ref<Engine::Object> target = &_playerControllers[index % RulesEngine::Player::kPlayerCount]->CardControllerOrigin();
  Vec3 start = card.Transform().Position();
  auto move = [flying, target, start](LambdaAnimation&, float progress) {
    if (!flying || !target) return;
    // The start is fixed when the animation is made, but the target is read at each step, so a
    // seat that moves is still hit. The scale falls from 1 to 0.1, and is 0.55 halfway.
    flying->Transform().SetPosition(glm::mix(start, target->Transform().Position(), progress));
    flying->Transform().SetLocalScale(Vec3(1 - 0.9f * progress));
  };
  queue->AddAnimation(std::make_shared<LambdaAnimation>("Move Card", flight, move, Timing::Linear));
  return queue;
}

void GameScreen::FinishDeal() {
  // The dealt cards are only for show. They go before the hands return, so that the two are not
  // seen together.
  _tableDeckContainer->DestroyChildren();
  _tableDeckContainer->SetActive(false);
  ShowHands(true);
  _cardSelector->Refresh();  // nothing is seen of the cards before
}

// Each call with false needs a later one with true, or the local player is left without his cards
// and his actions.
void GameScreen::ShowHands(bool areShown) {
  for (auto& seat : _playerControllers) seat->SetDisplayCardsCount(areShown);
  _cardSelector->Owner().SetActive(areShown);
  _localGameActionsController->Owner().SetActive(areShown);
}

}  // namespace Tessivar
