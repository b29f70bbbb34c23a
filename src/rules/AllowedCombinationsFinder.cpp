/*
 * Takes a copy of the player's cards and of the table's hand, then works out the playable
 * combinations when they are first asked for and keeps them for later calls.
 */
#include "rules/AllowedCombinationsFinder.h"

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
    // A null table stands for an empty one, on which the player opens.
    const Hand* table = _tableHand ? &*_tableHand : nullptr;
    _found = Combinations::OnTopOf(_playerHand, table, _nextPlayerHasOneCard, _mustPlayM1);
  }
  return *_found;
}

}  // namespace Tessivar::RulesEngine
