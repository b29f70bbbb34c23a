#pragma once

#include <cstdint>
#include <span>

namespace Tessivar::RulesEngine {

class Player;

// The penalty points of a set, and the score that ends the game.
class Score {
 public:
  static constexpr int32_t kScoreMax = 100;

  static int32_t GetCardsCountFactor(int32_t cardsLeftCount);
  static int32_t ComputeGameSetScore(int32_t cardsLeftCount) {
    return cardsLeftCount * GetCardsCountFactor(cardsLeftCount);
  }

  // Whether somebody has reached the maximum. The winner, set in any case, has the lowest score: the first seat of
  // equals.
  static bool HasGameWinner(std::span<Player* const> players, Player*& gameWinner);
};

}  // namespace Tessivar::RulesEngine
