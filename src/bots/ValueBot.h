#pragma once

#include <vector>

#include "bots/OpeningBot.h"

namespace Tessivar::RulesEngine {

// Judges a move by what it leaves behind: a hand is worth the sum of all combinations that it can form. It keeps its
// strong combinations together and sheds the cards that fit nowhere.
class ValueBot : public OpeningBot {
 public:
  ValueBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me,
           bool playsTheBestSingleCardWhenOpeningATurn, bool discardHighestNumberOfCards)
      : ValueBot("ValueBot", std::move(game), std::move(me), playsTheBestSingleCardWhenOpeningATurn,
                 discardHighestNumberOfCards) {}

  static uint32_t ValueForCombination(Hand::Combination combination);
  // Of one combination: its kind's worth and its highest card's value.
  static uint32_t ValueForHand(const Hand& hand);
  static uint32_t GlobalValueForHand(CardSet cards);

  // The combinations are tried in their order; there must be one.
  static Hand SelectBestAllowedCombination(const Hand& playerHand, const std::vector<Hand>& allowedCombinations,
                                           bool discardHighestNumberOfCards);

 protected:
  ValueBot(std::string moduleName, std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me,
           bool playsTheBestSingleCardWhenOpeningATurn, bool discardHighestNumberOfCards)
      : OpeningBot(std::move(moduleName), std::move(game), std::move(me)),
        _playsTheBestSingleCardWhenOpeningATurn(playsTheBestSingleCardWhenOpeningATurn),
        _discardHighestNumberOfCards(discardHighestNumberOfCards) {}

  Hand SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) override;

 private:
  const bool _playsTheBestSingleCardWhenOpeningATurn;
  const bool _discardHighestNumberOfCards;
};

}  // namespace Tessivar::RulesEngine
