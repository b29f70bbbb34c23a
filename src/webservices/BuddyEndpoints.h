#pragma once

#include "webservices/Endpoint.h"
#include "webservices/EndpointWithPaginatedResponse.h"

namespace Tessivar {

struct BuddyOrIgnoredData {
  int32_t Id = -1;
  std::string Name;

  bool operator==(const BuddyOrIgnoredData&) const = default;
  void Describe(JsonFields& fields) {
    fields("id", Id);
    fields("login_name", Name);
  }
};

struct UserBuddiesAddEndpoint : Endpoint<> {
  explicit UserBuddiesAddEndpoint(int32_t buddyId, OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "POST",
                  .url = UrlPath("/main/v1/user/me/buddies/{}", buddyId),
                  .logName = ".User.Buddies.Add",
                  .parameters = Table{{"buddyId", buddyId}}},
                 oauthGate) {}
};

struct UserBuddiesGetListEndpoint : EndpointWithPaginatedResponse<BuddyOrIgnoredData> {
  explicit UserBuddiesGetListEndpoint(int32_t offset, int32_t limit, OAuthGate* oauthGate = nullptr)
      : EndpointWithPaginatedResponse({.scope = kPrivate,
                                       .url = "/main/v1/user/me/buddies" + PageQuery(offset, limit),
                                       .logName = ".User.Buddies.GetBuddies"},
                                      "buddies", oauthGate) {}
};

}  // namespace Tessivar
