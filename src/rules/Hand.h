#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Event.h"
#include "rules/CardSet.h"

namespace Tessivar::RulesEngine {

// The cards of a hand, from the lowest to the highest; those of a shuffled deck in the order of the deck. Valid until
// the hand changes.
class CardView {
 public:
  class Iterator {
   public:
    using value_type = const Card*;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    Iterator(CardSet::Iterator rest, const Card* const* ordered) : _rest(rest), _ordered(ordered) {}
    const Card* operator*() const { return _ordered ? *_ordered : *_rest; }
    Iterator& operator++() {
      ++_rest;
      if (_ordered) ++_ordered;
      return *this;
    }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    bool operator==(const Iterator& other) const { return _rest == other._rest; }

   private:
    CardSet::Iterator _rest;
    const Card* const* _ordered = nullptr;
  };

  using value_type = const Card*;
  using const_iterator = Iterator;

  CardView(CardSet cards, const CardList* order) : _cards(cards), _order(order) {}

  Iterator begin() const { return {_cards.begin(), _order ? _order->data() : nullptr}; }
  Iterator end() const { return {}; }
  size_t size() const { return _cards.Count(); }
  bool empty() const { return _cards.Empty(); }
  // There must be such a card.
  const Card* operator[](size_t position) const;
  const Card* front() const { return *begin(); }
  const Card* back() const { return _order ? _order->back() : _cards.Highest(); }

  operator CardList() const { return {begin(), end()}; }

 private:
  CardSet _cards;
  const CardList* _order;
};

// A set of cards: what a player holds, has selected or has played. It knows which combination it forms, whether it
// beats another one, and lists every combination that its cards can form. Changes are announced.
//
// Hands are as cheap to copy as a few numbers. A copy has the same cards but nobody listens to it yet.
class Hand {
 public:
  // The numbers are stored, and they rank: a combination of a higher kind is greater.
  enum class Combination : int32_t {
    None,
    Empty,
    Single,
    Pair,
    ThreeOfAKind,
    Straight,
    Flush,
    FullHouse,
    StraightFlush,
    Tessivar,
    BrakkOfFive,
    BrakkOfSix,
    BrakkOfSeven
  };

  // 16 cards are dealt; a set's winner holds one more during the exchange of cards.
  static constexpr uint32_t kMaxHandSize = 17;
  // The most cards of one value in the box.
  static constexpr uint32_t kMaxTupleSize = 7;

  // The hand, the cards added and the cards removed; either is null when the change could not have any.
  using DidChange = Engine::Event<const Hand&, const CardSet*, const CardSet*>;

  // Whatever adds cards to those held throws std::invalid_argument, and adds none, when there would be too many or one
  // is held twice.
  Hand() = default;
  explicit Hand(CardSet cards) : Hand(cards, kMaxHandSize) {}
  explicit Hand(const CardList& cards) : Hand(cards, kMaxHandSize) {}
  // For cards whose combination is known.
  Hand(CardSet cards, Combination combinationType) : _cards(cards), _combinationType(combinationType) {}
  Hand(const Hand& other) : Hand(other, kMaxHandSize) {}
  // Like SetCards: who listens to this hand goes on doing so.
  Hand& operator=(const Hand& other) {
    SetCards(other);
    return *this;
  }

  CardView Cards() const { return {_cards, _order.get()}; }
  CardSet Set() const { return _cards; }
  uint32_t Count() const { return _cards.Count(); }
  bool Empty() const { return _cards.Empty(); }
  uint32_t MaxHandSize() const { return _maxHandSize; }
  bool Contains(const Card* card) const { return _cards.Contains(card); }
  bool Contains(uint32_t value, Card::Color color) const { return GetCard(value, color) != nullptr; }
  // The first card of exactly this value and colour, or none.
  const Card* GetCard(uint32_t value, Card::Color color) const;

  Combination CombinationType() const { return _combinationType; }
  bool IsBrakkOf() const;
  bool IsATuple() const;
  bool IsAStraight() const;
  bool IsAFlush() const;
  bool IsAStraightFlush() const { return IsAStraight() && IsAFlush(); }
  bool IsAFullHouse() const;

  void AddCard(const Card* card);
  void AddCards(const Hand& other) { AddCards(other._cards); }
  void AddCards(CardSet cards);
  // Unsorted, they follow the cards already there in the order of the list.
  void AddCards(const CardList& cards, bool sort);
  void SetCards(const Hand& other) { SetCards(other._cards); }
  void SetCards(CardSet cards);
  // Removing throws std::out_of_range, and removes nothing, when a card is not there.
  void RemoveCard(const Card* card) { RemoveCards(CardSet(card)); }
  void RemoveCards(const Hand& other) { RemoveCards(other._cards); }
  void RemoveCards(CardSet cards);
  void Clear();

  DidChange& HandDidChange() const;

  // By kind, then by the cards from the highest down; full houses by their three, then their pair. Negative when this
  // hand is less.
  int CompareTo(const Hand& other, bool compareIdentifiers) const;
  int CompareTo(const Hand* other) const { return other ? CompareTo(*other, true) : 1; }
  bool GreaterThan(const Hand& other, bool compareIdentifiers) const {
    return CompareTo(other, compareIdentifiers) > 0;
  }
  bool LessThan(const Hand& other, bool compareIdentifiers) const { return CompareTo(other, compareIdentifiers) < 0; }
  // The same cards.
  friend bool operator==(const Hand& a, const Hand& b) { return a._cards == b._cards; }
  uint32_t GetHashCode() const;
  // "[Pair: 5G #25, 5G #26]"
  std::string ToString() const;

  // Whether this may follow the hand on the table; none or an empty one lets any combination open the trick.
  bool CanBePlayedOnTopOf(const Hand* tableHand) const;
  // The parts of a full house; throws std::out_of_range for any other hand.
  void SplitFull(CardList& three, CardList& pair) const;

  // Every combination that the cards can form, each once, from the least to the greatest. Players rely on this order.
  std::vector<Hand> AllCombinations() const;
  std::vector<Hand> AllCombinationsContainingM1() const;
  // Those that may be played now. When the next player has one card left, only the highest single may be played, and it
  // may not open a trick while there is anything else to open with.
  std::vector<Hand> AllCombinationsOnTopOf(const Hand* tableHand, bool nextPlayerHasOneCard, bool mustPlayM1) const;
  // Passing is always allowed, except with the multicoloured 1 to play, or with something to play while the next player
  // has one card left.
  bool CanPassOnTopOf(const Hand* tableHand, bool nextPlayerHasOneCard, bool mustPlayM1) const;

  // Every subset of the cards of these sizes, at most seven, by size and then by the positions of its cards.
  std::vector<Hand> AllPartialPermutations(uint32_t minSize, uint32_t maxSize) const;
  // A hand for every choice of one card from each list.
  static std::vector<Hand> AllStraights(const CardList& a, const CardList& b, const CardList& c, const CardList& d,
                                        const CardList& e);

 protected:
  Hand(CardSet cards, uint32_t maxHandSize);
  Hand(const CardList& cards, uint32_t maxHandSize);
  Hand(const Hand& other, uint32_t maxHandSize);

  // Replaces the cards, in any order, without telling anybody.
  void SetOrderedCards(CardList cards);

 private:
  void CheckLimit(uint32_t count) const;
  void CheckNotHeld(CardSet cards) const;
  void Change(CardSet cards, const CardSet* added, const CardSet* removed, CardList order = {});

  CardSet _cards;
  // Only while the cards are not in their natural order.
  std::unique_ptr<CardList> _order;
  // Only once somebody listens.
  mutable std::unique_ptr<DidChange> _handDidChange;
  Combination _combinationType = Combination::Empty;
  uint32_t _maxHandSize = kMaxHandSize;
};

class CombinationMethods {
 public:
  // Four cards or more of one value.
  static constexpr bool IsABrakk(Hand::Combination kind) { return kind >= Hand::Combination::Tessivar; }
  static constexpr bool IsA5CardsCombination(Hand::Combination kind) {
    return kind >= Hand::Combination::Straight && kind <= Hand::Combination::StraightFlush;
  }
};

}  // namespace Tessivar::RulesEngine

template <>
struct Engine::EnumNames<Tessivar::RulesEngine::Hand::Combination> {
  using Combination = Tessivar::RulesEngine::Hand::Combination;
  static constexpr std::pair<std::string_view, Combination> kNames[] = {{"None", Combination::None},
                                                                        {"Empty", Combination::Empty},
                                                                        {"Single", Combination::Single},
                                                                        {"Pair", Combination::Pair},
                                                                        {"ThreeOfAKind", Combination::ThreeOfAKind},
                                                                        {"Straight", Combination::Straight},
                                                                        {"Flush", Combination::Flush},
                                                                        {"FullHouse", Combination::FullHouse},
                                                                        {"StraightFlush", Combination::StraightFlush},
                                                                        {"Tessivar", Combination::Tessivar},
                                                                        {"BrakkOfFive", Combination::BrakkOfFive},
                                                                        {"BrakkOfSix", Combination::BrakkOfSix},
                                                                        {"BrakkOfSeven", Combination::BrakkOfSeven}};
};
