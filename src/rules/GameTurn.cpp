/*
 * Runs one trick as the listener of its players. After Start, PrepareToPlay asks the current
 * player to act, and his answer arrives in PlayerDidPlay or PlayerDidPass. Either one first tells
 * the trick's own listener, then updates the state, and ends by announcing progress or completion.
 * Progress does not ask the next player: PrepareToPlay has to be called again for every turn.
 */
#include "rules/GameTurn.h"

#include <fmt/format.h>

#include "foundation/QlorTester.h"
#include "rules/LogText.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr std::string_view kModuleName = "GameTurn";
constexpr auto kSeats = static_cast<int32_t>(Player::kPlayerCount);

}  // namespace

// The span does not own the players, so the array behind it must outlive the trick.
void GameTurn::Start(uint32_t index, std::span<Player* const> players, bool counterClockwise,
                     int32_t currentPlayerIndex, bool mustPlayM1) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Start index:{}  counterClockwise:{}  currentPlayerIndex:{}  mustPlayM1:{}", index,
                       TextOf(counterClockwise), currentPlayerIndex, TextOf(mustPlayM1));
  });
  _players = players;
  _index = index;
  for (Player* player : players) player->listener = this;
  _counterClockwise = counterClockwise;
  _currentPlayerIndex = currentPlayerIndex;
  _mustPlayM1 = mustPlayM1;
  _playedHands.clear();
  // Comes last, so that the listener finds the trick fully set up.
  if (_listener) _listener->GameTurnDidStart(this, CurrentPlayer());
}

void GameTurn::PrepareToPlay() {
  QlorLogger::Debug(kModuleName, "PrepareToPlay");
  // The count goes along because a next player with one card left restricts what may be played and
  // when passing is allowed.
  uint32_t nextPlayerCardCount = _players[NextPlayerIndex()]->Hand().Count();
  CurrentPlayer()->PrepareToPlay(LatestPlayedHand(), nextPlayerCardCount, _mustPlayM1);
}

std::vector<Player*> GameTurn::NextPlayers(std::span<Player* const> players, int32_t first, bool counterClockwise) {
  std::vector<Player*> next;
  for (int32_t steps = 0; steps < kSeats - 1; ++steps)
    next.push_back(players[SeatAfter(first, steps, counterClockwise)]);
  return next;
}

// Clockwise play goes down the seats; adding kSeats first keeps the sum from becoming negative.
// With four seats, one step clockwise from seat 0 is (0 + 4 - 1) % 4 = 3, and one counterclockwise
// from seat 3 is (3 + 1) % 4 = 0.
int32_t GameTurn::SeatAfter(int32_t seat, int32_t steps, bool counterClockwise) {
  return (seat + (counterClockwise ? steps : kSeats - steps)) % kSeats;
}

void GameTurn::PlayerIsExpectedToPlay(Player* player, const PlayExpectation& expectation) {
  QlorLogger::Trace(kModuleName, [&] { return "IPlayerListener." + TextOf(player, expectation); });
  // Has to compare before the flag is cleared below.
  QlorTester::Test(
      expectation.mustPlayM1 == _mustPlayM1, QlorLogger::Severity::Error, kModuleName,
      [&] {
        return fmt::format("Inconsistency _mustPlayM1:{}  mustPlayM1:{}", TextOf(_mustPlayM1),
                           TextOf(expectation.mustPlayM1));
      },
      1);
  // The first expectation uses the duty up.
  _mustPlayM1 = false;
  if (_listener) _listener->PlayerIsExpectedToPlay(this, player, expectation);
}

void GameTurn::PlayerDidPlay(Player* player, const Hand& playedHand, bool noMoreCards) {
  QlorLogger::Trace(kModuleName, [&] { return "IPlayerListener." + TextOf(player, playedHand, noMoreCards); });
  // Told before the update: CurrentPlayer is still the one who played, and LatestPlayedHand still
  // the hand he has beaten.
  if (_listener) _listener->PlayerDidPlay(this, player, playedHand, noMoreCards);
  UpdateWithPlayedHand(player, playedHand, noMoreCards);
}

void GameTurn::PlayerDidPass(Player* player) {
  QlorLogger::Trace(kModuleName, [&] { return "IPlayerListener.<PlayerDidPass> player:" + player->Name(); });
  if (_listener) _listener->PlayerDidPass(this, player);
  UpdateWithPass(player);
}

void GameTurn::PlayerIsExpectedToGiveCard(Player*, Player*, bool) {
  throw std::logic_error("GameTurn.PlayerIsExpectedToGiveCard is not implemented");
}

void GameTurn::PlayerDidGiveCard(Player*, const Card*, Player*) {
  throw std::logic_error("GameTurn.PlayerDidGiveCard is not implemented");
}

void GameTurn::PlayerDidReceiveCard(Player*, const Card*) {
  throw std::logic_error("GameTurn.PlayerDidReceiveCard is not implemented");
}

void GameTurn::UpdateWithPlayedHand(Player* player, const Hand& playedHand, bool noMoreCards) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("_UpdateWithPlayedHand player:{}  playedHand:{}  noMoreCards:{}", player->Name(),
                       playedHand.ToString(), TextOf(noMoreCards));
  });
  // Adding at the end of a deque leaves the earlier hands where they are, so pointers to them stay
  // valid.
  _playedHands.push_back(playedHand);
  // Returns before the seat moves on, because Complete reports the current player as the winner.
  if (noMoreCards) return Complete();
  _currentPlayerIndex = NextPlayerIndex();
  _passCount = 0;
  Progress();
}

void GameTurn::UpdateWithPass(Player* player) {
  QlorLogger::Debug(kModuleName, [&] { return "_UpdateWithPass player:" + player->Name(); });
  // Moves on before the count is checked. If seat 1 plays and seats 2, 3 and 0 pass, the third
  // pass brings the index back to 1, the winner.
  _currentPlayerIndex = NextPlayerIndex();
  ++_passCount;
  // Everybody else has passed: the turn has come back to who played last.
  if (_passCount == kSeats - 1) return Complete();
  Progress();
}

void GameTurn::Progress() {
  if (_listener) _listener->GameTurnDidProgress(this, CurrentPlayer());
}

void GameTurn::Complete() {
  if (_listener) _listener->GameTurnDidComplete(this, CurrentPlayer(), _currentPlayerIndex);
}

}  // namespace Tessivar::RulesEngine
