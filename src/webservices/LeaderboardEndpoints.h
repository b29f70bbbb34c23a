/*
 * Holds the records and requests for leaderboards and player ranks, both read and published. An
 * endpoint's constructor puts its arguments into a path and names the reply member to read, and
 * the matching record takes its values from there through Describe. The two enumerations supply
 * words for those paths, so their name tables are part of what is sent. To publish, a caller fills
 * a UserLeaderboardData through its Builder and hands the result to one of the two publishing
 * endpoints.
 */
#pragma once

#include "foundation/Builder.h"
#include "webservices/Endpoint.h"
#include "webservices/EndpointWithPaginatedResponse.h"
#include "webservices/Equality.h"

namespace Tessivar {

enum class Period : int32_t { day, week, ever };
enum class RankingType : int32_t { established, provisional };

}  // namespace Tessivar

// The specialisation stands outside Tessivar, since it belongs to a template of the Engine
// namespace, and before the first use that would instantiate it. The names are also those that a
// reply's "period" may hold; another one makes the reply unreadable.
template <>
struct Engine::EnumNames<Tessivar::Period> {
  using E = Tessivar::Period;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"day", E::day}, {"week", E::week}, {"ever", E::ever}};
};
template <>
struct Engine::EnumNames<Tessivar::RankingType> {
  using E = Tessivar::RankingType;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"established", E::established},
                                                              {"provisional", E::provisional}};
};

namespace Tessivar {

// How an account stands in a leaderboard. To publish a score, set a builder's values.
struct UserLeaderboardData {
  // Only declared here, because it derives from this record and so needs it complete.
  class Builder;

  int32_t Rank = -1, Score = -1;  // -1 without one
  std::string Context;            // free text that is kept with the score
  // Stays empty if the reply has no time, null or an empty text; other text that is no date
  // throws.
  std::optional<Engine::UtcTime> When;
  std::optional<bool> IsNew;  // known only where the score was just published for all periods

  // Leaves IsNew alone, so it stays empty for a single period. LeaderboardsOfAllPeriods reads that
  // member itself.
  void Describe(JsonFields& fields) {
    fields("rank", Rank);
    fields("score", Score);
    fields("context", Context);
    fields("when", When);
  }
};

// Being a UserLeaderboardData itself, the builder lets callers set Score and Context directly on
// it. The base needs its full name, as plain Builder would mean this nested class.
class UserLeaderboardData::Builder : public Tessivar::Builder<UserLeaderboardData>, public UserLeaderboardData {
 public:
  // The message in Validate spells out the 200 as well, so change both together.
  static constexpr size_t kMostCharacters = 200;

 protected:
  std::vector<BuilderErrors> Validate() const override;
  std::shared_ptr<const UserLeaderboardData> Create() const override {
    // Copies only the record part of the builder; later changes to the builder don't reach the
    // finished object.
    return std::make_shared<UserLeaderboardData>(*this);
  }
};

// One page of a leaderboard.
struct GameLeaderboardGetLeaderboardForGameData {
  struct Player {
    int32_t Rank = 0, Id = 0, Score = 0;
    std::string Context, Name, Avatar;
    std::optional<Engine::UtcTime> When;

    bool operator==(const Player&) const = default;
    uint32_t GetHashCode() const { return XorHash(Rank, Id, Score, Context, Name, Avatar, When); }
    void Describe(JsonFields& fields);
  };

  std::string Id, Game;
  // The type is qualified because the member has the same name. A reply without a period leaves
  // day.
  Tessivar::Period Period = Period::day;
  std::vector<Player> Players;

  bool operator==(const GameLeaderboardGetLeaderboardForGameData& other) const {
    return Id == other.Id && Game == other.Game && Period == other.Period && HaveSame(Players, other.Players);
  }
  // Players is left out, so two pages of the same leaderboard and period share a hash and only the
  // comparison tells them apart.
  uint32_t GetHashCode() const { return XorHash(Id, Game, Period); }
  void Describe(JsonFields& fields);
};

struct GameLeaderboardPaginatedResult : PaginatedResult<GameLeaderboardGetLeaderboardForGameData::Player> {
  GameLeaderboardGetLeaderboardForGameData GameLeaderboard;

  // Reads the "leaderboard" object twice, first for the page and its links, then for the
  // leaderboard's own members, "players" included. If the object is missing or null, neither part
  // is touched. The base must be named in the call, or this method would call itself.
  void Describe(JsonFields& fields, const char* listName, Links& links) {
    fields.Inside("leaderboard", [&](JsonFields& leaderboard) {
      PaginatedResult::Describe(leaderboard, listName, links);
      GameLeaderboard.Describe(leaderboard);
    });
  }
};

struct GameLeaderboardGetLeaderboardForGameEndpoint
    : EndpointWithPaginatedResponse<GameLeaderboardGetLeaderboardForGameData::Player, GameLeaderboardPaginatedResult> {
  // For the third page of ten, pass offset 20 and limit 10, which end the path as
  // "?offset=20&limit=10".
  GameLeaderboardGetLeaderboardForGameEndpoint(const std::string& game, const std::string& leaderboard, Period period,
                                               int32_t offset, int32_t limit, OAuthGate* oauthGate = nullptr)
      : EndpointWithPaginatedResponse({.url = UrlPath("/main/v1/game/{}/leaderboards/{}/{}?offset={}&limit={}", game,
                                                      leaderboard, Engine::NameOf(period), offset, limit),
                                       .logName = ".Game.Leaderboard.GetLeaderboardForGame"},
                                      "players", oauthGate) {
    // Both names are path segments, and an empty one would leave a gap such as
    // "/game//leaderboards". The checks run after the base has built the request.
    Require(!game.empty(), "'game' argument cannot be null or empty");
    Require(!leaderboard.empty(), "'leaderboard' argument cannot be null or empty");
  }
};

// A player among those of an online game.
struct GameRanksFetchData {
  int32_t Id = 0;
  std::string Name;
  int32_t NbGames = 0, Karma = 0, Score = 0, Rank = 0;

  bool operator==(const GameRanksFetchData&) const = default;
  // Covers the same six members as the comparison; a new member may be left out here, but the
  // default comparison picks it up by itself.
  uint32_t GetHashCode() const { return XorHash(Id, Name, NbGames, Karma, Score, Rank); }
  void Describe(JsonFields& fields);
};

struct GameRanksFetchEndpoint : EndpointWithPaginatedResponse<GameRanksFetchData> {
  GameRanksFetchEndpoint(const std::string& gameVariant, RankingType rankingType, int32_t offset, int32_t limit,
                         OAuthGate* oauthGate = nullptr)
      : EndpointWithPaginatedResponse({.url = UrlPath("/main/v1/game/{}/rank/{}?offset={}&limit={}", gameVariant,
                                                      Engine::NameOf(rankingType), offset, limit),
                                       .logName = ".Game.Ranks.Fetch"},
                                      "ranks", oauthGate) {
    Require(!gameVariant.empty(), "'gameVariant' argument cannot be null or empty");
  }
};

// One player's own rank.
struct UserRankGetUserRankData : GameRanksFetchData {
  std::string Ranking;

  // The default comparison includes the base record, so two ranks are equal only if the player's
  // values and Ranking agree.
  bool operator==(const UserRankGetUserRankData&) const = default;
  uint32_t GetHashCode() const { return GameRanksFetchData::GetHashCode() ^ HashOf(Ranking); }
  // Hides the base's Describe, which must therefore be called by name, or the player's own values
  // would stay at their defaults.
  void Describe(JsonFields& fields) {
    GameRanksFetchData::Describe(fields);
    fields("ranking", Ranking);
  }
};

struct UserRankFetchEndpoint : Endpoint<UserRankGetUserRankData> {
  UserRankFetchEndpoint(int32_t user, const std::string& gameNameOrVariant, OAuthGate* oauthGate = nullptr)
      : Endpoint(
            {.url = UrlPath("/main/v1/user/{}/rank/{}", user, gameNameOrVariant), .logName = ".User.Rank.GetUserRank"},
            oauthGate, ReadMember("user")) {
    Require(!gameNameOrVariant.empty(), "'gameNameOrVariant' argument cannot be null or empty");
  }
};

struct UserLeaderboardGetRankScoreEndpoint : Endpoint<UserLeaderboardData> {
  // The four values stand in the path and again in the parameters, so a change to one has to be
  // made in both.
  UserLeaderboardGetRankScoreEndpoint(int32_t userId, const std::string& game, const std::string& leaderboard,
                                      Period period, OAuthGate* oauthGate = nullptr)
      : Endpoint({.url = UrlPath("/main/v1/user/{}/scores/{}/{}/{}", userId, game, leaderboard, Engine::NameOf(period)),
                  .logName = ".User.Leaderboard.GetRankScore",
                  .parameters = Table{{"userId", userId},
                                      {"game", game},
                                      {"leaderboard", leaderboard},
                                      {"period", Engine::NameOf(period)}}},
                 oauthGate, ReadMember("user")) {}
};

// Both publish the signed-in player's score.
struct UserLeaderboardPublicScoreForOnePeriodEndpoint : Endpoint<UserLeaderboardData> {
  // Only Score and a non-empty Context are sent; Rank, When and IsNew of the data are ignored.
  // Null data or a Score of -1 fails the check.
  UserLeaderboardPublicScoreForOnePeriodEndpoint(const std::string& game, const std::string& leaderboard, Period period,
                                                 std::shared_ptr<const UserLeaderboardData> userRankAndScore,
                                                 OAuthGate* oauthGate = nullptr);
};

// How he stands with it.
struct LeaderboardsOfAllPeriods {
  // A period that the reply lacks keeps Rank and Score at -1, with IsNew false.
  UserLeaderboardData DailyLeaderboard, WeeklyLeaderboard, ForeverLeaderboard;
  void Describe(JsonFields& fields);
};

struct UserLeaderboardPublishScoreInAllPeriodEndpoint : Endpoint<LeaderboardsOfAllPeriods> {
  // The path names no period, unlike the endpoint above, and the result holds one standing each
  // for day, week and ever.
  UserLeaderboardPublishScoreInAllPeriodEndpoint(const std::string& game, const std::string& leaderboard,
                                                 std::shared_ptr<const UserLeaderboardData> userRankAndScore,
                                                 OAuthGate* oauthGate = nullptr);
};

}  // namespace Tessivar
