#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"

namespace Tessivar {

// What the game server's client asks of the application around it: who is signed in, and whether there is a network.
class IServerSurroundings {
 public:
  virtual ~IServerSurroundings() = default;

  virtual bool HasPrivateScopeToken() const = 0;
  // Asks for a new one, without a word to the user, whatever the last one's date says; then tells whether there is one.
  virtual void RenewPrivateScopeToken(std::function<void(bool isRenewed)> onDone) = 0;
  virtual std::string AccessToken() const = 0;
  virtual int32_t UserId() const = 0;  // of the web account; 0 for nobody
  virtual std::string LoginName() const = 0;
  Engine::Event<> OnUserDetailsUpdated;

  virtual bool IsNetworkReachable() const = 0;
  Engine::Event<bool> NetworkReachabilityDidChange;
};

}  // namespace Tessivar
