#pragma once

#include "webservices/Endpoint.h"
#include "webservices/Equality.h"
#include "webservices/GameStatus.h"

namespace Tessivar {

// What avatars may be narrowed down to.
struct GameAvatarGetFiltersListData {
  struct Filter {
    JsonFields::Json ID;  // as the service gives it: 5 is not "5"
    std::optional<std::string> Name;

    bool operator==(const Filter& other) const {
      return ID == other.ID && ID.is_number_float() == other.ID.is_number_float() && Name == other.Name;
    }
    uint32_t GetHashCode() const { return ID.is_null() ? 0 : static_cast<uint32_t>(std::hash<JsonFields::Json>()(ID)); }
    void Describe(JsonFields& fields) {
      ID = fields.At("id");
      Name = JsonFields::TextOrNone(fields.At("name"));
    }
  };
  std::vector<Filter> Filters;

  bool operator==(const GameAvatarGetFiltersListData& other) const { return HaveSame(Filters, other.Filters); }
  uint32_t GetHashCode() const { return HashOf(Filters); }
  void Describe(JsonFields& fields) { fields("filters", Filters); }
};

struct GameAvatarGetFiltersListEndpoint : Endpoint<GameAvatarGetFiltersListData> {
  explicit GameAvatarGetFiltersListEndpoint(const std::string& lang, OAuthGate* oauthGate = nullptr)
      : Endpoint({.url = UrlPath("/main/v1/avatar/filters/{}", lang), .logName = ".Game.Avatar.GetFiltersList"},
                 oauthGate) {
    Require(!IsBlank(lang), "'lang' argument is missing");
  }
};

// Pictures that players may choose for themselves.
struct GameAvatarGetListData {
  struct Avatar {
    int32_t ID = 0;
    std::string Image, Name, Game, Tag;

    bool operator==(const Avatar&) const = default;
    uint32_t GetHashCode() const { return ChainHash(ID, Image, Name, Game, Tag); }
    void Describe(JsonFields& fields) {
      fields("id", ID);
      fields("img", Image);
      fields("name", Name);
      fields("game", Game);
      fields("tag", Tag);
    }
  };
  std::vector<Avatar> Avatars;

  bool Contains(const Avatar& target) const {
    return std::find(Avatars.begin(), Avatars.end(), target) != Avatars.end();
  }
  bool operator==(const GameAvatarGetListData& other) const { return HaveSame(Avatars, other.Avatars); }
  uint32_t GetHashCode() const { return HashOf(Avatars); }
  void Describe(JsonFields& fields) { fields("avatars", Avatars); }
};

// All, or those of a filter.
struct GameAvatarGetListEndpoint : Endpoint<GameAvatarGetListData> {
  explicit GameAvatarGetListEndpoint(const std::optional<std::string>& filter, OAuthGate* oauthGate = nullptr)
      : Endpoint(
            {.url = "/main/v1/avatars" + (filter ? UrlPath("/{}", *filter) : ""), .logName = ".Game.Avatar.GetList"},
            oauthGate) {}
};

// The games that the service knows.
struct GameGameGetListData {
  struct Game {
    std::optional<std::string> ID, Name, Icon;
    GameStatus Status = GameStatus::None;

    bool operator==(const Game&) const = default;
    uint32_t GetHashCode() const { return ChainHash(ID, Name, Icon, Status); }
  };
  std::vector<Game> Games;

  bool Contains(const Game& target) const { return std::find(Games.begin(), Games.end(), target) != Games.end(); }
  bool operator==(const GameGameGetListData& other) const { return HaveSame(Games, other.Games); }
  uint32_t GetHashCode() const { return HashOf(Games); }
  void Describe(JsonFields& fields) {
    JsonFields(fields.At("games")).EachMember([this](auto&, const JsonFields::Json& member) {
      JsonFields game(member);
      auto text = [&game](const char* name) { return JsonFields::TextOrNone(game.At(name)); };
      Games.push_back({text("id"), text("name"), text("icon"), ReadGameStatus(text("status").value_or(""))});
    });
  }
};

struct GameGameGetListEndpoint : Endpoint<GameGameGetListData> {
  explicit GameGameGetListEndpoint(OAuthGate* oauthGate = nullptr)
      : Endpoint({.url = "/main/v1/games", .logName = ".Game.Game.GetGameList"}, oauthGate) {}
};

}  // namespace Tessivar
