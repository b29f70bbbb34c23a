/*
 * Helpers by which route handlers read a request and shape their reply. Split cuts comma lists
 * from the query, AddExtras uses it to put optional fields into a person's record, and Page cuts a
 * finished list down to the window asked for, with links to its neighbours.
 */
#include "tests/support/webservice/Call.h"

std::vector<std::string> Call::Split(const std::string& list) {
  std::vector<std::string> parts;
  for (size_t start = 0; start < list.size();) {
    // Without a further comma, find gives npos, which min turns into the list's end. Empty pieces
    // are dropped: "1,,2" gives "1" and "2".
    size_t end = std::min(list.find(',', start), list.size());
    if (end > start) parts.push_back(list.substr(start, end - start));
    start = end + 1;
  }
  return parts;
}

void Call::AddExtras(const AccountHolder& person, Json& record) const {
  for (auto& extra : Split(Query("extras"))) {
    if (extra == "features") record[extra] = person.features;
    if (extra == "partners") record[extra] = person.partners;
    if (extra == "boardgames") record[extra] = Json::array();
    // What follows is for "onlinegames" alone; an unknown extra ends here without an error.
    if (extra != "onlinegames") continue;
    Json game = {{"game", "QJ"},
                 {"variant", "QJ"},
                 {"nbgames", person.games},
                 {"karma", person.karma},
                 {"rankscore", person.rankScore},
                 {"rank", community.RankOf(person)},
                 {"lastgame", TimeText(SecondsSince1970())}};
    record[extra] = Json::array({game});
  }
}

Json Call::Page(const char* name, const Json& list) const {
  constexpr int kUsualLimit = 25;
  int total = static_cast<int>(list.size());
  int offset = std::max(std::atoi(Query("offset", "0").c_str()), 0);
  int limit = std::atoi(Query("limit", "0").c_str());
  if (limit <= 0) limit = kUsualLimit;
  Json page = Json::array(), links = Json::object();
  // Of 60 entries, offset 50 and limit 25 copy 50 to 59; an offset past the end gives an empty
  // page.
  for (int i = offset; i < std::min(offset + limit, total); ++i) page.push_back(list[static_cast<size_t>(i)]);

  std::string rest = address + target.substr(0, target.find('?')) + "?";
  for (auto& [key, value] : query) {
    if (key != "offset" && key != "limit") rest += key + "=" + value + "&";
  }
  auto link = [&](const char* kind, int start) {
    links[kind] = rest + "offset=" + std::to_string(start) + "&limit=" + std::to_string(limit);
  };
  link("first", 0);
  // The start of the last page that holds anything: 60 entries by 25 give 59 / 25 * 25 = 50, and
  // 50 entries give 25, not 50.
  link("last", total > 0 ? (total - 1) / limit * limit : 0);
  if (offset > 0) link("prev", std::max(offset - limit, 0));
  if (offset + limit < total) link("next", offset + limit);
  return {{"total", total}, {"_links", links}, {name, page}};
}
