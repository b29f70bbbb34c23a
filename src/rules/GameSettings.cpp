#include "rules/GameSettings.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Utf8.h"
#include "foundation/QlorTester.h"

namespace Tessivar::RulesEngine {

using Severity = QlorLogger::Severity;

namespace {

constexpr std::string_view kModuleName = "GameSettings";

bool IsComplete(const TessivarProto::Settings& settings) {
  auto hasOneForEach = [](std::string_view list, int count, int32_t code) {
    return QlorTester::Test(
        count == static_cast<int>(Player::kPlayerCount), Severity::Error, kModuleName,
        [&] {
          return fmt::format("Protobuf Settings {} doesn't meet requirements {} instead of {}", list, count,
                             Player::kPlayerCount);
        },
        code);
  };
  if (!hasOneForEach("SeatToPlayerIndex", settings.seat_to_player_index_size(), 1)) return false;
  if (!hasOneForEach("Players", settings.players_size(), 2)) return false;
  auto& seats = settings.seat_to_player_index();
  // Each of the four sits somewhere.
  std::array<uint32_t, Player::kPlayerCount> everybody{0, 1, 2, 3};
  return QlorTester::Test(
      std::is_permutation(seats.begin(), seats.end(), everybody.begin()), Severity::Error, kModuleName,
      [&] { return fmt::format("Protobuf Settings SeatToPlayerIndex seats the players {}", fmt::join(seats, " ")); },
      3);
}

}  // namespace

TessivarProto::Settings GameSettings::ToProtobuf() const {
  TessivarProto::Settings settings;
  settings.set_seed(seed);
  for (uint32_t index : seatToPlayerIndex) settings.add_seat_to_player_index(index);
  for (const PlayerGameData& data : playerGameData) {
    if (!data.playerDescriptor) throw std::invalid_argument("A player has no descriptor");
    auto* player = settings.add_players();
    // A text that is not valid would be written, but could not be read again.
    player->set_name(Engine::Utf8::Clean(data.playerDescriptor->Nickname()));
    player->set_global_id(data.playerDescriptor->QuenlorId());
    player->set_public_type(static_cast<int32_t>(data.playerDescriptor->PublicType()));
    player->set_resolved_type(static_cast<int32_t>(data.playerDescriptor->ResolvedType()));
  }
  settings.set_observed_content(observedContent == ObservedContentType::PublicData
                                    ? TessivarProto::Settings::public_data
                                    : TessivarProto::Settings::private_data);
  return settings;
}

std::optional<GameSettings> GameSettings::FromProtobuf(const TessivarProto::Settings& pbSettings) {
  if (!IsComplete(pbSettings)) return std::nullopt;
  GameSettings settings;
  settings.seed = pbSettings.seed();
  for (uint32_t i = 0; i < Player::kPlayerCount; ++i) {
    settings.seatToPlayerIndex[i] = pbSettings.seat_to_player_index(i);
    auto& player = pbSettings.players(i);
    settings.playerGameData[i].playerDescriptor = std::make_shared<PlayerDescriptor>(
        static_cast<PlayerDescriptor::PlayerType>(player.public_type()),
        static_cast<PlayerDescriptor::PlayerType>(player.resolved_type()), player.name(), player.global_id());
  }
  settings.observedContent = pbSettings.observed_content() == TessivarProto::Settings::public_data
                                 ? ObservedContentType::PublicData
                                 : ObservedContentType::PrivateData;
  return settings;
}

}  // namespace Tessivar::RulesEngine
