/*
 * Chooses a move by rating the cards that would remain after it. SelectHandToPlay gathers the
 * candidates, either single cards or the allowed combinations; SelectBestAllowedCombination takes
 * each from the hand and compares what GlobalValueForHand gives for the rest.
 */
#include "bots/ValueBot.h"

#include <fmt/format.h>

#include "rules/Combinations.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr std::string_view kModuleName = "ValueBot";

// Needs at least one card, as it reads the highest. A kind worth 30 with an 8 on top counts 38.
uint32_t ValueOf(CardSet cards, Hand::Combination kind) {
  return ValueBot::ValueForCombination(kind) + cards.Highest()->value;
}

}  // namespace

uint32_t ValueBot::ValueForCombination(Hand::Combination combination) {
  // Indexed by the enumerator's number, so the order of Hand::Combination must match; a number
  // past the end is worth 0.
  constexpr uint32_t kWorths[] = {0, 0, 10, 20, 30, 40, 50, 60, 70, 200, 300, 400, 500};
  auto kind = static_cast<size_t>(combination);
  return kind < std::size(kWorths) ? kWorths[kind] : 0;
}

uint32_t ValueBot::ValueForHand(const Hand& hand) { return ValueOf(hand.Set(), hand.CombinationType()); }

uint32_t ValueBot::GlobalValueForHand(CardSet cards) {
  uint32_t value = 0;
  Combinations combinations(cards);
  // Combinations overlap: a card adds to the sum once for each one that it is part of.
  for (auto& one : combinations.All()) value += ValueOf(one.cards, one.kind);
  return value;
}

Hand ValueBot::SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) {
  std::vector<Hand> candidates;
  if (_playsTheBestSingleCardWhenOpeningATurn && OpensAGameTurn() && !nextPlayerHasOneCard) {
    for (const Card* card : Me().Hand().Cards()) candidates.emplace_back(CardSet(card));
    Log("plays the \"best\" single card");
  } else {
    candidates = Me().Hand().AllCombinationsOnTopOf(tableCards, nextPlayerHasOneCard, false);
    if (candidates.empty()) {
      Log("has nothing to play");
      return {};
    }
    Log("plays the \"best\" allowed combination");
  }
  return SelectBestAllowedCombination(Me().Hand(), candidates, _discardHighestNumberOfCards);
}

Hand ValueBot::SelectBestAllowedCombination(const Hand& playerHand, const std::vector<Hand>& allowedCombinations,
                                            bool discardHighestNumberOfCards) {
  // Going out at once needs no rating. Only the last entry is compared, so the whole hand has to
  // be listed last to be found here.
  if (playerHand == allowedCombinations.back()) return playerHand;

  bool isListed = QlorLogger::LogLevel() == QlorLogger::Severity::Trace;
  std::string listing = isListed ? playerHand.ToString() : "";
  // Below any possible rest, so the first candidate is taken even if it leaves nothing, and
  // selection is set from then on. On a tie the earlier candidate stays.
  int64_t best = -1;
  const Hand* selection = nullptr;
  for (const Hand& candidate : allowedCombinations) {
    int64_t remaining = GlobalValueForHand(playerHand.Set() - candidate.Set());
    // After a single that leaves 90, a pair leaving 60 can win by its size; best then falls to 60,
    // and a later single leaving 70 would win again.
    bool shedsMore =
        discardHighestNumberOfCards && selection && candidate.Count() > selection->Count() && !candidate.IsBrakkOf();
    if (remaining > best || shedsMore) {
      best = remaining;
      selection = &candidate;
    }
    if (isListed) {
      listing += fmt::format("\n(combination:{} pts  remaining hand:{} pts) {}", ValueForHand(candidate), remaining,
                             candidate.ToString());
    }
  }
  Bot::Log(
      kModuleName,
      [&] { return fmt::format("selects best combination: ({} pts) {}{}", best, selection->ToString(), listing); },
      true);
  return *selection;
}

}  // namespace Tessivar::RulesEngine
