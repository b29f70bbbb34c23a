/*
 * Ranks players in two ways: on leaderboards, where fewer points are better, and among online
 * players, where a higher rank score is. Standings boils a board's raw scores down to one per
 * player and period, and Leaderboard, GetScore and Publish build on it. Ranks and UserRank take
 * the rank from the community instead. Nothing is cached, so Publish sees its own effect by asking
 * again.
 */
#include "tests/support/webservice/Call.h"

// Leaderboards, and ranks among online players.
namespace {

constexpr const char* kPeriods[] = {"day", "week", "ever"};

// Whatever isn't "day" or "week" counts as for ever: a length of all seconds since 1970 puts the
// limit in Standings at about 0.
int64_t LengthOf(const std::string& period) {
  constexpr int64_t kDay = 86'400;
  return period == "day" ? kDay : period == "week" ? 7 * kDay : SecondsSince1970();
}

// Each player's best score of the period, the best first: whoever has the fewest points.
std::vector<Score> Standings(const Call& call, const std::string& board, const std::string& period) {
  std::map<int32_t, Score> best;
  auto found = call.community.boards.find(board);
  if (found == call.community.boards.end()) return {};
  for (auto& score : found->second) {
    // The limit itself is outside: a score exactly 86,400 seconds old no longer counts for the
    // day.
    if (score.when <= SecondsSince1970() - LengthOf(period)) continue;
    // try_emplace leaves an existing entry alone, so a later score replaces it only if it is
    // lower. Of 40, 38 and 38, the first 38 stays.
    auto [place, isFirst] = best.try_emplace(score.person, score);
    if (!isFirst && score.score < place->second.score) place->second = score;
  }
  std::vector<Score> list;
  for (auto& [person, score] : best) list.push_back(score);
  // The map hands the scores over by player id, and a stable sort keeps that order among equals.
  std::stable_sort(list.begin(), list.end(), [](auto& a, auto& b) { return a.score < b.score; });
  return list;
}

Json Entry(size_t index, const Score& score) {
  // The index starts at 0, the rank at 1. Equal scores get ranks in sequence, unlike in
  // Community::RankOf, where they share one.
  return {{"rank", index + 1}, {"score", score.score}, {"context", score.context}, {"when", TimeText(score.when)}};
}

Json Leaderboard(Call& call) {
  auto& args = call.arguments;
  Json players = Json::array();
  for (auto& score : Standings(call, args[0] + "/" + args[1], args[2])) {
    auto& person = call.community.people[score.person];
    // The size before the push is this entry's index. Ranks are given before paging, so an offset
    // of 25 begins with rank 26.
    Json entry = Entry(players.size(), score);
    entry.update({{"id", person.id}, {"name", person.login}, {"avatar", person.record["avatar"]}});
    players.push_back(entry);
  }
  Json board = call.Page("players", players);
  board.update({{"id", args[1]}, {"game", args[0]}, {"period", args[2]}});
  return {{"leaderboard", board}};
}

Json StandingOf(const Call& call, const AccountHolder& person, const std::string& board, const std::string& period) {
  auto list = Standings(call, board, period);
  for (size_t i = 0; i < list.size(); ++i) {
    if (list[i].person == person.id) return Entry(i, list[i]);
  }
  // Having no score in the period is an ordinary answer with -1, not an error.
  return {{"rank", -1}, {"score", -1}, {"context", ""}, {"when", nullptr}};
}

Json GetScore(Call& call) {
  auto& args = call.arguments;
  return {{"user", StandingOf(call, call.User(), args[1] + "/" + args[2], args[3])}};
}

// For one period, or for all.
Json Publish(Call& call) {
  auto& args = call.arguments;
  std::string board = args[0] + "/" + args[1];
  std::map<std::string, Json> before;
  // Must be noted before the new score is stored, or there would be no difference left to find for
  // "isNew".
  for (auto* period : kPeriods) before[period] = StandingOf(call, call.Me(), board, period);
  // The first score creates its board. A body without "score" makes at() throw before anything is
  // added, while the context may be absent.
  call.community.boards[board].push_back(
      {call.Me().id, call.body.at("score"), call.body.value("context", ""), SecondsSince1970()});
  if (args.size() > 2) return {{"user", StandingOf(call, call.Me(), board, args[2])}};
  Json all;
  for (auto* period : kPeriods) {
    all[period] = StandingOf(call, call.Me(), board, period);
    // True only if the best has changed. With 38 from last month and none today, a new 40 is new
    // for the day but not for "ever".
    all[period]["isNew"] = all[period]["score"] != before[period]["score"];
  }
  return {{"user", all}};
}

Json RankOf(const Call& call, const AccountHolder& person) {
  return {{"id", person.id},
          {"name", person.login},
          {"nbgames", person.games},
          {"karma", person.karma},
          {"score", static_cast<int32_t>(person.rankScore)},
          {"rank", call.community.RankOf(person)}};
}

Json Ranks(Call& call) {
  Json ranks = Json::array();
  // Another game gets an empty page instead of an error.
  if (call.arguments[0] == "QJ") {
    for (auto& [id, person] : call.community.people) ranks.push_back(RankOf(call, person));
  }
  std::stable_sort(ranks.begin(), ranks.end(), [](auto& a, auto& b) { return a["rank"] < b["rank"]; });
  return call.Page("ranks", ranks);
}

Json UserRank(Call& call) {
  Json user = RankOf(call, call.User());
  user["ranking"] = "established";
  return {{"user", user}};
}

}  // namespace

const std::vector<Route> kScoreRoutes = {
    {"GET", "/game/{}/leaderboards/{}/{}", &Leaderboard},
    {"GET", "/game/{}/rank/{}", &Ranks},
    {"GET", "/user/{}/rank/{}", &UserRank},
    {"GET", "/user/{}/scores/{}/{}/{}", &GetScore},
    {"PUT", "/user/me/scores/{}/{}", &Publish},
    {"PUT", "/user/me/scores/{}/{}/{}", &Publish},
};
