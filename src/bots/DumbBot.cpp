/*
 * Plays the front of the list that the bot's hand offers, both on an ordinary turn and when the
 * multicoloured 1 is needed. That is the weakest hand only while those lists run weakest first.
 */
#include "bots/DumbBot.h"

namespace Tessivar::RulesEngine {

Hand DumbBot::SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) {
  auto allowed = Me().Hand().AllCombinationsOnTopOf(tableCards, nextPlayerHasOneCard, false);
  if (allowed.empty()) {
    Log("has nothing to play");
    return {};
  }
  Log([&] { return "plays the worst combination: " + allowed.front().ToString(); });
  return allowed.front();
}

Hand DumbBot::SelectHandWithM1() {
  auto combinations = Me().Hand().AllCombinationsContainingM1();
  if (!Test(!combinations.empty(), "AllCombinationsContainingM1 is empty", 2)) return {};
  Log([&] { return "plays the worst combination containing multicolor 1: " + combinations.front().ToString(); });
  return combinations.front();
}

}  // namespace Tessivar::RulesEngine
