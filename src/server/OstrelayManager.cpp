#include "server/OstrelayManager.h"

#include <algorithm>

namespace Tessivar {

void OstrelayManager::Initialize(const NetworkParameters& networkParameters,
                                 std::shared_ptr<IServerSurroundings> surroundings) {
  _surroundings = std::move(surroundings);
  _serverConnection = std::make_unique<Tessivar::ServerConnection>(networkParameters, *_surroundings);
  _authenticationWorkflow = std::make_unique<Tessivar::AuthenticationWorkflow>(*_serverConnection, *_surroundings);
  _heartbeatWorkflow = std::make_unique<Tessivar::HeartbeatWorkflow>(*_serverConnection, *_authenticationWorkflow);
  _lobbyWorkflow = std::make_unique<Tessivar::LobbyWorkflow>(*_serverConnection, *_authenticationWorkflow);
  _generalWorkflow = std::make_unique<Tessivar::GeneralWorkflow>();
  _generalWorkflow->Init(*this);
  _gameWorkflow = std::make_unique<Tessivar::GameWorkflow>();
  _gameWorkflow->Init(*this);
  _lobbyPresenceManager = std::make_unique<Tessivar::LobbyPresenceManager>();
  _lobbyPresenceManager->Init(*this);
}

// What stands on others goes first; the connection says goodbye to the server at the end.
void OstrelayManager::Dispose() {
  _lobbyPresenceManager = nullptr;
  _gameWorkflow = nullptr;
  _generalWorkflow = nullptr;
  _lobbyWorkflow = nullptr;
  _heartbeatWorkflow = nullptr;
  _authenticationWorkflow = nullptr;
  _serverConnection = nullptr;
}

void OstrelayManager::UnregisterModule(IOstrelayModule& module) {
  auto found = std::find(_moduleList.begin(), _moduleList.end(), &module);
  if (found != _moduleList.end()) _moduleList.erase(found);
}

void OstrelayManager::OnUpdate() {
  if (!_serverConnection) return;
  _serverConnection->Update();
  _heartbeatWorkflow->Update();
  _lobbyPresenceManager->Update();
}

void OstrelayManager::OnPaused(bool paused) {
  if (_serverConnection) _serverConnection->HandlePause(paused);
}

}  // namespace Tessivar
