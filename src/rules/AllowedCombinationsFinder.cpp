#include "rules/AllowedCombinationsFinder.h"

#include <algorithm>

namespace Tessivar::RulesEngine {

AllowedCombinationsFinder::AllowedCombinationsFinder(const Hand& playerHand, const Hand* tableHand,
                                                     bool nextPlayerHasOneCard, bool mustPlayM1)
    : _playerHand(playerHand.Set()), _nextPlayerHasOneCard(nextPlayerHasOneCard), _mustPlayM1(mustPlayM1) {
  if (tableHand) _tableHand.emplace(*tableHand);
}

const std::vector<Hand>& AllowedCombinationsFinder::AllowedCombinations() const {
  if (!_allowedCombinations) _allowedCombinations = Found().Hands();
  return *_allowedCombinations;
}

const Combinations& AllowedCombinationsFinder::Found() const {
  if (!_found) {
    const Hand* table = _tableHand ? &*_tableHand : nullptr;
    _found = Combinations::OnTopOf(_playerHand, table, _nextPlayerHasOneCard, _mustPlayM1);
  }
  return *_found;
}

bool AllowedCombinationsFinder::Contains(const Hand& hand) const {
  return std::any_of(Found().All().begin(), Found().All().end(),
                     [&](const Combinations::Combination& one) { return one.cards == hand.Set(); });
}

}  // namespace Tessivar::RulesEngine
