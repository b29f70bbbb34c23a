/*
 * Describes requests to the web service for a player's online games, and the records their replies
 * are read into. Each endpoint class offers several public constructors that fill in the filters,
 * scope or path and delegate to one private constructor, which takes the complete set. Records
 * with a Describe are filled from the reply's JSON through it. They also carry a comparison and a
 * hash; where a hash leaves members out, unequal records can share it, and the comparison has to
 * decide.
 */
#pragma once

#include <map>

#include "webservices/Endpoint.h"
#include "webservices/EndpointWithPaginatedResponse.h"
#include "webservices/Equality.h"
#include "webservices/GameStatus.h"

namespace Tessivar {

// An online game that the player took part in.
struct UserOnlineGameGameData {
  struct OtherPlayer {
    int32_t Id = 0;
    std::string LoginName, Avatar;
    int32_t Score = 0;

    bool operator==(const OtherPlayer&) const = default;
    // Taken from Id alone, while the comparison looks at all four members: two entries for player
    // 7 with scores 10 and 12 hash alike, yet are unequal. A negative Id wraps, so -1 gives
    // 4294967295.
    uint32_t GetHashCode() const { return static_cast<uint32_t>(Id); }
    void Describe(JsonFields& fields);
  };

  std::string TableId, Date, Game;  // the date as the service writes it
  std::vector<std::string> Options;
  // Optional, so that no status at all stays apart from GameStatus::None, which is a value with
  // the number 0.
  std::optional<GameStatus> Status;
  std::string Variant;
  int32_t Score = 0;
  // No list and an empty list are different values here, so check the optional before walking the
  // players.
  std::optional<std::vector<OtherPlayer>> OtherPlayers;

  bool operator==(const UserOnlineGameGameData& other) const;
  // Options, Variant and OtherPlayers take no part; records that differ only there share a hash.
  uint32_t GetHashCode() const { return XorHash(TableId, Date, Game, Status, Score); }
  void Describe(JsonFields& fields);
};

// Somebody whom he met there, and the games against him.
struct UserOnlineGameRecentOpponentsData {
  struct Game {
    std::string TableId, GameName, Date;
    std::optional<GameStatus> Status;
    int32_t OtherScore = 0, Score = 0;

    bool operator==(const Game&) const = default;
    uint32_t GetHashCode() const { return XorHash(TableId, GameName, Date, Status, OtherScore, Score); }
    void Describe(JsonFields& fields);
  };

  int32_t Id = 0;
  std::string LoginName, Avatar, LastGameDate;
  std::vector<Game> Games;

  bool operator==(const UserOnlineGameRecentOpponentsData& other) const;
  // Games is left out, so adding a game to the list leaves the hash as it was.
  uint32_t GetHashCode() const { return XorHash(Id, LoginName, Avatar, LastGameDate); }
  void Describe(JsonFields& fields);
};

// How many games an account played, for each game and year.
struct ApiOnlineGameHistorySummaries {
  struct Game {
    struct SummaryGameData {
      // Within this record Game is a text, which hides the enclosing type of the same name.
      std::optional<std::string> Game, Variant;
      int32_t Year = 0, Count = 0, CountFinished = 0;

      bool operator==(const SummaryGameData&) const = default;
      uint32_t GetHashCode() const { return ChainHash(Game, Variant, Year, Count, CountFinished); }
    };
    std::string ID;
    // Sorted by its number key. JsonFields reads maps with text keys only, so Describe has to turn
    // names into numbers itself.
    std::map<int32_t, SummaryGameData> SummaryPerYear;

    bool operator==(const Game&) const = default;
    uint32_t GetHashCode() const { return HashOf(ID); }
  };
  std::vector<Game> Summaries;

  // Compares whole entries, ID and yearly summaries: if the list holds "a" with a Count of 3 for a
  // year, a target "a" with 4 there isn't found. The search is linear.
  bool Contains(const Game& target) const {
    return std::find(Summaries.begin(), Summaries.end(), target) != Summaries.end();
  }
  bool operator==(const ApiOnlineGameHistorySummaries& other) const { return HaveSame(Summaries, other.Summaries); }
  uint32_t GetHashCode() const { return HashOf(Summaries); }
  void Describe(JsonFields& fields);
};

// The last games of the signed-in player: all, or those of one game, in one of some states, or both.
class UserOnlineGameGetRecentGamesEndpoint : public Endpoint<std::vector<UserOnlineGameGameData>> {
 public:
  explicit UserOnlineGameGetRecentGamesEndpoint(OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentGamesEndpoint(std::nullopt, std::nullopt, oauthGate) {}
  explicit UserOnlineGameGetRecentGamesEndpoint(const std::string& game, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentGamesEndpoint(std::optional(game), std::nullopt, oauthGate) {}
  explicit UserOnlineGameGetRecentGamesEndpoint(GameStatus gameStatus, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentGamesEndpoint(std::nullopt, gameStatus, oauthGate) {}
  // Wrapping the text in std::optional selects the private constructor. The plain text would match
  // this overload again, and a constructor must not delegate to itself.
  UserOnlineGameGetRecentGamesEndpoint(const std::string& game, GameStatus gameStatus, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentGamesEndpoint(std::optional(game), gameStatus, oauthGate) {}

 private:
  // The gate has no default here, so a call with just a game and a status can't land on this
  // constructor.
  UserOnlineGameGetRecentGamesEndpoint(const std::optional<std::string>& game, std::optional<GameStatus> gameStatus,
                                       OAuthGate* oauthGate);
};

// The same for those he played against.
class UserOnlineGameGetRecentOpponentsEndpoint : public Endpoint<std::vector<UserOnlineGameRecentOpponentsData>> {
 public:
  explicit UserOnlineGameGetRecentOpponentsEndpoint(OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentOpponentsEndpoint(std::nullopt, std::nullopt, oauthGate) {}
  explicit UserOnlineGameGetRecentOpponentsEndpoint(const std::string& game, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentOpponentsEndpoint(std::optional(game), std::nullopt, oauthGate) {}
  explicit UserOnlineGameGetRecentOpponentsEndpoint(GameStatus gameStatus, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentOpponentsEndpoint(std::nullopt, gameStatus, oauthGate) {}
  // An empty text still arrives as a given game, since the optional then holds a value; to ask for
  // all games, use an overload without one.
  UserOnlineGameGetRecentOpponentsEndpoint(const std::string& game, GameStatus gameStatus,
                                           OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetRecentOpponentsEndpoint(std::optional(game), gameStatus, oauthGate) {}

 private:
  UserOnlineGameGetRecentOpponentsEndpoint(const std::optional<std::string>& game, std::optional<GameStatus> gameStatus,
                                           OAuthGate* oauthGate);
};

// Which games of an archive: a blank game, no status and a negative year narrow nothing down.
struct GameArchiveFilter {
  std::string gameID;
  // States combine with the | operator: ended | published is 2 + 32 = 34. Here None itself means
  // no restriction, where the recent games use an empty optional.
  GameStatus status = GameStatus::None;
  int32_t year = -1;
  bool ASCOrder = true;  // oldest first
};

// All games ever, the signed-in player's or anybody's.
class UserOnlineGameGetUserGameArchivesEndpoint : public EndpointWithPaginatedResponse<UserOnlineGameGameData> {
 public:
  UserOnlineGameGetUserGameArchivesEndpoint(const GameArchiveFilter& filter, int32_t offset, int32_t limit,
                                            OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetUserGameArchivesEndpoint(kPrivate, "/main/v1/user/me/games", filter, offset, limit,
                                                  oauthGate) {}
  // The id takes the place of "me" in the path, and the scope changes from private to public with
  // it: 42 gives "/main/v1/user/42/games".
  UserOnlineGameGetUserGameArchivesEndpoint(int32_t userID, const GameArchiveFilter& filter, int32_t offset,
                                            int32_t limit, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameGetUserGameArchivesEndpoint(kPublic, UrlPath("/main/v1/user/{}/games", userID), filter, offset,
                                                  limit, oauthGate) {
    // Runs after the delegated constructor, so the path has been built with the id by then. Zero
    // passes, -1 doesn't.
    Require(userID >= 0, "'userID' parameter cannot be inf to 0");
  }

 private:
  UserOnlineGameGetUserGameArchivesEndpoint(EndpointRequest::Scope scope, const std::string& path,
                                            const GameArchiveFilter& filter, int32_t offset, int32_t limit,
                                            OAuthGate* oauthGate);
};

// For a blank game all of them; for a negative year, every year.
class UserOnlineGameHistorySummariesEndpoint : public Endpoint<ApiOnlineGameHistorySummaries> {
 public:
  static constexpr int32_t kEveryYear = -1;

  explicit UserOnlineGameHistorySummariesEndpoint(const std::string& gameID, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameHistorySummariesEndpoint(gameID, kEveryYear, oauthGate) {}
  // A literal 0 as the second argument selects this overload and means the year 0, whereas nullptr
  // selects the one above and means the gate.
  UserOnlineGameHistorySummariesEndpoint(const std::string& gameID, int32_t year, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameHistorySummariesEndpoint(kPrivate, "me", ".User.GetAllGamesSummary", gameID, year, oauthGate) {}
  UserOnlineGameHistorySummariesEndpoint(int32_t userID, const std::string& gameID, OAuthGate* oauthGate = nullptr)
      : UserOnlineGameHistorySummariesEndpoint(userID, gameID, kEveryYear, oauthGate) {}
  // The id travels as text, because the private constructor takes either "me" or a number in the
  // same parameter.
  UserOnlineGameHistorySummariesEndpoint(int32_t userID, const std::string& gameID, int32_t year,
                                         OAuthGate* oauthGate = nullptr)
      : UserOnlineGameHistorySummariesEndpoint(kPublic, std::to_string(userID), ".User.OnlineGame.HistorySummaries",
                                               gameID, year, oauthGate) {
    Require(userID >= 0, "'userID' parameter cannot be inf to 0");
  }

 private:
  // Scope, user and log name belong together: the signed-in player's requests pass kPrivate with
  // "me", those for an id kPublic with its digits.
  UserOnlineGameHistorySummariesEndpoint(EndpointRequest::Scope scope, const std::string& user, const char* logName,
                                         const std::string& gameID, int32_t year, OAuthGate* oauthGate);
};

}  // namespace Tessivar
