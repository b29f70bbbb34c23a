/*
 * Adds three component types to the engine's registry and registers two data asset types, one line
 * for each, so a new type of either kind needs its own line here.
 */
#include "foundation/Foundation.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/ApplicationSettings.h"
#include "foundation/CoreApplication.h"
#include "foundation/DelayedInputFieldEvent.h"
#include "foundation/EventManager.h"
#include "foundation/OutsideServices.h"

namespace Tessivar {

void RegisterFoundation() {
  Engine::ComponentRegistry::Add<CoreApplication>();
  Engine::ComponentRegistry::Add<EventManager>();
  Engine::ComponentRegistry::Add<DelayedInputFieldEvent>();
  Engine::DataAsset::Register<ApplicationSettings>();
  Engine::DataAsset::Register<OutsideServices>();
}

}  // namespace Tessivar
