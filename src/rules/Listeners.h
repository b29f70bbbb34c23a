/*
 * Declares how the rules report what happens, as four interfaces that repeat the same events from
 * level to level. Each level puts its own object in front of the arguments: a played hand comes
 * with the player, then also with the trick, the set and finally the game. The "IsExpected" calls
 * ask for a move, while the "Did" calls report what has happened. PlayExpectation travels
 * unchanged through all the levels.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <span>

namespace Tessivar::RulesEngine {

// Declarations are enough here, as these types appear only behind pointers, references and
// shared_ptr. Player.h includes this header, so including it back would make a cycle.
class AllowedCombinationsFinder;
class Card;
class Game;
class GameSet;
class GameTurn;
class Hand;
class Player;

// What a player who is to play or pass has to know.
struct PlayExpectation {
  // None at the start of a trick.
  const Hand* tableCards = nullptr;
  // True when the next player holds exactly one card, which limits the right to pass.
  bool nextPlayerHasOneCard = false;
  // Excludes canPass: Player::PrepareToPlay never sets both.
  bool mustPlayM1 = false;
  // With the next player down to one card, this is true only if no allowed combination exists.
  bool canPass = false;
  // Shared with the player's own resolver, so a listener that keeps a copy can still use it after
  // Player::ResetMustPlay.
  std::shared_ptr<AllowedCombinationsFinder> allowedCombinationsFinder;
};

// Every event of the rules climbs from the player to the trick or the set, then to the set, the game and whoever drives
// it. Each level passes a "Did" event on before it reacts to it itself. The objects given live as long as their game.

class IPlayerListener {
 public:
  virtual ~IPlayerListener() = default;

  // Player passes a temporary expectation, so a listener that answers later has to copy it.
  virtual void PlayerIsExpectedToPlay(Player* player, const PlayExpectation& expectation) = 0;
  // The hand is a local copy of the player's and ends with the call. noMoreCards means that this
  // move emptied the cards held.
  virtual void PlayerDidPlay(Player* player, const Hand& playedHand, bool noMoreCards) = 0;
  // Comes in place of PlayerDidPlay when the applied hand is empty.
  virtual void PlayerDidPass(Player* player) = 0;
  // With giveBestCard the player gives the highest card held, otherwise the one selected.
  virtual void PlayerIsExpectedToGiveCard(Player* player, Player* recipient, bool giveBestCard) = 0;
  // The card has already left the giver's hand. The recipient's side is a separate event,
  // PlayerDidReceiveCard.
  virtual void PlayerDidGiveCard(Player* player, const Card* card, Player* recipient) = 0;
  virtual void PlayerDidReceiveCard(Player* player, const Card* card) = 0;
};

// Has no events for given or received cards, since these go from the player straight to the set.
class IGameTurnListener {
 public:
  virtual ~IGameTurnListener() = default;

  virtual void PlayerIsExpectedToPlay(GameTurn* gameTurn, Player* player, const PlayExpectation& expectation) = 0;
  virtual void PlayerDidPlay(GameTurn* gameTurn, Player* player, const Hand& playedHand, bool noMoreCards) = 0;
  virtual void PlayerDidPass(GameTurn* gameTurn, Player* player) = 0;
  virtual void GameTurnDidStart(GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameTurnDidProgress(GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameTurnDidComplete(GameTurn* gameTurn, Player* winner, int32_t winnerIndex) = 0;
};

// Joins the events of the tricks with those of the card exchange, which carry no trick, and adds
// the start, progress and end of the set.
class IGameSetListener {
 public:
  virtual ~IGameSetListener() = default;

  virtual void PlayerIsExpectedToPlay(GameSet* gameSet, GameTurn* gameTurn, Player* player,
                                      const PlayExpectation& expectation) = 0;
  virtual void PlayerDidPlay(GameSet* gameSet, GameTurn* gameTurn, Player* player, const Hand& playedHand,
                             bool noMoreCards) = 0;
  virtual void PlayerDidPass(GameSet* gameSet, GameTurn* gameTurn, Player* player) = 0;
  virtual void PlayerIsExpectedToGiveCard(GameSet* gameSet, Player* player, Player* recipient, bool giveBestCard) = 0;
  virtual void PlayerDidGiveCard(GameSet* gameSet, Player* player, const Card* card, Player* recipient) = 0;
  virtual void PlayerDidReceiveCard(GameSet* gameSet, Player* player, const Card* card) = 0;
  virtual void GameTurnDidStart(GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameTurnDidProgress(GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameTurnDidComplete(GameSet* gameSet, GameTurn* gameTurn, Player* winner, int32_t winnerIndex) = 0;
  // The trick is none while cards are exchanged.
  virtual void GameSetDidStart(GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameSetDidProgress(GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  // The counts are those of the cards that each seat still holds.
  virtual void GameSetDidComplete(GameSet* gameSet, std::span<const int32_t> playersCardsCount, Player* winner,
                                  int32_t winnerIndex, Player* loser, int32_t loserIndex) = 0;
};

// Repeats every event of IGameSetListener with the game in front and adds two that no lower level
// has, the start and the end of the game.
class IGameListener {
 public:
  virtual ~IGameListener() = default;

  virtual void PlayerIsExpectedToPlay(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player,
                                      const PlayExpectation& expectation) = 0;
  virtual void PlayerDidPlay(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player, const Hand& playedHand,
                             bool noMoreCards) = 0;
  virtual void PlayerDidPass(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player) = 0;
  virtual void PlayerIsExpectedToGiveCard(Game* game, GameSet* gameSet, Player* player, Player* recipient,
                                          bool giveBestCard) = 0;
  virtual void PlayerDidGiveCard(Game* game, GameSet* gameSet, Player* player, const Card* card, Player* recipient) = 0;
  virtual void PlayerDidReceiveCard(Game* game, GameSet* gameSet, Player* player, const Card* card) = 0;
  virtual void GameTurnDidStart(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameTurnDidProgress(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameTurnDidComplete(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* winner,
                                   int32_t winnerIndex) = 0;
  virtual void GameSetDidStart(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameSetDidProgress(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) = 0;
  virtual void GameSetDidComplete(Game* game, GameSet* gameSet, std::span<const int32_t> playersCardsCount,
                                  Player* winner, int32_t winnerIndex, Player* loser, int32_t loserIndex) = 0;
  virtual void GameDidStart(Game* game) = 0;
  virtual void GameDidComplete(Game* game) = 0;
};

}  // namespace Tessivar::RulesEngine
