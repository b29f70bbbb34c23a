/*
 * Keeps a text in step with the number of players in the game server's lobby while it is enabled,
 * and does nothing without a lobby workflow.
 */
#include "hub/ChatPlayerInLobby.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

void ChatPlayerInLobby::Describe(Engine::Fields& fields) {
  fields("single", _localizationKeySingle);
  fields("plural", _localizationKeyPlural);
  fields("text", _text);
}

void ChatPlayerInLobby::OnEnabled() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  auto* lobby = manager ? manager->LobbyWorkflow() : nullptr;
  if (!lobby) return;
  WhileEnabled(lobby->LobbyPlayersUpdated.Subscribe(this, [this](auto& players) { UpdateText(players.size()); }));
  // Shows the present count without waiting for the next update.
  if (lobby->State() == LobbyWorkflow::LobbyState::InLobby) UpdateText(lobby->LobbyPlayers().size());
}

void ChatPlayerInLobby::UpdateText(int32_t playerCount) {
  // 0 and 1 take the singular key, 2 and more the plural one.
  _text->Show(playerCount > 1 ? _localizationKeyPlural : _localizationKeySingle, playerCount);
}

}  // namespace Tessivar
