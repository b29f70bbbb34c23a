#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "rules/GameBox.h"
#include "rules/GameSet.h"

namespace Tessivar::RulesEngine {

// A whole game: sets follow each other, each in the other direction, until one leaves a score of 100 or more. Whoever
// drives it calls Start once, then PrepareToPlay before the first move and after every move applied to a player.
//
// Its sets and tricks live as long as the game, so listeners may keep them.
class Game : public Engine::Entity, public IGameSetListener {
 public:
  explicit Game(IGameListener* listener) : _listener(listener) {}
  Game(const Game&) = delete;
  Game& operator=(const Game&) = delete;

  void Start(std::vector<std::shared_ptr<Player>> players, std::unique_ptr<ICroupier> croupier);
  // Deals a set when none is running, then asks one player for his move; nothing happens once the game is over.
  void PrepareToPlay();

  // Known to others by this number.
  int64_t GameId() const { return _gameId; }
  void SetGameId(int64_t gameId) { _gameId = gameId; }
  const RulesEngine::GameBox& GameBox() const { return _gameBox; }
  // By seat.
  const std::vector<Player*>& Players() const { return _players; }
  // None between sets, like the trick and the current player.
  RulesEngine::GameSet* GameSet() const { return _gameSet; }
  void SetGameSet(RulesEngine::GameSet* gameSet) { _gameSet = gameSet; }
  RulesEngine::GameTurn* GameTurn() const { return _gameSet ? _gameSet->GameTurn() : nullptr; }
  Player* CurrentPlayer() const { return _gameSet ? _gameSet->CurrentPlayer() : nullptr; }
  bool CounterClockwise() const { return _counterClockwise; }
  void SetCounterClockwise(bool counterClockwise) { _counterClockwise = counterClockwise; }

  // None before the end.
  Player* Winner() const;
  bool IsOver() const { return Winner() != nullptr; }
  std::map<uint32_t, std::vector<Player*>> PlayersRanking() const;
  std::string ToString() const;

  void PlayerIsExpectedToPlay(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* player,
                              const PlayExpectation& expectation) override;
  void PlayerDidPlay(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* player,
                     const Hand& playedHand, bool noMoreCards) override;
  void PlayerDidPass(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* player) override;
  void PlayerIsExpectedToGiveCard(RulesEngine::GameSet* gameSet, Player* player, Player* recipient,
                                  bool giveBestCard) override;
  void PlayerDidGiveCard(RulesEngine::GameSet* gameSet, Player* player, const Card* card, Player* recipient) override;
  void PlayerDidReceiveCard(RulesEngine::GameSet* gameSet, Player* player, const Card* card) override;
  void GameTurnDidStart(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) override;
  void GameTurnDidProgress(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) override;
  void GameTurnDidComplete(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* winner,
                           int32_t winnerIndex) override;
  void GameSetDidStart(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) override;
  void GameSetDidProgress(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) override;
  void GameSetDidComplete(RulesEngine::GameSet* gameSet, std::span<const int32_t> playersCardsCount, Player* winner,
                          int32_t winnerIndex, Player* loser, int32_t loserIndex) override;

 private:
  void StartNextSet();
  void UpdateWithCompletedGameSet(Player* winner, int32_t winnerIndex, Player* loser, int32_t loserIndex);

  IGameListener* _listener;
  std::unique_ptr<ICroupier> _croupier;
  int64_t _gameId = 0;
  std::vector<std::shared_ptr<Player>> _ownedPlayers;
  std::vector<Player*> _players;
  RulesEngine::GameBox _gameBox;
  std::vector<std::unique_ptr<RulesEngine::GameSet>> _gameSets;
  RulesEngine::GameSet* _gameSet = nullptr;
  uint32_t _gameSetIndex = 0;
  bool _counterClockwise = true;
  std::optional<int32_t> _previousSetWinnerIndex;
  std::optional<int32_t> _previousSetLoserIndex;
};

}  // namespace Tessivar::RulesEngine
