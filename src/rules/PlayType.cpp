/*
 * Writes a combination of PlayType flags as text by walking a table of names and joining those
 * whose flag is set.
 */
#include "rules/PlayType.h"

#include <utility>

namespace Tessivar::RulesEngine {

std::string ToString(PlayType value, std::string_view separator) {
  // The order here is the order in the text: the value 3 gives "Pass, PlayHand". A flag without an
  // entry would be left out silently.
  static constexpr std::pair<PlayType, std::string_view> kNames[] = {{PlayType::Pass, "Pass"},
                                                                     {PlayType::PlayHand, "PlayHand"},
                                                                     {PlayType::PlayM1, "PlayM1"},
                                                                     {PlayType::GiveBestCard, "GiveBestCard"},
                                                                     {PlayType::GiveCard, "GiveCard"}};
  std::string text;
  for (auto& [flag, name] : kNames) {
    if (!HasFlag(value, flag)) continue;
    if (!text.empty()) text += separator;
    text += name;
  }
  return text;
}

}  // namespace Tessivar::RulesEngine
