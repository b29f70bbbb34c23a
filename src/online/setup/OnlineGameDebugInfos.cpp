/*
 * Turns a game as the server describes it into text with simple tags, section by section. Both
 * forms of Of list the players and the settings; the one for a status report adds whose turn it
 * is, who has dropped out and, while it is open, the invitation. Each section brings its own blank
 * line and heading, so a section that doesn't apply can be left out as an empty string.
 */
#include "online/setup/OnlineGameDebugInfos.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/core/WithoutTags.h"
#include "foundation/QlorLogger.h"
#include "online/OnlineGameSettings.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

namespace {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
using Players = google::protobuf::RepeatedPtrField<com::velmarch::Player>;

// 3 and 5 become "3, 5"; an empty list becomes an empty string.
std::string ListOf(const google::protobuf::RepeatedField<int32_t>& ids) {
  return fmt::format("{}", fmt::join(ids, ", "));
}

std::string OnlinePlayers(const Players& players) {
  std::string text = "\n\n<u>Online Players:</u>";
  for (auto& player : players) {
    // Names are chosen by players, and the label reads tags such as the underline above: a tag in
    // a name would change the text after it.
    text += fmt::format("\n#{} {} {}", player.id(), Engine::WithoutTags(player.name()), player.w_w_w_id());
  }
  return text;
}

std::string Invitation(const async::InvitationDetails& invitation) {
  std::vector<std::string> answers;
  for (auto& answer : invitation.confirmation()) {
    answers.push_back(fmt::format("{} {}", answer.player_id(), answer.accepted() ? "True" : "False"));
  }
  return fmt::format("\n\n<u>Invitation:</u>\ninvited_by: {}\nconfirmation: {}", invitation.invited_by(),
                     fmt::join(answers, ", "));
}

// Players learn neither how the cards will be dealt nor who hides behind a random opponent.
std::string Settings(const async::GameConfiguration& configuration) {
  auto settings = OnlineGameSettings::Read(configuration.data());
  // Settings that can't be read leave out the whole section, heading included.
  if (!settings) return "";
  // Outside debug builds the seed and the resolved type are left out; the public type is printed
  // in both.
  bool isDisclosed = QlorLogger::IsDebugBuild();
  std::string text = "\n\n<u>Settings:</u>";
  if (isDisclosed) text += fmt::format("\nSeed: {}", settings->seed());
  for (int seat = 0; seat < settings->seat_to_player_index_size(); ++seat) {
    // Players are stored by index and listed by seat. If seat 1 maps to index 2, the second entry
    // shows players(2).
    auto index = settings->seat_to_player_index(seat);
    auto& player = settings->players(static_cast<int>(index));
    // The cast expects the message to number the types as PlayerType does.
    text += fmt::format("\n\nseat:{} > playerIndex:{}\n{} ({}) {}", seat, index, Engine::WithoutTags(player.name()),
                        player.global_id(), Engine::NameOf(static_cast<PlayerType>(player.public_type())));
    if (isDisclosed) text += fmt::format("({})", Engine::NameOf(static_cast<PlayerType>(player.resolved_type())));
  }
  return text;
}

}  // namespace

std::string OnlineGameDebugInfos::Of(const async::GameDetails& game) {
  return "GameDetails" + OnlinePlayers(game.players()) + Settings(game.configuration());
}

std::string OnlineGameDebugInfos::Of(const async::StatusReport& game) {
  std::string text = fmt::format(
      "StatusReport  [{}]\n\nturn_index: {}\n\nturn_id: {}\nactive_player: {}\nnext_player_ids: {}{}\n\nforfeiters: "
      "{}\ntimed_out_players: {}",
      OstrelayHelper::NameOf(game.status()), game.turn_index(), game.turn_id(), game.active_player(),
      ListOf(game.next_player_ids()), OnlinePlayers(game.players()), ListOf(game.forfeiters()),
      ListOf(game.timed_out_players()));
  // Other game modes have no line for players who left.
  if (game.configuration().game_mode() == async::GameConfiguration::SYNCHRONOUS) {
    text += "\nleft_players: " + ListOf(game.left_players());
  }
  text += "\noutcome_not_seen: " + ListOf(game.outcome_not_seen());
  // Once the game has another status, the answers are no longer listed.
  if (game.status() == async::WAITING_INVITATION) text += Invitation(game.invitation());
  return text + Settings(game.configuration());
}

}  // namespace Tessivar
