#pragma once

#include <span>

#include "foundation/RandomGenerator.h"
#include "rules/Hand.h"

namespace Tessivar::RulesEngine {

class GameBox;
class Player;

// A pile of up to 64 cards: the one to deal, or the cards already played. Filling and shuffling are silent and give it
// an order of its own; any other change sorts it again.
class Deck : public Hand {
 public:
  static constexpr uint32_t kMaxDeckSize = 64;

  Deck() : Hand(CardSet(), kMaxDeckSize) {}
  explicit Deck(const CardList& cards) : Hand(cards, kMaxDeckSize) {}
  explicit Deck(const Hand& hand) : Hand(hand, kMaxDeckSize) {}
  Deck(const Deck& other) : Hand(other, kMaxDeckSize) {}
  Deck& operator=(const Deck& other) = default;

  void FillWithContentOfGameBox(const GameBox& gameBox);
  void ShuffleCards(RandomGenerator& generator);
  // Gives all cards away one by one, starting with the first player, in place of what the players held.
  void DealCards(std::span<Player* const> players, bool sort);
  // The first card of exactly this colour and value; throws std::runtime_error when there is none.
  const Card* GetCardAndRemove(Card::Color color, uint32_t value);
};

}  // namespace Tessivar::RulesEngine
