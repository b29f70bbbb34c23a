#include "progression/achievements/WinningAchievements.h"

namespace Tessivar {

using RulesEngine::Hand;
using RulesEngine::Player;

WinAGame::WinAGame(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&WinAGame::OnGameDidComplete);
}

void WinAGame::OnGameDidComplete(const GameDidCompleteNotification& event) {
  if (IsLocalHuman(event, event.Context().Game()->Winner())) Unlock();
}

WinAGameWithLessThanXPts::WinAGameWithLessThanXPts(Identity identity, uint32_t points)
    : PlayedAchievement(std::move(identity)), _points(points) {
  SubscribeToGames(&WinAGameWithLessThanXPts::OnGameDidComplete);
}

void WinAGameWithLessThanXPts::OnGameDidComplete(const GameDidCompleteNotification& event) {
  auto* winner = event.Context().Game()->Winner();
  if (IsLocalHuman(event, winner) && winner->Score() <= _points) Unlock();
}

WinWithoutPlayingSingle::WinWithoutPlayingSingle(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&WinWithoutPlayingSingle::OnGameSetDidStart);
  SubscribeToGames(&WinWithoutPlayingSingle::OnPlayerDidPlay);
  SubscribeToGames(&WinWithoutPlayingSingle::OnGameDidComplete);
}

void WinWithoutPlayingSingle::OnGameSetDidStart(const GameSetDidStartNotification&) { _useSingle = false; }

void WinWithoutPlayingSingle::OnPlayerDidPlay(const PlayerDidPlayNotification& event) {
  bool isSingle = event.PlayedHand().CombinationType() == Hand::Combination::Single;
  if (isSingle && IsLocalHuman(event, event.Player())) _useSingle = true;
}

void WinWithoutPlayingSingle::OnGameDidComplete(const GameDidCompleteNotification& event) {
  if (!_useSingle && IsLocalHuman(event, event.Context().Game()->Winner())) Unlock();
}

WinSetWhileOneOpponentHasXCard::WinSetWhileOneOpponentHasXCard(Identity identity, uint32_t cardCountTarget)
    : PlayedAchievement(std::move(identity)), _cardCountTarget(cardCountTarget) {
  SubscribeToGames(&WinSetWhileOneOpponentHasXCard::OnGameSetDidComplete);
}

void WinSetWhileOneOpponentHasXCard::OnGameSetDidComplete(const GameSetDidCompleteNotification& event) {
  if (!IsLocalHuman(event, event.Winner())) return;
  auto& players = event.Context().Game()->Players();
  bool holdsTarget = std::any_of(players.begin(), players.end(), [&](Player* player) {
    return player != event.Winner() && player->Hand().Count() == _cardCountTarget;
  });
  if (holdsTarget) Unlock();
}

FromLastToFirstPlace::FromLastToFirstPlace(Identity identity) : PlayedAchievement(std::move(identity)) {
  SubscribeToGames(&FromLastToFirstPlace::OnGameSetDidComplete);
}

// Points are penalties. Of equals, the first one at the table counts.
void FromLastToFirstPlace::OnGameSetDidComplete(const GameSetDidCompleteNotification& event) {
  if (event.Context().GameSet()->Index() == 0) return;
  auto before = [](const Player* player) { return player->Score() - player->PointsPerSet().back(); };
  auto& players = event.Context().Game()->Players();
  auto last = std::max_element(players.begin(), players.end(), [&](auto* a, auto* b) { return before(a) < before(b); });
  auto first =
      std::min_element(players.begin(), players.end(), [](auto* a, auto* b) { return a->Score() < b->Score(); });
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
    if (player != event.Winner()) points += player->Score();
  }
  if (points >= _pointsToValidate) Unlock();
}

}  // namespace Tessivar
