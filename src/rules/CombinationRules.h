#pragma once

#include "rules/Hand.h"

namespace Tessivar::RulesEngine {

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
  // All cards that can be in a flush of this colour.
  static constexpr CardSet OfColor(Card::Color color) {
    CardSet cards;
    for (const Card& card : kCards) {
      if (card.HasColor(color) && card.value <= 10) cards |= &card;
    }
    return cards;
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
