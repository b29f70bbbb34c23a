#pragma once

#include "webservices/Endpoint.h"
#include "webservices/EndpointWithPaginatedResponse.h"

namespace Tessivar {

// An achievement that a player was granted, named by its id or its tag.
struct AwardData {
  using Time = std::optional<Engine::UtcTime>;

  int32_t Id = -1;
  std::optional<std::string> Tag;
  int32_t TableId = -1, InfoId = -1;  // of the game that earned it
  Time AwardedUTC;

  AwardData() = default;
  AwardData(int32_t id, int32_t tableId, int32_t infoId, Time awardedUTC)
      : Id(id), TableId(tableId), InfoId(infoId), AwardedUTC(awardedUTC) {}
  // A tag of digits only could be taken for an id: throws std::invalid_argument.
  AwardData(int32_t id, std::optional<std::string> tag, int32_t tableId, int32_t infoId, Time awardedUTC);
  AwardData(std::string tag, int32_t tableId, int32_t infoId, Time awardedUTC)
      : AwardData(-1, std::move(tag), tableId, infoId, awardedUTC) {}

  // One that names no achievement equals nothing, not even itself.
  bool operator==(const AwardData& other) const;
  uint32_t GetHashCode() const;
  std::string ToString() const;
  void Describe(JsonFields& fields);
};

struct UserAwardAddEndpoint : Endpoint<> {
  explicit UserAwardAddEndpoint(const std::vector<AwardData>& achievements, OAuthGate* oauthGate = nullptr);
};

// Its error tells which awards could not be taken away.
struct ApiResponseRemoveAwardError : ApiResponseError {
  struct Details {
    std::vector<std::string> not_owned_awards, invalid_awards;

    void Describe(JsonFields& fields) {
      fields("not_owned_awards", not_owned_awards);
      fields("invalid_awards", invalid_awards);
    }
  };
  Details error_details;

  void Describe(JsonFields& fields) {
    ApiResponseError::Describe(fields);
    fields.IfReadable("error_details", error_details);
  }
};

struct UserAwardRemoveEndpoint : Endpoint<> {
  explicit UserAwardRemoveEndpoint(const std::vector<AwardData>& achievements, OAuthGate* oauthGate = nullptr);
};

// The signed-in player's awards, or anybody's.
class UserAwardGetListEndpoint : public EndpointWithPaginatedResponse<AwardData> {
 public:
  using Text = std::optional<std::string>;

  // What is none or negative narrows nothing down.
  UserAwardGetListEndpoint(const Text& game, const Text& type, int32_t category, int32_t offset, int32_t limit,
                           OAuthGate* oauthGate = nullptr)
      : UserAwardGetListEndpoint(kPrivate, "/main/v1/user/me/awards", game, type, category, offset, limit, oauthGate) {}
  UserAwardGetListEndpoint(int32_t userId, const Text& game, const Text& type, int32_t category, int32_t offset,
                           int32_t limit, OAuthGate* oauthGate = nullptr)
      : UserAwardGetListEndpoint(kPublic, UrlPath("/main/v1/user/{}/awards", userId), game, type, category, offset,
                                 limit, oauthGate) {}

 private:
  UserAwardGetListEndpoint(EndpointRequest::Scope scope, std::string path, const Text& game, const Text& type,
                           int32_t category, int32_t offset, int32_t limit, OAuthGate* oauthGate);
};

}  // namespace Tessivar
