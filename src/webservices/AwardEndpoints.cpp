/*
 * Builds the requests that grant, remove and list awards, and defines how an award is compared,
 * printed and read. Throughout, -1 stands for an id that isn't there. Adding and removing share
 * AwardList, which writes the request, and WhatIsWrongWith, which judges the same awards
 * afterwards, because the base class is built before the constructor's body runs. The list call
 * turns its filters into a query and leaves out those that aren't set.
 */
#include "webservices/AwardEndpoints.h"

#include <stdexcept>

#include "webservices/Equality.h"

namespace Tessivar {

namespace {

// Also true for an empty text, so an empty tag is refused wherever this is asked.
bool HasOnlyDigits(const std::string& text) { return text.find_first_not_of("0123456789") == text.npos; }

Table AwardList(const std::vector<AwardData>& awards) {
  Table list = Table::array();
  for (auto& award : awards) {
    Table entry;
    // The id wins if both are there: id 7 with the tag "winner" sends the number 7. An award with
    // neither gets an empty text here, and WhatIsWrongWith then rejects it.
    entry["achievement"] = award.Id != -1 ? Table(award.Id) : Table(award.Tag.value_or(""));
    if (award.TableId != -1) entry["table_id"] = award.TableId;
    if (award.InfoId != -1) entry["info_id"] = award.InfoId;
    list.push_back(entry);
  }
  return {{"achievements", list}};
}

// Returns null if all is well, otherwise the message for Require. One award without a name is
// enough to refuse the whole list.
const char* WhatIsWrongWith(const std::vector<AwardData>& awards) {
  if (awards.empty())
    return "The \"achievements\" parameter (Achievements[] achievements) must at least contain one item";
  for (auto& award : awards) {
    if (award.Id == -1 && award.Tag.value_or("").empty())
      return "An instance of Achievement has neither an Id nor a Tag, and thus can not be used.";
  }
  return nullptr;
}

std::string WithFilters(std::string url, const UserAwardGetListEndpoint::Text& game,
                        const UserAwardGetListEndpoint::Text& type, int32_t category, int32_t offset, int32_t limit) {
  if (game) AddToQuery(url, "game", *game);
  if (type) AddToQuery(url, "type", *type);
  // Zero is a real value and is sent, while -1 leaves the filter out.
  if (category >= 0) AddToQuery(url, "category", category);
  if (offset >= 0) AddToQuery(url, "offset", offset);
  if (limit >= 0) AddToQuery(url, "limit", limit);
  return url;
}

}  // namespace

// The delegated constructor sets the rest first; the tag is stored only after its check. No tag at
// all is accepted.
AwardData::AwardData(int32_t id, std::optional<std::string> tag, int32_t tableId, int32_t infoId, Time awardedUTC)
    : AwardData(id, tableId, infoId, awardedUTC) {
  if (tag && HasOnlyDigits(*tag))
    throw std::invalid_argument("The \"tag\" parameter must not be only composed by digit characters");
  Tag = std::move(tag);
}

bool AwardData::operator==(const AwardData& other) const {
  // Without this test two default awards would be equal, as all their members match.
  bool isNamed = Tag || Id != -1;
  return isNamed && Tag == other.Tag && Id == other.Id && TableId == other.TableId && InfoId == other.InfoId &&
         AwardedUTC == other.AwardedUTC;
}

uint32_t AwardData::GetHashCode() const { return XorHash(Tag, AwardedUTC, Id, InfoId, TableId); }

std::string AwardData::ToString() const {
  return fmt::format("Achievement : \n\tid : {}\n\ttag : {}\n\ttableId : {}\n\tinfoId : {}\n\tAwardedUTC : {}", Id,
                     Tag.value_or(""), TableId, InfoId, AwardedUTC ? WebTime::Text(*AwardedUTC) : "?");
}

void AwardData::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("tag", Tag);
  fields("table_id", TableId);
  fields("info_id", InfoId);
  fields("awarded_utc", AwardedUTC);
  // Runs after the fields are read. A reply must hold the date, and its tag has to obey the same
  // rule as in the constructor, which is not involved when an award is read.
  if (!AwardedUTC || (Tag && HasOnlyDigits(*Tag))) throw UnreadableReply("The reply holds an award that can't be");
}

UserAwardAddEndpoint::UserAwardAddEndpoint(const std::vector<AwardData>& achievements, OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .method = "POST",
                .url = "/main/v1/user/me/awards",
                .logName = ".User.Award.Add",
                .parameters = AwardList(achievements)},
               oauthGate) {
  auto wrong = WhatIsWrongWith(achievements);
  // The message is null only if the check passes, and then Require doesn't use it.
  Require(!wrong, wrong);
}

UserAwardRemoveEndpoint::UserAwardRemoveEndpoint(const std::vector<AwardData>& achievements, OAuthGate* oauthGate)
    : Endpoint({.scope = kPrivate,
                .method = "DELETE",
                .url = "/main/v1/user/me/awards",
                .logName = ".User.Award.Remove",
                .parameters = AwardList(achievements),
                .parseError = &EndpointRequest::ReadError<ApiResponseRemoveAwardError>},
               oauthGate) {
  auto wrong = WhatIsWrongWith(achievements);
  Require(!wrong, wrong);
}

UserAwardGetListEndpoint::UserAwardGetListEndpoint(EndpointRequest::Scope scope, std::string path, const Text& game,
                                                   const Text& type, int32_t category, int32_t offset, int32_t limit,
                                                   OAuthGate* oauthGate)
    : EndpointWithPaginatedResponse({.scope = scope,
                                     .url = WithFilters(std::move(path), game, type, category, offset, limit),
                                     .logName = ".User.Award.Get"},
                                    "awards", oauthGate) {
  // A filter that is none differs from "" and passes. Only one that is given but empty throws.
  Require(game != "" && type != "", "\"game\" and \"type\" parameters can not be empty if specified");
}

}  // namespace Tessivar
