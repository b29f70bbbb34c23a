/*
 * Asks the web service for a page of the established ranking or for one user's rank, and leaves
 * the paging and the rows to the base class.
 */
#include "progression/leaderboards/LeaderboardOnlineContent.h"

#include "foundation/CoreApplication.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

void LeaderboardOnlineContent::RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) {
  auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
  call.Execute(GameRanksFetchEndpoint(game, RankingType::established, offset, limit), Answering(onPage));
}

void LeaderboardOnlineContent::RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) {
  auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
  // Answering copies the name and id out of the user, so the callback does not hold on to him.
  call.Execute(UserRankFetchEndpoint(user.UserId, game), Answering(user, onStanding));
}

}  // namespace Tessivar
