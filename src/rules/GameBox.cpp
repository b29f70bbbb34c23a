/*
 * Serves pointers to the cards of kCards, so a given card is the same object whichever box it is
 * taken from.
 */
#include "rules/GameBox.h"

#include "rules/Deck.h"

namespace Tessivar::RulesEngine {

const CardList& GameBox::Cards() const {
  // Built on the first call and then shared by all boxes.
  static const CardList cards = [] {
    CardList all;
    for (const Card& card : kCards) all.push_back(&card);
    return all;
  }();
  return cards;
}

void GameBox::SetFullDeck(Deck& deck) const {
  deck.Clear();
  deck.AddCards(Cards(), true);
}

const Card* GameBox::GetCard(Card::Color color, uint32_t value) const {
  for (const Card* card : Cards()) {
    if (card->color == color && card->value == value) return card;
  }
  throw std::runtime_error("The box has no such card");
}

}  // namespace Tessivar::RulesEngine
