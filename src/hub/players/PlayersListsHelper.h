#pragma once

#include <algorithm>
#include <cstdint>

namespace Tessivar {

// Karma, 0 to 100, as it is shown: one to five dots.
class PlayersListsHelper {
 public:
  static constexpr int32_t karmaDotsCount = 5;

  static int32_t DotIndexFromKarma(int32_t karma) { return std::clamp(karma / kKarmaPerDot + 1, 1, karmaDotsCount); }
  // The least that gives so many dots.
  static int32_t KarmaFromDotIndex(int32_t idx) { return (std::clamp(idx, 1, karmaDotsCount) - 1) * kKarmaPerDot; }

 private:
  static constexpr int32_t kKarmaPerDot = 20;
};

}  // namespace Tessivar
