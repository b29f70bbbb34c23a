#include "progression/achievements/PlayingAchievements.h"

namespace Tessivar {

using RulesEngine::Card;
using RulesEngine::CardList;
using RulesEngine::Hand;

GiveBackCard::GiveBackCard(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&GiveBackCard::OnGameSetDidComplete);
  SubscribeToGames(&GiveBackCard::OnPlayerDidGiveCard);
  SubscribeToGames(&GiveBackCard::OnGameTurnDidStart);
}

void GiveBackCard::OnGameSetDidComplete(const GameSetDidCompleteNotification& event) {
  _exchange = {event.WinnerIndex(), event.LoserIndex(), {}};
}

// The loser gives first.
void GiveBackCard::OnPlayerDidGiveCard(const PlayerDidGiveCardNotification& event) {
  auto* game = event.Context().GameController();
  if (!_exchange || game->SeatOfPlayer(event.Context().LocalHumanPlayer()) != _exchange->winner) return;
  int32_t recipient = game->SeatOfPlayer(event.Recipient());
  if (recipient == _exchange->winner) _exchange->bestCard = event.Card()->identifier;
  if (recipient == _exchange->loser && event.Card()->identifier == _exchange->bestCard) Unlock();
}

// The cards have been exchanged.
void GiveBackCard::OnGameTurnDidStart(const GameTurnDidStartNotification&) { _exchange.reset(); }

PlayPhoenixFullHouse::PlayPhoenixFullHouse(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&PlayPhoenixFullHouse::OnPlayerDidPlay);
}

void PlayPhoenixFullHouse::OnPlayerDidPlay(const PlayerDidPlayNotification& event) {
  if (event.PlayedHand().CombinationType() != Hand::Combination::FullHouse) return;
  CardList three, pair;
  event.PlayedHand().SplitFull(three, pair);
  if (IsLocalHuman(event, event.Player()) && pair.front()->value == Card::ValuePhoenix) Unlock();
}

PlayCombination::PlayCombination(Identity identity, Hand::Combination combinationTarget)
    : PlayedAchievement(std::move(identity)), _combinationTarget(combinationTarget) {
  SubscribeToGames(&PlayCombination::OnPlayerDidPlay);
}

void PlayCombination::OnPlayerDidPlay(const PlayerDidPlayNotification& event) {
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
  bool areEnough = hands.size() > _beatenCount;
  if (areEnough && std::all_of(hands.end() - _beatenCount - 1, hands.end(), [](auto& hand) {
        return RulesEngine::CombinationMethods::IsABrakk(hand.CombinationType());
      })) {
    Unlock();
  }
}

}  // namespace Tessivar
