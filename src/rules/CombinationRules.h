#pragma once

#include "rules/Hand.h"

namespace Tessivar::RulesEngine {

// For each colour, all cards that can be in a flush of it.
inline constexpr std::array<CardSet, 3> kFlushCards = [] {
  std::array<CardSet, 3> cards;
  constexpr Card::Color kColors[] = {Card::Color::Green, Card::Color::Yellow, Card::Color::Red};
  for (const Card& card : kCards) {
    for (size_t i = 0; i < cards.size(); ++i) {
      if (card.HasColor(kColors[i]) && card.value <= 10) cards[i] |= &card;
    }
  }
  return cards;
}();

// What a set of cards is and what it beats, without the hands around it.
class CombinationRules {
 public:
  using Kind = Hand::Combination;

  // All cards of a value from 1 to 12.
  static constexpr CardSet OfValue(uint32_t value) {
    if (value == 1) return CardSet(0x7F);
    if (value <= 10) return CardSet(uint64_t{0x3F} << (6 * value - 5));
    return CardSet(value == Card::ValuePhoenix ? uint64_t{3} << 61 : uint64_t{1} << 63);
  }
  static Kind KindOf(CardSet cards);
  static bool IsATuple(CardSet cards) { return !cards.Empty() && OfValue(cards.Lowest()->value).Contains(cards); }
  static bool IsAStraight(CardSet cards);
  static bool IsAFlush(CardSet cards);
  static bool IsAFullHouse(CardSet cards);
  // The three of a full house.
  static CardSet ThreeOf(CardSet fullHouse);

  // Negative, zero or positive; the sets must be of the given kinds.
  static int Compare(CardSet a, Kind kindOfA, CardSet b, Kind kindOfB, bool compareIdentifiers);
  static bool CanBePlayedOnTopOf(CardSet cards, Kind kind, CardSet table, Kind kindOfTable);
};

}  // namespace Tessivar::RulesEngine
