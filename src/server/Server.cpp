#include "server/Server.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "server/ApplicationSurroundings.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

void RegisterServer() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<OstrelayManager>();
  auto& factories = CoreApplication::Factories();
  factories.ostrelayManager = ComponentFactory<OstrelayManager>::Make();
  factories.initializeOstrelay = [](OstrelayManager& manager, NetworkParameters& parameters) {
    manager.Initialize(parameters,
                       std::make_shared<ApplicationSurroundings>(*CoreApplication::Instance()->OAuthGate()));
  };
}

}  // namespace Tessivar
