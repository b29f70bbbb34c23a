/*
 * Answers the web service's requests about accounts: signing up, reading and changing them,
 * features, links to partners and subscriptions. kAccountRoutes pairs a method and a path with a
 * handler, which gets the Call, works on the people of its community and returns the JSON of the
 * answer. What can't be done is thrown as a WebRefusal with the HTTP status and an error code.
 * Changes stay in the AccountHolder, so later requests see them.
 */
#include "tests/support/webservice/Call.h"

namespace {

Json GetAccount(Call& call) {
  auto& person = call.User();
  // A copy, since the fields added below are worked out for the answer and must not end up in the
  // stored record.
  Json record = person.record;
  // Letters to some addresses come back.
  record["email_valid"] = !record["email"].get<std::string>().starts_with("bounces");
  record.update({{"user_id", person.id}, {"login_name", person.login}, {"posted_msg_count", 0}, {"last_post_id", 0}});
  call.AddExtras(person, record);
  return {{"user", record}};
}

Json SignUp(Call& call) {
  // Without a login name, the part of the email before the @ serves, or all of it if there is
  // none. The email is checked first, so its error wins if both are taken.
  std::string email = call.body.at("email"), login = call.body.value("login_name", email.substr(0, email.find('@')));
  if (call.community.Find(email)) throw WebRefusal{409, "email_already_used", {}};
  if (call.community.Find(login)) throw WebRefusal{409, "login_name_already_used", {}};
  auto& person = call.community.Add(login, call.body.at("password"), email);
  return {{"user_id", person.id}, {"login_name", person.login}};
}

Json ChangeAccount(Call& call) {
  auto& person = call.Me();
  auto changes = call.body;
  if (changes.contains("login_name")) {
    std::string login = changes["login_name"];
    auto* other = call.community.Find(login);
    // Sending one's own present name is no conflict. The check comes before any change, so a
    // refused request leaves the account as it was.
    if (other && other != &person) throw WebRefusal{409, "login_name_already_used", {}};
    person.login = login;
    // The login lives in a field of its own, from which GetAccount reads it; left in the changes,
    // it would be stored a second time in the record.
    changes.erase("login_name");
  }
  person.record.update(changes);
  return {};
}

Json ChangeFeatures(Call& call) {
  auto& features = call.User().features;
  // Additions come first, so a tag in both lists ends up removed.
  for (std::string tag : call.body.value("add", Json::array())) features.insert(tag);
  for (std::string tag : call.body.value("remove", Json::array())) features.erase(tag);
  return {};
}

Json GiveFeature(Call& call) {
  call.Me().features.insert(call.body.at("tag").get<std::string>());
  return {};
}

// All links change, or none.
Json ChangeLinks(Call& call) {
  auto& me = call.Me();
  // A stored link and a request name the same two values differently: partner_id is partner,
  // partner_user_id is partner_user.
  auto isSame = [](const Json& link, const Json& partner) {
    return link["partner_id"] == partner["partner"] && link["partner_user_id"] == partner["partner_user"];
  };
  auto indexOf = [&](const AccountHolder& person, const Json& partner) {
    auto found =
        std::find_if(person.partners.begin(), person.partners.end(), [&](auto& link) { return isSame(link, partner); });
    return found == person.partners.end() ? -1 : static_cast<int>(found - person.partners.begin());
  };
  Json errors = {{"add", Json::array()}, {"remove", Json::array()}};
  // Collects errors instead of throwing, so that the answer names every link at fault. The partner
  // is taken by value: the error fields go into a copy, not into the request.
  auto refuse = [&](const char* list, Json partner, const char* code, const Json& details) {
    partner.update({{"error_code", code}, {"error_description", code}});
    if (!details.is_null()) partner["error_details"] = details;
    errors[list].push_back(partner);
  };
  // Looks through everybody, himself included, as a partner's user may belong to one account at a
  // time. It sees the links before any removal, so removing and adding the same link in one
  // request is refused.
  for (auto& partner : call.body["add"]) {
    for (auto& [id, other] : call.community.people) {
      if (indexOf(other, partner) < 0) continue;
      refuse("add", partner, "already_linked", {{"conflict_id", id}, {"conflict_login", other.login}});
    }
  }
  for (auto& partner : call.body["remove"]) {
    if (indexOf(me, partner) < 0) refuse("remove", partner, "not_linked", {});
  }
  if (!errors["add"].empty() || !errors["remove"].empty()) throw WebRefusal{409, "partner_link_error", errors};
  for (auto& partner : call.body["remove"]) me.partners.erase(static_cast<size_t>(indexOf(me, partner)));
  for (auto& partner : call.body["add"]) {
    me.partners.push_back({{"partner_id", partner["partner"]},
                           {"partner_user_id", partner["partner_user"]},
                           {"created_at", TimeText(SecondsSince1970())}});
  }
  return {};
}

Json GetSubscriptions(Call& call) {
  Json list = Json::array();
  // The texts are made up from the number: 3 becomes "List 3".
  for (int32_t id : call.Me().subscriptions) {
    list.push_back({{"id", id}, {"name", "List " + std::to_string(id)}, {"description", "News of one kind"}});
  }
  return {{"subscriptions", list}};
}

Json SetSubscriptions(Call& call) {
  // Replaces the whole selection; numbers sent twice count once.
  call.Me().subscriptions = call.body.at("subscriptions").get<std::set<int32_t>>();
  return {};
}

Json Nothing(Call& call) {
  // The result isn't needed, but whatever User refuses is refused here too.
  call.User();
  return {};
}

}  // namespace

// The number at the end of the subscription paths has no effect: their handlers don't read it.
const std::vector<Route> kAccountRoutes = {
    {"POST", "/main/v2/user", &SignUp},
    {"POST", "/main/v2/user/me/features", &GiveFeature},
    {"PUT", "/user/me/email", &ChangeAccount},
    {"PUT", "/user/me/link", &ChangeLinks},
    {"GET", "/user/me/subscriptions", &GetSubscriptions},
    {"GET", "/user/me/subscriptions/{}", &GetSubscriptions},
    {"PUT", "/user/me/subscriptions", &SetSubscriptions},
    {"PUT", "/user/me/subscriptions/{}", &SetSubscriptions},
    {"PUT", "/user/me", &ChangeAccount},
    {"GET", "/user/{}", &GetAccount},
    {"DELETE", "/user/{}/password", &Nothing},
    {"PATCH", "/user/{}/features", &ChangeFeatures},
};
