#include "webservices/WebServices.h"

#include "foundation/CoreApplication.h"
#include "webservices/NetworkParameters.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

void RegisterWebServices() {
  Engine::DataAsset::Register<NetworkParameters>("NetworkParameters");
  auto& factories = CoreApplication::Factories();
  factories.networkParameters = [](Engine::DataAsset& asset) { return dynamic_cast<NetworkParameters*>(&asset); };
  factories.oauthGate = [](NetworkParameters& parameters) { return std::make_shared<OAuthGate>(parameters); };
}

}  // namespace Tessivar
