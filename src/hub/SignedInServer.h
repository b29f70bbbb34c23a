#pragma once

#include "foundation/CoreApplication.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

// The game server's client, for those who can only use it while the user is signed in there: none at all other times,
// from the very moment when the link is lost.
class SignedInServer {
 public:
  static OstrelayManager* Get() {
    auto* manager = CoreApplication::HasInstance() ? CoreApplication::Instance()->OstrelayManager() : nullptr;
    auto* workflow = manager ? manager->AuthenticationWorkflow() : nullptr;
    bool isSignedIn = workflow && workflow->State() == AuthenticationWorkflow::AuthenticationState::Authenticated;
    auto* connection = isSignedIn ? manager->ServerConnection() : nullptr;
    bool isOpen = connection && connection->State() == ServerConnection::ConnectionState::Connected;
    return isOpen && !connection->IsClosing() ? manager : nullptr;
  }
  // Whom it has signed in.
  static const com::velmarch::Player* Player() {
    auto* manager = Get();
    return manager ? &*manager->AuthenticationWorkflow()->AuthenticatedPlayer() : nullptr;
  }
  static int32_t PlayerId() {
    auto* player = Player();
    return player ? player->w_w_w_id() : 0;
  }
  static LobbyWorkflow* Lobby() {
    auto* manager = Get();
    auto* lobby = manager ? manager->LobbyWorkflow() : nullptr;
    return lobby && lobby->State() == LobbyWorkflow::LobbyState::InLobby ? lobby : nullptr;
  }
};

}  // namespace Tessivar
