/*
 * Holds the tokens of a sign-in and tells whether they still allow public or private calls.
 */
#pragma once

#include <string>

#include "engine/platform/Clock.h"
#include "webservices/JsonFields.h"

namespace Tessivar {

// What the web service hands out for a sign-in, and how long it holds.
struct AuthenticationTokens {
  std::string access_token, refresh_token, scope;
  int32_t expires_in = 0;  // seconds
  Engine::UtcTime expirationDate;

  // Call this right after reading a reply: the service sends a duration, not a date. With
  // expires_in at 3600, the tokens expire an hour from now.
  void InitExpiration() { expirationDate = Engine::Clock::Now() + std::chrono::seconds(expires_in); }
  bool HasExpired() const { return expirationDate < Engine::Clock::Now(); }
  bool HasPublicToken() const { return Allows("public"); }
  bool HasPrivateToken() const { return Allows("private"); }

  void Describe(JsonFields& fields) {
    fields("access_token", access_token);
    fields("refresh_token", refresh_token);
    fields("expires_in", expires_in);
    fields("scope", scope);
  }

 private:
  // Expired tokens allow nothing, whatever their scope says.
  bool Allows(const char* wanted) const { return !HasExpired() && scope.find(wanted) != std::string::npos; }
};

}  // namespace Tessivar
