#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "foundation/GameMode.h"

namespace Tessivar {

// A game that somebody won on this device.
struct LocalLeaderboardEntry {
  std::string loginName;
  int32_t quenlorId = 0;  // 0 without an account
  uint32_t score = 0;     // the fewest points are the best
};

// The boards of this device: one file for each local way to play, with all games won, the best first.
class LocalLeaderboardData {
 public:
  static std::filesystem::path GetFullPath(GameMode gameMode);
  // Whether the new entry is the first of its board now. A damaged board is set aside for a new one.
  static bool AddLocalEntry(GameMode gameMode, const std::string& loginName, int32_t quenlorId, uint32_t score);
  // None when there is no board, or it can't be read.
  static std::vector<LocalLeaderboardEntry> GetLocalEntries(GameMode gameMode);
};

}  // namespace Tessivar
