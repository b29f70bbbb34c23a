#pragma once

#include <array>
#include <vector>

#include "rules/Hand.h"

namespace Tessivar::RulesEngine {

// The combinations that a set of cards can form, from the least to the greatest, as bare sets of cards: a hand can have
// thousands of them, an unseen deck tens of thousands.
//
// Each kind is generated in its final order. Cards compare from the highest down and identifiers are in the order of
// the cards, so that sets of one size are in order when they are in order as numbers.
class Combinations {
 public:
  using Kind = Hand::Combination;

  struct Combination {
    CardSet cards;
    Kind kind;
  };

  explicit Combinations(CardSet cards) : Combinations(cards, Kind::Empty) {}
  // Leaves out the kinds that can't be played on a table of this kind.
  Combinations(CardSet cards, Kind table);
  // Those that may be played on the table.
  static Combinations OnTopOf(CardSet cards, const Hand* tableHand, bool nextPlayerHasOneCard, bool mustPlayM1);

  void KeepThoseWith(CardSet cards);

  bool Empty() const { return _found.empty(); }
  bool Contains(CardSet cards) const;
  const std::vector<Combination>& All() const { return _found; }
  std::vector<Hand> Hands() const;

 private:
  void AddTuples(Kind kind, uint32_t size);
  void AddStraights(CardSet from, Kind kind);
  void AddStraights(CardSet from, Kind kind, uint32_t value, uint32_t lowest, CardSet chosen, uint32_t colors);
  void AddFlushes();
  void AddFlushes(CardSet from, uint32_t missing, CardSet chosen);
  void AddFullHouses();
  void AddStraightFlushes();
  void Add(CardSet cards, Kind kind) { _found.push_back({cards, kind}); }

  // The cards of one value: a bit for each, and where these bits are in a set of cards.
  struct Group {
    uint32_t pattern;
    uint32_t shift;
  };
  template <class Use>
  static void ForEachSubset(const Group& group, uint32_t size, Use use);

  CardSet _cards;
  std::vector<Combination> _found;
  // By ascending value, without those that are missing.
  std::array<Group, Card::ValueDragon> _groups;
  uint32_t _groupsCount = 0;
  uint32_t _largestGroup = 0;
  // A bit for each value from which five in a row are there.
  uint32_t _runs = 0;
};

}  // namespace Tessivar::RulesEngine
