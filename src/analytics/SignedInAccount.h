#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Event.h"

namespace Tessivar {

class OAuthGate;

// Who is signed in at the publisher's web service.
class SignedInAccount : public Engine::Entity {
 public:
  static SignedInAccount& Current() {
    static SignedInAccount account;
    return account;
  }

  const std::optional<int32_t>& UserId() const { return _userId; }  // none: nobody is signed in
  const std::string& LoginName() const { return _loginName; }       // some accounts have none
  void SignIn(int32_t userId, std::string loginName) { Change(userId, std::move(loginName)); }
  void SignOut() { Change({}, {}); }

  // From now on it is whoever signs in there.
  void Follow(OAuthGate& gate);

  Engine::Event<> didChange;

 private:
  void Change(std::optional<int32_t> userId, std::string loginName) {
    _userId = userId;
    _loginName = std::move(loginName);
    didChange();
  }

  std::optional<int32_t> _userId;
  std::string _loginName;
};

}  // namespace Tessivar
