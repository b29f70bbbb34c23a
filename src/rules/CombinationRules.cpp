/*
 * Decides what kind a set of cards is, how two sets compare and whether one may go on top of
 * another. KindOf sorts a set into its kind with the straight, flush and full house tests. Compare
 * and CanBePlayedOnTopOf take kinds that are already known, so callers with many sets need not
 * work them out again.
 */
#include "rules/CombinationRules.h"

#include <algorithm>

namespace Tessivar::RulesEngine {

namespace {

// Leaves identifiers 0 to 60, the cards with values from 1 to 10.
constexpr uint64_t kUpTo10 = ~uint64_t{0} >> 3;

// A card's place in the order that ignores identifiers.
constexpr std::array<uint8_t, kCardCount> kRanks = [] {
  std::array<uint8_t, kCardCount> ranks{};
  // Colours go up to 7, so the value always outweighs them: the multicoloured 1 gets 15, a green 2
  // gets 17.
  for (const Card& card : kCards) ranks[card.identifier] = card.value * 8 + static_cast<uint8_t>(card.color);
  return ranks;
}();

// From the highest card down. Identifiers are in the order of the cards, so that with them the sets compare as numbers.
int CompareCards(CardSet first, CardSet second, bool compareIdentifiers) {
  uint64_t a = first.Bits();
  uint64_t b = second.Bits();
  while (!compareIdentifiers && a && b) {
    int highestOfA = 63 - std::countl_zero(a);
    int highestOfB = 63 - std::countl_zero(b);
    if (kRanks[highestOfA] != kRanks[highestOfB]) return kRanks[highestOfA] < kRanks[highestOfB] ? -1 : 1;
    a ^= uint64_t{1} << highestOfA;
    b ^= uint64_t{1} << highestOfB;
  }
  // With identifiers this is the whole comparison. Without them it is reached when a set has run
  // out: the one with cards left is greater, and two empty ones are equal.
  return a < b ? -1 : a > b ? 1 : 0;
}

}  // namespace

CombinationRules::Kind CombinationRules::KindOf(CardSet cards) {
  uint32_t count = cards.Count();
  if (count == 0) return Kind::Empty;
  if (count > Hand::kMaxTupleSize) return Kind::None;
  // Comes before the tests for five cards, as five of one value are a tuple too.
  if (IsATuple(cards)) {
    constexpr Kind kTuples[] = {Kind::Empty,    Kind::Single,      Kind::Pair,       Kind::ThreeOfAKind,
                                Kind::Tessivar, Kind::BrakkOfFive, Kind::BrakkOfSix, Kind::BrakkOfSeven};
    return kTuples[count];
  }
  if (count != 5) return Kind::None;
  bool isAFlush = IsAFlush(cards);
  if (IsAStraight(cards)) return isAFlush ? Kind::StraightFlush : Kind::Straight;
  // Asked before the flush is returned: two green 1s, the multicoloured 1 and two green 5s are
  // both, and count as a full house.
  if (IsAFullHouse(cards)) return Kind::FullHouse;
  return isAFlush ? Kind::Flush : Kind::None;
}

bool CombinationRules::IsAStraight(CardSet cards) {
  if (cards.Count() != 5 || cards.Bits() > kUpTo10) return false;
  uint32_t next = cards.Lowest()->value;
  if (cards.Highest()->value != next + 4) return false;
  // The cards come in ascending order, so a double value shows up here: 3, 4, 4, 6, 7 passes the
  // check of both ends but fails at the second 4, where 5 is due.
  for (const Card* card : cards) {
    if (card->value != next++) return false;
  }
  return true;
}

bool CombinationRules::IsAFlush(CardSet cards) {
  if (cards.Count() != 5) return false;
  return std::any_of(kFlushCards.begin(), kFlushCards.end(), [&](CardSet color) { return color.Contains(cards); });
}

bool CombinationRules::IsAFullHouse(CardSet cards) {
  if (cards.Count() != 5) return false;
  CardSet low = cards & OfValue(cards.Lowest()->value);
  // A low group of two or three leaves three or two cards, which must share one value as well.
  return (low.Count() == 2 || low.Count() == 3) && IsATuple(cards - low);
}

CardSet CombinationRules::ThreeOf(CardSet fullHouse) {
  CardSet low = fullHouse & OfValue(fullHouse.Lowest()->value);
  return low.Count() == 3 ? low : fullHouse - low;
}

int CombinationRules::Compare(CardSet a, Kind kindOfA, CardSet b, Kind kindOfB, bool compareIdentifiers) {
  if (kindOfA != kindOfB) return static_cast<int>(kindOfA) - static_cast<int>(kindOfB);
  if (kindOfA != Kind::FullHouse) return CompareCards(a, b, compareIdentifiers);
  CardSet threeOfA = ThreeOf(a);
  CardSet threeOfB = ThreeOf(b);
  // The pairs matter only when both sets hold the very same three cards, by identifier; otherwise
  // the threes decide alone.
  if (threeOfA == threeOfB) return CompareCards(a - threeOfA, b - threeOfB, compareIdentifiers);
  return CompareCards(threeOfA, threeOfB, compareIdentifiers);
}

bool CombinationRules::CanBePlayedOnTopOf(CardSet cards, Kind kind, CardSet table, Kind kindOfTable) {
  if (kind <= Kind::Empty || kindOfTable == Kind::None) return false;
  if (kindOfTable == Kind::Empty) return true;
  // Four cards or more of one value beat every smaller kind; all others answer their own number of cards only.
  bool answersItsSize =
      CombinationMethods::IsABrakk(kind) || kind == kindOfTable ||
      (CombinationMethods::IsA5CardsCombination(kind) && CombinationMethods::IsA5CardsCombination(kindOfTable));
  // Identifiers are left out, so a red 8 does not beat another red 8.
  return answersItsSize && Compare(cards, kind, table, kindOfTable, false) > 0;
}

}  // namespace Tessivar::RulesEngine
