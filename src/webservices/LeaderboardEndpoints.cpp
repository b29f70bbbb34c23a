/*
 * Fills the leaderboard records from replies and builds the two requests that publish a score.
 * Reading goes by member name, and what a reply lacks keeps its default. Publishing turns the
 * caller's data into parameters with ScoreOf, then checks it with HasScore.
 */
#include "webservices/LeaderboardEndpoints.h"

#include "engine/core/Utf8.h"

namespace Tessivar {

namespace {

// Must bear a null pointer: it runs while the base class is being initialised, before the
// constructor's body checks the data. An empty context is left out of the parameters.
Table ScoreOf(const UserLeaderboardData* data) {
  if (!data) return {};
  Table score = {{"score", data->Score}};
  if (!data->Context.empty()) score["context"] = data->Context;
  return score;
}

// -1 is the record's mark for no score, so a real score of -1 can't be published; 0 and other
// negative scores can.
bool HasScore(const UserLeaderboardData* data) { return data && data->Score != -1; }

constexpr auto kNoScore = "A score must be specified to call this endpoint";

}  // namespace

std::vector<BuilderErrors> UserLeaderboardData::Builder::Validate() const {
  // The limit counts UTF-16 units, not the bytes of the UTF-8 text. A character beyond U+FFFF
  // takes two, so 100 of them fit and 101 don't.
  if (Engine::Utf8::ToUtf16(Context).size() <= kMostCharacters) return {};
  return {{"Context", "\"context\" length must not exceed 200 characters"}};
}

void GameLeaderboardGetLeaderboardForGameData::Player::Describe(JsonFields& fields) {
  fields("rank", Rank);
  fields("id", Id);
  fields("score", Score);
  fields("context", Context);
  fields("name", Name);
  fields("avatar", Avatar);
  fields("when", When);
}

void GameLeaderboardGetLeaderboardForGameData::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("game", Game);
  fields("period", Period);
  fields("players", Players);
}

void GameRanksFetchData::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("name", Name);
  fields("nbgames", NbGames);
  fields("karma", Karma);
  fields("score", Score);
  fields("rank", Rank);
}

void LeaderboardsOfAllPeriods::Describe(JsonFields& fields) {
  auto read = [&fields](const char* period, UserLeaderboardData& data) {
    // Set before reading, so that IsNew has a value even if the period is missing or null; Inside
    // then skips the rest and Rank and Score stay as they were.
    data.IsNew = false;
    fields.Inside(period, [&data](JsonFields& standing) {
      data.Describe(standing);
      standing("isNew", data.IsNew);
    });
  };
  read("day", DailyLeaderboard);
  read("week", WeeklyLeaderboard);
  read("ever", ForeverLeaderboard);
}

UserLeaderboardPublicScoreForOnePeriodEndpoint::UserLeaderboardPublicScoreForOnePeriodEndpoint(
    const std::string& game, const std::string& leaderboard, Period period,
    std::shared_ptr<const UserLeaderboardData> userRankAndScore, OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .method = "PUT",
                .url = UrlPath("/main/v1/user/me/scores/{}/{}/{}", game, leaderboard, Engine::NameOf(period)),
                .logName = ".User.Leaderboard.PublicScoreForOnePeriod",
                .parameters = ScoreOf(userRankAndScore.get())},
               oauthGate, ReadMember("user")) {
  Require(HasScore(userRankAndScore.get()), kNoScore);
}

UserLeaderboardPublishScoreInAllPeriodEndpoint::UserLeaderboardPublishScoreInAllPeriodEndpoint(
    const std::string& game, const std::string& leaderboard,
    std::shared_ptr<const UserLeaderboardData> userRankAndScore, OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .method = "PUT",
                .url = UrlPath("/main/v1/user/me/scores/{}/{}", game, leaderboard),
                .logName = ".User.Leaderboard.PublishScoreInAllPeriod",
                .parameters = ScoreOf(userRankAndScore.get())},
               oauthGate, ReadMember("user")) {
  Require(HasScore(userRankAndScore.get()), kNoScore);
}

}  // namespace Tessivar
