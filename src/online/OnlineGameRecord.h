#pragma once

#include <array>
#include <optional>
#include <string>

#include "online/OnlineGameSettings.h"
#include "rules/Replay.h"
#include "server/Protocol.h"

namespace Tessivar {

// All that is needed to play an online game again from its beginning, on any thread.
struct OnlineGameRecord {
  using OnlinePlayers = google::protobuf::RepeatedPtrField<com::velmarch::Player>;

  int64_t gameId = 0;
  std::string state;      // as the last player left it; empty before the first move, when the rest is used
  std::string data;       // the settings that the table was opened with
  OnlinePlayers players;  // those who came
  std::array<const PlayerColor*, 4> seatColors{};

  struct OpaqueState {
    std::shared_ptr<RulesEngine::GameSettings> settings;
    RulesEngine::Replay replay;
  };
  // None, after one line in the log, when no game can be played with it: other players may have written anything.
  std::optional<OpaqueState> Read() const;

 private:
  std::optional<RulesEngine::Replay> ReadOpaqueState() const;
  std::optional<RulesEngine::Replay> GenerateOpaqueState() const;
};

}  // namespace Tessivar
