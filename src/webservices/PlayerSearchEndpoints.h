/*
 * Offers one request type for each way to look up players: by login, beginning of a login, id,
 * email or partner account. They differ only in the first part of the query and in their checks.
 * BaseSearchEndpoint adds the extras and the page to that part, and the accounts come back as
 * UserSearchResult. The constructors do all the work, so an object is ready to be sent once it is
 * built.
 */
#pragma once

#include "webservices/EndpointWithPaginatedResponse.h"
#include "webservices/Extras.h"
#include "webservices/User.h"

namespace Tessivar {

// An account that was found.
struct UserSearchResult {
  using BoardGame = User::BoardGame;
  using OnlineGame = User::OnlineGame;

  // Stays -1 until a reply has filled it in.
  int32_t UserId = -1;
  std::string LoginName, Avatar;
  std::optional<std::vector<std::string>> Features;  // none when they weren't asked for, as with both below
  std::optional<std::vector<BoardGame>> Boardgames;
  std::optional<std::vector<OnlineGame>> Onlinegames;

  void Describe(JsonFields& fields);
};

// All searches: `who` is the first part of the query. Avatars always come along.
class BaseSearchEndpoint : public EndpointWithPaginatedResponse<UserSearchResult> {
 protected:
  // The text in `who` is put in as it stands between "?" and "&extras=", so it must be a finished
  // "name=value" part, with further pairs joined by "&". For "ids=7" the address starts with
  // "/main/v1/users?ids=7&extras=", before WithPage adds the page.
  BaseSearchEndpoint(const std::string& who, const char* logName, Extras extras, int32_t offset, int32_t limit,
                     OAuthGate* oauthGate)
      : EndpointWithPaginatedResponse(
            {.url = WithPage("/main/v1/users?" + who + "&extras=" + ExtrasList("avatar", extras), offset, limit),
             .logName = logName},
            "users", oauthGate) {}
};

class BaseSearchByLoginEndpoint : public BaseSearchEndpoint {
 protected:
  using BaseSearchEndpoint::BaseSearchEndpoint;

  static void RequireLength(const std::string& login, size_t least);
  static void RequireAllowedCharacters(const std::string& login);
};

// By whole login names.
struct SearchByLoginEndpoint : BaseSearchByLoginEndpoint {
  // Hides nothing in the base, which takes the minimum as an argument; whole names need 4,
  // beginnings below only 2.
  static constexpr size_t kLoginMinimalLength = 4;

  // A single login becomes a list of one and goes through the other constructor, so the same
  // checks apply to both.
  SearchByLoginEndpoint(const std::string& login, Extras extras, int32_t offset, int32_t limit,
                        OAuthGate* oauthGate = nullptr)
      : SearchByLoginEndpoint(std::vector{login}, extras, offset, limit, oauthGate) {}
  SearchByLoginEndpoint(const std::vector<std::string>& logins, Extras extras, int32_t offset, int32_t limit,
                        OAuthGate* oauthGate = nullptr);
};

// By how login names begin.
struct UserSearchByLoginNameEndpoint : BaseSearchByLoginEndpoint {
  static constexpr size_t kLoginMinimalLength = 2;

  UserSearchByLoginNameEndpoint(const std::string& loginStart, Extras extras, int32_t offset, int32_t limit,
                                OAuthGate* oauthGate = nullptr);
};

struct UserSearchByIdEndpoint : BaseSearchEndpoint {
  UserSearchByIdEndpoint(const std::vector<int32_t>& ids, Extras extras, int32_t offset, int32_t limit,
                         OAuthGate* oauthGate = nullptr)
      : BaseSearchEndpoint(UrlPath("ids={}", Joined{ids}), ".User.Search.SearchById", extras, offset, limit,
                           oauthGate) {
    // Only an empty list is turned down; the ids themselves are not looked at.
    Require(!ids.empty(), "'ids' parameter cannot be null or empty");
  }
};

struct UserSearchByEmailEndpoint : BaseSearchEndpoint {
  // Takes no page, unlike the searches by login or id: offset and limit are passed on as 0, as in
  // the search by partner.
  UserSearchByEmailEndpoint(const std::string& email, Extras extras, OAuthGate* oauthGate = nullptr);
};

// By an account of a partner platform.
struct UserSearchByPartnerEndpoint : BaseSearchEndpoint {
  UserSearchByPartnerEndpoint(int32_t partnerId, const std::string& partnerUser, Extras extras,
                              OAuthGate* oauthGate = nullptr)
      : BaseSearchEndpoint(UrlPath("partner={}&partner_user={}", partnerId, partnerUser),
                           ".User.Search.SearchByPartner", extras, 0, 0, oauthGate) {
    // partnerId isn't tested here and goes into the query as given.
    Require(!partnerUser.empty(), "'partnerUser' cannot be null or empty");
  }
};

}  // namespace Tessivar
