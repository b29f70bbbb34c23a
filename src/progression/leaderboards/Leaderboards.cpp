#include "progression/leaderboards/Leaderboards.h"

#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LocalLeaderboardData.h"
#include "webservices/AccountEndpoints.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

bool Leaderboards::AddLocalEntry(GameMode mode, const std::string& loginName, int32_t userId, uint32_t score) {
  return LocalLeaderboardData::AddLocalEntry(mode, loginName, userId, score);
}

// A token that ran out during the game is renewed by the calls. Who isn't signed in is asked for nothing. Whose token
// it is, only the web service can say: the account's record may still be on its way.
void Leaderboards::PublishSoloScore(int32_t userId, uint32_t score) {
  UserLeaderboardData::Builder builder;
  builder.Score = static_cast<int32_t>(score);
  auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
  UserLeaderboardPublishScoreInAllPeriodEndpoint endpoint(game, kSoloLeaderboard, *builder.Build(true).Value());
  endpoint.SetSilentFailure(true);
  if (userId <= 0) return endpoint.Execute();  // won without an account
  UserUserGetUserDetailsEndpoint account(Extras::None);
  account.SetSilentFailure(true);
  account.Execute([userId, endpoint](const std::shared_ptr<const User>& user, const WebError*) mutable {
    if (user && user->UserId == userId) endpoint.Execute();
  });
}

}  // namespace Tessivar
