/*
 * Answers questions about the account and the network from the token gate and the WebChecker.
 */
#include "server/ApplicationSurroundings.h"

#include "foundation/WebChecker.h"
#include "webservices/User.h"

namespace Tessivar {

ApplicationSurroundings::ApplicationSurroundings(OAuthGate& gate) : _gate(gate) {
  gate.OnUserDetailsUpdated.Subscribe(this, [this] { OnUserDetailsUpdated(); });
}

void ApplicationSurroundings::RenewPrivateScopeToken(std::function<void(bool isRenewed)> onDone) {
  // The old token is expired first, so that the gate doesn't simply hand it out again.
  _gate.ExpirePrivateToken();
  // No error means that the token was renewed.
  _gate.GetPrivateAccessToken(true, [onDone](const OAuthError* error) { onDone(!error); });
}

// 0 stands for no known user; the login name is empty then.
int32_t ApplicationSurroundings::UserId() const { return _gate.UserDetails() ? _gate.UserDetails()->UserId : 0; }

std::string ApplicationSurroundings::LoginName() const {
  return _gate.UserDetails() ? _gate.UserDetails()->LoginName.value_or("") : "";
}

bool ApplicationSurroundings::IsNetworkReachable() const { return WebChecker::IsNetworkReachable(); }

}  // namespace Tessivar
