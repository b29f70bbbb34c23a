#pragma once

#include <string>
#include <vector>

#include "rules/Hand.h"

namespace Tessivar {

// Tells a player, in his language, why the cards he has selected can't be played.
class WhyMessage {
 public:
  using Hand = RulesEngine::Hand;

  // Cards on an empty table are none.
  static std::string LocalizedContextualHelpMessage(const Hand* tableCards, const Hand& currentHandToPlay,
                                                    const std::vector<Hand>& allowedCombinations, bool mustPlayM1,
                                                    bool nextPlayerHasOneCard);
  // Little pictures of the cards; one of them may be larger.
  static std::string HandToString(const Hand& hand, int32_t cardToHighlight = -1);
  // The last place at which two hands differ by value or colour, or -1.
  static int32_t DifferenceIndex(const Hand& a, const Hand& b);

 private:
  static std::string CompareWithTable(const Hand& table, const Hand& selection, bool canPlay);
  static std::string CompareSameKind(const Hand& table, const Hand& selection);
};

}  // namespace Tessivar
