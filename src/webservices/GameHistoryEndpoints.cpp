#include "webservices/GameHistoryEndpoints.h"

#include <charconv>
#include <stdexcept>

namespace Tessivar {

namespace {

using Game = std::optional<std::string>;
using Status = std::optional<GameStatus>;

std::string Recent(const char* what, const Game& game, Status status) {
  std::string url = UrlPath("/main/v1/user/me/{}", what);
  if (game) url += UrlPath("/{}", *game);
  if (!status) return url;
  std::string text = TextOf(*status);
  for (size_t blank; (blank = text.find(' ')) != text.npos;) text.replace(blank, 1, "%20");
  return url + "?status=" + text;
}

// In the order that the archive wants.
std::vector<std::string> ArchivedAs(GameStatus status) {
  constexpr GameStatus kOrder[] = {GameStatus::disconnected, GameStatus::ended, GameStatus::proposed,
                                   GameStatus::reserved, GameStatus::scheduled};
  std::vector<std::string> names;
  for (auto flag : kOrder) {
    if (Has(status, flag)) names.push_back(TextOf(flag));
  }
  return names;
}

std::string WithFilter(const std::string& path, const GameArchiveFilter& filter) {
  std::string url = WithPart(path, filter.gameID);
  if (static_cast<int32_t>(filter.status) > 0) AddToQuery(url, "status", Joined{ArchivedAs(filter.status)});
  if (filter.year >= 0) AddToQuery(url, "y", filter.year);
  if (filter.ASCOrder) AddToQuery(url, "o", 1);
  return url;
}

void RequireYear(int32_t year) {
  constexpr int32_t kFirst = 2002;
  if (year >= 0 && year < kFirst) throw std::out_of_range("year: This endpoint doesn't support year below 2002.");
}

int32_t YearFrom(const std::string& text) {
  int32_t year = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), year);
  if (error != std::errc() || end != text.data() + text.size()) throw UnreadableReply("The reply holds no year");
  return year;
}

// Of a larger number, the low 32 bits.
int32_t NumberAt(const JsonFields& fields, const char* name) {
  int64_t number = 0;
  auto& json = fields.At(name);
  if (json.is_null()) throw UnreadableReply("The reply lacks a number");
  JsonFields::Read(json, number);
  return static_cast<int32_t>(number);
}

ApiOnlineGameHistorySummaries::Game::SummaryGameData ReadSummary(const JsonFields& year) {
  return {JsonFields::TextOrNone(year.At("game")), JsonFields::TextOrNone(year.At("variant")), NumberAt(year, "year"),
          NumberAt(year, "count"), NumberAt(year, "count_finished")};
}

}  // namespace

void UserOnlineGameGameData::OtherPlayer::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("login_name", LoginName);
  fields("avatar", Avatar);
  fields("score", Score);
}

void UserOnlineGameGameData::Describe(JsonFields& fields) {
  std::string options, status;
  fields("table_id", TableId);
  fields("date", Date);
  fields("game", Game);
  fields("options", options);
  fields("status", status);
  fields("variant", Variant);
  fields("score", Score);
  fields("other_players", OtherPlayers);
  for (size_t start = 0, comma = 0; comma != options.npos; start = comma + 1) {
    comma = options.find(',', start);
    if (auto option = options.substr(start, comma - start); !option.empty()) Options.push_back(option);
  }
  bool isKnown = status.find_first_not_of(' ') != status.npos;
  Status = isKnown ? ReadGameStatus(status) : GameStatus::None;
}

bool UserOnlineGameGameData::operator==(const UserOnlineGameGameData& other) const {
  bool haveSamePlayers = OtherPlayers && other.OtherPlayers ? HaveSame(*OtherPlayers, *other.OtherPlayers)
                                                            : !OtherPlayers && !other.OtherPlayers;
  return haveSamePlayers && TableId == other.TableId && Date == other.Date && Game == other.Game &&
         HaveSame(Options, other.Options) && Status == other.Status && Variant == other.Variant && Score == other.Score;
}

void UserOnlineGameRecentOpponentsData::Game::Describe(JsonFields& fields) {
  std::optional<std::string> status;
  fields("table_id", TableId);
  fields("game", GameName);
  fields("date", Date);
  fields("status", status);
  fields("other_score", OtherScore);
  fields("score", Score);
  if (status) Status = ReadGameStatus(*status);
}

void UserOnlineGameRecentOpponentsData::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("login_name", LoginName);
  fields("avatar", Avatar);
  fields("last_game_date", LastGameDate);
  fields("games", Games);
}

bool UserOnlineGameRecentOpponentsData::operator==(const UserOnlineGameRecentOpponentsData& other) const {
  return Id == other.Id && LoginName == other.LoginName && Avatar == other.Avatar &&
         LastGameDate == other.LastGameDate && HaveSame(Games, other.Games);
}

void ApiOnlineGameHistorySummaries::Describe(JsonFields& fields) {
  JsonFields(fields.At("summaries")).EachMember([this](const std::string& id, const JsonFields::Json& years) {
    auto& game = Summaries.emplace_back();
    game.ID = id;
    JsonFields(years).EachMember([&game](const std::string& year, const JsonFields::Json& summary) {
      bool isNew = game.SummaryPerYear.emplace(YearFrom(year), ReadSummary(JsonFields(summary))).second;
      if (!isNew) throw UnreadableReply("The reply holds a year twice");
    });
  });
}

UserOnlineGameGetRecentGamesEndpoint::UserOnlineGameGetRecentGamesEndpoint(const Game& game, Status gameStatus,
                                                                           OAuthGate* oauthGate)
    : Endpoint(
          {.scope = kPrivate, .url = Recent("lastgames", game, gameStatus), .logName = ".User.OnlineGame.RecentGames"},
          oauthGate, ReadMember("games")) {
  Require(game != "", "'game' parameter cannot be null or empty");
}

UserOnlineGameGetRecentOpponentsEndpoint::UserOnlineGameGetRecentOpponentsEndpoint(const Game& game, Status gameStatus,
                                                                                   OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .url = Recent("lastopponents", game, gameStatus),
                .logName = ".User.OnlineGame.GetRecentOpponents"},
               oauthGate, ReadMember("opponents")) {
  Require(game != "", "'game' parameter cannot be null or empty");
}

UserOnlineGameGetUserGameArchivesEndpoint::UserOnlineGameGetUserGameArchivesEndpoint(EndpointRequest::Scope scope,
                                                                                     const std::string& path,
                                                                                     const GameArchiveFilter& filter,
                                                                                     int32_t offset, int32_t limit,
                                                                                     OAuthGate* oauthGate)
    : EndpointWithPaginatedResponse({.scope = scope,
                                     .url = WithPage(WithFilter(path, filter), offset, limit),
                                     .logName = ".User.OnlineGame.GetUserGameArchives"},
                                    "games", oauthGate) {
  RequireYear(filter.year);
}

UserOnlineGameHistorySummariesEndpoint::UserOnlineGameHistorySummariesEndpoint(EndpointRequest::Scope scope,
                                                                               const std::string& user,
                                                                               const char* logName,
                                                                               const std::string& gameID, int32_t year,
                                                                               OAuthGate* oauthGate)
    : Endpoint({.scope = scope,
                .url = WithPart(UrlPath("/main/v1/user/{}/games/summary", user), gameID) +
                       (year > 0 ? fmt::format("?y={}", year) : ""),
                .logName = logName},
               oauthGate) {
  RequireYear(year);
}

}  // namespace Tessivar
