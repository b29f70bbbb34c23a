/*
 * Decides which settings of a table can be played with, and fills in, shortens or hides details of
 * their players. Read parses the bytes and hands them to AreUsable, so what it returns has met
 * those checks; CanBePlayedHere also asks for a compatible rules engine. No state is kept between
 * calls.
 */
#include "online/OnlineGameSettings.h"

#include <algorithm>

#include "controller/GameController.h"
#include "engine/core/Utf8.h"
#include "foundation/QlorLogger.h"
#include "rules/GameSettings.h"

namespace Tessivar {

using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

namespace {

bool IsPerson(int32_t type) {
  return type == static_cast<int32_t>(PlayerType::Human) || type == static_cast<int32_t>(PlayerType::Unknown);
}

bool CanBePlayed(int32_t resolvedType) {
  auto& bots = RulesEngine::PlayerDescriptor::AllowedBotTypes;
  return IsPerson(resolvedType) || std::count(bots.begin(), bots.end(), static_cast<PlayerType>(resolvedType)) > 0;
}

bool IsUsable(const OnlineGameSettings::Settings::Player& player) {
  int32_t shown = player.public_type(), playing = player.resolved_type();
  // A person must be the same type in both fields. A bot may show one type and play as another,
  // but can't stand for a person.
  return CanBePlayed(playing) && (IsPerson(shown) ? shown == playing : !IsPerson(playing));
}

}  // namespace

std::optional<TessivarProto::Settings> OnlineGameSettings::Read(const std::string& data) {
  std::optional<Settings> settings(std::in_place);
  return settings->ParseFromString(data) && AreUsable(*settings) ? std::move(settings) : std::nullopt;
}

bool OnlineGameSettings::AreUsable(const Settings& settings) {
  auto& players = settings.players();
  // People must come first, since FinalizeSettings pairs them by index: person, person, bot
  // passes, while person, bot, person doesn't.
  return !RulesEngine::GameSettings::FaultOf(settings) && std::all_of(players.begin(), players.end(), IsUsable) &&
         std::is_partitioned(players.begin(), players.end(), IsForPeople);
}

bool OnlineGameSettings::CanBePlayedHere(const async::GameConfiguration& table) {
  return RulesEngine::GameController::IsVersionCompatible(table.rules_engine_version()) && Read(table.data());
}

bool OnlineGameSettings::IsForPeople(const Settings::Player& player) { return IsPerson(player.public_type()); }

void OnlineGameSettings::SetPlayer(Settings::Player& player, PlayerType type, const std::string& name,
                                   int32_t globalId) {
  player.set_name(name);
  player.set_global_id(globalId);
  // Both types are set alike, as IsUsable requires for people.
  player.set_public_type(static_cast<int32_t>(type));
  player.set_resolved_type(static_cast<int32_t>(type));
}

std::string OnlineGameSettings::ShownName(const std::string& name) {
  size_t end = 0;
  // Counts characters, not bytes, so the cut doesn't split a letter of several bytes.
  for (size_t count = 0; count < kNameCharactersLimit && end < name.size(); ++count) Engine::Utf8::Next(name, end);
  auto line = name.substr(0, end);
  std::replace_if(
      line.begin(), line.end(), [](char c) { return (c >= 0 && c < ' ') || c == 0x7F; }, ' ');
  return line;
}

TessivarProto::Settings OnlineGameSettings::Disclosed(Settings settings) {
  if (QlorLogger::IsDebugBuild()) return settings;
  settings.clear_seed();
  // Leaves no trace of a bot that plays as another type than it shows.
  for (auto& player : *settings.mutable_players()) player.set_resolved_type(player.public_type());
  return settings;
}

}  // namespace Tessivar
