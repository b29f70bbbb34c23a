/*
 * Turns the service's JSON into the values of an account, prints an account as a log line and
 * checks a builder's names before an account is made of them. On the way in, two small readers
 * settle what a gap means: an empty text becomes an unset one, a missing flag becomes false. On
 * the way out, a family of ToText overloads goes from optional to list to single value, so that
 * ToString can treat all its fields alike.
 */
#include "webservices/User.h"

#include <fmt/format.h>

#include "webservices/LoginName.h"

namespace Tessivar {

namespace {

// The service sends empty texts for what it doesn't know.
void ReadText(JsonFields& fields, const char* name, std::optional<std::string>& value) {
  // Reading comes first, then the clean-up: "" ends as unset, so that later code has only one form
  // of "unknown" to test for.
  fields(name, value);
  if (value && value->empty()) value.reset();
}

// Flags that it doesn't send are off.
void ReadFlag(JsonFields& fields, const char* name, std::optional<bool>& value) {
  // Set before the read, so that false stands wherever the read leaves the value alone.
  value = false;
  fields(name, value);
}

std::string ToText(const std::string& value) { return value; }
std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(int32_t value) { return std::to_string(value); }
std::string ToText(Engine::UtcTime value) { return WebTime::Text(value); }
std::string ToText(const UserPartnerPartnerData& partner) { return partner.ToString(); }
std::string ToText(const User::BoardGame& game) { return game.code; }
std::string ToText(const User::OnlineGame& game) { return game.game; }
template <Engine::NamedEnum E>
std::string ToText(E value) {
  return Engine::NameOf(value);
}
// Elements stand in brackets with a space between them: "a" and "b" give "[a b]", an empty list
// gives "[]".
template <class T>
std::string ToText(const std::vector<T>& list) {
  std::string text;
  for (auto& item : list) text += (text.empty() ? "" : " ") + ToText(item);
  return "[" + text + "]";
}
// An unset list prints as nothing, an empty one as "[]". This template must stay below the
// overloads for standard and built-in types, since it finds those only if they are declared before
// it.
template <class T>
std::string ToText(const std::optional<T>& value) {
  return value ? ToText(*value) : "";
}

}  // namespace

void UserValues::BoardGame::Describe(JsonFields& fields) {
  fields("code", code);
  fields("name", name);
  fields.IfReadable("registered_date", registeredDate);
}

void UserValues::OnlineGame::Describe(JsonFields& fields) {
  fields("game", game);
  fields("nbgames", nbGames);
  fields("karma", karma);
  fields("rankscore", rankScore);
  fields("rank", rank);
  fields.IfReadable("lastgame", lastGame);
  fields("variant", variant);
}

void UserValues::Describe(JsonFields& data) {
  data.Inside("user", [this](JsonFields& user) {
    user("user_id", UserId);
    user("posted_msg_count", PostedMsgCount);
    user("last_post_id", LastPostId);
    ReadText(user, "login_name", LoginName);
    ReadText(user, "country", Country);
    ReadText(user, "time_zone", TimeZone);
    ReadText(user, "avatar", Avatar);
    ReadText(user, "zipcode", Zipcode);
    ReadText(user, "email", Email);
    ReadText(user, "name", Name);
    ReadFlag(user, "email_valid", EmailValid);
    ReadFlag(user, "validated", Validated);
    ReadFlag(user, "coppa", Coppa);
    // The language arrives as text but is kept as an enumeration, hence the detour. If the text is
    // missing or empty, Language keeps the value it had.
    Text language;
    ReadText(user, "language", language);
    if (language) Language = LocalizationManager::GetLanguageFromString(*language);
    user.IfReadable("join_date", JoinDate);
    user.IfReadable("last_visit", LastVisit);
    user.IfReadable("birthday", Birthday);
    user.IfReadable("gender", Gender);
    user("features", Features);
    user("boardgames", Boardgames);
    user("onlinegames", Onlinegames);
    user("partners", Partners);
  });
}

// The list of fields is kept by hand: a new member of UserValues shows up in the log only once it
// is added here, and Password has to stay out.
std::string User::ToString() const {
  std::string text;
  auto add = [&text](const char* name, const auto& value) {
    // Unset values still leave their name and colon, as in "_email: , _loginName: anna12".
    text += fmt::format("{}{}: {}", text.empty() ? "" : ", ", name, ToText(value));
  };
  add("_email", Email);
  add("_loginName", LoginName);
  add("_name", Name);
  add("_gender", Gender);
  add("_birthday", Birthday);
  add("_zipcode", Zipcode);
  add("_country", Country);
  add("_language", Language);
  add("_timeZone", TimeZone);
  add("_coppa", Coppa);
  add("_newsletter", Newsletter);
  add("_avatar", Avatar);
  add("_sendSignUpEmail", SendSignUpEmail);
  add("_wc", Wc);
  add("_userId", UserId);
  add("_emailValid", EmailValid);
  add("_postedMsgCount", PostedMsgCount);
  add("_lastPostId", LastPostId);
  add("_validated", Validated);
  add("_joinDate", JoinDate);
  add("_lastVisit", LastVisit);
  add("_features", Features);
  add("_boardGames", Boardgames);
  add("_onlineGames", Onlinegames);
  add("_partners", Partners);
  add("Newsletter", Newsletter);
  return text;
}

// Gathers every objection instead of stopping at the first, so one login name can yield two: for
// its length and for its characters. An empty result means that nothing was found.
std::vector<BuilderErrors> User::Builder::Validate() const {
  std::vector<BuilderErrors> errors;
  auto checkLength = [&errors](const char* field, const Text& text, size_t least, size_t most) {
    if (!text) return;
    // The namespace is spelled out because the member LoginName hides the class of that name in
    // here.
    size_t length = Tessivar::LoginName::Length(*text);
    // Both bounds are allowed lengths: a login name may have 5 to 50, a name 5 to 80.
    if (length >= least && length <= most) return;
    errors.push_back({field, fmt::format("User {} length must be not be less than {} characters and more than {} "
                                         "characters",
                                         field, least, most)});
  };
  checkLength("LoginName", LoginName, kLoginNameMinimalLength, kLoginNameMaximalLength);
  if (LoginName && Tessivar::LoginName::HasForbiddenCharacter(*LoginName)) {
    errors.push_back(
        {"LoginName", fmt::format("User LoginName cannot contain any character in the following set : '{}'",
                                  Tessivar::LoginName::kForbiddenCharacters)});
  }
  checkLength("Name", Name, kNameMinimalLength, kNameMaximalLength);
  return errors;
}

}  // namespace Tessivar
