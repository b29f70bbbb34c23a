/*
 * Checks the arguments of the player searches and maps the found accounts from JSON. Each
 * constructor here first lets its base build the address and then tests the arguments in its body,
 * so the address exists before a bad argument is noticed. The two searches by login share the
 * tests for length and characters, but each brings its own minimum.
 */
#include "webservices/PlayerSearchEndpoints.h"

#include "foundation/EmailFormatValidator.h"
#include "webservices/LoginName.h"

namespace Tessivar {

void UserSearchResult::Describe(JsonFields& fields) {
  fields("user_id", UserId);
  fields("login_name", LoginName);
  fields("avatar", Avatar);
  fields("features", Features);
  fields("boardgames", Boardgames);
  fields("onlinegames", Onlinegames);
}

void BaseSearchByLoginEndpoint::RequireLength(const std::string& login, size_t least) {
  std::string message = fmt::format("A login must be {} characters long minimum.", least);
  // Measured by LoginName::Length rather than by the string's size. The minimum itself is allowed:
  // with 4, a length of 3 fails and 4 passes.
  Require(LoginName::Length(login) >= least, message.c_str());
}

void BaseSearchByLoginEndpoint::RequireAllowedCharacters(const std::string& login) {
  std::string message =
      fmt::format("A login cannot contain item from the following set : {}", LoginName::kForbiddenCharacters);
  Require(!LoginName::HasForbiddenCharacter(login), message.c_str());
}

SearchByLoginEndpoint::SearchByLoginEndpoint(const std::vector<std::string>& logins, Extras extras, int32_t offset,
                                             int32_t limit, OAuthGate* oauthGate)
    : BaseSearchByLoginEndpoint(UrlPath("login={}", Joined{logins}), ".User.Search", extras, offset, limit, oauthGate) {
  Require(!logins.empty(), "Logins array cannot be null and must at least contain one item.");
  // Each rule goes through the whole list before the next one starts. For {"abc", ""} the empty
  // second item is thus met before the first is found too short.
  for (auto& login : logins) Require(!login.empty(), "A login cannot be null or empty.");
  for (auto& login : logins) RequireLength(login, kLoginMinimalLength);
  for (auto& login : logins) RequireAllowedCharacters(login);
}

UserSearchByLoginNameEndpoint::UserSearchByLoginNameEndpoint(const std::string& loginStart, Extras extras,
                                                             int32_t offset, int32_t limit, OAuthGate* oauthGate)
    : BaseSearchByLoginEndpoint(UrlPath("login={}", loginStart + "%"), ".User.Search.SearchByLoginName", extras, offset,
                                limit, oauthGate) {
  Require(!loginStart.empty(), "A login cannot be null or empty.");
  RequireAllowedCharacters(loginStart);
  RequireLength(loginStart, kLoginMinimalLength);
}

UserSearchByEmailEndpoint::UserSearchByEmailEndpoint(const std::string& email, Extras extras, OAuthGate* oauthGate)
    : BaseSearchEndpoint(UrlPath("email={}", email), ".User.Search.SearchByEmail", extras, 0, 0, oauthGate) {
  // There is no separate test for an empty string; IsValidEmail has to decide on that too.
  Require(EmailFormatValidator::IsValidEmail(email),
          "'email' parameter cannot be null or empty, and it must have a valid email format");
}

}  // namespace Tessivar
