/*
 * Tries the client's calls against a service that the test itself runs, and looks at their
 * outcome, not at the requests. The fixture starts the service, points a client at its address and
 * borrows the client's gate. A test signs in first, which gives the gate its private token, and
 * then hands endpoints to Expect one by one. The service remembers what it is told, so later calls
 * build on earlier ones and their order matters.
 */
#include "tests/support/WebService.h"

#include <gtest/gtest.h>

#include "tests/support/WebClient.h"
#include "webservices/AccountEndpoints.h"
#include "webservices/AchievementEndpoints.h"
#include "webservices/AwardEndpoints.h"
#include "webservices/BuddyEndpoints.h"
#include "webservices/CatalogueEndpoints.h"
#include "webservices/GameDataEndpoints.h"
#include "webservices/GameHistoryEndpoints.h"
#include "webservices/LeaderboardEndpoints.h"
#include "webservices/PartnerEndpoints.h"
#include "webservices/PlayerSearchEndpoints.h"
#include "webservices/ShowcaseEndpoints.h"
#include "webservices/SubscriptionEndpoints.h"

using namespace Tessivar;

namespace {

// Whether the client and the service that it is tried against speak of the same things.
struct WebServiceTest : testing::Test {
  // These have to be the ids under which the service knows the accounts; the sign-in test compares
  // Annie's.
  static constexpr int32_t kAnnie = 1001, kChloe = 1003;
  // The order of these three members counts. The client needs the service's address and the gate
  // comes from the client, so each must be built before the next, and the client goes before the
  // service when they are destroyed.
  WebService service;
  WebClient client{service.Address()};
  OAuthGate* gate = client.gate.get();

  // Returns "ok" or the name of the error. A refused password reaches the caller as
  // "aborted_by_user", because the handler answers any error of authenticate with abort.
  std::string SignIn(const std::string& login, const std::string& password) {
    std::string result;
    // Refers to this call's login and password, so every sign-in sets its own handler.
    gate->SetSSOHandler([&](auto authenticate, auto succeeded, auto abort) {
      // The inner function copies succeeded and abort, since it may run after the handler has
      // returned.
      authenticate(login, password, [=](const OAuthError* error) { error ? abort() : succeeded(); });
    });
    gate->GetPrivateAccessToken(false, [&](const OAuthError* error) { result = error ? error->error : "ok"; });
    client.Await([&] { return !result.empty(); });
    return result;
  }
  // Sends one call and compares its outcome, which is "ok" or a status with an error name, such as
  // "[404] user_not_found". If they differ, the target last asked for is printed to show which
  // call it was.
  template <class E>
  void Expect(E endpoint, const std::string& result = "ok") {
    EXPECT_EQ(client.ResultOf(endpoint), result) << service.Server().Targets().back();
  }
};

TEST_F(WebServiceTest, KnowsWhoMaySignIn) {
  // The password differs only in its capital letter. The next sign-in uses the same gate, so a
  // failed attempt must leave it fit for another.
  EXPECT_EQ(SignIn("Annie", "Password"), "aborted_by_user");
  EXPECT_EQ(SignIn("Annie", "password"), "ok");
  EXPECT_EQ(gate->UserDetails()->LoginName, "Annie");
  EXPECT_EQ(service.AccountOf(gate->AccessToken())->id, kAnnie);
  EXPECT_FALSE(service.AccountOf("another"));
}

// Goes through the calls in an order in which each finds what it needs. Several are repeated to
// provoke the service's refusal: an address in use, a partner already linked, a buddy already
// listed, an award no longer owned.
TEST_F(WebServiceTest, AnswersEveryCallOfTheGame) {
  ASSERT_EQ(SignIn("Annie", "password"), "ok");
  const std::string kBoard = "com.quenlor-digital.tessivar.solo";
  auto extras = Extras::Features | Extras::Onlinegames | Extras::Partners;
  Expect(UserUserGetUserDetailsEndpoint(extras, gate));
  Expect(UserUserGetUserDetailsEndpoint(kChloe, extras, gate));
  Expect(UserUserGetUserDetailsEndpoint(99, extras, gate), "[404] user_not_found");
  Expect(UserUserSignUpEndpoint("Erwin", "secret", "erwin@example.org", true, gate));
  Expect(UserUserSignUpEndpoint("", "secret", "erwin@example.org", true, gate), "[409] email_already_used");
  User::Builder changes;
  changes.Country = "DE";
  Expect(UserUserUpdateDetailsEndpoint(*changes.Build(true).Value(), gate));
  Expect(UserPasswordResetPasswordEndpoint(gate));
  Expect(UserOnlineFeatureAddRemoveFeaturesEndpoint({"a", "b"}, {"c"}, gate));
  Expect(UserOnlineFeatureGiveEndpoint("d", gate));
  // Annie gets the address here by which the search further down asks for her.
  Expect(UserEmailNewsletterUpdateEndpoint("new@example.org", true, gate));
  Expect(UserSubscriptionsEditSubscriptionsEndpoint({1, 2}, "", gate));
  Expect(UserSubscriptionsGetListEndpoint("fr", gate));
  UserPartnerPartnerData partner;
  partner.PartnerId = 5;
  partner.PartnerUser = "annie5";
  Expect(UserPartnerLinkUnlinkPartnersEndpoint({partner}, {}, gate));
  Expect(UserPartnerLinkUnlinkPartnersEndpoint({partner}, {}, gate), "[409] partner_link_error");

  Expect(SearchByLoginEndpoint("Chloe", extras, 0, 0, gate));
  Expect(UserSearchByLoginNameEndpoint("Chl", extras, 0, 0, gate));
  Expect(UserSearchByIdEndpoint({kAnnie, kChloe}, extras, 0, 0, gate));
  Expect(UserSearchByEmailEndpoint("new@example.org", extras, gate));
  // Finds the link made above, so it has to come after that call.
  Expect(UserSearchByPartnerEndpoint(5, "annie5", extras, gate));
  Expect(UserBuddiesAddEndpoint(kChloe, gate));
  Expect(UserBuddiesAddEndpoint(kChloe, gate), "[409] already_in_list");
  // Asked while Chloe is still on the list; she is removed two calls later, before she is ignored.
  Expect(UserBuddiesGetListEndpoint(0, 1, gate));
  Expect(UserBuddiesGetCollectionEndpoint(gate));
  Expect(UserBuddiesRemoveEndpoint(kChloe, gate));
  Expect(UserIgnoreAddEndpoint(kChloe, gate));
  Expect(UserIgnoreGetListEndpoint(0, 0, gate));
  Expect(UserIgnoreRemoveEndpoint(kChloe, gate));

  // The same list is added, removed and removed again, so that the second removal meets awards
  // that Annie no longer has.
  std::vector<AwardData> awards{{"first_game", 7, -1, {}}};
  Expect(UserAwardAddEndpoint(awards, gate));
  Expect(UserAwardGetListEndpoint({}, {}, -1, -1, -1, gate));
  Expect(GameAchievementGetByTagEndpoint("QJ", "first_game", gate));
  Expect(GameAchievementGetListEndpoint("QJ", 0, 0, gate));
  Expect(UserAwardRemoveEndpoint(awards, gate));
  Expect(UserAwardRemoveEndpoint(awards, gate), "[400] not_owned_awards");
  Expect(UserGameDataSetEndpoint("QJ", {{"a", "1"}, {"b", "2"}}, gate));
  // Removes one of the two entries just set, which leaves "b" for the next call to read.
  Expect(UserGameDataRemoveEndpoint("QJ", {"a"}, gate));
  Expect(UserGameDataGetEndpoint("QJ", gate));

  Expect(UserOnlineGameGetRecentGamesEndpoint("QJ", GameStatus::ended | GameStatus::proposed, gate));
  Expect(UserOnlineGameGetRecentOpponentsEndpoint(gate));
  Expect(UserOnlineGameGetUserGameArchivesEndpoint({}, 0, 2, gate));
  Expect(UserOnlineGameGetUserGameArchivesEndpoint(kChloe, {"QJ"}, 0, 2, gate));
  Expect(UserOnlineGameHistorySummariesEndpoint("", gate));
  Expect(GameLeaderboardGetLeaderboardForGameEndpoint("QJ", kBoard, Period::week, 0, 10, gate));
  // One builder serves both ways of publishing, and the rank is asked for only after a score
  // exists.
  UserLeaderboardData::Builder score;
  score.Score = 500;
  Expect(UserLeaderboardPublicScoreForOnePeriodEndpoint("QJ", kBoard, Period::day, *score.Build(true).Value(), gate));
  Expect(UserLeaderboardPublishScoreInAllPeriodEndpoint("QJ", kBoard, *score.Build(true).Value(), gate));
  Expect(UserLeaderboardGetRankScoreEndpoint(kAnnie, "QJ", kBoard, Period::ever, gate));
  Expect(GameRanksFetchEndpoint("QJ", RankingType::established, 0, 10, gate));
  Expect(UserRankFetchEndpoint(kAnnie, "QJ", gate));

  Expect(GameAvatarGetFiltersListEndpoint("fr", gate));
  Expect(GameAvatarGetListEndpoint("1", gate));
  Expect(GameGameGetListEndpoint(gate));
  Expect(ShowcaseProductGetBannerEndpoint(Channel::steam, "fr", gate));
  Expect(ShowcaseProductGetGameEndpoint(Channel::steam, "fr", GameProductTag::board, gate));
  Expect(ShowcaseProductGetInterstitialEndpoint(Channel::steam, "fr", gate));
  Expect(ShowcaseShowcaseGetLastChangeEndpoint(gate));
}

}  // namespace
