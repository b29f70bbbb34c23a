#include "foundation/screen/FoundationScreen.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/ActivityIndicatorButton.h"
#include "foundation/screen/AvatarManager.h"
#include "foundation/screen/LocalizedText.h"
#include "foundation/screen/SceneTransitionManager.h"

namespace QuenlorNet::Foundation {

void RegisterFoundationScreen() {
  Engine::ComponentRegistry::Add<SceneTransitionManager>("SceneTransitionManager");
  Engine::ComponentRegistry::Add<LocalizedText>("LocalizedText");
  Engine::ComponentRegistry::Add<Utils::AvatarManager>("AvatarManager");
  Engine::ComponentRegistry::Add<Utils::ActivityIndicatorButton>("ActivityIndicatorButton");

  auto& factories = CoreApplication::Factories();
  factories.sceneTransitionManager = ComponentFactory<SceneTransitionManager>::Make();
  factories.avatarManager = ComponentFactory<Utils::AvatarManager>::Make();
}

}  // namespace QuenlorNet::Foundation
