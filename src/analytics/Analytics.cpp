/*
 * Registers the analytics components with the engine and gives the application a factory through
 * which it can make the analytics manager.
 */
#include "analytics/Analytics.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/TsvrReporter.h"
#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void RegisterAnalytics() {
  Engine::ComponentRegistry::Add<AnalyticsManager>();
  Engine::ComponentRegistry::Add<TsvrReporter>();
  CoreApplication::Factories().analyticsManager = ComponentFactory<AnalyticsManager>::Make();
}

}  // namespace Tessivar
