#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "server/Protocol.h"

namespace Tessivar {

// What lists of players have in common with others who show them.
class PlayersListsHelper {
 public:
  // Karma, 0 to 100, is shown as one to five dots.
  static constexpr int32_t karmaDotsCount = 5;

  static int32_t DotIndexFromKarma(int32_t karma) { return std::clamp(karma / kKarmaPerDot + 1, 1, karmaDotsCount); }
  // The least that gives so many dots.
  static int32_t KarmaFromDotIndex(int32_t idx) { return (std::clamp(idx, 1, karmaDotsCount) - 1) * kKarmaPerDot; }

  // A player of whom the web service told only this: no numbers of his are shown.
  static com::velmarch::Player PlayerByName(int32_t userId, const std::string& name, const std::string& avatar) {
    com::velmarch::Player player;
    player.set_w_w_w_id(userId);
    player.set_name(name);
    if (!avatar.empty()) player.mutable_avatar()->set_location(avatar);
    player.set_nb_games(kUnknown);
    return player;
  }
  static bool HasNumbers(const com::velmarch::Player& player) { return player.nb_games() != kUnknown; }

 private:
  static constexpr int32_t kUnknown = -1;
  static constexpr int32_t kKarmaPerDot = 20;
};

}  // namespace Tessivar
