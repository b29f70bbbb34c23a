/*
 * Puts an OAuthGate behind the interface that the server code asks for the account. Tokens and
 * user details are read from the gate at each call and not kept here, so the answers follow its
 * changes.
 */
#pragma once

#include "server/IServerSurroundings.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

// The account that the application's token gate knows.
class ApplicationSurroundings : public IServerSurroundings, public Engine::Entity {
 public:
  explicit ApplicationSurroundings(OAuthGate& gate);

  bool HasPrivateScopeToken() const override { return _gate.HasPrivateToken(); }
  void RenewPrivateScopeToken(std::function<void(bool isRenewed)> onDone) override;
  std::string AccessToken() const override { return _gate.AccessToken(); }
  int32_t UserId() const override;
  std::string LoginName() const override;
  bool IsNetworkReachable() const override;

 private:
  // Not owned: the gate must live longer than this object.
  OAuthGate& _gate;
};

}  // namespace Tessivar
