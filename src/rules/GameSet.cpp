/*
 * Plays one set: it deals, lets the previous loser and winner exchange a card, then runs tricks
 * until the winner of one has no cards left. Two flags hold the state of the exchange, and
 * CurrentPlayer, NextPlayers and PrepareToPlay all read them in the same order: loser's gift,
 * winner's gift, trick. The set advances on events: a received card clears a flag, and a completed
 * trick starts the next one or ends the set. Most events are also passed to the listener with the
 * set added.
 */
#include "rules/GameSet.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/QlorLogger.h"
#include "rules/LogText.h"
#include "rules/Score.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr std::string_view kModuleName = "GameSet";
constexpr auto kSeats = static_cast<int32_t>(Player::kPlayerCount);

}  // namespace

void GameSet::Start(uint32_t index, std::span<Player* const> players, bool counterClockwise, ICroupier& croupier,
                    int32_t previousSetWinnerIndex, int32_t previousSetLoserIndex) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Start index:{}  counterClockwise:{}  previousSetWinnerIndex:{}  previousSetLoserIndex:{}",
                       index, TextOf(counterClockwise), previousSetWinnerIndex, previousSetLoserIndex);
  });
  _players = players;
  _index = index;
  _counterClockwise = counterClockwise;
  _previousSetWinnerIndex = previousSetWinnerIndex;
  _previousSetLoserIndex = previousSetLoserIndex;
  _gameTurnIndex = 0;
  // Both indices must be null for a set without an exchange; otherwise both are used as seats.
  bool isFirstSet = previousSetWinnerIndex == kNullPlayerIndex && previousSetLoserIndex == kNullPlayerIndex;
  _previousSetLoserMustGiveBestCard = !isFirstSet;
  _previousSetWinnerMustGiveCard = !isFirstSet;
  // The deal has to come first, since FirstPlayerIndex looks for kM1 in the new hands.
  croupier.DealCards(players, index);
  // From here on the players report their gifts to this set.
  for (Player* player : players) player->listener = this;
  // With an exchange to come, the first trick waits until both cards are received. The leader is
  // bound to kM1 only in the set with index 0.
  if (isFirstSet) StartGameTurn(FirstPlayerIndex(players), index == 0);
  if (_listener) _listener->GameSetDidStart(this, _gameTurn, CurrentPlayer());
}

void GameSet::PrepareToPlay() {
  QlorLogger::Debug(kModuleName, "PrepareToPlay");
  if (_previousSetLoserMustGiveBestCard) {
    // CurrentPlayer follows the same flags, so here it is the previous loser, and in the next
    // branch the previous winner.
    CurrentPlayer()->PrepareToGiveCard(_players[_previousSetWinnerIndex], true);
  } else if (_previousSetWinnerMustGiveCard) {
    CurrentPlayer()->PrepareToGiveCard(_players[_previousSetLoserIndex], false);
  } else {
    _gameTurn->PrepareToPlay();
  }
}

Player* GameSet::CurrentPlayer() const {
  if (_players.empty()) return nullptr;
  if (_previousSetLoserMustGiveBestCard) return _players[_previousSetLoserIndex];
  if (_previousSetWinnerMustGiveCard) return _players[_previousSetWinnerIndex];
  return _gameTurn ? _gameTurn->CurrentPlayer() : nullptr;
}

std::vector<Player*> GameSet::NextPlayers() const {
  if (_gameTurn) return _gameTurn->NextPlayers();
  std::vector<Player*> next;
  if (_previousSetLoserMustGiveBestCard) next.push_back(_players[_previousSetLoserIndex]);
  // The winner is added whether or not the loser has already given, because he gives the second
  // card and then leads the first trick.
  next.push_back(_players[_previousSetWinnerIndex]);
  auto players = RulesEngine::GameTurn::NextPlayers(_players, _previousSetWinnerIndex, _counterClockwise);
  next.insert(next.end(), players.begin(), players.end());
  return next;
}

Deck GameSet::GetPlayedCards() const {
  CardSet cards = _previousTurnsDiscardedCards.Set();
  // The running trick's hands are not yet among the discarded cards, so they are joined in here.
  if (_gameTurn) {
    for (const Hand& hand : _gameTurn->PlayedHands()) cards |= hand.Set();
  }
  Deck played;
  played.AddCards(cards);
  return played;
}

// Gives the seat that holds kM1, or kNullPlayerIndex when no hand has it.
int32_t GameSet::FirstPlayerIndex(std::span<Player* const> players) {
  auto first = std::find_if(players.begin(), players.end(),
                            [](const Player* player) { return player->Hand().Set().Contains(kM1); });
  return first == players.end() ? kNullPlayerIndex : static_cast<int32_t>(first - players.begin());
}

void GameSet::StartGameTurn(int32_t leaderIndex, bool mustPlayM1) {
  // The trick is made current before it starts, so whoever handles its first events already finds
  // it through the set. Earlier tricks stay in _gameTurns.
  _gameTurn = _gameTurns.emplace_back(std::make_unique<RulesEngine::GameTurn>(this)).get();
  _gameTurn->Start(_gameTurnIndex++, _players, _counterClockwise, leaderIndex, mustPlayM1);
}

// Plays and passes reach the set through the trick, in the overloads below that take a GameTurn.
// These forms, without one, are rejected.
void GameSet::PlayerIsExpectedToPlay(Player*, const PlayExpectation&) {
  throw std::logic_error("GameSet.PlayerIsExpectedToPlay is not implemented");
}

void GameSet::PlayerDidPlay(Player*, const Hand&, bool) {
  throw std::logic_error("GameSet.PlayerDidPlay is not implemented");
}

void GameSet::PlayerDidPass(Player*) { throw std::logic_error("GameSet.PlayerDidPass is not implemented"); }

void GameSet::PlayerIsExpectedToGiveCard(Player* player, Player* recipient, bool giveBestCard) {
  QlorLogger::Trace(kModuleName, [&] { return "IPlayerListener." + GiftText(player, recipient, giveBestCard); });
  if (_listener) _listener->PlayerIsExpectedToGiveCard(this, player, recipient, giveBestCard);
}

// Giving is only reported and logged; the exchange moves on when the card is received.
void GameSet::PlayerDidGiveCard(Player* player, const Card* card, Player* recipient) {
  QlorLogger::Trace(kModuleName, [&] { return "IPlayerListener." + GivenText(player, card, recipient); });
  if (_listener) _listener->PlayerDidGiveCard(this, player, card, recipient);
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("_UpdateWithCardGiven player:{}  card:{}", player->Name(), card->ToString());
  });
}

void GameSet::PlayerDidReceiveCard(Player* player, const Card* card) {
  QlorLogger::Trace(kModuleName, [&] { return "IPlayerListener." + ReceivedText(player, card); });
  if (_listener) _listener->PlayerDidReceiveCard(this, player, card);
  // The listener hears of the card first, while CurrentPlayer is still the one who gave it.
  UpdateWithCardReceived(player, card);
}

void GameSet::UpdateWithCardReceived(Player* player, const Card* card) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("_UpdateWithCardReceived player:{}  card:{}", player->Name(), card->ToString());
  });
  // Each received card clears one flag. The first ends the loser's gift and makes the winner the
  // current player; the second ends the winner's gift and starts the first trick, which he leads.
  if (_previousSetLoserMustGiveBestCard) {
    _previousSetLoserMustGiveBestCard = false;
  } else if (_previousSetWinnerMustGiveCard) {
    _previousSetWinnerMustGiveCard = false;
    StartGameTurn(_previousSetWinnerIndex, false);
  }
  if (_listener) _listener->GameSetDidProgress(this, _gameTurn, CurrentPlayer());
}

void GameSet::PlayerIsExpectedToPlay(RulesEngine::GameTurn* gameTurn, Player* player,
                                     const PlayExpectation& expectation) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameTurnListener." + TextOf(player, expectation); });
  if (_listener) _listener->PlayerIsExpectedToPlay(this, gameTurn, player, expectation);
}

void GameSet::PlayerDidPlay(RulesEngine::GameTurn* gameTurn, Player* player, const Hand& playedHand, bool noMoreCards) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameTurnListener." + TextOf(player, playedHand, noMoreCards); });
  if (_listener) _listener->PlayerDidPlay(this, gameTurn, player, playedHand, noMoreCards);
}

void GameSet::PlayerDidPass(RulesEngine::GameTurn* gameTurn, Player* player) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameTurnListener.<PlayerDidPass> player:" + player->Name(); });
  if (_listener) _listener->PlayerDidPass(this, gameTurn, player);
}

void GameSet::GameTurnDidStart(RulesEngine::GameTurn* gameTurn, Player* nextPlayer) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameTurnListener." + NextPlayerText("GameTurnDidStart", nextPlayer); });
  if (_listener) _listener->GameTurnDidStart(this, gameTurn, nextPlayer);
}

void GameSet::GameTurnDidProgress(RulesEngine::GameTurn* gameTurn, Player* nextPlayer) {
  QlorLogger::Trace(kModuleName,
                    [&] { return "IGameTurnListener." + NextPlayerText("GameTurnDidProgress", nextPlayer); });
  if (_listener) _listener->GameTurnDidProgress(this, gameTurn, nextPlayer);
}

void GameSet::GameTurnDidComplete(RulesEngine::GameTurn* gameTurn, Player* winner, int32_t winnerIndex) {
  QlorLogger::Trace(kModuleName, [&] {
    return fmt::format("IGameTurnListener.<GameTurnDidComplete> winner:{}  winnerIndex:{}", winner->Name(),
                       winnerIndex);
  });
  if (_listener) _listener->GameTurnDidComplete(this, gameTurn, winner, winnerIndex);
  // Comes after the listener's call, as it may replace the current trick with a new one.
  UpdateWithCompletedGameTurn(winner, winnerIndex);
}

void GameSet::UpdateWithCompletedGameTurn(Player* winner, int32_t winnerIndex) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("_UpdateWithCompletedGameTurn winner:{}  winnerIndex:{}", winner->Name(), winnerIndex);
  });
  // The last trick is not moved to the discarded cards, but it remains the current one, so
  // GetPlayedCards still counts it.
  if (_players[winnerIndex]->Hand().Empty()) return Complete(winnerIndex);
  // Has to precede StartGameTurn: once _gameTurn points to the new trick, GetPlayedCards would
  // miss these hands.
  for (const Hand& hand : _gameTurn->PlayedHands()) _previousTurnsDiscardedCards.AddCards(hand);
  StartGameTurn(winnerIndex, false);
  if (_listener) _listener->GameSetDidProgress(this, _gameTurn, CurrentPlayer());
}

void GameSet::Complete(int32_t winnerIndex) {
  std::vector<int32_t> playersCardsCount;
  for (Player* player : _players) {
    auto count = static_cast<int32_t>(player->Hand().Count());
    playersCardsCount.push_back(count);
    // Points are added for all players before the loser is chosen, so a tie on cards is settled by
    // scores that include this set.
    player->UpdateWithAddedPoints(Score::ComputeGameSetScore(count));
  }
  int32_t loserIndex = GetLoserIndex(winnerIndex);
  if (_listener) {
    _listener->GameSetDidComplete(this, playersCardsCount, _players[winnerIndex], winnerIndex, _players[loserIndex],
                                  loserIndex);
  }
}

// Who holds the most cards; of these, who has the highest score; of these, the first seat after the winner's.
int32_t GameSet::GetLoserIndex(int32_t winnerIndex) const {
  auto isWorse = [](const Player* a, const Player* b) {
    if (a->Hand().Count() != b->Hand().Count()) return a->Hand().Count() > b->Hand().Count();
    return a->Score() > b->Score();
  };
  // With four seats and winner 3, the search begins at seat 0 and goes on to 1 and 2. If seats 0
  // and 1 hold 5 cards each and seat 2 holds 3, the higher score of the first two decides; if
  // those are equal too, seat 0 stays, because isWorse is strict.
  int32_t loserIndex = (winnerIndex + 1) % kSeats;
  // Step 1 is the starting candidate and step kSeats would be the winner again, so neither is
  // visited.
  for (int32_t steps = 2; steps < kSeats; ++steps) {
    int32_t seat = (winnerIndex + steps) % kSeats;
    if (isWorse(_players[seat], _players[loserIndex])) loserIndex = seat;
  }
  return loserIndex;
}

}  // namespace Tessivar::RulesEngine
