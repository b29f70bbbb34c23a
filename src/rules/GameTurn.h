#pragma once

#include <array>
#include <deque>
#include <span>

#include "rules/Listeners.h"
#include "rules/Player.h"

namespace Tessivar::RulesEngine {

// One trick: plays and passes from an empty table until three players in a row have passed, or one has played his last
// cards.
class GameTurn : public Engine::Entity, public IPlayerListener {
 public:
  explicit GameTurn(IGameTurnListener* listener) : _listener(listener) {}

  void Start(uint32_t index, std::span<Player* const> players, bool counterClockwise, int32_t currentPlayerIndex,
             bool mustPlayM1);
  // Asks the current player to play or pass.
  void PrepareToPlay();

  // The number of the trick within its set.
  uint32_t Index() const { return _index; }
  void SetIndex(uint32_t index) { _index = index; }
  int32_t CurrentPlayerIndex() const { return _currentPlayerIndex; }
  void SetCurrentPlayerIndex(int32_t index) { _currentPlayerIndex = index; }
  Player* CurrentPlayer() const { return _players[_currentPlayerIndex]; }
  int32_t NextPlayerIndex() const { return SeatAfter(_currentPlayerIndex, 1, _counterClockwise); }
  // The current player and the two after him.
  std::vector<Player*> NextPlayers() const { return NextPlayers(_players, _currentPlayerIndex, _counterClockwise); }
  static std::vector<Player*> NextPlayers(std::span<Player* const> players, int32_t first, bool counterClockwise);

  // The hand to beat; none at the start.
  const Hand* LatestPlayedHand() const { return _playedHands.empty() ? nullptr : &_playedHands.back(); }
  const std::deque<Hand>& PlayedHands() const { return _playedHands; }

  void PlayerIsExpectedToPlay(Player* player, const PlayExpectation& expectation) override;
  void PlayerDidPlay(Player* player, const Hand& playedHand, bool noMoreCards) override;
  void PlayerDidPass(Player* player) override;
  // Cards are exchanged before the first trick: these throw std::logic_error.
  void PlayerIsExpectedToGiveCard(Player* player, Player* recipient, bool giveBestCard) override;
  void PlayerDidGiveCard(Player* player, const Card* card, Player* recipient) override;
  void PlayerDidReceiveCard(Player* player, const Card* card) override;

 private:
  // Counterclockwise play goes through increasing seats.
  static int32_t SeatAfter(int32_t seat, int32_t steps, bool counterClockwise);

  void UpdateWithPlayedHand(Player* player, const Hand& playedHand, bool noMoreCards);
  void UpdateWithPass(Player* player);
  void Progress();
  void Complete();

  IGameTurnListener* _listener;
  std::span<Player* const> _players;
  int32_t _passCount = 0;
  bool _counterClockwise = true;
  bool _mustPlayM1 = false;
  uint32_t _index = 0;
  int32_t _currentPlayerIndex = 0;
  // Listeners keep the hand on the table while others are played on it.
  std::deque<Hand> _playedHands;
};

}  // namespace Tessivar::RulesEngine
