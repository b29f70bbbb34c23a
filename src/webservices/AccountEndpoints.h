/*
 * Declares the calls that read, create and change accounts, reset passwords and manage online
 * features. Where a call exists for the signed-in player and for anybody, one constructor takes no
 * user id and uses a "me" path, and the other puts the id into the path. For the account record
 * and the feature changes, both forms lead to one private constructor, which takes the scope and
 * the path and builds the request. The scope decides which kind of access token EndpointCall asks
 * the gate for.
 */
#pragma once

#include "webservices/Endpoint.h"
#include "webservices/Extras.h"
#include "webservices/User.h"

namespace Tessivar {

// An account record: the signed-in player's, or anybody's.
class UserUserGetUserDetailsEndpoint : public Endpoint<User> {
 public:
  explicit UserUserGetUserDetailsEndpoint(Extras extras, OAuthGate* oauthGate = nullptr)
      : UserUserGetUserDetailsEndpoint(kPrivate, "/main/v1/user/me", extras, oauthGate) {}
  // The id becomes part of the path: 42 gives /main/v1/user/42.
  UserUserGetUserDetailsEndpoint(int32_t userId, Extras extras, OAuthGate* oauthGate = nullptr)
      : UserUserGetUserDetailsEndpoint(kPublic, UrlPath("/main/v1/user/{}", userId), extras, oauthGate) {}

 private:
  // Both public constructors end here. The extras travel in the URL, and ReadUser replaces the
  // usual reading of the reply.
  UserUserGetUserDetailsEndpoint(EndpointRequest::Scope scope, std::string path, Extras extras, OAuthGate* oauthGate)
      : Endpoint({.scope = scope, .url = path + Query(extras), .logName = ".User?User.GetUserDetails"}, oauthGate,
                 &ReadUser) {}

  // Partners is looked up here and handed to ExtrasList as text, next to the flags themselves. If
  // the list comes out empty, the path stays without a query.
  static std::string Query(Extras extras) {
    std::string list = ExtrasList(Has(extras, Extras::Partners) ? "partners" : "", extras);
    return list.empty() ? "" : "?extras=" + list;
  }
  // Fills the builder through its UserValues part, then builds the finished record and returns a
  // copy of it.
  static Result ReadUser(const std::string& body) {
    User::Builder builder;
    JsonFields::ReadData(body, static_cast<UserValues&>(builder));
    // A negative id after reading means that the reply named no account. Throwing keeps such a
    // record from reaching the caller as a success.
    if (builder.UserId < 0) throw UnreadableReply("The reply holds no account");
    return *builder.Build(false).Value();
  }
};

// The new account.
struct UserUserSignUpDataJson {
  // The members are spelled like the keys of the reply.
  int32_t user_id = 0;
  std::string login_name;

  void Describe(JsonFields& fields) {
    fields("user_id", user_id);
    fields("login_name", login_name);
  }
};

struct UserUserSignUpEndpoint : Endpoint<UserUserSignUpDataJson> {
  // Without a login name the service finds one.
  UserUserSignUpEndpoint(const std::string& loginName, const std::string& password, const std::string& email,
                         bool subscribeNewsletter, OAuthGate* oauthGate = nullptr);
};

// Sends what the record holds of the signed-in player's public details.
struct UserUserUpdateDetailsEndpoint : Endpoint<> {
  // Throws std::invalid_argument for a null record. Fields without a value are not sent.
  explicit UserUserUpdateDetailsEndpoint(std::shared_ptr<const User> userDetails, OAuthGate* oauthGate = nullptr);
};

// Has the service send him a new password.
struct UserPasswordResetPasswordEndpoint : Endpoint<> {
  // The empty object is still a body: EndpointCall writes it out as {} for a DELETE, while no
  // parameters at all would leave the body empty.
  explicit UserPasswordResetPasswordEndpoint(OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "DELETE",
                  .url = "/main/v1/user/me/password",
                  .logName = ".User.ResetPassword",
                  .parameters = Table::object()},
                 oauthGate) {}
  explicit UserPasswordResetPasswordEndpoint(int32_t userId, OAuthGate* oauthGate = nullptr)
      : Endpoint({.method = "DELETE",
                  .url = UrlPath("/main/v1/user/{}/password", userId),
                  .logName = ".User.Password.ResetPassword",
                  .parameters = Table::object()},
                 oauthGate) {}
};

// Changes the online features of the signed-in player, or of anybody.
class UserOnlineFeatureAddRemoveFeaturesEndpoint : public Endpoint<> {
 public:
  using Tags = std::vector<std::string>;

  // Either list may be empty, but not both: that throws std::invalid_argument.
  UserOnlineFeatureAddRemoveFeaturesEndpoint(const Tags& featuresToAdd, const Tags& featuresToRemove,
                                             OAuthGate* oauthGate = nullptr)
      : UserOnlineFeatureAddRemoveFeaturesEndpoint(kPrivate, "/main/v1/user/me/features", featuresToAdd,
                                                   featuresToRemove, oauthGate) {}
  // The leading id selects this overload, which works on that player's path with public scope.
  UserOnlineFeatureAddRemoveFeaturesEndpoint(int32_t userId, const Tags& featuresToAdd, const Tags& featuresToRemove,
                                             OAuthGate* oauthGate = nullptr)
      : UserOnlineFeatureAddRemoveFeaturesEndpoint(kPublic, UrlPath("/main/v1/user/{}/features", userId), featuresToAdd,
                                                   featuresToRemove, oauthGate) {}

 private:
  UserOnlineFeatureAddRemoveFeaturesEndpoint(EndpointRequest::Scope scope, std::string path, const Tags& featuresToAdd,
                                             const Tags& featuresToRemove, OAuthGate* oauthGate);
};

// Gives one feature by its tag; a blank tag throws std::invalid_argument.
struct UserOnlineFeatureGiveEndpoint : Endpoint<> {
  explicit UserOnlineFeatureGiveEndpoint(const std::string& tag, OAuthGate* oauthGate = nullptr);
};

}  // namespace Tessivar
