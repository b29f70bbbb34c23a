#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "server/HeartbeatWorkflow.h"

namespace Tessivar {

class OstrelayManager;

// A part of the client that takes what it needs from the manager, and subscribes there.
class IOstrelayModule {
 public:
  virtual ~IOstrelayModule() = default;
  virtual void Init(OstrelayManager& manager) = 0;
};

// The game server's client: a connection and what goes on over it. It lives beside the application, which gives it its
// parameters once. Until then, and after the end, there is none of its parts.
class OstrelayManager : public Engine::Component {
 public:
  // The order of building is the order in which the parts hear of things.
  void Initialize(const NetworkParameters& networkParameters, std::shared_ptr<IServerSurroundings> surroundings);

  Tessivar::ServerConnection* ServerConnection() const { return _serverConnection.get(); }
  Tessivar::AuthenticationWorkflow* AuthenticationWorkflow() const { return _authenticationWorkflow.get(); }
  Tessivar::HeartbeatWorkflow* HeartbeatWorkflow() const { return _heartbeatWorkflow.get(); }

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
  std::vector<IOstrelayModule*> _moduleList;
};

}  // namespace Tessivar
