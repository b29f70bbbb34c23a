/*
 * Finds accounts and keeps the buddy and ignore lists of whoever is signed in. Search walks all
 * accounts by id, keeps those that IsWanted accepts, adds the extras and pages the result. The two
 * lists are sets of ids, which ListOf turns into records and Change edits; a change touches the
 * caller's set only, not the other person's.
 */
#include "tests/support/webservice/Call.h"

namespace {

// Only the first criterion present counts, in the order login, ids, email, partner. With none of
// them, the last test runs over an empty list and nobody matches.
bool IsWanted(const Call& call, const AccountHolder& person) {
  auto isListed = [](const std::vector<std::string>& list, auto matches) {
    return std::any_of(list.begin(), list.end(), matches);
  };
  if (call.HasQuery("login")) {
    return isListed(Call::Split(call.Query("login")), [&](const std::string& login) {
      // "An%" finds "Annie", and "%" alone finds everybody; upper and lower case differ.
      bool isPrefix = login.ends_with('%');
      return isPrefix ? person.login.starts_with(login.substr(0, login.size() - 1)) : person.login == login;
    });
  }
  if (call.HasQuery("ids")) {
    return isListed(Call::Split(call.Query("ids")), [&](auto& id) { return std::to_string(person.id) == id; });
  }
  if (call.HasQuery("email")) return person.record["email"] == call.Query("email");
  return isListed(Call::Split(call.Query("partner_user")), [&](auto& user) {
    // Each link must have both keys, since operator[] on a constant Json can't add a missing one.
    return std::any_of(person.partners.begin(), person.partners.end(), [&](auto& link) {
      return link["partner_id"] == call.Query("partner") && link["partner_user_id"] == user;
    });
  });
}

Json Search(Call& call) {
  Json users = Json::array();
  for (auto& [id, person] : call.community.people) {
    if (!IsWanted(call, person)) continue;
    Json user = {{"user_id", id}, {"login_name", person.login}, {"avatar", person.record["avatar"]}};
    call.AddExtras(person, user);
    users.push_back(user);
  }
  return call.Page("users", users);
}

Json ListOf(const Call& call, const std::set<int32_t>& ids) {
  Json list = Json::array();
  for (int32_t id : ids) list.push_back({{"id", id}, {"login_name", call.community.people[id].login}});
  return list;
}

void Change(const Call& call, std::set<int32_t>& list, bool isOn) {
  auto& person = call.PersonById(call.arguments[0]);
  // Comparing addresses is enough, as each account exists once in the map. Only adding is refused
  // here; removing oneself ends in "not_in_list" below.
  if (isOn && &person == call.caller) throw WebRefusal{400, "not_yourself", {}};
  // The test itself makes the change: insert reports false for an id already there, erase gives 0
  // for one that isn't. In both cases the set stays as it was.
  if (isOn ? !list.insert(person.id).second : !list.erase(person.id)) {
    throw WebRefusal{409, isOn ? "already_in_list" : "not_in_list", {}};
  }
}

Json Collection(Call& call) {
  Json element = {{"count", call.Me().buddies.size()}, {"games", Json::array({"QJ"})}};
  return {{"collection", Json::array({element})}};
}

}  // namespace

// The comma runs Change, which returns nothing, and then yields a null Json as the answer. Me() is
// evaluated before Change starts, so a missing sign-in gives 401 even if the id is unknown too.
const std::vector<Route> kPeopleRoutes = {
    {"GET", "/users", &Search},
    {"GET", "/user/me/buddies", [](Call& call) { return call.Page("buddies", ListOf(call, call.Me().buddies)); }},
    {"GET", "/user/me/buddies/collection", &Collection},
    {"POST", "/user/me/buddies/{}", [](Call& call) { return Change(call, call.Me().buddies, true), Json(); }},
    {"DELETE", "/user/me/buddies/{}", [](Call& call) { return Change(call, call.Me().buddies, false), Json(); }},
    {"GET", "/user/me/ignore", [](Call& call) { return call.Page("ignored", ListOf(call, call.Me().ignored)); }},
    {"POST", "/user/me/ignore/{}", [](Call& call) { return Change(call, call.Me().ignored, true), Json(); }},
    {"DELETE", "/user/me/ignore/{}", [](Call& call) { return Change(call, call.Me().ignored, false), Json(); }},
};
