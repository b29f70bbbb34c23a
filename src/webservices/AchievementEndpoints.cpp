/*
 * Reads achievements from the service's replies and builds the address of the paginated list. Enum
 * names change case on the way: lower case in the address, one leading capital when read, which is
 * how the EnumNames tables spell them.
 */
#include "webservices/AchievementEndpoints.h"

#include <algorithm>

namespace Tessivar {

namespace {

// Changes A to Z only, whatever the locale, so the bytes of other UTF-8 letters stay as they are.
char ToLower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter; }
char ToUpper(char letter) { return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter; }

std::string InLowerCase(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(), ToLower);
  return text;
}

// "ACTIVE" and "active" both become "Active". A name with an inner capital would lose it: "InGame"
// becomes "Ingame".
std::string FirstWordLetterToUpper(std::string text) {
  text = InLowerCase(std::move(text));
  if (!text.empty()) text[0] = ToUpper(text[0]);
  return text;
}

// The service writes these names in any case.
template <Engine::NamedEnum E>
void ReadName(JsonFields& fields, const char* name, E& value) {
  std::optional<std::string> text;
  fields(name, text);
  // Without a text the value keeps what it had, which for a new record is Null.
  if (text) JsonFields::Read(FirstWordLetterToUpper(*text), value);
}

std::string Address(std::optional<int32_t> category, const std::string& game, std::optional<AchievementType> type,
                    int32_t offset, int32_t limit) {
  std::string url = UrlPath("/main/v1/game/{}/achievements", game);
  // A category or type that is none is left out; offset and limit are always sent.
  if (type) AddToQuery(url, "type", InLowerCase(Engine::NameOf(*type)));
  if (category) AddToQuery(url, "category", *category);
  AddToQuery(url, "offset", offset);
  AddToQuery(url, "limit", limit);
  return url;
}

}  // namespace

void GameAchievementGetData::Describe(JsonFields& fields) {
  fields("id", Id);
  fields("tag", Tag);
  ReadName(fields, "status", Status);
  ReadName(fields, "unicity", Unicity);
  fields("game", Game);
  ReadName(fields, "type", Type);
  fields("secret", Secret);
  fields("treasure", Treasure);
  fields("category", Category);
  fields("picture", Picture);
  fields("ribbon", Ribbon);
  fields("texts", Texts);
}

GameAchievementGetListEndpoint::GameAchievementGetListEndpoint(Category category, const std::string& game, Type type,
                                                               int32_t offset, int32_t limit, OAuthGate* oauthGate)
    : EndpointWithPaginatedResponse(
          {.url = Address(category, game, type, offset, limit), .logName = ".Game.Achievement.GetList"}, "achievements",
          oauthGate) {
  Require(!game.empty(), "'game' parameter cannot be null or empty");
  // No type at all passes this check and means every type.
  Require(type != AchievementType::Null, "'type' parameter value cannot be 'Null'");
}

}  // namespace Tessivar
