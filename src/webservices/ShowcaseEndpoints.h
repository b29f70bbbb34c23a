/*
 * Builds the requests for the catalogue of games and for the time of its last change. A catalogue
 * request passes its kind, channel and language to ShowcaseEndpoint, which makes the path from
 * them and names the member of the reply that holds the result. The channel and tag enums reach
 * the address through their EnumNames tables, so the strings there are part of what the service is
 * sent.
 */
#pragma once

#include <chrono>

#include "webservices/Endpoint.h"
#include "webservices/ShowcaseProduct.h"

namespace Tessivar {

// The store that the application came from.
enum class Channel : int32_t { amazonstore, appstore, quenlor, googleplay, humblebundle, macstore, nookstore, steam };

enum class GameProductTag : int32_t { featured, gamer, family, board };

}  // namespace Tessivar

// This has to stand outside Tessivar, and before the endpoints below: a specialization must be
// declared before its first use, which here is NameOf in the constructors.
template <>
struct Engine::EnumNames<Tessivar::Channel> {
  using E = Tessivar::Channel;
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"amazonstore", E::amazonstore},   {"appstore", E::appstore},
      {"quenlor", E::quenlor},           {"googleplay", E::googleplay},
      {"humblebundle", E::humblebundle}, {"macstore", E::macstore},
      {"nookstore", E::nookstore},       {"steam", E::steam}};
};
template <>
struct Engine::EnumNames<Tessivar::GameProductTag> {
  using E = Tessivar::GameProductTag;
  // A tag's name is what follows "?tag=" in the address, so changing a string here changes the
  // request.
  static constexpr std::pair<std::string_view, E> kNames[] = {
      {"featured", E::featured}, {"gamer", E::gamer}, {"family", E::family}, {"board", E::board}};
};

namespace Tessivar {

// A call of the catalogue of the publisher's other games.
template <class TResult>
class ShowcaseEndpoint : public Endpoint<TResult> {
 public:
  static constexpr int32_t GetEndpointVersion() { return 3; }  // as all paths name it

 protected:
  // For "banner", Channel::steam and "en" the path is "/main/v3/showcase/banner/steam/en". `query`
  // is appended unchanged, so it must be empty or begin with "?". `member` is the name in the
  // reply under which TResult is found.
  ShowcaseEndpoint(const char* what, Channel channel, const std::string& lang, const std::string& query,
                   const char* logName, const char* member, OAuthGate* oauthGate)
      : Endpoint<TResult>(
            {.url = UrlPath("/main/v{}/showcase/{}/{}/{}", GetEndpointVersion(), what, Engine::NameOf(channel), lang) +
                    query,
             .logName = logName},
            oauthGate, Endpoint<TResult>::ReadMember(member)) {
    // The base depends on TResult, so without `this->` the compiler wouldn't look for Require
    // there.
    this->Require(!lang.empty(), "'lang' argument cannot be null or empty");
  }
};

// The reply has one product under "product", whereas games and interstitials are lists under
// "products".
struct ShowcaseProductGetBannerEndpoint : ShowcaseEndpoint<ShowcaseProduct> {
  ShowcaseProductGetBannerEndpoint(Channel channel, const std::string& lang, OAuthGate* oauthGate = nullptr)
      : ShowcaseEndpoint("banner", channel, lang, "", ".Showcase.Product.GetBanner", "product", oauthGate) {}
};

// All, or those with a tag.
struct ShowcaseProductGetGameEndpoint : ShowcaseEndpoint<std::vector<ShowcaseProduct>> {
  ShowcaseProductGetGameEndpoint(Channel channel, const std::string& lang, OAuthGate* oauthGate = nullptr)
      : ShowcaseEndpoint("games", channel, lang, "", ".Showcase.Product.GetGame", "products", oauthGate) {}
  // GameProductTag::family gives "?tag=family". Without a tag the other constructor leaves the
  // query empty, rather than sending an empty tag.
  ShowcaseProductGetGameEndpoint(Channel channel, const std::string& lang, GameProductTag tag,
                                 OAuthGate* oauthGate = nullptr)
      : ShowcaseEndpoint("games", channel, lang, "?tag=" + Engine::NameOf(tag), ".Showcase.Product.GetGame", "products",
                         oauthGate) {}
};

struct ShowcaseProductGetInterstitialEndpoint : ShowcaseEndpoint<std::vector<ShowcaseProduct>> {
  ShowcaseProductGetInterstitialEndpoint(Channel channel, const std::string& lang, OAuthGate* oauthGate = nullptr)
      : ShowcaseEndpoint("interstitial", channel, lang, "", ".Showcase.Product.Interstitial", "products", oauthGate) {}
};

// When anything in it changed last.
struct ShowcaseLastChange {
  Engine::UtcTime DateTime;

  void Describe(JsonFields& fields) {
    // The service sends whole seconds, so they are read into a local number first and converted
    // after that. This works in one direction only: DateTime is overwritten each time, never put
    // into the fields.
    uint32_t seconds = 0;
    fields("lastchange", seconds);
    DateTime = Engine::UtcTime(std::chrono::seconds(seconds));
  }
};

// Derives from Endpoint directly, as this path has version 1 and neither channel nor language. The
// whole reply is read as the result, not one member of it.
struct ShowcaseShowcaseGetLastChangeEndpoint : Endpoint<ShowcaseLastChange> {
  explicit ShowcaseShowcaseGetLastChangeEndpoint(OAuthGate* oauthGate = nullptr)
      : Endpoint({.url = "/main/v1/showcase/lastchange", .logName = ".Showcase.Showcase.LastChange"}, oauthGate) {}
};

}  // namespace Tessivar
