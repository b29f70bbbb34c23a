/*
 * Asks the web service for pages of the solo leaderboard over the period chosen on the canvas, and
 * for the user's own standing on it; Answering passes each reply on to the callback.
 */
#include "progression/leaderboards/LeaderboardSoloOnlineContent.h"

#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "progression/leaderboards/Leaderboards.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

void LeaderboardSoloOnlineContent::RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) {
  auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
  GameLeaderboardGetLeaderboardForGameEndpoint endpoint(game, Leaderboards::kSoloLeaderboard, Canvas().Period(), offset,
                                                        limit);
  call.Execute(endpoint, Answering(onPage));
}

// However long the board looks back, this is of all time.
void LeaderboardSoloOnlineContent::RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) {
  auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
  // The button that goes to the player is enabled only while the filter is Ever, and there an
  // all-time rank leads to the right page.
  UserLeaderboardGetRankScoreEndpoint endpoint(user.UserId, game, Leaderboards::kSoloLeaderboard, Period::ever);
  call.Execute(endpoint, Answering(user, onStanding));
}

}  // namespace Tessivar
