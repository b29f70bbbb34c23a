#include "progression/leaderboards/Leaderboards.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHub.h"
#include "progression/leaderboards/LocalLeaderboardData.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

bool Leaderboards::AddLocalEntry(GameMode mode, const std::string& loginName, int32_t userId, uint32_t score) {
  return LocalLeaderboardData::AddLocalEntry(mode, loginName, userId, score);
}

void Leaderboards::PublishSoloScore(uint32_t score) {
  auto& application = *CoreApplication::Instance();
  if (!application.CommunityHub() || !application.CommunityHub()->HasPrivateScopeToken()) return;
  UserLeaderboardData::Builder builder;
  builder.Score = static_cast<int32_t>(score);
  UserLeaderboardPublishScoreInAllPeriodEndpoint(application.NetworkParameters()->GameType, kSoloLeaderboard,
                                                 *builder.Build(true).Value())
      .Execute();
}

}  // namespace Tessivar
