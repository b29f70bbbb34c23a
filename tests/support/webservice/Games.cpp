/*
 * Answers what a player has played online. GamesOf is the common source: it picks the games by
 * player, name, status and date, and turns each into that player's own view with his score and his
 * opponents. LastGames returns these views as they are, LastOpponents regroups them by opponent,
 * Archive orders and pages them, and Summary counts them by game and year.
 */
#include "tests/support/webservice/Call.h"

// What was played online.
namespace {

bool IsWanted(const Call& call, const Json& game) {
  auto states = Call::Split(call.Query("status"));
  bool hasState = states.empty() || std::any_of(states.begin(), states.end(), [&](const std::string& state) {
                    // The stored status is sought within the wanted one, not the other way round,
                    // so " ended" still finds "ended".
                    return state.find(game["status"].get<std::string>()) != state.npos;  // some begin with a blank
                  });
  // "y" is a prefix of the date, so "2024" and "2024-03" both work, and an absent one lets every
  // date pass.
  return hasState && game["date"].get<std::string>().starts_with(call.Query("y"));
}

// The games of a player, each as he sees it; only those of one game if it is named.
Json GamesOf(const Call& call, const AccountHolder& person, const std::string& only) {
  Json games = Json::array();
  std::string id = std::to_string(person.id);
  // A copy, because the loop reshapes the game and erases its scores, which the community must
  // keep for the other players.
  for (auto game : call.community.games) {
    if (!game["scores"].contains(id) || (!only.empty() && game["game"] != only) || !IsWanted(call, game)) continue;
    game["other_players"] = Json::array();
    for (auto& [otherId, score] : game["scores"].items()) {
      if (otherId == id) continue;
      // Every id among the scores needs an account; PersonById throws a 404 otherwise.
      auto& other = call.PersonById(otherId);
      game["other_players"].push_back(
          {{"id", other.id}, {"login_name", other.login}, {"avatar", other.record["avatar"]}, {"score", score}});
    }
    // Has to be read before the scores are erased.
    game["score"] = game["scores"][id];
    game.erase("scores");
    games.push_back(game);
  }
  return games;
}

// Lets a route with a trailing argument and one without share a handler; empty means no filter by
// game. The index is 0 behind a literal "me", but 1 where the user is an argument too.
std::string Argument(const Call& call, size_t index) {
  return index < call.arguments.size() ? call.arguments[index] : std::string();
}

Json LastGames(Call& call) { return {{"games", GamesOf(call, call.Me(), Argument(call, 0))}}; }

Json LastOpponents(Call& call) {
  std::map<int32_t, Json> opponents;
  for (auto& game : GamesOf(call, call.Me(), Argument(call, 0))) {
    for (auto& other : game["other_players"]) {
      auto& opponent = opponents[other["id"]];
      // Null marks the first meeting. As the stored games run from the newest to the oldest, that
      // one's date is the last game's. The score belongs to a single game, so it goes into the
      // list below instead.
      if (opponent.is_null()) {
        opponent = other;
        opponent.erase("score");
        opponent["last_game_date"] = game["date"];
        opponent["games"] = Json::array();
      }
      opponent["games"].push_back({{"table_id", game["table_id"]},
                                   {"game", game["game"]},
                                   {"date", game["date"]},
                                   {"status", game["status"]},
                                   {"other_score", other["score"]},
                                   {"score", game["score"]}});
    }
  }
  Json list = Json::array();
  for (auto& [id, opponent] : opponents) list.push_back(opponent);
  return {{"opponents", list}};
}

Json Archive(Call& call) {
  auto games = GamesOf(call, call.User(), Argument(call, 1));
  // Turned round before paging, so that the first page starts with the oldest game.
  if (call.Query("o") == "1") std::reverse(games.begin(), games.end());
  return call.Page("games", games);
}

Json Summary(Call& call) {
  Json summaries = Json::object();
  for (auto& game : GamesOf(call, call.User(), Argument(call, 1))) {
    std::string year = game["date"].get<std::string>().substr(0, 4), name = game["game"];
    // The lookup creates a null entry for a new game or year, which the next line takes as the
    // sign to start a count.
    auto& summary = summaries[name][year];
    if (summary.is_null()) {
      summary = {{"game", name}, {"variant", game["variant"]}, {"year", std::stoi(year)}, {"count", 0}};
    }
    summary["count"] = summary["count"].get<int>() + 1;
    summary["count_finished"] = summary["count"];
  }
  return {{"summaries", summaries}};
}

}  // namespace

// The summary routes must precede "/user/{}/games/{}", which would otherwise take "summary" for
// the name of a game.
const std::vector<Route> kGameRoutes = {
    {"GET", "/user/me/lastgames", &LastGames},
    {"GET", "/user/me/lastgames/{}", &LastGames},
    {"GET", "/user/me/lastopponents", &LastOpponents},
    {"GET", "/user/me/lastopponents/{}", &LastOpponents},
    {"GET", "/user/{}/games/summary", &Summary},
    {"GET", "/user/{}/games/summary/{}", &Summary},
    {"GET", "/user/{}/games", &Archive},
    {"GET", "/user/{}/games/{}", &Archive},
};
