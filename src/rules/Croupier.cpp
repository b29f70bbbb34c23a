/*
 * A deal fills a new deck from the box, shuffles it with the generator and shares it out sorted;
 * FirstPlayerIndex makes the same deal to find who gets kM1.
 */
#include "rules/Croupier.h"

#include <array>

#include "foundation/QlorTester.h"
#include "rules/Deck.h"
#include "rules/Player.h"

namespace Tessivar::RulesEngine {

void Croupier::DealCards(std::span<Player* const> players, uint32_t) { Deal(_gameBox, *_randomGenerator, players); }

void Croupier::Deal(const GameBox& gameBox, RandomGenerator& randomGenerator, std::span<Player* const> players) {
  Deck deck;
  deck.FillWithContentOfGameBox(gameBox);
  deck.ShuffleCards(randomGenerator);
  deck.DealCards(players, true);
}

int32_t Croupier::FirstPlayerIndex(const GameBox& gameBox, RandomGenerator& randomGenerator) {
  std::array<std::unique_ptr<Player>, Player::kPlayerCount> scratch;
  std::array<Player*, Player::kPlayerCount> players;
  // These players exist only for this trial, so nobody's real hand is touched. The seat found
  // holds for a later deal only if that starts from the same generator state.
  for (size_t i = 0; i < scratch.size(); ++i) {
    scratch[i] = std::make_unique<Player>(nullptr, "");
    players[i] = scratch[i].get();
  }
  Deal(gameBox, randomGenerator, players);
  for (size_t i = 0; i < players.size(); ++i) {
    if (players[i]->Hand().Set().Contains(kM1)) return static_cast<int32_t>(i);
  }
  QlorTester::ReportError("Croupier", "Failed to retrieveFirstPlayerIndex", 1);
  return -1;
}

}  // namespace Tessivar::RulesEngine
