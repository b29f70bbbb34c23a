#include "progression/leaderboards/Leaderboards.h"

#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LocalLeaderboardData.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

bool Leaderboards::AddLocalEntry(GameMode mode, const std::string& loginName, int32_t userId, uint32_t score) {
  return LocalLeaderboardData::AddLocalEntry(mode, loginName, userId, score);
}

// A token that ran out during the game is renewed by the call. Who isn't signed in is asked for nothing.
void Leaderboards::PublishSoloScore(uint32_t score) {
  UserLeaderboardData::Builder builder;
  builder.Score = static_cast<int32_t>(score);
  auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
  UserLeaderboardPublishScoreInAllPeriodEndpoint endpoint(game, kSoloLeaderboard, *builder.Build(true).Value());
  endpoint.SetSilentFailure(true);
  endpoint.Execute();
}

}  // namespace Tessivar
