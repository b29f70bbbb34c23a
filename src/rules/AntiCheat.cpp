/*
 * Checks the number of cards in a game and the flags that tell a player what he must do. Both
 * checks log what is wrong and return false, without throwing themselves.
 */
#include "rules/AntiCheat.h"

#include <fmt/format.h>

#include "foundation/QlorLogger.h"
#include "rules/Deck.h"
#include "rules/GameBox.h"
#include "rules/Player.h"

namespace Tessivar::RulesEngine {

namespace {
constexpr std::string_view kModuleName = "AntiCheat";
}

bool AntiCheat::IsCardsCountValid(const GameBox& gameBox, std::span<Player* const> players,
                                  const std::deque<Hand>* tableCards, const Deck* previousTurnsDiscardedCards) {
  // Before anything is discarded the deck may be null and counts as 0; the same goes for the table
  // below.
  size_t count = previousTurnsDiscardedCards ? previousTurnsDiscardedCards->Count() : 0;
  for (const Player* player : players) count += player->Hand().Count();
  if (tableCards) {
    for (const Hand& hand : *tableCards) count += hand.Count();
  }
  size_t expected = gameBox.Cards().size();
  if (count == expected) return true;
  QlorLogger::Error(kModuleName, [&] {
    return fmt::format("IsCardsCountValid failed: {} ({} instead of {})",
                       count > expected ? "Too many cards" : "Not enough cards", count, expected);
  });
  return false;
}

bool AntiCheat::IsMustPlayValid(std::optional<PlayType> mustPlay) {
  if (!mustPlay) return true;
  for (PlayType exclusive : {PlayType::PlayM1, PlayType::GiveBestCard, PlayType::GiveCard}) {
    // PlayM1 alone passes, and so does a value without it; PlayM1 together with another flag
    // fails.
    if (!HasFlag(*mustPlay, exclusive) || *mustPlay == exclusive) continue;
    QlorLogger::Error(kModuleName, [&] {
      return fmt::format("IsMustPlayValid failed: {} should be exclusive\n{}", RulesEngine::ToString(exclusive),
                         ToString(mustPlay));
    });
    return false;
  }
  return true;
}

std::string AntiCheat::ToString(std::optional<PlayType> mustPlay) {
  if (!mustPlay) return "null";
  // No value at all and a value without flags are different states, so the log names them
  // differently.
  return *mustPlay == PlayType{} ? "empty" : RulesEngine::ToString(*mustPlay, "|");
}

}  // namespace Tessivar::RulesEngine
