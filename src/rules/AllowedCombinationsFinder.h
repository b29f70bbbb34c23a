#pragma once

#include <optional>
#include <vector>

#include "rules/Combinations.h"

namespace Tessivar::RulesEngine {

// What a player may put on the table, as of the moment when he was asked to play: later changes of his hand or of the
// table don't matter.
class AllowedCombinationsFinder {
 public:
  AllowedCombinationsFinder(const Hand& playerHand, const Hand* tableHand, bool nextPlayerHasOneCard, bool mustPlayM1);

  // From the least to the greatest; found when first asked for.
  const std::vector<Hand>& AllowedCombinations() const;

  // The same answers, without making hands.
  const Combinations& Found() const;
  bool Contains(const Hand& hand) const { return Found().Contains(hand.Set()); }

 private:
  CardSet _playerHand;
  std::optional<Hand> _tableHand;
  bool _nextPlayerHasOneCard;
  bool _mustPlayM1;
  mutable std::optional<Combinations> _found;
  mutable std::optional<std::vector<Hand>> _allowedCombinations;
};

}  // namespace Tessivar::RulesEngine
