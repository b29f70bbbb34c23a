/*
 * Adds four component types to the engine's registry, then hands the application factories for two
 * of them, the scene transition manager and the avatar manager.
 */
#include "foundation/screen/FoundationScreen.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/ActivityIndicatorButton.h"
#include "foundation/screen/AvatarManager.h"
#include "foundation/screen/LocalizedText.h"
#include "foundation/screen/SceneTransitionManager.h"

namespace Tessivar {

void RegisterFoundationScreen() {
  Engine::ComponentRegistry::Add<SceneTransitionManager>();
  Engine::ComponentRegistry::Add<LocalizedText>();
  Engine::ComponentRegistry::Add<AvatarManager>();
  Engine::ComponentRegistry::Add<ActivityIndicatorButton>();

  // Taken by reference: filling a copy would leave the application without these factories.
  auto& factories = CoreApplication::Factories();
  factories.sceneTransitionManager = ComponentFactory<SceneTransitionManager>::Make();
  factories.avatarManager = ComponentFactory<AvatarManager>::Make();
}

}  // namespace Tessivar
