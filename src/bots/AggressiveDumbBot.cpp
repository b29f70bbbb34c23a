/*
 * Opens a game turn with its highest single card, unless the next player is down to one card; in
 * the other cases it picks from the combinations allowed on the table.
 */
#include "bots/AggressiveDumbBot.h"

namespace Tessivar::RulesEngine {

Hand AggressiveDumbBot::SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) {
  if (OpensAGameTurn() && !nextPlayerHasOneCard) {
    Hand best{CardSet(Me().BestCard())};
    Log([&] { return "plays highest single card: " + best.ToString(); });
    return best;
  }
  auto allowed = Me().Hand().AllCombinationsOnTopOf(tableCards, nextPlayerHasOneCard, false);
  if (allowed.empty()) {
    Log("has nothing to play");
    return {};
  }
  // Strongest means last here, so the choice relies on the order in which AllCombinationsOnTopOf
  // lists them.
  Log([&] { return "plays strongest possible valid combo: " + allowed.back().ToString(); });
  return allowed.back();
}

}  // namespace Tessivar::RulesEngine
