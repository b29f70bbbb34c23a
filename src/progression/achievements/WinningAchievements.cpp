/*
 * Judges the end of a game or of a set for the person at this device. Each constructor subscribes
 * one handler, which first or last checks through IsLocalHuman that he is the one concerned, then
 * compares scores, hands or the replay with its condition. Scores are penalties, so low ones are
 * good. The handlers keep nothing between events: what they need from earlier moves comes from the
 * game or its replay.
 */
#include "progression/achievements/WinningAchievements.h"

#include <set>

namespace Tessivar {

using RulesEngine::Card;
using RulesEngine::Hand;
using RulesEngine::Player;

namespace {

// Who played some, told the moves of a whole game.
struct SinglesOfLastSet : IPlayerToEngine {
  // Holds the players by address, so the replay must speak of the same Player objects as the game
  // does.
  std::set<const Player*> players;

  void Pass(Player*) override {}
  void PlayHand(Player* player, const Hand& hand) override {
    if (hand.CombinationType() == Hand::Combination::Single) players.insert(player);
  }
  // Both gifts come before the first hand of a set, so the second clear does no harm. After the
  // whole replay just the singles of the last set remain.
  void GiveCard(Player*, const Card*, Player*) override { players.clear(); }  // a set begins
};

}  // namespace

WinAGame::WinAGame(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&WinAGame::OnGameDidComplete);
}

void WinAGame::OnGameDidComplete(const GameDidCompleteNotification& event) {
  // IsLocalHuman is false for null, so a game without a winner unlocks nothing.
  if (IsLocalHuman(event, event.Context().Game()->Winner())) Unlock();
}

WinAGameWithLessThanXPts::WinAGameWithLessThanXPts(Identity identity, uint32_t points)
    : PlayedAchievement(std::move(identity)), _points(points) {
  SubscribeToGames(&WinAGameWithLessThanXPts::OnGameDidComplete);
}

void WinAGameWithLessThanXPts::OnGameDidComplete(const GameDidCompleteNotification& event) {
  auto* winner = event.Context().Game()->Winner();
  // The order protects Score from a null winner. The limit itself counts: a win with 10 points
  // satisfies the limits 50, 40, 30, 20 and 10 at once, but not 0.
  if (IsLocalHuman(event, winner) && winner->Score() <= _points) Unlock();
}

WinWithoutPlayingSingle::WinWithoutPlayingSingle(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&WinWithoutPlayingSingle::OnGameDidComplete);
}

// The game's record knows what was played before the application was opened again.
void WinWithoutPlayingSingle::OnGameDidComplete(const GameDidCompleteNotification& event) {
  auto* game = event.Context().Game();
  // Checked first, as it spares replaying the whole game when somebody else has won.
  if (!IsLocalHuman(event, game->Winner())) return;
  SinglesOfLastSet singles;
  for (auto& action : event.Context().GameController()->Replay().GenerateReplayActions()) action(&singles, game);
  // Other players' singles do not matter, nor do the winner's own from earlier sets.
  if (!singles.players.contains(game->Winner())) Unlock();
}

WinSetWhileOneOpponentHasXCard::WinSetWhileOneOpponentHasXCard(Identity identity, uint32_t cardCountTarget)
    : PlayedAchievement(std::move(identity)), _cardCountTarget(cardCountTarget) {
  SubscribeToGames(&WinSetWhileOneOpponentHasXCard::OnGameSetDidComplete);
}

void WinSetWhileOneOpponentHasXCard::OnGameSetDidComplete(const GameSetDidCompleteNotification& event) {
  if (!IsLocalHuman(event, event.Winner())) return;
  auto& players = event.Context().Game()->Players();
  bool holdsTarget = std::any_of(players.begin(), players.end(), [&](Player* player) {
    // The winner is left out, so his own hand cannot meet the target. One other player with
    // exactly that many cards is enough.
    return player != event.Winner() && player->Hand().Count() == _cardCountTarget;
  });
  if (holdsTarget) Unlock();
}

FromLastToFirstPlace::FromLastToFirstPlace(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&FromLastToFirstPlace::OnGameSetDidComplete);
}

// Points are penalties. Of equals, the first one at the table counts.
void FromLastToFirstPlace::OnGameSetDidComplete(const GameSetDidCompleteNotification& event) {
  // Before the first set everybody stood at 0, so nobody was last.
  if (event.Context().GameSet()->Index() == 0) return;
  // Takes the set just ended off the total, which gives the standing before it. Score and
  // PointsPerSet must both include that set already.
  auto before = [](const Player* player) { return player->Score() - player->PointsPerSet().back(); };
  auto& players = event.Context().Game()->Players();
  // Say A now has 30 with 0 from this set, B 35 with 25, C 40 with 20. Before it they had 30, 10
  // and 20, so A was last.
  auto last = std::max_element(players.begin(), players.end(), [&](auto* a, auto* b) { return before(a) < before(b); });
  auto first =
      std::min_element(players.begin(), players.end(), [](auto* a, auto* b) { return a->Score() < b->Score(); });
  // In that example A also has the lowest total now, 30, so both iterators meet at him. He need
  // not have won the set, it is the totals that count.
  if (*last == *first && IsLocalHuman(event, *first)) Unlock();
}

WinAGameSetWithOpponentsScoreGreaterThanXPts::WinAGameSetWithOpponentsScoreGreaterThanXPts(Identity identity,
                                                                                           uint32_t pointsToValidate)
    : PlayedAchievement(std::move(identity)), _pointsToValidate(pointsToValidate) {
  SubscribeToGames(&WinAGameSetWithOpponentsScoreGreaterThanXPts::OnGameSetDidComplete);
}

void WinAGameSetWithOpponentsScoreGreaterThanXPts::OnGameSetDidComplete(const GameSetDidCompleteNotification& event) {
  if (!IsLocalHuman(event, event.Winner())) return;
  uint32_t points = 0;
  for (auto* player : event.Context().Game()->Players()) {
    // Score is the total over the game, not the points of this set alone.
    if (player != event.Winner()) points += player->Score();
  }
  // Reaching the figure is enough: opponents with 20, 18 and 12 make 50 and satisfy a target of
  // 50.
  if (points >= _pointsToValidate) Unlock();
}

}  // namespace Tessivar
