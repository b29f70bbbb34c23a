#pragma once

#include "webservices/Endpoint.h"
#include "webservices/EndpointWithPaginatedResponse.h"

namespace Tessivar {

// Whom the signed-in player likes to meet, or never wants to hear of again.
struct BuddyOrIgnoredData {
  int32_t Id = -1;
  std::string Name;

  bool operator==(const BuddyOrIgnoredData&) const = default;
  uint32_t GetHashCode() const { return static_cast<uint32_t>(Id); }
  std::string ToString() const { return fmt::format("this : Id : \"{}\",  Name : \"{}\"", Id, Name); }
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

struct UserBuddiesRemoveEndpoint : Endpoint<> {
  explicit UserBuddiesRemoveEndpoint(int32_t buddyId, OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "DELETE",
                  .url = UrlPath("/main/v1/user/me/buddies/{}", buddyId),
                  .logName = ".User.Buddies.RemoveBuddies",
                  .parameters = Table{{"buddyId", buddyId}}},
                 oauthGate) {}
};

struct UserBuddiesGetListEndpoint : EndpointWithPaginatedResponse<BuddyOrIgnoredData> {
  UserBuddiesGetListEndpoint(int32_t offset, int32_t limit, OAuthGate* oauthGate = nullptr)
      : EndpointWithPaginatedResponse({.scope = kPrivate,
                                       .url = WithPage("/main/v1/user/me/buddies", offset, limit),
                                       .logName = ".User.Buddies.GetBuddies"},
                                      "buddies", oauthGate) {}
};

// The games that the buddies own.
struct UserBuddiesGetCollectionData {
  struct CollectionElement {
    int32_t Count = 0;
    std::vector<std::string> Games;

    void Describe(JsonFields& fields) {
      fields("count", Count);
      fields("games", Games);
    }
  };
  std::vector<CollectionElement> Elements;

  void Describe(JsonFields& fields) { fields("collection", Elements); }
};

struct UserBuddiesGetCollectionEndpoint : Endpoint<UserBuddiesGetCollectionData> {
  explicit UserBuddiesGetCollectionEndpoint(OAuthGate* oauthGate = nullptr)
      : Endpoint(
            {.scope = kPrivate, .url = "/main/v1/user/me/buddies/collection", .logName = ".User.Buddies.Collection"},
            oauthGate) {}
};

struct UserIgnoreAddEndpoint : Endpoint<> {
  explicit UserIgnoreAddEndpoint(int32_t ignoredId, OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "POST",
                  .url = UrlPath("/main/v1/user/me/ignore/{}", ignoredId),
                  .logName = ".User.Ignore.Add",
                  .parameters = Table{{"ignoredId", ignoredId}}},
                 oauthGate) {}
};

struct UserIgnoreRemoveEndpoint : Endpoint<> {
  explicit UserIgnoreRemoveEndpoint(int32_t ignoredId, OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "DELETE",
                  .url = UrlPath("/main/v1/user/me/ignore/{}", ignoredId),
                  .logName = ".User.Ignore.Remove",
                  .parameters = Table{{"ignoredId", ignoredId}}},
                 oauthGate) {}
};

struct UserIgnoreGetListEndpoint : EndpointWithPaginatedResponse<BuddyOrIgnoredData> {
  UserIgnoreGetListEndpoint(int32_t offset, int32_t limit, OAuthGate* oauthGate = nullptr)
      : EndpointWithPaginatedResponse({.scope = kPrivate,
                                       .url = WithPage("/main/v1/user/me/ignore", offset, limit),
                                       .logName = ".User.Ignore.Get"},
                                      "ignored", oauthGate) {}
};

}  // namespace Tessivar
