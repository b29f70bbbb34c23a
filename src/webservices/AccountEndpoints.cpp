/*
 * Builds the requests that create an account, change its public details and give or take away
 * online features. The constructors first turn their arguments into request parameters, mostly
 * through the helpers at the top, and check them afterwards in their bodies. The helpers therefore
 * run on unchecked input and have to cope with it. A failed check throws out of the constructor,
 * so no endpoint is left that could send the bad request.
 */
#include "webservices/AccountEndpoints.h"

namespace Tessivar {

namespace {

Table SignUpParameters(const std::string& loginName, const std::string& password, const std::string& email,
                       bool subscribeNewsletter) {
  Table parameters = {{"password", password}, {"email", email}, {"newsletter", subscribeNewsletter}};
  // An empty name is left out, not sent as an empty text, so that the service sees that none was
  // chosen.
  if (!loginName.empty()) parameters["login_name"] = loginName;
  return parameters;
}

// Collects just the fields that the record has. A record with nothing but the name "Ann" becomes
// an object with the one key "name", and an empty record becomes an empty object.
Table DetailsOf(const User& user) {
  Table details = Table::object();
  auto add = [&details](const char* name, const auto& value) {
    // Tests whether there is a value, not what it is: a newsletter choice of false is still sent.
    if (value) details[name] = *value;
  };
  add("login_name", user.LoginName);
  add("name", user.Name);
  // Gender, birthday and language don't go through add, because they must be turned into the
  // service's text form first.
  if (user.Gender) details["gender"] = Engine::NameOf(*user.Gender);
  if (user.Birthday) details["birthday"] = WebTime::DateText(*user.Birthday);
  add("zipcode", user.Zipcode);
  add("country", user.Country);
  if (user.Language) details["language"] = LocalizationManager::GetLanguageCode(*user.Language);
  add("time_zone", user.TimeZone);
  add("avatar", user.Avatar);
  add("coppa", user.Coppa);
  add("newsletter", user.Newsletter);
  return details;
}

// Leaves out a list that is empty. With one tag to add and none to remove, the result has the key
// "add" alone.
Table FeatureChanges(const std::vector<std::string>& toAdd, const std::vector<std::string>& toRemove) {
  Table changes = Table::object();
  if (!toAdd.empty()) changes["add"] = toAdd;
  if (!toRemove.empty()) changes["remove"] = toRemove;
  return changes;
}

}  // namespace

UserUserSignUpEndpoint::UserUserSignUpEndpoint(const std::string& loginName, const std::string& password,
                                               const std::string& email, bool subscribeNewsletter, OAuthGate* oauthGate)
    : Endpoint({.method = "POST",
                .url = "/main/v2/user",
                .logName = ".User.User.SignUp",
                .parameters = SignUpParameters(loginName, password, email, subscribeNewsletter)},
               oauthGate) {
  Require(!email.empty(), "'email' must not be null or empty");
  Require(!password.empty(), "'password' must not be null or empty");
}

UserUserUpdateDetailsEndpoint::UserUserUpdateDetailsEndpoint(std::shared_ptr<const User> userDetails,
                                                             OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .method = "PUT",
                .url = "/main/v1/user/me",
                .logName = ".User.User.UpdateDetails",
                .parameters = userDetails ? DetailsOf(*userDetails) : Table()},
               oauthGate) {
  Require(userDetails != nullptr, "'userDetails' parameter cannot be null.");
}

UserOnlineFeatureAddRemoveFeaturesEndpoint::UserOnlineFeatureAddRemoveFeaturesEndpoint(EndpointRequest::Scope scope,
                                                                                       std::string path,
                                                                                       const Tags& featuresToAdd,
                                                                                       const Tags& featuresToRemove,
                                                                                       OAuthGate* oauthGate)
    : Endpoint({.scope = scope,
                .method = "PATCH",
                .url = path,
                .logName = ".User.OnlineFeatures.PatchOnlineFeature",
                .parameters = FeatureChanges(featuresToAdd, featuresToRemove)},
               oauthGate) {
  // One empty list is fine. Two would make a request that changes nothing.
  Require(!featuresToAdd.empty() || !featuresToRemove.empty(),
          "'featuresToAdd' and 'featuresToRemove' arguments are both optional, but both cannot be omitted");
}

UserOnlineFeatureGiveEndpoint::UserOnlineFeatureGiveEndpoint(const std::string& tag, OAuthGate* oauthGate)
    : Endpoint({.method = "POST",
                .url = "/main/v2/user/me/features",
                .logName = ".User.OnlineFeatures.GiveFeature",
                .parameters = Table{{"tag", tag}}},
               oauthGate) {
  Require(!IsBlank(tag), "'tag' parameters can not be empty");
}

}  // namespace Tessivar
