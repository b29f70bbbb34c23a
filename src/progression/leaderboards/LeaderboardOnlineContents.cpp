/*
 * Sends the requests of two paged boards, the online ranks and the solo games, to the endpoints
 * that serve them. The base class decides which page or standing is wanted; Answering turns each
 * reply into its own types before the callback runs.
 */
#include "progression/leaderboards/LeaderboardOnlineContents.h"

#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "progression/leaderboards/Leaderboards.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

namespace {

const std::string& Game() { return CoreApplication::Instance()->NetworkParameters()->GameType; }

}  // namespace

void LeaderboardOnlineContent::RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) {
  // No period goes along: the canvas sets the filter to Ever when it goes online.
  call.Execute(GameRanksFetchEndpoint(Game(), RankingType::established, offset, limit), Answering(onPage));
}

void LeaderboardOnlineContent::RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) {
  call.Execute(UserRankFetchEndpoint(user.UserId, Game()), Answering(user, onStanding));
}

void LeaderboardSoloOnlineContent::RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) {
  // The canvas picks this board only when its filter is not Local, so Period() gives one of the
  // real periods.
  GameLeaderboardGetLeaderboardForGameEndpoint endpoint(Game(), Leaderboards::kSoloLeaderboard, Canvas().Period(),
                                                        offset, limit);
  call.Execute(endpoint, Answering(onPage));
}

// However long the board looks back, this is of all time.
void LeaderboardSoloOnlineContent::RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) {
  UserLeaderboardGetRankScoreEndpoint endpoint(user.UserId, Game(), Leaderboards::kSoloLeaderboard, Period::ever);
  call.Execute(endpoint, Answering(user, onStanding));
}

}  // namespace Tessivar
