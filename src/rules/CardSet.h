#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <iterator>
#include <utility>

#include "rules/Card.h"

namespace Tessivar::RulesEngine {

inline constexpr uint32_t kCardCount = 64;

namespace Detail {

constexpr Card::Color ColorAt(uint32_t position) {
  return position < 2 ? Card::Color::Green : position < 4 ? Card::Color::Yellow : Card::Color::Red;
}

constexpr Card MakeCard(uint32_t identifier) {
  if (identifier == 6) return {identifier, Card::Color::Multi, 1};
  if (identifier < 6) return {identifier, ColorAt(identifier), 1};
  if (identifier < 61) return {identifier, ColorAt((identifier - 7) % 6), 2 + (identifier - 7) / 6};
  if (identifier < 63) return {identifier, ColorAt((identifier - 61) * 2), Card::ValuePhoenix};
  return {identifier, Card::Color::Red, Card::ValueDragon};
}

template <size_t... I>
constexpr std::array<Card, kCardCount> MakeCards(std::index_sequence<I...>) {
  return {MakeCard(I)...};
}

}  // namespace Detail

// Every card there is, by identifier. Identifiers grow with value, then colour, so this is also the order of the cards.
// A card is the same object for everybody: it may be kept and compared by its address.
inline constexpr std::array<Card, kCardCount> kCards = Detail::MakeCards(std::make_index_sequence<kCardCount>());

// A set of cards, one bit for each identifier: as cheap as a number. It lists its cards in their order.
class CardSet {
 public:
  class Iterator {
   public:
    using value_type = const Card*;
    using difference_type = std::ptrdiff_t;

    constexpr Iterator() = default;
    constexpr explicit Iterator(uint64_t rest) : _rest(rest) {}
    constexpr const Card* operator*() const { return &kCards[std::countr_zero(_rest)]; }
    constexpr Iterator& operator++() {
      _rest &= _rest - 1;
      return *this;
    }
    constexpr Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    constexpr bool operator==(const Iterator&) const = default;

   private:
    uint64_t _rest = 0;
  };

  constexpr CardSet() = default;
  constexpr explicit CardSet(uint64_t bits) : _bits(bits) {}
  constexpr CardSet(const Card* card) : _bits(uint64_t{1} << card->identifier % kCardCount) {}

  constexpr uint64_t Bits() const { return _bits; }
  // Sums neighbouring bits, then pairs and so on. The compiler's own way is a library call on most processors.
  constexpr uint32_t Count() const {
    uint64_t sums = _bits - (_bits >> 1 & 0x5555555555555555);
    sums = (sums & 0x3333333333333333) + (sums >> 2 & 0x3333333333333333);
    return static_cast<uint32_t>(((sums + (sums >> 4)) & 0x0F0F0F0F0F0F0F0F) * 0x0101010101010101 >> 56);
  }
  constexpr bool Empty() const { return _bits == 0; }
  constexpr bool Contains(CardSet other) const { return (_bits & other._bits) == other._bits; }
  // None of an empty set.
  constexpr const Card* Lowest() const { return _bits ? &kCards[std::countr_zero(_bits)] : nullptr; }
  constexpr const Card* Highest() const { return _bits ? &kCards[63 - std::countl_zero(_bits)] : nullptr; }

  constexpr Iterator begin() const { return Iterator(_bits); }
  constexpr Iterator end() const { return {}; }

  friend constexpr CardSet operator|(CardSet a, CardSet b) { return CardSet(a._bits | b._bits); }
  friend constexpr CardSet operator&(CardSet a, CardSet b) { return CardSet(a._bits & b._bits); }
  friend constexpr CardSet operator-(CardSet a, CardSet b) { return CardSet(a._bits & ~b._bits); }
  constexpr CardSet& operator|=(CardSet other) { return *this = *this | other; }
  constexpr CardSet& operator-=(CardSet other) { return *this = *this - other; }
  constexpr bool operator==(const CardSet&) const = default;

 private:
  uint64_t _bits = 0;
};

inline constexpr CardSet kM1 = &kCards[6];

}  // namespace Tessivar::RulesEngine
