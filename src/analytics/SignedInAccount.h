#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Event.h"

namespace Tessivar {

// Who is signed in at the publisher's web service; whoever keeps the account says so here.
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
