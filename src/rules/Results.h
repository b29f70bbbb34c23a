#pragma once

#include <cstdint>
#include <map>
#include <vector>

namespace Tessivar::RulesEngine {

class Card;
class GameSet;
class Player;

// Plain results of a set, an exchange of cards and a game.

struct SetCompleteInfo {
  int32_t winnerIndex = -1;
  int32_t loserIndex = -1;
  std::vector<Player*> players;

  void Clear() { *this = {}; }
};

struct CardExchangeInfo {
  Player* winner = nullptr;
  Player* loser = nullptr;
  const Card* winnerCard = nullptr;
  const Card* loserCard = nullptr;
  GameSet* gameSet = nullptr;

  void Clear() { *this = {}; }
};

struct GameCompleteInfo {
  Player* winner = nullptr;
  // Who holds each score.
  std::map<uint32_t, std::vector<Player*>> ranking;

  void Clear() { *this = {}; }
};

}  // namespace Tessivar::RulesEngine
