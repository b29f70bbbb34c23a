#pragma once

#include <cstdint>
#include <optional>

#include "engine/core/Event.h"

namespace Tessivar {

// Who is signed in at the publisher's web service; whoever keeps the account says so here.
class SignedInAccount : public Engine::Entity {
 public:
  static SignedInAccount& Current() {
    static SignedInAccount account;
    return account;
  }

  const std::optional<int32_t>& UserId() const { return _userId; }
  void SetUserId(std::optional<int32_t> userId) {
    _userId = userId;
    if (userId) didUpdate(*userId);
  }

  Engine::Event<int32_t> didUpdate;

 private:
  std::optional<int32_t> _userId;
};

}  // namespace Tessivar
