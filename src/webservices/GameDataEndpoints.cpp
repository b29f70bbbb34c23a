#include "webservices/GameDataEndpoints.h"

namespace Tessivar {

namespace {

auto ReadStore(const std::string& game) {
  return [game](const std::string& body) {
    auto reply = JsonFields::Parse(body);
    JsonFields data(JsonFields(reply).At("data")), store(data.At(game.c_str()));
    auto values = std::make_shared<UserGameData>();
    store.EachMember(
        [&](const std::string& key, const JsonFields::Json& value) { (*values)[key] = JsonFields::TextOrNone(value); });
    return values;
  };
}

}  // namespace

UserGameDataEndpoint::UserGameDataEndpoint(EndpointRequest request, const std::string& game, OAuthGate* oauthGate)
    : Endpoint(std::move(request), oauthGate, ReadStore(game)) {
  Require(!game.empty(), "'game' argument cannot be null or empty");
}

UserGameDataSetEndpoint::UserGameDataSetEndpoint(const std::string& game,
                                                 const std::map<std::string, std::string>& keyAndValue,
                                                 OAuthGate* oauthGate)
    : UserGameDataEndpoint({.scope = kPrivate,
                            .method = "POST",
                            .url = UrlPath("/main/v1/user/me/data/{}", game),
                            .logName = ".User.GameData.SetGameData",
                            .parameters = Table(keyAndValue)},
                           game, oauthGate) {
  Require(!keyAndValue.empty(), "'keyAndValue' argument cannot be null or empty");
  for (auto& [key, value] : keyAndValue) {
    Require(key.size() <= kMaxKeyLength && value.size() <= kMaxValueLength,
            "'keyAndValue' argument cannot contain a key whose length is longer than 32 bytes or a value whose length "
            "is longer than 2048 bytes");
  }
}

}  // namespace Tessivar
