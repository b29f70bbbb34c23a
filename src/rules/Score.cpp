/*
 * Weighs the cards left in a hand and finds out whether a game is over.
 */
#include "rules/Score.h"

#include <algorithm>

#include "rules/Player.h"

namespace Tessivar::RulesEngine {

// Ten cards cost 10 * 2 = 20 points, eleven cost 11 * 3 = 33.
int32_t Score::GetCardsCountFactor(int32_t cardsLeftCount) {
  if (cardsLeftCount <= 7) return 1;
  if (cardsLeftCount <= 10) return 2;
  if (cardsLeftCount <= 13) return 3;
  return cardsLeftCount <= 15 ? 4 : 5;
}

bool Score::HasGameWinner(std::span<Player* const> players, Player*& gameWinner) {
  // Needs at least one player, as both iterators are dereferenced.
  auto [lowest, highest] = std::minmax_element(
      players.begin(), players.end(), [](const Player* a, const Player* b) { return a->Score() < b->Score(); });
  gameWinner = *lowest;
  return (*highest)->Score() >= kScoreMax;
}

}  // namespace Tessivar::RulesEngine
