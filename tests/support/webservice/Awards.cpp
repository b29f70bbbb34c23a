/*
 * Answers the requests about awards and about the data that games store for a player. Both are
 * kept as JSON in the AccountHolder: awards as one array, data as one object for each game. There
 * is no catalogue of achievements: AchievementOf makes a description from any tag, and IdOf gives
 * the tag its number. A request may name an award by tag or by number, and IsIt matches either
 * when awards are added or removed.
 */
#include "tests/support/webservice/Call.h"

// Awards, and the texts that games keep for their players.
namespace {

// The service knows every tag: its number comes with the first award.
int32_t IdOf(const std::string& tag) {
  // Numbers run from 1 in the order in which tags are first asked for, and last as long as the
  // process. Describing an achievement also counts as asking, even if nobody has it.
  static std::map<std::string, int32_t> ids;
  return ids.try_emplace(tag, static_cast<int32_t>(ids.size()) + 1).first->second;
}

Json AchievementOf(const std::string& tag) {
  auto text = [&](const char* language) { return Json{{"lang", language}, {"name", tag}, {"description", tag}}; };
  return {{"id", IdOf(tag)},  {"tag", tag},    {"status", "active"},
          {"unicity", "all"}, {"game", "QJ"},  {"type", "normal"},
          {"secret", false},  {"treasure", 0}, {"category", 1},
          {"picture", ""},    {"ribbon", ""},  {"texts", Json::array({text("en"), text("fr")})}};
}

bool IsIt(const Json& award, const Json& wanted) {
  return wanted.is_number() ? award["id"] == wanted : award["tag"] == wanted;
}

Json AddAwards(Call& call) {
  auto& awards = call.Me().awards;
  for (auto& given : call.body.at("achievements")) {
    auto& which = given.at("achievement");
    if (!which.is_string() && !which.is_number_integer()) throw WebRefusal{404, "unknown_achievement", {}};
    // An award he has already is skipped and keeps its first date; this also covers one that is
    // named twice in the same request.
    if (std::any_of(awards.begin(), awards.end(), [&](auto& award) { return IsIt(award, which); })) continue;
    // A tag gets its number from IdOf; a number is kept and gets a made-up tag, so 7 becomes
    // "award-7".
    awards.push_back({{"id", which.is_string() ? Json(IdOf(which)) : which},
                      {"tag", which.is_string() ? which : Json("award-" + which.dump())},
                      {"table_id", given.value("table_id", -1)},
                      {"info_id", given.value("info_id", -1)},
                      {"awarded_utc", TimeText(SecondsSince1970())}});
  }
  return {};
}

Json RemoveAwards(Call& call) {
  auto& awards = call.Me().awards;
  Json missing = Json::array(), kept = Json::array();
  auto& given = call.body.at("achievements");
  for (auto& which : given) {
    bool isHis = std::any_of(awards.begin(), awards.end(), [&](auto& it) { return IsIt(it, which["achievement"]); });
    // The refusal lists texts: a tag stays as it is, the number 7 becomes "7".
    if (!isHis) missing.push_back(which["achievement"].is_string() ? which["achievement"] : Json(which.dump()));
  }
  // Thrown before anything is removed, so either all the named awards go or none.
  if (!missing.empty()) {
    throw WebRefusal{400, "not_owned_awards", {{"not_owned_awards", missing}, {"invalid_awards", Json::array()}}};
  }
  for (auto& award : awards) {
    if (std::none_of(given.begin(), given.end(), [&](auto& it) { return IsIt(award, it["achievement"]); })) {
      kept.push_back(award);
    }
  }
  awards = kept;
  return {};
}

Json Achievements(Call& call) {
  Json list = Json::array();
  // A set, so a tag that several people have is listed once, in alphabetical order. Achievements
  // that nobody has been given don't appear, and games other than QJ get an empty list.
  std::set<std::string> tags;
  for (auto& [id, person] : call.community.people) {
    for (auto& award : person.awards) tags.insert(award["tag"].get<std::string>());
  }
  if (call.arguments[0] == "QJ") {
    for (auto& tag : tags) list.push_back(AchievementOf(tag));
  }
  return call.Page("achievements", list);
}

Json DataOf(const std::string& game, const AccountHolder& person) {
  auto found = person.data.find(game);
  // A player without data for the game gets an empty object under its name, not an error.
  return {{game, found == person.data.end() ? Json::object() : found->second}};
}

Json SetData(Call& call) {
  auto& data = call.Me().data[call.arguments[0]];
  // The first body is stored whole, later ones are merged by key: {"a":1} and then {"b":2} leave
  // both, while a new "a" replaces the old.
  data.is_null() ? void(data = call.body) : data.update(call.body);
  return DataOf(call.arguments[0], call.Me());
}

Json RemoveData(Call& call) {
  auto& data = call.Me().data[call.arguments[0]];
  // The body is an array of key names. When the last key goes, the game keeps an empty object.
  for (std::string key : call.body) data.erase(key);
  return {};
}

}  // namespace

// The arguments count just the {} of a route: the game is argument 1 in "/user/{}/data/{}" but 0
// in "/user/me/data/{}". Reading data calls Me first and drops the result, so whatever it throws
// ends the request before User is asked.
const std::vector<Route> kAwardRoutes = {
    {"GET", "/user/{}/awards", [](Call& call) { return call.Page("awards", call.User().awards); }},
    {"POST", "/user/me/awards", &AddAwards},
    {"DELETE", "/user/me/awards", &RemoveAwards},
    {"GET", "/game/{}/achievement/{}",
     [](Call& call) {
       return Json{{"achievement", AchievementOf(call.arguments[1])}};
     }},
    {"GET", "/game/{}/achievements", &Achievements},
    {"GET", "/user/{}/data/{}", [](Call& call) { return call.Me(), DataOf(call.arguments[1], call.User()); }},
    {"POST", "/user/me/data/{}", &SetData},
    {"DELETE", "/user/me/data/{}", &RemoveData},
};
