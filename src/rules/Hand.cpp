/*
 * Keeps a hand as a set of cards together with the combination they form, and leaves the rules of
 * play to CombinationRules and Combinations. Methods that add or remove cards check them first and
 * then go through Change, which stores the cards, works out the combination again and tells the
 * listeners. A failed check therefore leaves the hand as it was. An order other than the natural
 * one is kept in a separate list, which lasts until the next change.
 */
#include "rules/Hand.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "rules/CombinationRules.h"
#include "rules/Combinations.h"

namespace Tessivar::RulesEngine {

namespace {

// A card listed twice is silently merged into one, so callers that must refuse repeats check the
// list first.
CardSet SetOf(const CardList& cards) {
  CardSet set;
  for (const Card* card : cards) set |= card;
  return set;
}

std::invalid_argument AlreadyHeld(const Card* card) {
  return std::invalid_argument(fmt::format("Card {} is already in this Hand", card->ToString()));
}

// Looks only for repeats within the list; CheckNotHeld compares with the cards already in the
// hand.
void CheckForRepeats(const CardList& cards) {
  CardSet seen;
  for (const Card* card : cards) {
    if (seen.Contains(card)) throw AlreadyHeld(card);
    seen |= card;
  }
}

}  // namespace

// Walks from the first card, as a set has no direct access by position; the cost grows with the
// position.
const Card* CardView::operator[](size_t position) const {
  auto card = begin();
  while (position-- > 0) ++card;
  return *card;
}

Hand::Hand(CardSet cards, uint32_t maxHandSize) : _maxHandSize(maxHandSize) {
  CheckLimit(cards.Count());
  _cards = cards;
  _combinationType = CombinationRules::KindOf(cards);
}

Hand::Hand(const CardList& cards, uint32_t maxHandSize) : _maxHandSize(maxHandSize) { AddCards(cards, true); }

// The count needs checking only when the source may hold more than this hand. Neither a special
// order nor the listeners are copied.
Hand::Hand(const Hand& other, uint32_t maxHandSize)
    : _cards(other._cards), _combinationType(other._combinationType), _maxHandSize(maxHandSize) {
  if (other._maxHandSize > maxHandSize) CheckLimit(Count());
}

const Card* Hand::GetCard(uint32_t value, Card::Color color) const {
  for (const Card* card : Cards()) {
    if (card->value == value && card->color == color) return card;
  }
  return nullptr;
}

bool Hand::IsBrakkOf() const { return CombinationMethods::IsABrakk(_combinationType); }
// These ask the cards, not the stored kind: a straight flush has a single kind but is both a
// straight and a flush.
bool Hand::IsATuple() const { return CombinationRules::IsATuple(_cards); }
bool Hand::IsAStraight() const { return CombinationRules::IsAStraight(_cards); }
bool Hand::IsAFlush() const { return CombinationRules::IsAFlush(_cards); }
bool Hand::IsAFullHouse() const { return CombinationRules::IsAFullHouse(_cards); }

void Hand::AddCard(const Card* card) { AddCards(CardSet(card)); }

void Hand::AddCards(CardSet cards) {
  // Cards already held count twice here, so adding a held card to a full hand fails for the limit,
  // not for the repeat.
  CheckLimit(Count() + cards.Count());
  CheckNotHeld(cards);
  Change(_cards | cards, &cards, nullptr);
}

void Hand::AddCards(const CardList& cards, bool sort) {
  CheckLimit(Count() + static_cast<uint32_t>(cards.size()));
  CheckForRepeats(cards);
  CardSet added = SetOf(cards);
  CheckNotHeld(added);
  CardList order;
  if (!sort) {
    // Starts with the cards in their present order, which may itself be a special one. When
    // sorting, the list stays empty and Change drops any order.
    order = Cards();
    order.insert(order.end(), cards.begin(), cards.end());
  }
  Change(_cards | added, &added, nullptr, std::move(order));
}

void Hand::SetCards(CardSet cards) {
  // Both differences are taken before the cards are replaced. Listeners are told even if both are
  // empty.
  CardSet added = cards - _cards;
  CardSet removed = _cards - cards;
  Change(cards, &added, &removed);
}

void Hand::RemoveCards(CardSet cards) {
  if (!_cards.Contains(cards)) {
    throw std::out_of_range(
        fmt::format("Card not found : {} in {}", (cards - _cards).Lowest()->ToString(), ToString()));
  }
  Change(_cards - cards, nullptr, &cards);
}

void Hand::Clear() {
  if (Empty()) return;
  // A copy is needed: Change empties _cards before the listeners read what was removed.
  CardSet removed = _cards;
  Change({}, nullptr, &removed);
}

// Const, so that one can listen to a hand one may not change; the event is made at the first
// request.
Hand::DidChange& Hand::HandDidChange() const {
  if (!_handDidChange) _handDidChange = std::make_unique<DidChange>();
  return *_handDidChange;
}

int Hand::CompareTo(const Hand& other, bool compareIdentifiers) const {
  return CombinationRules::Compare(_cards, _combinationType, other._cards, other._combinationType, compareIdentifiers);
}

// The shift binds tighter than the xor, so the upper 32 bits are folded into the lower. The order
// of the cards plays no part, which fits operator==.
uint32_t Hand::GetHashCode() const { return static_cast<uint32_t>(_cards.Bits() ^ _cards.Bits() >> 32); }

std::string Hand::ToString() const {
  std::vector<std::string> cards;
  for (const Card* card : Cards()) cards.push_back(card->ToString());
  return fmt::format("[{}: {}]", Engine::NameOf(_combinationType), fmt::join(cards, ", "));
}

// No hand on the table is treated as an empty one, so the rules need no case for null.
bool Hand::CanBePlayedOnTopOf(const Hand* tableHand) const {
  static const Hand kNoHand;
  const Hand& table = tableHand ? *tableHand : kNoHand;
  return CombinationRules::CanBePlayedOnTopOf(_cards, _combinationType, table._cards, table._combinationType);
}

void Hand::SplitFull(CardList& three, CardList& pair) const {
  if (!IsAFullHouse()) throw std::out_of_range(fmt::format("Not a full house: {}", ToString()));
  CardSet threeCards = CombinationRules::ThreeOf(_cards);
  CardSet pairCards = _cards - threeCards;
  three.assign(threeCards.begin(), threeCards.end());
  pair.assign(pairCards.begin(), pairCards.end());
}

std::vector<Hand> Hand::AllCombinations() const { return Combinations(_cards).Hands(); }

std::vector<Hand> Hand::AllCombinationsContainingM1() const {
  Combinations combinations(_cards);
  combinations.KeepThoseWith(kM1);
  return combinations.Hands();
}

std::vector<Hand> Hand::AllCombinationsOnTopOf(const Hand* tableHand, bool nextPlayerHasOneCard,
                                               bool mustPlayM1) const {
  return Combinations::OnTopOf(_cards, tableHand, nextPlayerHasOneCard, mustPlayM1).Hands();
}

bool Hand::CanPassOnTopOf(const Hand* tableHand, bool nextPlayerHasOneCard, bool mustPlayM1) const {
  if (mustPlayM1) return false;
  // The combinations are worked out only if the next player has one card left. The duty to play
  // the 1 is passed as false because that case has returned above.
  return !nextPlayerHasOneCard || Combinations::OnTopOf(_cards, tableHand, true, false).Empty();
}

// Grows the subsets by one card per round. Each remembers the position after its last card and
// takes only later ones, so none is found twice: from A, B, C come A, B, C, then AB, AC, BC, then
// ABC.
std::vector<Hand> Hand::AllPartialPermutations(uint32_t minSize, uint32_t maxSize) const {
  struct Subset {
    CardSet cards;
    size_t next;
  };
  CardList cards = Cards();
  std::vector<Hand> found;
  std::vector<Subset> level = {{{}, 0}};
  for (uint32_t size = 1; size <= std::min(maxSize, kMaxTupleSize) && !level.empty(); ++size) {
    std::vector<Subset> longer;
    for (const Subset& subset : level) {
      for (size_t i = subset.next; i < cards.size(); ++i) longer.push_back({subset.cards | cards[i], i + 1});
    }
    level = std::move(longer);
    // Sizes below the minimum are still built, since the larger subsets grow from them.
    if (size < minSize) continue;
    for (const Subset& subset : level) found.emplace_back(subset.cards);
  }
  return found;
}

std::vector<Hand> Hand::AllStraights(const CardList& a, const CardList& b, const CardList& c, const CardList& d,
                                     const CardList& e) {
  // Starts with one empty hand and multiplies by each list: lists of 2, 1, 1, 3 and 1 cards give 6
  // hands, and an empty list gives none. Whether the values form a straight is not checked.
  std::vector<Hand> straights = {Hand()};
  for (const CardList* cards : {&a, &b, &c, &d, &e}) {
    std::vector<Hand> longer;
    for (const Hand& straight : straights) {
      for (const Card* card : *cards) longer.emplace_back(straight.Set() | card);
    }
    straights = std::move(longer);
  }
  return straights;
}

// The cards must all be different: a CardView steps through the set and the list together, so both
// need the same length.
void Hand::SetOrderedCards(CardList cards) {
  _cards = SetOf(cards);
  _combinationType = CombinationRules::KindOf(_cards);
  _order = std::make_unique<CardList>(std::move(cards));
}

// Takes the count the hand would have after the change. With a limit of 17, 17 passes and 18
// throws.
void Hand::CheckLimit(uint32_t count) const {
  if (count <= _maxHandSize) return;
  throw std::invalid_argument(fmt::format("A Hand is limited to {} Cards({})", _maxHandSize, count));
}

void Hand::CheckNotHeld(CardSet cards) const {
  if (CardSet held = _cards & cards; !held.Empty()) throw AlreadyHeld(held.Lowest());
}

void Hand::Change(CardSet cards, const CardSet* added, const CardSet* removed, CardList order) {
  _cards = cards;
  _combinationType = CombinationRules::KindOf(cards);
  _order = order.empty() ? nullptr : std::make_unique<CardList>(std::move(order));
  // Comes last, so that listeners see the new cards and combination. The two sets belong to the
  // caller and are valid only during the call.
  if (_handDidChange) (*_handDidChange)(*this, added, removed);
}

}  // namespace Tessivar::RulesEngine
