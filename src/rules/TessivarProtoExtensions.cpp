/*
 * Renders settings, scores and moves as an indented tree for the log. Each PrettyPrint returns a
 * title that continues the caller's line, followed by lines that start with a line break and the
 * given indentation. Replay::PrettyPrint joins the three dumps into one. A null message gives a
 * short marker instead of a tree, so callers needn't check first.
 */
#include "rules/TessivarProtoExtensions.h"

#include <fmt/format.h>

#include "rules/PlayerDescriptor.h"

namespace Tessivar::RulesEngine {

namespace {

// Starts with a space because it is appended directly to a label.
constexpr std::string_view kNull = " (null)";

std::string NameOfPlayerType(int32_t type) { return Engine::NameOf(static_cast<PlayerDescriptor::PlayerType>(type)); }

// Other numbers become a question mark, so a log can still be written for them.
std::string_view NameOfObservedContent(int content) {
  if (content == TessivarProto::Settings::public_data) return "public_data";
  return content == TessivarProto::Settings::private_data ? "private_data" : "?";
}

}  // namespace

std::string TessivarProtoExtensions::PrettyPrint(const TessivarProto::Settings* settings, uint32_t indentation) {
  if (!settings) return std::string(kNull);
  // With an indentation of 6, the branches of this message start after 8 spaces and the entries of
  // its lists after 13.
  std::string indent = StringForIndentation(indentation);
  std::string text = " (TessivarProto.Settings)";
  text += fmt::format("\n{}  '-- seed:{}", indent, settings->seed());
  text += fmt::format("\n{}  '-- seat_to_player_index[{}]", indent, settings->seat_to_player_index_size());
  for (int seat = 0; seat < settings->seat_to_player_index_size(); ++seat) {
    text += fmt::format("\n{}       '-- seat:{} -> player #{}", indent, seat, settings->seat_to_player_index(seat));
  }
  text += fmt::format("\n{}  '-- players[{}]", indent, settings->players_size());
  for (int i = 0; i < settings->players_size(); ++i) {
    auto& player = settings->players(i);
    // Both types are printed as number and name, so the log gives away who a hidden opponent is: a
    // HiddenRandom that drew Tiger shows 2 (HiddenRandom) and 9 (Tiger).
    text += fmt::format("\n{}       '-- #{} name:{} global_id:{} public_type:{} ({}) resolved_type:{} ({})", indent, i,
                        player.name(), player.global_id(), player.public_type(), NameOfPlayerType(player.public_type()),
                        player.resolved_type(), NameOfPlayerType(player.resolved_type()));
  }
  return text +
         fmt::format("\n{}  '-- observed_content:{}", indent, NameOfObservedContent(settings->observed_content()));
}

std::string TessivarProtoExtensions::PrettyPrint(const TessivarProto::StateSummary* stateSummary,
                                                 uint32_t indentation) {
  if (!stateSummary) return std::string(kNull);
  std::string indent = StringForIndentation(indentation);
  std::string text =
      fmt::format("(TessivarProto.StateSummary)\n{}  '-- scores[{}]", indent, stateSummary->scores_size());
  // Scores carry no label; their order is that of the seats.
  for (uint32_t score : stateSummary->scores()) text += fmt::format("\n{}       '-- {}", indent, score);
  return text;
}

std::string TessivarProtoExtensions::PrettyPrint(const TessivarProto::Commit* commit, uint32_t indentation) {
  if (!commit) return std::string(kNull);
  std::string indent = StringForIndentation(indentation);
  std::string text = fmt::format(" (TessivarProto.OpaqueState)\n{}  '-- hash", indent);
  // Protobuf would return an empty hash for a missing one, so presence is asked for explicitly to
  // tell the two apart.
  if (commit->has_hash()) {
    auto& hash = commit->hash();
    text += fmt::format("\n{}  '-- public:{}", indent, hash.public_());
    text += fmt::format("\n{}  '-- players_hands:[{}]", indent, hash.players_hands_size());
    for (int i = 0; i < hash.players_hands_size(); ++i) {
      text += fmt::format("\n{}       '-- #{}: {}", indent, i, hash.players_hands(i));
    }
  } else {
    text += kNull;
  }
  text += fmt::format("\n{}  '-- actions:[{}]", indent, commit->actions_size());
  for (int i = 0; i < commit->actions_size(); ++i) {
    auto& event = commit->actions(i);
    // All fields are printed whatever the type is. A pass shows hand[0], since protobuf returns an
    // empty message for a hand that isn't set.
    text += fmt::format("\n        '-- [{}] type:{}  player_index:{}  hand[{}]  recipient_index:{}  card_identifier:{}",
                        i, NameOf(event.type()), event.player_index(), event.hand().cards_identifiers_size(),
                        event.recipient_index(), event.card_identifier());
  }
  return text;
}

// Also names the moves in the list that Replay logs.
std::string TessivarProtoExtensions::NameOf(TessivarProto::Event::Type type) {
  switch (type) {
    case TessivarProto::Event::pass:
      return "Pass";
    case TessivarProto::Event::play_hand:
      return "PlayHand";
    case TessivarProto::Event::give_card:
      return "GiveCard";
    default:
      return std::to_string(static_cast<int>(type));
  }
}

}  // namespace Tessivar::RulesEngine
