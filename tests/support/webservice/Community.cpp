/*
 * Holds the state that the service answers from and fills it on construction with players, solo
 * scores, friendships and finished games. The players must be added first, as the later loops walk
 * them to link neighbours and to give each a score in every game. Dates count back from the moment
 * of construction, so the scores stay recent whenever it runs.
 */
#include "tests/support/webservice/Community.h"

#include <algorithm>
#include <ctime>

std::string TimeText(int64_t secondsSince1970) {
  std::time_t time = secondsSince1970;
  std::tm parts{};
  gmtime_r(&time, &parts);
  char text[32];
  // strftime fills the buffer and returns the length; both are done before the string copies from
  // it.
  return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &parts)};
}

int64_t SecondsSince1970() { return std::time(nullptr); }

// Four friends who have played a little.
Community::Community() {
  constexpr int64_t kDay = 86'400;
  int64_t now = SecondsSince1970();
  int32_t points = 0;
  for (std::string login : {"Annie", "Benno", "Chloe", "David"}) {
    auto& person = Add(login, "password", login + "@example.org");
    person.rankScore += points * 10;
    person.games = 20 + points;
    // The fourth, with points at 3, gets 40 + 7 * 3 = 61, set six days ago; the first gets 40, set
    // just now.
    boards["QJ/com.quenlor-digital.tessivar.solo"].push_back({person.id, 40 + 7 * points, "", now - points * 2 * kDay});
    ++points;
  }
  for (auto& [id, person] : people) {
    for (auto& [otherId, other] : people) {
      // Ids run from 1001 to 1004, so 1002 is linked with 1001 and 1003, but 1001 with 1002 only.
      // Visiting both orders of a pair makes the link mutual.
      if (std::abs(otherId - id) == 1) person.buddies.insert(otherId);
    }
  }
  for (int64_t i = 0; i < 3; ++i) {
    Json scores = Json::object();
    for (auto& [id, person] : people) scores[std::to_string(id)] = (id * 37 + i * 11) % 100;
    games.push_back({{"table_id", std::to_string(900 - i)},
                     {"date", TimeText(now - (i + 1) * 9 * kDay)},
                     {"game", "QJ"},
                     {"options", "timer,ranked"},
                     {"status", "ended"},
                     {"variant", "QJ"},
                     {"scores", scores}});
  }
}

AccountHolder& Community::Add(const std::string& login, const std::string& password, const std::string& email) {
  // The map is sorted by id, so the last key is the highest. References to accounts stay valid
  // when others are added.
  int32_t id = people.empty() ? 1001 : people.rbegin()->first + 1;
  auto& person = people[id];
  std::string now = TimeText(SecondsSince1970());
  person.id = id;
  person.login = login;
  person.password = password;
  person.record = {{"name", login},   {"email", email},     {"email_valid", true}, {"validated", true},
                   {"country", "FR"}, {"language", "en"},   {"time_zone", "UTC"},  {"zipcode", ""},
                   {"coppa", false},  {"join_date", now},   {"last_visit", now},   {"avatar", ""},
                   {"gender", ""},    {"birthday", nullptr}};
  return person;
}

AccountHolder* Community::Find(const std::string& loginOrEmail) {
  auto found = std::find_if(people.begin(), people.end(), [&](auto& it) {
    return it.second.login == loginOrEmail || it.second.record["email"] == loginOrEmail;
  });
  return found == people.end() ? nullptr : &found->second;
}

int32_t Community::RankOf(const AccountHolder& person) const {
  auto isBetter = [&](auto& it) { return it.second.rankScore > person.rankScore; };
  // Only strictly better players count, so equals share a rank: 1530, 1520 and 1520 give 1, 2 and
  // 2.
  return 1 + static_cast<int32_t>(std::count_if(people.begin(), people.end(), isBetter));
}
