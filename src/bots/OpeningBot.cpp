/*
 * Remembers that the bot starts a trick when the turn begins on its move, until someone plays or
 * passes. SelectHandWithM1 takes the last entry, the strongest of a weakest-first list.
 */
#include "bots/OpeningBot.h"

namespace Tessivar::RulesEngine {

void OpeningBot::GameTurnDidStart(const IContext& context) {
  if (context.CurrentPlayer() != &Me()) return;
  _opensAGameTurn = true;
  Log("will open the turn");
}

Hand OpeningBot::SelectHandWithM1() {
  auto combinations = Me().Hand().AllCombinationsContainingM1();
  if (!Test(!combinations.empty(), "AllCombinationsContainingM1 is empty", 2)) return {};
  Log([&] { return "plays highest possible card combo containing multicolor 1: " + combinations.back().ToString(); });
  return combinations.back();
}

}  // namespace Tessivar::RulesEngine
