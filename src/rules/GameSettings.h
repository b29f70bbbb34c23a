#pragma once

#include <Tessivar.pb.h>

#include <array>
#include <optional>
#include <string>

#include "rules/PlayerGameData.h"

namespace Tessivar::RulesEngine {

// What a game is set up with. Together with its moves it is all that is needed to play the game again: whatever changes
// a saved game stands in `ToProtobuf`, too.
struct GameSettings {
  enum class ObservedContentType : int32_t { PublicData, PrivateData };

  // Decides all deals.
  uint32_t seed = 0;
  // Entry s is the index in `playerGameData` of who sits at seat s.
  std::array<uint32_t, Player::kPlayerCount> seatToPlayerIndex = {0, 1, 2, 3};
  std::array<PlayerGameData, Player::kPlayerCount> playerGameData;
  // What others may see of an online game.
  ObservedContentType observedContent = ObservedContentType::PublicData;
  // "create", "resume", "tutorial" or "rematch", for the analytics.
  std::optional<std::string> launchMethod;
  bool isTutorial = false;

  // Every player must have a descriptor; throws std::invalid_argument otherwise.
  TessivarProto::Settings ToProtobuf() const;
  // None, after reporting why, when the message does not describe four known players and four seats.
  static std::optional<GameSettings> FromProtobuf(const TessivarProto::Settings& pbSettings);
  // Why not; none when it does.
  struct Fault {
    std::string text;
    int32_t code;
  };
  static std::optional<Fault> FaultOf(const TessivarProto::Settings& pbSettings);
};

}  // namespace Tessivar::RulesEngine
