/*
 * Deals fixed hands for the scripted sets and leaves all later ones to an ordinary croupier.
 */
#include "rules/TutorialCroupier.h"

#include "rules/Deck.h"
#include "rules/Player.h"

namespace Tessivar::RulesEngine {

// Indexed by set, then by seat. There is one scripted set, so set index 1 already goes to the
// ordinary croupier.
const TutorialCroupier::Script& TutorialCroupier::TutorialCardsTargets() {
  static const Script script = {{
      *CardTarget::FromString("3G, 3Y, 3Y, 4G, 4G, 4Y, 5G, 5Y, 5R, 6G, 6G, 6Y, 7G, 7G, 7Y, 9G"),
      *CardTarget::FromString("1R, 1R, 1M, 2Y, 2Y, 2R, 4R, 4R, 7R, 8G, 8G, 9Y, 10Y, 10R, 10R, 12R"),
      *CardTarget::FromString("1G, 1G, 2G, 2G, 3G, 3R, 3R, 6Y, 8Y, 8Y, 9G, 9Y, 9R, 9R, 10G, 10Y"),
      *CardTarget::FromString("1Y, 1Y, 2R, 4Y, 5G, 5Y, 5R, 6R, 6R, 7Y, 7R, 8R, 8R, 10G, 11G, 11Y"),
  }};
  return script;
}

void TutorialCroupier::DealCards(std::span<Player* const> players, uint32_t setIndex) {
  const Script& script = TutorialCardsTargets();
  if (setIndex >= script.size()) return _croupier.DealCards(players, setIndex);
  Deck deck;
  deck.FillWithContentOfGameBox(_gameBox);
  // At most four players, as the script has four hands.
  for (size_t i = 0; i < players.size(); ++i) {
    for (const CardTarget& target : script[setIndex][i]) {
      // Removing each card makes two equal targets, such as 3Y twice, take two different cards.
      players[i]->Hand().AddCard(deck.GetCardAndRemove(target.Color, target.Value));
    }
  }
}

}  // namespace Tessivar::RulesEngine
