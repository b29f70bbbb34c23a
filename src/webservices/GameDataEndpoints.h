#pragma once

#include <map>

#include "webservices/Endpoint.h"

namespace Tessivar {

// The small store of texts that every account has for every game.
using UserGameData = std::map<std::string, std::optional<std::string>>;

// Answers with the whole store; what is no text in it has no value.
class UserGameDataEndpoint : public Endpoint<UserGameData> {
 protected:
  UserGameDataEndpoint(EndpointRequest request, const std::string& game, OAuthGate* oauthGate);
};

// The signed-in player's, or anybody's.
struct UserGameDataGetEndpoint : UserGameDataEndpoint {
  explicit UserGameDataGetEndpoint(const std::string& game, OAuthGate* oauthGate = nullptr)
      : UserGameDataEndpoint(
            {.scope = kPrivate, .url = UrlPath("/main/v1/user/me/data/{}", game), .logName = ".User.Game.GetGameData"},
            game, oauthGate) {}
  UserGameDataGetEndpoint(const std::string& game, int32_t userId, OAuthGate* oauthGate = nullptr)
      : UserGameDataEndpoint({.scope = kPrivate,
                              .url = UrlPath("/main/v1/user/{}/data/{}", userId, game),
                              .logName = ".User.Game.GetGameData"},
                             game, oauthGate) {}
};

struct UserGameDataSetEndpoint : UserGameDataEndpoint {
  static constexpr size_t kMaxKeyLength = 32, kMaxValueLength = 2048;  // bytes

  UserGameDataSetEndpoint(const std::string& game, const std::map<std::string, std::string>& keyAndValue,
                          OAuthGate* oauthGate = nullptr);
};

struct UserGameDataRemoveEndpoint : Endpoint<> {
  UserGameDataRemoveEndpoint(const std::string& game, const std::vector<std::string>& keys,
                             OAuthGate* oauthGate = nullptr)
      : Endpoint({.scope = kPrivate,
                  .method = "DELETE",
                  .url = UrlPath("/main/v1/user/me/data/{}", game),
                  .logName = ".User.GameData.RemoveGameGameData",
                  .parameters = Table(keys)},
                 oauthGate) {
    Require(!game.empty(), "'game' argument cannot be null or empty");
    Require(!keys.empty(), "'keys' argument cannot be null or empty");
  }
};

}  // namespace Tessivar
