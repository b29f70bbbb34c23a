// What each call asks of the web service, and what it makes of the answer.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/support/WebClient.h"
#include "tests/support/WebServer.h"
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
using testing::ElementsAre;

namespace {

// An empty context is left out of the body, so Score(0) is sent as {"score":0}. Zero is a real
// score; -1 counts as none, and RefuseWhatMakesNoSense expects it to be turned down.
std::shared_ptr<const UserLeaderboardData> Score(int32_t score, const std::string& context = "") {
  UserLeaderboardData::Builder builder;
  builder.Score = score;
  builder.Context = context;
  return *builder.Build(false).Value();
}

struct CallsTest : testing::Test {
  WebServer server;
  WebClient client{server.Address()};
  // Belongs to the client. Have fetches it again after each restart, and endpoints made before
  // that still hold the old pointer.
  OAuthGate* gate = nullptr;

  CallsTest() { Have("public private"); }

  // A token for these scopes.
  void Have(const std::string& scope) {
    // The raw text stops inside the quotes of the scope, and the tail closes them: "public" ends
    // as "scope": "public"}. The reply has to be in place before GetToken asks for it.
    server.On("/main/v2/oauth/token", {200, R"({"access_token": "t", "expires_in": 60, "scope": ")" + scope + "\"}"});
    client.Restart();
    client.GetToken();
    gate = client.gate.get();
  }

  // The result of such a reply; none when it can't be read.
  template <class E>
  auto ResultOf(E endpoint, const std::string& data) {
    // Puts the data into the envelope of a successful answer. A reply set for "/main" also serves
    // paths below it, such as /main/v1/users. The endpoint comes by value, so a test may use one
    // for several replies.
    server.On("/main", {200, R"({"error": false, "status": 200, "data": )" + data + "}"});
    // The type is read from the signature of Execute. The optional around it tells "no answer yet"
    // from "answered with nothing", for the result itself is empty when the reply can't be read.
    std::optional<std::decay_t<decltype(Result(&E::Execute))>> result;
    endpoint.Execute([&result](auto given, auto*) { result = given; });
    client.Await([&] { return result.has_value(); });
    return *result;
  }
  // Only declared: decltype needs the signature to deduce R from the callback that Execute takes,
  // and nothing calls it.
  template <class E, class R>
  static R Result(void (E::*)(std::function<void(R, const WebError*)>));
};

// Goes through the cases twice. The first round has a token for both scopes and records what the
// server was sent; the second has a public one, and the calls that now lack a private token are
// the private ones. Texts in a target are escaped, "a/b" to a%2Fb, and the search by login name
// appends a percent sign, which becomes %25.
TEST_F(CallsTest, AskForWhatTheyAreGiven) {
  using Sent = std::function<std::string()>;
  // Wraps a maker into a function that builds its endpoint anew at each run and returns the
  // outcome as text. One kept from the first round would still hold the gate of that round.
  auto call = [this](auto make) {
    return [this, make] {
      auto endpoint = make();
      endpoint.SetSilentFailure(true);
      return client.ResultOf(endpoint);
    };
  };
  // The avatar is asked for even with Extras::None; these two flags give
  // avatar,boardgames,features.
  auto extras = Extras::Boardgames | Extras::Features;
  // The same two flags are written in two ways: recent games send "reserved,%20disconnected", the
  // archives "disconnected,reserved". A status of published has no name in the archives' query and
  // leaves "status=" empty.
  auto both = GameStatus::reserved | GameStatus::disconnected;
  UserPartnerPartnerData steam{12, "12345", {}};
  using Awards = std::vector<AwardData>;
  using Names = std::vector<std::string>;
// Variadic, because commas inside braces would otherwise split the call into several arguments.
// The lambda reaches gate through this, so it is read when the lambda runs and not when the table
// is filled.
#define CALL(...) call([&] { return __VA_ARGS__; })
  // Each text holds scope, method, target and body; an empty body leaves the blank at the end.
  // Numbers that are not given differ by endpoint: user searches and the ignore list drop a 0, a
  // player's awards drop -1 but send 0, and achievements send an offset even when it is -1. A
  // blank language or game drops its part of the path, but for avatars an empty filter keeps its
  // slash, and only an unset one drops it.
  const std::pair<Sent, std::string> cases[] = {
      {CALL(SearchByLoginEndpoint("abcd", Extras::None, 0, 0, gate)),
       "public GET /main/v1/users?login=abcd&extras=avatar "},
      {CALL(SearchByLoginEndpoint(Names{"anna", "bert"}, extras, 20, 10, gate)),
       "public GET /main/v1/users?login=anna,bert&extras=avatar,boardgames,features&offset=20&limit=10 "},
      {CALL(UserSearchByLoginNameEndpoint("jo", Extras::Partners, 0, 5, gate)),
       "public GET /main/v1/users?login=jo%25&extras=avatar&limit=5 "},
      {CALL(UserSearchByIdEndpoint({12, 7}, Extras::None, 0, 100, gate)),
       "public GET /main/v1/users?ids=12,7&extras=avatar&limit=100 "},
      {CALL(UserSearchByEmailEndpoint("a+b@cc.de", Extras::Onlinegames, gate)),
       "public GET /main/v1/users?email=a%2Bb%40cc.de&extras=avatar,onlinegames "},
      {CALL(UserSearchByPartnerEndpoint(12, "a b", Extras::None, gate)),
       "public GET /main/v1/users?partner=12&partner_user=a%20b&extras=avatar "},

      {CALL(UserBuddiesAddEndpoint(42, gate)), R"(private POST /main/v1/user/me/buddies/42 {"buddyId":42})"},
      {CALL(UserBuddiesRemoveEndpoint(42, gate)), R"(private DELETE /main/v1/user/me/buddies/42 {"buddyId":42})"},
      {CALL(UserBuddiesGetListEndpoint(-1, -1, gate)), "private GET /main/v1/user/me/buddies "},
      {CALL(UserBuddiesGetCollectionEndpoint(gate)), "private GET /main/v1/user/me/buddies/collection "},
      {CALL(UserIgnoreAddEndpoint(42, gate)), R"(private POST /main/v1/user/me/ignore/42 {"ignoredId":42})"},
      {CALL(UserIgnoreRemoveEndpoint(42, gate)), R"(private DELETE /main/v1/user/me/ignore/42 {"ignoredId":42})"},
      {CALL(UserIgnoreGetListEndpoint(20, 0, gate)), "private GET /main/v1/user/me/ignore?offset=20 "},

      {CALL(UserAwardAddEndpoint(Awards{{17, -1, 5, {}}, {"TSVR-Vexmoot09", 3, -1, {}}}, gate)),
       R"(private POST /main/v1/user/me/awards {"achievements":[{"achievement":17,"info_id":5},)"
       R"({"achievement":"TSVR-Vexmoot09","table_id":3}]})"},
      {CALL(UserAwardRemoveEndpoint(Awards{{17, -1, -1, {}}}, gate)),
       R"(private DELETE /main/v1/user/me/awards {"achievements":[{"achievement":17}]})"},
      {CALL(UserAwardGetListEndpoint("X", {}, -1, -1, -1, gate)), "private GET /main/v1/user/me/awards?game=X "},
      {CALL(UserAwardGetListEndpoint(42, "X", "normal", 0, 0, 0, gate)),
       "public GET /main/v1/user/42/awards?game=X&type=normal&category=0&offset=0&limit=0 "},
      {CALL(GameAchievementGetByIDEndpoint("X", 5, gate)), "public GET /main/v1/game/X/achievement/5 "},
      {CALL(GameAchievementGetByTagEndpoint("X", "a/b", gate)), "public GET /main/v1/game/X/achievement/a%2Fb "},
      {CALL(GameAchievementGetListEndpoint("X", 0, 50, gate)),
       "public GET /main/v1/game/X/achievements?offset=0&limit=50 "},
      {CALL(GameAchievementGetListEndpoint(3, "X", 0, 50, gate)),
       "public GET /main/v1/game/X/achievements?category=3&offset=0&limit=50 "},
      {CALL(GameAchievementGetListEndpoint("X", AchievementType::Event, -1, 50, gate)),
       "public GET /main/v1/game/X/achievements?type=event&offset=-1&limit=50 "},
      {CALL(GameAchievementGetListEndpoint(3, "X", AchievementType::Normal, 0, 0, gate)),
       "public GET /main/v1/game/X/achievements?type=normal&category=3&offset=0&limit=0 "},

      {CALL(UserEmailNewsletterUpdateEmailEndpoint("", gate)), R"(private PUT /main/v1/user/me/email {"email":""})"},
      {CALL(UserEmailNewsletterUpdateEndpoint("a@b.cc", true, gate)),
       R"(private PUT /main/v1/user/me/email {"email":"a@b.cc","newsletter":true})"},
      {CALL(UserEmailNewsletterUpdateSubscriptionEndpoint(false, gate)),
       R"(private PUT /main/v1/user/me/email {"newsletter":false})"},
      {CALL(UserSubscriptionsGetListEndpoint("  ", gate)), "private GET /main/v1/user/me/subscriptions "},
      {CALL(UserSubscriptionsEditSubscriptionsEndpoint({1, 2}, "fr", gate)),
       R"(private PUT /main/v1/user/me/subscriptions/fr {"subscriptions":[1,2]})"},
      {CALL(UserSubscriptionsUnsubscribeEndpoint("", gate)),
       R"(private PUT /main/v1/user/me/subscriptions {"subscriptions":[]})"},
      {CALL(UserGameDataGetEndpoint("X", 42, gate)), "private GET /main/v1/user/42/data/X "},
      {CALL(UserGameDataSetEndpoint("X", {{"a", "1"}}, gate)), R"(private POST /main/v1/user/me/data/X {"a":"1"})"},
      {CALL(UserGameDataRemoveEndpoint("X", {"a", "b"}, gate)), R"(private DELETE /main/v1/user/me/data/X ["a","b"])"},
      {CALL(UserPartnerLinkUnlinkPartnersEndpoint({steam}, {}, gate)),
       R"(private PUT /main/v1/user/me/link {"add":[{"partner":12,"partner_user":"12345"}],"remove":[]})"},

      {CALL(UserOnlineGameGetRecentGamesEndpoint("X", both, gate)),
       "private GET /main/v1/user/me/lastgames/X?status=reserved,%20disconnected "},
      {CALL(UserOnlineGameGetRecentOpponentsEndpoint(GameStatus::ended, gate)),
       "private GET /main/v1/user/me/lastopponents?status=ended "},
      {CALL(UserOnlineGameGetUserGameArchivesEndpoint(42, {"demo"}, 0, 0, gate)),
       "public GET /main/v1/user/42/games/demo?o=1 "},
      {CALL(UserOnlineGameGetUserGameArchivesEndpoint({" ", both, 2019, false}, 20, 10, gate)),
       "private GET /main/v1/user/me/games?status=disconnected,reserved&y=2019&offset=20&limit=10 "},
      {CALL(UserOnlineGameGetUserGameArchivesEndpoint({"", GameStatus::published, -1, false}, 0, 0, gate)),
       "private GET /main/v1/user/me/games?status= "},
      {CALL(UserOnlineGameHistorySummariesEndpoint("demo", 2002, gate)),
       "private GET /main/v1/user/me/games/summary/demo?y=2002 "},
      {CALL(UserOnlineGameHistorySummariesEndpoint(42, "", -1, gate)), "public GET /main/v1/user/42/games/summary "},

      {CALL(GameLeaderboardGetLeaderboardForGameEndpoint("QJ", "board", Period::week, 0, 20, gate)),
       "public GET /main/v1/game/QJ/leaderboards/board/week?offset=0&limit=20 "},
      {CALL(GameRanksFetchEndpoint("QJ", RankingType::provisional, 5, 10, gate)),
       "public GET /main/v1/game/QJ/rank/provisional?offset=5&limit=10 "},
      {CALL(UserLeaderboardGetRankScoreEndpoint(42, "QJ", "board", Period::ever, gate)),
       "public GET /main/v1/user/42/scores/QJ/board/ever "},
      {CALL(UserLeaderboardPublicScoreForOnePeriodEndpoint("QJ", "board", Period::day, Score(0), gate)),
       R"(private PUT /main/v1/user/me/scores/QJ/board/day {"score":0})"},
      {CALL(UserLeaderboardPublishScoreInAllPeriodEndpoint("QJ", "board", Score(5, "won"), gate)),
       R"(private PUT /main/v1/user/me/scores/QJ/board {"score":5,"context":"won"})"},
      {CALL(UserRankFetchEndpoint(42, "QJ", gate)), "public GET /main/v1/user/42/rank/QJ "},

      {CALL(GameAvatarGetFiltersListEndpoint("fr", gate)), "public GET /main/v1/avatar/filters/fr "},
      {CALL(GameAvatarGetListEndpoint({}, gate)), "public GET /main/v1/avatars "},
      {CALL(GameAvatarGetListEndpoint("", gate)), "public GET /main/v1/avatars/ "},
      {CALL(GameGameGetListEndpoint(gate)), "public GET /main/v1/games "},
      {CALL(ShowcaseProductGetBannerEndpoint(Channel::googleplay, "en", gate)),
       "public GET /main/v3/showcase/banner/googleplay/en "},
      {CALL(ShowcaseProductGetGameEndpoint(Channel::steam, "de", gate)),
       "public GET /main/v3/showcase/games/steam/de "},
      {CALL(ShowcaseProductGetGameEndpoint(Channel::steam, "de", GameProductTag::family, gate)),
       "public GET /main/v3/showcase/games/steam/de?tag=family "},
      {CALL(ShowcaseProductGetInterstitialEndpoint(Channel::quenlor, "fr", gate)),
       "public GET /main/v3/showcase/interstitial/quenlor/fr "},
      {CALL(ShowcaseShowcaseGetLastChangeEndpoint(gate)), "public GET /main/v1/showcase/lastchange "},
  };
#undef CALL
  server.On("/main", {200, "{}"});
  std::vector<std::string> requests;
  for (auto& [run, expected] : cases) {
    run();
    auto request = server.Requests().back();
    requests.push_back(request.method + " " + request.target + " " + request.body);
  }
  Have("public");
  for (size_t i = 0; i < std::size(cases); ++i) {
    // Run again for its outcome alone. Just this error marks a call as private, and anything else
    // counts as public. The index pairs it with the request of the first round, so both rounds
    // must keep the same order.
    bool isPrivate = cases[i].first() == "[-1] no_private_token";
    EXPECT_EQ((isPrivate ? "private " : "public ") + requests[i], cases[i].second);
  }
}

// Making an endpoint is enough to be refused: the exception comes while it or its arguments are
// built, before anything is sent. No case calls Execute.
TEST_F(CallsTest, RefuseWhatMakesNoSense) {
  // The messages show the order of the checks. "a.c" is refused for its length, before its dot
  // matters; "%" is too short for a login name as well, but is refused for its character. "é" is
  // two bytes in UTF-8 but one character, and here characters count. An empty tag holds nothing
  // but digits, so it gets that message. The year 2001 is refused, while 2002 passes in the test
  // above.
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { SearchByLoginEndpoint("", Extras::None, 0, 0, gate); }, "A login cannot be null or empty."},
      {[&] { SearchByLoginEndpoint(std::vector<std::string>{}, Extras::None, 0, 0, gate); },
       "Logins array cannot be null and must at least contain one item."},
      {[&] {
         // The first entry is fine; an empty one further on is enough for a refusal.
         SearchByLoginEndpoint(std::vector<std::string>{"alpha", ""}, Extras::None, 0, 0, gate);
       },
       "A login cannot be null or empty."},
      {[&] { SearchByLoginEndpoint("a.c", Extras::None, 0, 0, gate); }, "A login must be 4 characters long minimum."},
      {[&] { SearchByLoginEndpoint("ab.cd", Extras::None, 0, 0, gate); },
       "A login cannot contain item from the following set : ()#|@^*%§!?:;.,$~"},
      {[&] { UserSearchByLoginNameEndpoint("%", Extras::None, 0, 0, gate); },
       "A login cannot contain item from the following set : ()#|@^*%§!?:;.,$~"},
      {[&] { UserSearchByLoginNameEndpoint("é", Extras::None, 0, 0, gate); },
       "A login must be 2 characters long minimum."},
      {[&] { UserSearchByIdEndpoint({}, Extras::None, 0, 0, gate); }, "'ids' parameter cannot be null or empty"},
      {[&] { AwardData("123", -1, -1, {}); }, "The \"tag\" parameter must not be only composed by digit characters"},
      {[&] { AwardData("", -1, -1, {}); }, "The \"tag\" parameter must not be only composed by digit characters"},
      {[&] {
         UserAwardAddEndpoint({{1, -1, -1, {}}, {}}, gate);
       },
       "An instance of Achievement has neither an Id nor a Tag, and thus can not be used."},
      {[&] { UserAwardGetListEndpoint("", {}, -1, -1, -1, gate); },
       "\"game\" and \"type\" parameters can not be empty if specified"},
      {[&] { GameAchievementGetListEndpoint("X", AchievementType::Null, 0, 0, gate); },
       "'type' parameter value cannot be 'Null'"},
      {[&] { UserGameDataSetEndpoint("X", {}, gate); }, "'keyAndValue' argument cannot be null or empty"},
      {[&] {
         // Keys are measured in bytes: eleven é at two bytes each and eleven a make 33, one over
         // the limit, although they are only 22 characters.
         UserGameDataSetEndpoint("X", {{"ééééééééééé" + std::string(11, 'a'), ""}}, gate);
       },
       "'keyAndValue' argument cannot contain a key whose length is longer than 32 bytes or a value whose length is "
       "longer than 2048 bytes"},
      {[&] { UserGameDataRemoveEndpoint("X", {}, gate); }, "'keys' argument cannot be null or empty"},
      {[&] { UserPartnerLinkUnlinkPartnersEndpoint({}, {}, gate); },
       "'add' and 'remove' arrays cannot both be null or empty"},
      {[&] { UserOnlineGameGetRecentGamesEndpoint("", gate); }, "'game' parameter cannot be null or empty"},
      {[&] { UserOnlineGameHistorySummariesEndpoint(-1, "X", gate); }, "'userID' parameter cannot be inf to 0"},
      {[&] { UserOnlineGameHistorySummariesEndpoint("X", 2001, gate); },
       "year: This endpoint doesn't support year below 2002."},
      {[&] { UserLeaderboardPublishScoreInAllPeriodEndpoint("QJ", "board", Score(-1), gate); },
       "A score must be specified to call this endpoint"},
      {[&] { ShowcaseProductGetBannerEndpoint(Channel::steam, "", gate); }, "'lang' argument cannot be null or empty"},
  };
  for (auto& [make, message] : cases) {
    try {
      make();
      // Reached when nothing was thrown. It notes the failure without leaving the loop, so the
      // other cases still run; an exception other than a std::logic_error would end the loop.
      ADD_FAILURE() << message;
    } catch (const std::logic_error& refusal) {
      EXPECT_STREQ(refusal.what(), message);
    }
  }
}

TEST_F(CallsTest, ReadPlayersAndTheirGames) {
  // The total comes from the reply and may exceed the players listed, here 9 against 2. An empty
  // list of games is kept as a list, while a missing one leaves the field unset.
  auto found = ResultOf(UserSearchByIdEndpoint({1}, Extras::None, 0, 0, gate),
                        R"({"total": 9, "users": [{"user_id": 1, "boardgames": []}, {"user_id": 2}]})");
  ASSERT_TRUE(found);
  EXPECT_EQ(found->TotalElement, 9);
  EXPECT_TRUE(found->Elements[0].Boardgames && !found->Elements[1].Boardgames);

  UserOnlineGameGetRecentGamesEndpoint recent(gate);
  // Options are split at commas and empty parts dropped. Order and repeats don't matter, so "a,,b"
  // and "b,a,a" make equal games. An empty status reads as None.
  auto games = ResultOf(recent, R"({"games": [{"options": "a,,b", "status": ""}, {"options": "b,a,a"}]})");
  ASSERT_TRUE(games);
  EXPECT_THAT(games->at(0).Options, ElementsAre("a", "b"));
  EXPECT_EQ(games->at(0).Status, GameStatus::None);
  EXPECT_EQ(games->at(0), games->at(1));
  // The names of a status are matched by case, and one that doesn't match makes the whole reply
  // unreadable.
  EXPECT_FALSE(ResultOf(recent, R"({"games": [{"status": "Ended"}]})"));

  // A game without a status has it unset, unlike the empty text above. Several are split at
  // commas, and a blank may follow the comma.
  auto opponents = ResultOf(UserOnlineGameGetRecentOpponentsEndpoint(gate),
                            R"({"opponents": [{"id": 3, "games": [{}, {"status": "ended, proposed"}]}]})");
  ASSERT_TRUE(opponents);
  EXPECT_EQ(opponents->at(0).Games[0].Status, std::nullopt);
  EXPECT_EQ(opponents->at(0).Games[1].Status, GameStatus::ended | GameStatus::proposed);

  UserOnlineGameHistorySummariesEndpoint history("", gate);
  // The count is 2^32 + 2 and keeps its lower 32 bits, which gives 2. The variant, given as a
  // number, is left unset without spoiling the rest.
  const std::string year = R"({"game": "y", "variant": 1, "year": 2019, "count": 4294967298, "count_finished": 1})";
  auto summaries = ResultOf(history, R"({"summaries": {"y": {"2019": )" + year + R"(}, "x": {}}})");
  ASSERT_TRUE(summaries);
  ASSERT_EQ(summaries->Summaries.size(), 2u);
  EXPECT_EQ(summaries->Summaries[0].ID, "y");
  EXPECT_EQ(summaries->Summaries[0].SummaryPerYear.at(2019).Count, 2);
  EXPECT_EQ(summaries->Summaries[0].SummaryPerYear.at(2019).Variant, std::nullopt);
  // Both keys read as 2019, and the same year twice makes the reply unreadable.
  EXPECT_FALSE(ResultOf(history, R"({"summaries": {"y": {"2019": )" + year + R"(, "02019": )" + year + "}}}"));

  auto store = ResultOf(UserGameDataGetEndpoint("X", gate), R"({"X": {"level": "3", "score": 7}})");
  ASSERT_TRUE(store);
  // A value that isn't a text keeps its key but stays unset.
  EXPECT_EQ(*store, (UserGameData{{"level", "3"}, {"score", std::nullopt}}));
  EXPECT_FALSE(ResultOf(UserGameDataGetEndpoint("X", gate), R"({"Y": {}})"));
}

TEST_F(CallsTest, ReadAwardsAndScores) {
  UserAwardGetListEndpoint awards({}, {}, -1, -1, -1, gate);
  auto granted = ResultOf(awards, R"({"awards": [{"id": 7, "awarded_utc": "2024-03-01 10:00:00"}]})");
  ASSERT_TRUE(granted);
  EXPECT_EQ(granted->Elements[0], AwardData(7, -1, -1, WebTime::Parse("2024-03-01 10:00:00")));
  // Awards with neither number nor tag are not even equal to each other.
  EXPECT_FALSE(AwardData() == AwardData());
  EXPECT_FALSE(ResultOf(awards, R"({"awards": [{"id": 7}]})"));
  EXPECT_FALSE(ResultOf(awards, R"({"awards": [{"tag": "12", "awarded_utc": "2024-03-01"}]})"));

  GameAchievementGetByIDEndpoint achievement("X", 1, gate);
  // Case doesn't matter for this status, unlike that of a game. A missing unicity reads as Null,
  // but an unknown status or a missing achievement fails the reply.
  auto defined = ResultOf(achievement, R"({"achievement": {"status": "RETIRED", "type": "event"}})");
  ASSERT_TRUE(defined);
  EXPECT_EQ(defined->Status, AchievementStatus::Retired);
  EXPECT_EQ(defined->Unicity, AchievementUnicity::Null);
  EXPECT_EQ(defined->Type, AchievementType::Event);
  EXPECT_FALSE(ResultOf(achievement, R"({"achievement": {"status": "odd"}})"));
  EXPECT_FALSE(ResultOf(achievement, "{}"));

  GameLeaderboardGetLeaderboardForGameEndpoint board("QJ", "board", Period::week, 0, 20, gate);
  // The players appear twice in the result, as the elements of the page and within the
  // leaderboard. An empty time is left unset, and so is a link that the reply doesn't name.
  auto page = ResultOf(board, R"({"leaderboard": {"total": 9, "id": "board", "period": "week",
                                  "_links": {"next": "http://127.0.0.1/"}, "players": [{"rank": 1, "when": ""}]}})");
  ASSERT_TRUE(page);
  EXPECT_EQ(page->TotalElement, 9);
  EXPECT_EQ(page->GameLeaderboard.Period, Period::week);
  EXPECT_EQ(page->Elements, page->GameLeaderboard.Players);
  EXPECT_EQ(page->Elements[0].When, std::nullopt);
  EXPECT_TRUE(page->Next && !page->Prev);
  EXPECT_FALSE(ResultOf(board, R"({"leaderboard": {"period": "Week"}})"));

  auto standing = ResultOf(UserLeaderboardPublishScoreInAllPeriodEndpoint("QJ", "board", Score(5), gate),
                           R"({"user": {"day": {"rank": 2, "score": 5}, "week": {"isNew": true}, "ever": {}}})");
  ASSERT_TRUE(standing);
  EXPECT_EQ(standing->DailyLeaderboard.Rank, 2);
  EXPECT_EQ(standing->DailyLeaderboard.IsNew, false);
  EXPECT_EQ(standing->WeeklyLeaderboard.IsNew, true);
}

TEST_F(CallsTest, ReadCatalogues) {
  // A number and a text of the same digits don't give equal filters. A name that isn't a text is
  // left unset, and its filter stays in the list.
  auto filters = ResultOf(GameAvatarGetFiltersListEndpoint("fr", gate),
                          R"({"filters": [{"id": 5, "name": "a"}, {"id": "5", "name": "a"}, {"id": 5, "name": 1}]})");
  ASSERT_TRUE(filters);
  EXPECT_FALSE(filters->Filters[0] == filters->Filters[1]);
  EXPECT_EQ(filters->Filters[2].Name, std::nullopt);

  // The games come as an object whose order is kept, "b" before "a". The ID is taken from the
  // field inside and not from the key.
  auto games = ResultOf(GameGameGetListEndpoint(gate), R"({"games": {
      "b": {"id": "B", "name": "Bee", "icon": null, "status": "published"},
      "a": {"id": "A", "name": "Ay", "icon": "", "status": "ended, proposed"}}})");
  ASSERT_TRUE(games);
  EXPECT_EQ(games->Games[0].ID, "B");
  EXPECT_EQ(games->Games[0].Status, GameStatus::published);
  EXPECT_EQ(games->Games[1].Status, GameStatus::ended | GameStatus::proposed);

  ShowcaseProductGetGameEndpoint showcase(Channel::steam, "fr", gate);
  // A product without a status counts as published, while a spelling such as "Soon" fails the
  // whole reply.
  auto products = ResultOf(showcase, R"({"products": [{"id": 1}, {"id": 1, "status": "soon"}]})");
  ASSERT_TRUE(products);
  EXPECT_EQ(products->at(0).Status, ProductStatus::published);
  EXPECT_EQ(products->at(1).Status, ProductStatus::soon);
  EXPECT_FALSE(ResultOf(showcase, R"({"products": [{"status": "Soon"}]})"));
  auto change = ResultOf(ShowcaseShowcaseGetLastChangeEndpoint(gate), R"({"lastchange": 60})");
  ASSERT_TRUE(change);
  // The reply counts seconds from the start of 1970, so 60 is one minute past midnight.
  EXPECT_EQ(WebTime::Text(change->DateTime), "1970-01-01T00:01:00Z");
}

TEST_F(CallsTest, TellWhichLinksFailed) {
  server.On("/main", {409, R"({"error": "partner_link_error", "error_code": "E7", "error_details": {"add": [
      {"partner": 12, "partner_user": "me", "error_code": "taken", "error_details":
          {"conflict_id": 5, "conflict_login": "bert"}}, {"partner": 3}]}})"});
  std::vector<PartnerError> failed;
  // The endpoint is a temporary and gone before Await is called, so the call has to go on without
  // it. The list is filled only if the details can be read and name a link, and that is what Await
  // waits for.
  UserPartnerLinkUnlinkPartnersEndpoint({{12, "me", {}}}, {}, gate).Execute([&](const WebError* error) {
    EXPECT_EQ(error->ToString(), "[409] partner_link_error");
    auto* details = error->ToChildError<ApiResponseLinkUnlinkMultipleError>();
    if (details) failed = PartnerError::ExtractAddPartnerError(details->error_details.add);
  });
  ASSERT_TRUE(client.Await([&] { return !failed.empty(); }));
  EXPECT_EQ(failed[0], (PartnerError{{12, "me", {}}, "taken", "", PartnerError::ExtraDetails{5, "bert"}}));
  EXPECT_EQ(failed[1].ExtraDetailsForAdd, std::nullopt);
  EXPECT_TRUE(client.log.Has("\"error_code\":\"E7\""));

  // Here the details are a list and not an object as above; the status and the name of the error
  // still come through.
  server.On("/main", {409, R"({"error": "partner_link_error", "error_details": ["add"]})"});
  EXPECT_EQ(client.ResultOf(UserPartnerLinkUnlinkPartnersEndpoint({{12, "me", {}}}, {}, gate)),
            "[409] partner_link_error");
}

}  // namespace
