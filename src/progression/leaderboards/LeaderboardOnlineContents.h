#pragma once

#include "progression/leaderboards/LeaderboardPagedContent.h"

namespace Tessivar {

// The ranks of those who play each other online.
class LeaderboardOnlineContent : public LeaderboardPagedContent {
 protected:
  void RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) override;
  void RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) override;
};

// The best games against the computer, of all players in the world.
class LeaderboardSoloOnlineContent : public LeaderboardPagedContent {
 protected:
  void RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) override;
  void RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) override;
};

}  // namespace Tessivar
