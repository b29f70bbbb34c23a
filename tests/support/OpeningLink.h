#pragma once

#include "server/OstrelayManager.h"

// Whether a device waits for the game server to take it in. That takes real time: a device whose clock runs fast would
// give up.
inline bool IsLinkOpening(const Tessivar::OstrelayManager* manager) {
  using namespace Tessivar;
  if (!manager || !manager->ServerConnection()) return false;
  return manager->ServerConnection()->State() == ServerConnection::ConnectionState::Connecting ||
         manager->AuthenticationWorkflow()->State() == AuthenticationWorkflow::AuthenticationState::Authenticating;
}
