/*
 * Judges single moves by the person at this device: a card given or a hand played. Each
 * constructor subscribes one handler through SubscribeToGames, which has already dropped games in
 * other modes when the handler runs. Most handlers need just the event. GiveBackCard rebuilds the
 * exchange from the game's replay, and BetterTsvr looks back over the current trick, so neither
 * keeps state between events.
 */
#include "progression/achievements/PlayingAchievements.h"

namespace Tessivar {

using RulesEngine::Card;
using RulesEngine::CardList;
using RulesEngine::Hand;
using RulesEngine::Player;

namespace {

// The cards given since the last set, told the moves of a whole game. The loser gives first.
struct LastExchange : IPlayerToEngine {
  // In the order of giving: the loser's card in front, the winner's at the back. A pass or a hand
  // empties it, so gifts of earlier sets do not add up.
  std::vector<const Card*> cards;

  void Pass(Player*) override { cards.clear(); }
  void PlayHand(Player*, const Hand&) override { cards.clear(); }
  void GiveCard(Player*, const Card* card, Player*) override { cards.push_back(card); }
};

}  // namespace

GiveBackCard::GiveBackCard(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&GiveBackCard::OnPlayerDidGiveCard);
}

// The game's record knows what he got before he came back to the game.
void GiveBackCard::OnPlayerDidGiveCard(const PlayerDidGiveCardNotification& event) {
  if (!IsLocalHuman(event, event.Player())) return;
  LastExchange exchange;
  auto& context = event.Context();
  // Runs the whole game so far through the recorder. The gift just announced must already be in
  // the replay, or the list would end one card short.
  for (auto& action : context.GameController()->Replay().GenerateReplayActions()) action(&exchange, context.Game());
  // The size matters: after the loser's gift alone, front and back are the same entry and would
  // match. With two entries, equal pointers mean that the same card went back.
  if (exchange.cards.size() == 2 && exchange.cards.front() == exchange.cards.back()) Unlock();
}

PlayPhoenixFullHouse::PlayPhoenixFullHouse(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&PlayPhoenixFullHouse::OnPlayerDidPlay);
}

void PlayPhoenixFullHouse::OnPlayerDidPlay(const PlayerDidPlayNotification& event) {
  // Comes first, as SplitFull is meant for a full house and fills both lists from it.
  if (event.PlayedHand().CombinationType() != Hand::Combination::FullHouse) return;
  CardList three, pair;
  event.PlayedHand().SplitFull(three, pair);
  // The Phoenix has to lead the pair. A full house that has it among the three does not count.
  if (IsLocalHuman(event, event.Player()) && pair.front()->value == Card::ValuePhoenix) Unlock();
}

PlayCombination::PlayCombination(Identity identity, Hand::Combination combinationTarget)
    : PlayedAchievement(std::move(identity)), _combinationTarget(combinationTarget) {
  SubscribeToGames(&PlayCombination::OnPlayerDidPlay);
}

void PlayCombination::OnPlayerDidPlay(const PlayerDidPlayNotification& event) {
  // Compared for equality, so a Brakk of six does not also earn the achievement for five.
  bool isTarget = event.PlayedHand().CombinationType() == _combinationTarget;
  if (isTarget && IsLocalHuman(event, event.Player())) Unlock();
}

BetterTsvr::BetterTsvr(Identity identity, uint32_t beatenCount)
    : PlayedAchievement(std::move(identity)), _beatenCount(beatenCount) {
  SubscribeToGames(&BetterTsvr::OnPlayerDidPlay);
}

// The trick knows what was played in it, this hand included.
void BetterTsvr::OnPlayerDidPlay(const PlayerDidPlayNotification& event) {
  if (!IsLocalHuman(event, event.Player())) return;
  auto& hands = event.Context().GameTurn()->PlayedHands();
  // One more than the beaten ones, for the hand just played. This also keeps the iterator below
  // from starting before the first hand.
  bool areEnough = hands.size() > _beatenCount;
  // With _beatenCount 2 the last three hands must all be Brakks: the two beaten and the one on
  // top. A trick of single, Brakk, Brakk has three hands but fails on the single.
  if (areEnough && std::all_of(hands.end() - _beatenCount - 1, hands.end(), [](auto& hand) {
        return RulesEngine::CombinationMethods::IsABrakk(hand.CombinationType());
      })) {
    Unlock();
  }
}

}  // namespace Tessivar
