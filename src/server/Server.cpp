#include "server/Server.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "server/ApplicationSurroundings.h"
#include "server/ChatInterpreters.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

void RegisterServer() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<OstrelayManager>();
  ComponentRegistry::Add<CodeInterpreter>();
  ComponentRegistry::Add<DateInterpreter>();
  ComponentRegistry::Add<PseudoInterpreter>();
  ComponentRegistry::Add<SmileyInterpreter>();
  ComponentRegistry::Add<StyleInterpreter>();
  ComponentRegistry::Add<WhisperInterpreter>();
  Engine::DataAsset::Register<PremadeSentenceData>();
  Engine::DataAsset::Register<SmileyInput>();
  auto& factories = CoreApplication::Factories();
  factories.ostrelayManager = ComponentFactory<OstrelayManager>::Make();
  factories.initializeOstrelay = [](OstrelayManager& manager, NetworkParameters& parameters) {
    manager.Initialize(parameters,
                       std::make_shared<ApplicationSurroundings>(*CoreApplication::Instance()->OAuthGate()));
  };
}

}  // namespace Tessivar
