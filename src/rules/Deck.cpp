/*
 * Each operation reads the whole list of cards and puts a new one back with SetOrderedCards, so
 * the order left by a shuffle is the order in which DealCards hands out.
 */
#include "rules/Deck.h"

#include "rules/GameBox.h"
#include "rules/Player.h"

namespace Tessivar::RulesEngine {

void Deck::FillWithContentOfGameBox(const GameBox& gameBox) {
  SetOrderedCards({gameBox.Cards().begin(), gameBox.Cards().end()});
}

void Deck::ShuffleCards(RandomGenerator& generator) {
  CardList cards = Cards();
  generator.Shuffle(cards);
  SetOrderedCards(std::move(cards));
}

void Deck::DealCards(std::span<Player* const> players, bool sort) {
  std::vector<CardList> piles(players.size());
  size_t next = 0;
  // With four players, cards 0, 4 and 8 go to the first and 1, 5 and 9 to the second. There must
  // be a player while cards remain, as the modulus is the number of piles.
  for (const Card* card : Cards()) piles[next++ % piles.size()].push_back(card);
  SetOrderedCards({});
  for (size_t i = 0; i < players.size(); ++i) {
    players[i]->HandToPlay().Clear();
    players[i]->Hand().Clear();
    players[i]->Hand().AddCards(piles[i], sort);
  }
}

const Card* Deck::GetCardAndRemove(Card::Color color, uint32_t value) {
  const Card* card = GetCard(value, color);
  if (!card) throw std::runtime_error("The deck has no such card");
  CardList cards = Cards();
  std::erase(cards, card);
  SetOrderedCards(std::move(cards));
  return card;
}

}  // namespace Tessivar::RulesEngine
