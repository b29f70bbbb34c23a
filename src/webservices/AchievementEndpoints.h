/*
 * Describes a game's achievements and the calls that fetch one by id, one by tag, or a page of
 * many. The single calls take their result from the "achievement" member of the reply, and the
 * list takes its items from "achievements". The four public list constructors differ in which
 * filters they accept and all lead to one private constructor, where a filter that is none is left
 * out of the address. The tables at the end give the enums the names used in replies and
 * addresses.
 */
#pragma once

#include "webservices/Endpoint.h"
#include "webservices/EndpointWithPaginatedResponse.h"
#include "webservices/Equality.h"

namespace Tessivar {

// Null is the value of a field that the reply didn't fill. Being last, it is not zero, so the
// fields below set it explicitly.
enum class AchievementStatus : int32_t { New, Active, Retired, Null };
enum class AchievementUnicity : int32_t { All, First, Float, Null };
enum class AchievementType : int32_t { Normal, Officer, Event, Community, Null };

// An achievement of a game, as the service defines it.
struct GameAchievementGetData {
  struct Text {
    std::string Lang, Name, Description;

    bool operator==(const Text&) const = default;
    // Covers the same three members as the comparison, so equal texts have equal hashes.
    uint32_t GetHashCode() const { return XorHash(Lang, Name, Description); }
    void Describe(JsonFields& fields) {
      fields("lang", Lang);
      fields("name", Name);
      fields("description", Description);
    }
  };

  int32_t Id = 0;
  std::string Tag;
  AchievementStatus Status = AchievementStatus::Null;
  AchievementUnicity Unicity = AchievementUnicity::Null;
  std::string Game;
  AchievementType Type = AchievementType::Null;
  bool Secret = false;
  int32_t Treasure = 0, Category = 0;
  std::string Picture, Ribbon;
  std::vector<Text> Texts;

  // The id alone decides: two records with the same id are equal even if their texts or status
  // differ. GetHashCode follows the same rule, and the two have to change together.
  bool operator==(const GameAchievementGetData& other) const { return Id == other.Id; }
  uint32_t GetHashCode() const { return static_cast<uint32_t>(Id); }
  void Describe(JsonFields& fields);
};

// An empty game throws std::invalid_argument. The id is not checked here.
struct GameAchievementGetByIDEndpoint : Endpoint<GameAchievementGetData> {
  GameAchievementGetByIDEndpoint(const std::string& game, int32_t id, OAuthGate* oauthGate = nullptr)
      : Endpoint({.url = UrlPath("/main/v1/game/{}/achievement/{}", game, id), .logName = ".Game.Achievement.GetByID"},
                 oauthGate, ReadMember("achievement")) {
    Require(!game.empty(), "'game' argument cannot be null or empty");
  }
};

// Uses the same path as the call by id, with the tag in the place of the number.
struct GameAchievementGetByTagEndpoint : Endpoint<GameAchievementGetData> {
  GameAchievementGetByTagEndpoint(const std::string& game, const std::string& tag, OAuthGate* oauthGate = nullptr)
      : Endpoint(
            {.url = UrlPath("/main/v1/game/{}/achievement/{}", game, tag), .logName = ".Game.Achievement.GetByTag"},
            oauthGate, ReadMember("achievement")) {
    Require(!game.empty(), "'game' argument cannot be null or empty");
    Require(!tag.empty(), "'tag' argument cannot be null or empty");
  }
};

// All of a game, or those of a category, a type or both.
class GameAchievementGetListEndpoint : public EndpointWithPaginatedResponse<GameAchievementGetData> {
 public:
  // Category() and Type() are empty optionals, which stand for no filter.
  GameAchievementGetListEndpoint(const std::string& game, int32_t offset, int32_t limit, OAuthGate* oauthGate = nullptr)
      : GameAchievementGetListEndpoint(Category(), game, Type(), offset, limit, oauthGate) {}
  GameAchievementGetListEndpoint(int32_t category, const std::string& game, int32_t offset, int32_t limit,
                                 OAuthGate* oauthGate = nullptr)
      : GameAchievementGetListEndpoint(Category(category), game, Type(), offset, limit, oauthGate) {}
  // Passing AchievementType::Null throws std::invalid_argument. To get all types, use a
  // constructor without a type.
  GameAchievementGetListEndpoint(const std::string& game, AchievementType type, int32_t offset, int32_t limit,
                                 OAuthGate* oauthGate = nullptr)
      : GameAchievementGetListEndpoint(Category(), game, type, offset, limit, oauthGate) {}
  // The wrapping in Category is needed: with a plain int32_t the call would match this very
  // constructor, which would then delegate to itself.
  GameAchievementGetListEndpoint(int32_t category, const std::string& game, AchievementType type, int32_t offset,
                                 int32_t limit, OAuthGate* oauthGate = nullptr)
      : GameAchievementGetListEndpoint(Category(category), game, type, offset, limit, oauthGate) {}

 private:
  using Category = std::optional<int32_t>;
  using Type = std::optional<AchievementType>;
  // The optionals tell this overload apart from the public ones. An empty game throws
  // std::invalid_argument.
  GameAchievementGetListEndpoint(Category category, const std::string& game, Type type, int32_t offset, int32_t limit,
                                 OAuthGate* oauthGate);
};

}  // namespace Tessivar

// Stands outside Tessivar because a template of Engine can't be specialized from within another
// namespace. A new status needs a row here too, with a capital first letter and the rest in lower
// case, since ReadName brings the service's text into that form before it looks for the value.
template <>
struct Engine::EnumNames<Tessivar::AchievementStatus> {
  using E = Tessivar::AchievementStatus;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"New", E::New}, {"Active", E::Active}, {"Retired", E::Retired}, {"Null", E::Null}};
};
template <>
struct Engine::EnumNames<Tessivar::AchievementUnicity> {
  using E = Tessivar::AchievementUnicity;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"All", E::All}, {"First", E::First}, {"Float", E::Float}, {"Null", E::Null}};
};
// The list call also uses these names, in lower case, as the "type" filter: Event is sent as
// "event".
template <>
struct Engine::EnumNames<Tessivar::AchievementType> {
  using E = Tessivar::AchievementType;
  static constexpr std::pair<std::string_view, E> kNames[] = {{"Normal", E::Normal},
                                                              {"Officer", E::Officer},
                                                              {"Event", E::Event},
                                                              {"Community", E::Community},
                                                              {"Null", E::Null}};
};
