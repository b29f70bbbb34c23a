#pragma once

#include "rules/CardSet.h"

namespace Tessivar::RulesEngine {

class Deck;

// The 64 cards of a game, in the order from which every shuffle starts.
class GameBox {
 public:
  const CardList& Cards() const;
  CardList Clone() const { return Cards(); }

  void SetFullDeck(Deck& deck) const;

  // The first card of exactly this colour and value; throws std::runtime_error when the box has none.
  const Card* GetCard(Card::Color color, uint32_t value) const;

  // All cards of exactly this colour and value, in the order of the collection.
  template <class Cards>
  static CardList FindCardWithColorAndValue(const Cards& cards, Card::Color color, uint32_t value) {
    CardList found;
    for (const Card* card : cards) {
      if (card->color == color && card->value == value) found.push_back(card);
    }
    return found;
  }

  template <class Cards>
  static const Card* FindCardWithIdentifier(const Cards& cards, uint32_t identifier) {
    for (const Card* card : cards) {
      if (card->identifier == identifier) return card;
    }
    return nullptr;
  }
};

}  // namespace Tessivar::RulesEngine
