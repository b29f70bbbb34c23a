/*
 * Lists the combinations that a set of cards holds, and those that may go on a given table. The
 * constructor splits the cards into groups of one value, notes where straights can begin, then
 * adds the kinds from the least to the greatest, leaving out those that can't answer the table's
 * kind. Within a kind the sets are added or sorted in ascending order. OnTopOf relies on this
 * order when it drops singles, then compares what is left with the table's cards.
 */
#include "rules/Combinations.h"

#include <algorithm>

#include "rules/CombinationRules.h"

namespace Tessivar::RulesEngine {

namespace {

using Kind = Combinations::Kind;

constexpr uint32_t kHighestInStraights = 10;

// For every pattern of the seven cards of a value: its subsets, by size, then as numbers.
struct SubsetTable {
  // The subsets of one size run from starts[pattern][size] up to starts[pattern][size + 1]; the
  // last column closes the largest size.
  std::array<std::array<uint16_t, Hand::kMaxTupleSize + 2>, 128> starts{};
  // 3 to the power of 7: each of the seven cards is outside the pattern, in the pattern only, or
  // in the subset too.
  std::array<uint8_t, 2187> subsets{};

  constexpr SubsetTable() {
    uint16_t count = 0;
    for (uint32_t pattern = 0; pattern < 128; ++pattern) {
      for (int size = 0; size <= static_cast<int>(Hand::kMaxTupleSize); ++size) {
        starts[pattern][size] = count;
        // Counting upwards puts subsets of equal size in ascending order: pattern 5 gives 1 and 4
        // for size 1, then 5 for size 2.
        for (uint32_t subset = 0; subset <= pattern; ++subset) {
          if ((subset & ~pattern) == 0 && std::popcount(subset) == size) subsets[count++] = subset;
        }
      }
      starts[pattern][Hand::kMaxTupleSize + 1] = count;
    }
  }
};
constexpr SubsetTable kSubsets;

bool IsBefore(const Combinations::Combination& a, const Combinations::Combination& b) {
  return a.cards.Bits() < b.cards.Bits();
}

// A first, rough choice by kind alone, which saves building sets that could never be played. Sets
// of the table's own kind pass even when they are too low; OnTopOf removes them later.
bool CanAnswer(Kind kind, Kind table) {
  if (CombinationMethods::IsABrakk(kind) || table <= Kind::Empty) return table != Kind::None && kind >= table;
  if (CombinationMethods::IsA5CardsCombination(table)) return kind >= table;
  return kind == table;
}

}  // namespace

Combinations::Combinations(CardSet cards, Kind table) : _cards(cards) {
  uint32_t values = 0;
  for (CardSet rest = cards; !rest.Empty();) {
    uint32_t value = rest.Lowest()->value;
    CardSet ofValue = CombinationRules::OfValue(value);
    CardSet group = rest & ofValue;
    auto shift = static_cast<uint32_t>(std::countr_zero(ofValue.Bits()));
    // The shift moves the group down to bit 0, so that one subset table serves all values. For the
    // 2s it is 7: identifiers 8 and 10 become pattern 10, with bits 1 and 3 set.
    _groups[_groupsCount++] = {static_cast<uint32_t>(group.Bits() >> shift), shift};
    _largestGroup = std::max(_largestGroup, group.Count());
    if (value <= kHighestInStraights) values |= 1u << value;
    rest -= ofValue;
  }
  // A bit stays set where its value and the next four are all held: values 3 to 8 leave bits 3 and
  // 4, the lowest values of two runs.
  _runs = values & values >> 1 & values >> 2 & values >> 3 & values >> 4;
  _found.reserve(64);
  // Singles must be added first, because OnTopOf cuts them off the front of the list.
  if (CanAnswer(Kind::Single, table)) AddTuples(Kind::Single, 1);
  if (CanAnswer(Kind::Pair, table)) AddTuples(Kind::Pair, 2);
  if (CanAnswer(Kind::ThreeOfAKind, table)) AddTuples(Kind::ThreeOfAKind, 3);
  if (CanAnswer(Kind::Straight, table)) AddStraights(_cards, Kind::Straight);
  if (CanAnswer(Kind::Flush, table)) AddFlushes();
  if (CanAnswer(Kind::FullHouse, table)) AddFullHouses();
  if (CanAnswer(Kind::StraightFlush, table)) AddStraightFlushes();
  if (CanAnswer(Kind::Tessivar, table)) AddTuples(Kind::Tessivar, 4);
  if (CanAnswer(Kind::BrakkOfFive, table)) AddTuples(Kind::BrakkOfFive, 5);
  if (CanAnswer(Kind::BrakkOfSix, table)) AddTuples(Kind::BrakkOfSix, 6);
  if (CanAnswer(Kind::BrakkOfSeven, table)) AddTuples(Kind::BrakkOfSeven, 7);
}

Combinations Combinations::OnTopOf(CardSet cards, const Hand* tableHand, bool nextPlayerHasOneCard, bool mustPlayM1) {
  Kind kindOfTable = tableHand ? tableHand->CombinationType() : Kind::Empty;
  CardSet table = tableHand ? tableHand->Set() : CardSet();
  Combinations combinations(cards, kindOfTable);
  auto& found = combinations._found;

  auto isNoSingle = [](const Combination& one) { return one.kind != Kind::Single; };
  auto firstNoSingle = std::find_if(found.begin(), found.end(), isNoSingle);
  if (mustPlayM1) {
    if (kindOfTable == Kind::Empty && nextPlayerHasOneCard && firstNoSingle != found.end()) {
      found.erase(found.begin(), firstNoSingle);
    }
    combinations.KeepThoseWith(kM1);
  } else if (nextPlayerHasOneCard && firstNoSingle != found.begin()) {
    // When the next player has one card, an opening player with anything else to play loses all
    // his singles. Otherwise just the last single stays, the highest card: of 3, 7 and 9, the 9.
    // The check for a first single keeps the step back by one inside the list.
    bool mayOpenWithMore = kindOfTable == Kind::Empty && firstNoSingle != found.end();
    found.erase(found.begin(), mayOpenWithMore ? firstNoSingle : firstNoSingle - 1);
  }
  if (kindOfTable != Kind::Empty) {
    // Now the cards themselves are compared, which also drops that highest single if it does not
    // beat the table.
    std::erase_if(found, [&](const Combination& one) {
      return !CombinationRules::CanBePlayedOnTopOf(one.cards, one.kind, table, kindOfTable);
    });
  }
  return combinations;
}

void Combinations::KeepThoseWith(CardSet cards) {
  std::erase_if(_found, [&](const Combination& one) { return !one.cards.Contains(cards); });
}

bool Combinations::Contains(CardSet cards) const {
  // Sets are equal by identifier, so another copy of the same value and colour does not match.
  return std::any_of(_found.begin(), _found.end(), [=](const Combination& one) { return one.cards == cards; });
}

std::vector<Hand> Combinations::Hands() const {
  std::vector<Hand> hands;
  hands.reserve(_found.size());
  for (const Combination& one : _found) hands.emplace_back(one.cards, one.kind);
  return hands;
}

// Calls `use` with every subset of this size, in order.
template <class Use>
void Combinations::ForEachSubset(const Group& group, uint32_t size, Use use) {
  auto& starts = kSubsets.starts[group.pattern];
  for (uint32_t i = starts[size]; i < starts[size + 1]; ++i) {
    use(CardSet(uint64_t{kSubsets.subsets[i]} << group.shift));
  }
}

void Combinations::AddTuples(Kind kind, uint32_t size) {
  if (size > _largestGroup) return;
  // Groups go from the lowest value up, so the tuples of one size come out in order without
  // sorting.
  for (uint32_t i = 0; i < _groupsCount; ++i) {
    ForEachSubset(_groups[i], size, [&](CardSet tuple) { Add(tuple, kind); });
  }
}

void Combinations::AddStraights(CardSet from, Kind kind) {
  for (uint32_t rest = _runs; rest; rest &= rest - 1) {
    auto lowest = static_cast<uint32_t>(std::countr_zero(rest));
    // Starts at the top value with all colour bits set, so the first card chosen leaves just its
    // own colours.
    AddStraights(from, kind, lowest + 4, lowest, {}, static_cast<uint32_t>(Card::Color::Multi));
  }
}

// Chooses a card of this value and of every one below; `colors` are those that all chosen cards share.
void Combinations::AddStraights(CardSet from, Kind kind, uint32_t value, uint32_t lowest, CardSet chosen,
                                uint32_t colors) {
  // Runs are found in all cards, but `from` may hold one colour only; a value missing there leaves
  // this empty and ends the branch.
  CardSet ofValue = from & CombinationRules::OfValue(value);
  for (const Card* card : ofValue) {
    // Green and red share no bit and give 0, while the multicoloured 1 has every bit and so
    // changes nothing.
    uint32_t shared = colors & static_cast<uint32_t>(card->color);
    if (value > lowest) {
      // The higher card is fixed before the lower ones, which yields the straights in ascending
      // order.
      AddStraights(from, kind, value - 1, lowest, chosen | card, shared);
    } else if ((shared != 0) == (kind == Kind::StraightFlush)) {
      Add(chosen | card, kind);
    }
  }
}

void Combinations::AddFlushes() {
  // Positions are kept as numbers, since adding to the list may invalidate its iterators.
  auto start = static_cast<std::ptrdiff_t>(_found.size());
  for (CardSet color : kFlushCards) {
    auto middle = static_cast<std::ptrdiff_t>(_found.size());
    AddFlushes(_cards & color, 5, {});
    // Each colour's flushes are in order by themselves; merging them into the earlier ones keeps
    // the whole kind in order.
    std::inplace_merge(_found.begin() + start, _found.begin() + middle, _found.end(), IsBefore);
  }
}

// All cards are of one colour: these are flushes, except for straights and for full houses with three 1s.
void Combinations::AddFlushes(CardSet from, uint32_t missing, CardSet chosen) {
  if (from.Count() < missing) return;
  for (const Card* card : from) {
    CardSet cards = chosen | card;
    if (missing > 1) {
      // Goes on with lower cards only, so no set is found twice: for identifier 8 the mask leaves
      // 0 to 7.
      AddFlushes(from & CardSet(CardSet(card).Bits() - 1), missing - 1, cards);
    } else if (!CombinationRules::IsAStraight(cards) &&
               !(cards.Contains(kM1) && CombinationRules::IsAFullHouse(cards))) {
      Add(cards, Kind::Flush);
    }
  }
}

void Combinations::AddFullHouses() {
  if (_largestGroup < 3) return;
  for (uint32_t i = 0; i < _groupsCount; ++i) {
    // The three is chosen before the pair, so the list goes by the three first, as
    // CombinationRules::Compare does.
    ForEachSubset(_groups[i], 3, [&](CardSet three) {
      for (uint32_t other = 0; other < _groupsCount; ++other) {
        // A pair of the same value would make five of a kind.
        if (other == i) continue;
        ForEachSubset(_groups[other], 2, [&](CardSet pair) { Add(three | pair, Kind::FullHouse); });
      }
    });
  }
}

void Combinations::AddStraightFlushes() {
  if (!_runs) return;
  auto start = static_cast<std::ptrdiff_t>(_found.size());
  for (CardSet color : kFlushCards) AddStraights(_cards & color, Kind::StraightFlush);
  // Straights were added colour by colour, so they need sorting across the colours.
  std::sort(_found.begin() + start, _found.end(), IsBefore);
}

}  // namespace Tessivar::RulesEngine
