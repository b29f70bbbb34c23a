/*
 * Builds the texts that log lines about rule events share, as inline functions so that several
 * sources can include them. An event line opens with the event's name in angle brackets, followed
 * by name:value pairs. The longer texts are put together from the shorter TextOf overloads.
 */
#pragma once

#include <fmt/format.h>

#include <string>
#include <string_view>

#include "rules/Player.h"

namespace Tessivar::RulesEngine {

// What the log lines of the rules have in common.

inline std::string_view TextOf(bool value) { return value ? "True" : "False"; }
// Null gives an empty text, as for the table at the start of a trick. A pointer to another type,
// such as a Card, would convert to bool and select the overload above.
inline std::string TextOf(const Hand* hand) { return hand ? hand->ToString() : ""; }

// Leaves out the combinations finder.
inline std::string TextOf(const PlayExpectation& expectation) {
  return fmt::format("tableCards:{}  nextPlayerHasOneCard:{}  mustPlayM1:{}  canPass:{}",
                     TextOf(expectation.tableCards), TextOf(expectation.nextPlayerHasOneCard),
                     TextOf(expectation.mustPlayM1), TextOf(expectation.canPass));
}

inline std::string TextOf(const Player* player, const PlayExpectation& expectation) {
  return fmt::format("<PlayerIsExpectedToPlay> player:{}  {}", player->Name(), TextOf(expectation));
}

inline std::string TextOf(const Player* player, const Hand& playedHand, bool noMoreCards) {
  return fmt::format("<PlayerDidPlay> player:{}  playedHand:{}  noMoreCards:{}", player->Name(), playedHand.ToString(),
                     TextOf(noMoreCards));
}

inline std::string GiftText(const Player* player, const Player* recipient, bool giveBestCard) {
  return fmt::format("<PlayerIsExpectedToGiveCard> player:{}  recipient:{}  giveBestCard:{}", player->Name(),
                     recipient->Name(), TextOf(giveBestCard));
}

inline std::string GivenText(const Player* player, const Card* card, const Player* recipient) {
  return fmt::format("<PlayerDidGiveCard> player:{}  card:{}  recipient:{}", player->Name(), card->ToString(),
                     recipient->Name());
}

inline std::string ReceivedText(const Player* player, const Card* card) {
  return fmt::format("<PlayerDidReceiveCard> player:{}  card:{}", player->Name(), card->ToString());
}

// Serves several events: "GameTurnDidStart" with a player named Ann gives "<GameTurnDidStart>
// nextPlayer:Ann". The player must not be null.
inline std::string NextPlayerText(std::string_view event, const Player* nextPlayer) {
  return fmt::format("<{}> nextPlayer:{}", event, nextPlayer->Name());
}

}  // namespace Tessivar::RulesEngine
