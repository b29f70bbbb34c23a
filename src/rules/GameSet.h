#pragma once

#include <memory>
#include <vector>

#include "rules/Deck.h"
#include "rules/GameTurn.h"
#include "rules/ICroupier.h"

namespace Tessivar::RulesEngine {

// One deal: in every set but the first, the previous set's loser gives his highest card to its winner, who gives a card
// back; then tricks follow until a player has no cards left.
class GameSet : public Engine::Entity, public IGameTurnListener, public IPlayerListener {
 public:
  static constexpr int32_t kNullPlayerIndex = -1;

  explicit GameSet(IGameSetListener* listener) : _listener(listener) {}

  // Deals. Both previous seats are -1 in the first set of a game.
  void Start(uint32_t index, std::span<Player* const> players, bool counterClockwise, ICroupier& croupier,
             int32_t previousSetWinnerIndex, int32_t previousSetLoserIndex);
  // Asks who is due to act for a card or a play.
  void PrepareToPlay();

  // None before the start.
  Player* CurrentPlayer() const;
  // Those due to act, in order: the givers of cards, then three players of the trick.
  std::vector<Player*> NextPlayers() const;

  uint32_t Index() const { return _index; }
  void SetIndex(uint32_t index) { _index = index; }
  bool CounterClockwise() const { return _counterClockwise; }
  void SetCounterClockwise(bool counterClockwise) { _counterClockwise = counterClockwise; }
  // None while cards are exchanged; the last one stays.
  RulesEngine::GameTurn* GameTurn() const { return _gameTurn; }
  void SetGameTurn(RulesEngine::GameTurn* gameTurn) { _gameTurn = gameTurn; }
  // The cards of the finished tricks.
  Deck& PreviousTurnsDiscardedCards() { return _previousTurnsDiscardedCards; }
  const Deck& PreviousTurnsDiscardedCards() const { return _previousTurnsDiscardedCards; }
  // Those and the ones on the table.
  Deck GetPlayedCards() const;

  void PlayerIsExpectedToPlay(RulesEngine::GameTurn* gameTurn, Player* player,
                              const PlayExpectation& expectation) override;
  void PlayerDidPlay(RulesEngine::GameTurn* gameTurn, Player* player, const Hand& playedHand,
                     bool noMoreCards) override;
  void PlayerDidPass(RulesEngine::GameTurn* gameTurn, Player* player) override;
  void GameTurnDidStart(RulesEngine::GameTurn* gameTurn, Player* nextPlayer) override;
  void GameTurnDidProgress(RulesEngine::GameTurn* gameTurn, Player* nextPlayer) override;
  void GameTurnDidComplete(RulesEngine::GameTurn* gameTurn, Player* winner, int32_t winnerIndex) override;

  // Plays go to the tricks: these three throw std::logic_error.
  void PlayerIsExpectedToPlay(Player* player, const PlayExpectation& expectation) override;
  void PlayerDidPlay(Player* player, const Hand& playedHand, bool noMoreCards) override;
  void PlayerDidPass(Player* player) override;
  void PlayerIsExpectedToGiveCard(Player* player, Player* recipient, bool giveBestCard) override;
  void PlayerDidGiveCard(Player* player, const Card* card, Player* recipient) override;
  void PlayerDidReceiveCard(Player* player, const Card* card) override;

 private:
  static int32_t FirstPlayerIndex(std::span<Player* const> players);

  void StartGameTurn(int32_t leaderIndex, bool mustPlayM1);
  void UpdateWithCardReceived(Player* player, const Card* card);
  void UpdateWithCompletedGameTurn(Player* winner, int32_t winnerIndex);
  void Complete(int32_t winnerIndex);
  int32_t GetLoserIndex(int32_t winnerIndex) const;

  IGameSetListener* _listener;
  std::span<Player* const> _players;
  int32_t _previousSetWinnerIndex = kNullPlayerIndex;
  int32_t _previousSetLoserIndex = kNullPlayerIndex;
  bool _previousSetLoserMustGiveBestCard = true;
  bool _previousSetWinnerMustGiveCard = true;
  bool _counterClockwise = true;
  uint32_t _index = 0;
  uint32_t _gameTurnIndex = 0;
  Deck _previousTurnsDiscardedCards;
  RulesEngine::GameTurn* _gameTurn = nullptr;
  // All of the set's: listeners may still show a trick that is over.
  std::vector<std::unique_ptr<RulesEngine::GameTurn>> _gameTurns;
};

}  // namespace Tessivar::RulesEngine
