/*
 * Turns the settings of a game into a protobuf message and back, so that a saved game can be set
 * up again. Reading first has FaultOf check the whole message; only one without a fault is copied
 * into a GameSettings, while a faulty one is reported and gives none. Writing needs a descriptor
 * for every player. The launch method and the tutorial flag are not written, so they have their
 * defaults after reading.
 */
#include "rules/GameSettings.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Utf8.h"
#include "foundation/QlorTester.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr std::string_view kModuleName = "GameSettings";

// A range check, so it is right only while the types from Unknown to Tutorial are numbered without
// gaps. Unknown itself passes.
bool IsKnown(int32_t type) {
  using PlayerType = PlayerDescriptor::PlayerType;
  return type >= static_cast<int32_t>(PlayerType::Unknown) && type <= static_cast<int32_t>(PlayerType::Tutorial);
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

// The checks run in order and the first to fail decides the text and the code: four seats but
// three players give code 2, whatever the types are.
std::optional<GameSettings::Fault> GameSettings::FaultOf(const TessivarProto::Settings& pbSettings) {
  auto wrongCount = [](std::string_view list, int count, int32_t code) {
    return Fault{fmt::format("Protobuf Settings {} doesn't meet requirements {} instead of {}", list, count,
                             Player::kPlayerCount),
                 code};
  };
  constexpr auto kCount = static_cast<int>(Player::kPlayerCount);
  auto& seats = pbSettings.seat_to_player_index();
  if (seats.size() != kCount) return wrongCount("SeatToPlayerIndex", seats.size(), 1);
  if (pbSettings.players_size() != kCount) return wrongCount("Players", pbSettings.players_size(), 2);
  // Each of the four sits somewhere.
  std::array<uint32_t, Player::kPlayerCount> everybody{0, 1, 2, 3};
  // This form of is_permutation reads as many entries of `everybody` as there are seats, so the
  // count has to be checked before. Seats 2 0 3 1 pass; 0 1 1 3 fail, as player 2 sits nowhere.
  if (!std::is_permutation(seats.begin(), seats.end(), everybody.begin())) {
    return Fault{fmt::format("Protobuf Settings SeatToPlayerIndex seats the players {}", fmt::join(seats, " ")), 3};
  }
  // FromProtobuf casts both numbers to the enum without looking at them again.
  bool areKnown = std::all_of(pbSettings.players().begin(), pbSettings.players().end(), [](auto& player) {
    return IsKnown(player.public_type()) && IsKnown(player.resolved_type());
  });
  if (!areKnown) return Fault{"Protobuf Settings Players has one of an unknown type", 4};
  return std::nullopt;
}

std::optional<GameSettings> GameSettings::FromProtobuf(const TessivarProto::Settings& pbSettings) {
  if (auto fault = FaultOf(pbSettings)) {
    QlorTester::ReportError(kModuleName, fault->text, fault->code);
    return std::nullopt;
  }
  GameSettings settings;
  settings.seed = pbSettings.seed();
  // FaultOf has made sure that both lists have exactly four entries, so no index is out of range
  // here.
  for (uint32_t i = 0; i < Player::kPlayerCount; ++i) {
    settings.seatToPlayerIndex[i] = pbSettings.seat_to_player_index(i);
    auto& player = pbSettings.players(i);
    settings.playerGameData[i].playerDescriptor = std::make_shared<PlayerDescriptor>(
        static_cast<PlayerDescriptor::PlayerType>(player.public_type()),
        static_cast<PlayerDescriptor::PlayerType>(player.resolved_type()), player.name(), player.global_id());
  }
  // As in writing, whatever is not public counts as private.
  settings.observedContent = pbSettings.observed_content() == TessivarProto::Settings::public_data
                                 ? ObservedContentType::PublicData
                                 : ObservedContentType::PrivateData;
  return settings;
}

}  // namespace Tessivar::RulesEngine
