#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "server/GameWorkflow.h"
#include "server/HeartbeatWorkflow.h"
#include "server/LobbyPresenceManager.h"

namespace Tessivar {

// The game server's client: a connection and what goes on over it. It lives beside the application, which gives it its
// parameters once. Until then, and after the end, there is none of its parts.
class OstrelayManager : public Engine::Component {
 public:
  // The order of building is the order in which the parts hear of things.
  void Initialize(const NetworkParameters& networkParameters, std::shared_ptr<IServerSurroundings> surroundings);

  Tessivar::ServerConnection* ServerConnection() const { return _serverConnection.get(); }
  Tessivar::AuthenticationWorkflow* AuthenticationWorkflow() const { return _authenticationWorkflow.get(); }
  Tessivar::HeartbeatWorkflow* HeartbeatWorkflow() const { return _heartbeatWorkflow.get(); }
  Tessivar::LobbyWorkflow* LobbyWorkflow() const { return _lobbyWorkflow.get(); }
  Tessivar::GeneralWorkflow* GeneralWorkflow() const { return _generalWorkflow.get(); }
  Tessivar::GameWorkflow* GameWorkflow() const { return _gameWorkflow.get(); }
  Tessivar::LobbyPresenceManager* LobbyPresenceManager() const { return _lobbyPresenceManager.get(); }
  const IServerSurroundings& Surroundings() const { return *_surroundings; }

  void RegisterModule(IOstrelayModule& module) { _moduleList.push_back(&module); }
  void UnregisterModule(IOstrelayModule& module);

 protected:
  void OnUpdate() override;
  void OnPaused(bool paused) override;
  void OnQuitting() override { Dispose(); }
  void OnDestroyed() override { Dispose(); }

 private:
  void Dispose();

  std::shared_ptr<IServerSurroundings> _surroundings;
  std::unique_ptr<Tessivar::ServerConnection> _serverConnection;
  std::unique_ptr<Tessivar::AuthenticationWorkflow> _authenticationWorkflow;
  std::unique_ptr<Tessivar::HeartbeatWorkflow> _heartbeatWorkflow;
  std::unique_ptr<Tessivar::LobbyWorkflow> _lobbyWorkflow;
  std::unique_ptr<Tessivar::GeneralWorkflow> _generalWorkflow;
  std::unique_ptr<Tessivar::GameWorkflow> _gameWorkflow;
  std::unique_ptr<Tessivar::LobbyPresenceManager> _lobbyPresenceManager;
  std::vector<IOstrelayModule*> _moduleList;
};

}  // namespace Tessivar
