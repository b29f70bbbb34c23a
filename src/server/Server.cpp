#include "server/Server.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "server/ApplicationSurroundings.h"
#include "server/ChatInterpreters.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

void RegisterServer() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<OstrelayManager>("OstrelayManager");
  ComponentRegistry::Add<CodeInterpreter>("CodeInterpreter");
  ComponentRegistry::Add<DateInterpreter>("DateInterpreter");
  ComponentRegistry::Add<PseudoInterpreter>("PseudoInterpreter");
  ComponentRegistry::Add<SmileyInterpreter>("SmileyInterpreter");
  ComponentRegistry::Add<StyleInterpreter>("StyleInterpreter");
  ComponentRegistry::Add<WhisperInterpreter>("WhisperInterpreter");
  Engine::DataAsset::Register<PremadeSentenceData>("PremadeSentenceData");
  Engine::DataAsset::Register<SmileyInput>("SmileyInput");
  auto& factories = CoreApplication::Factories();
  factories.ostrelayManager = ComponentFactory<OstrelayManager>::Make();
  factories.initializeOstrelay = [](OstrelayManager& manager, NetworkParameters& parameters) {
    manager.Initialize(parameters,
                       std::make_shared<ApplicationSurroundings>(*CoreApplication::Instance()->OAuthGate()));
  };
}

}  // namespace Tessivar
