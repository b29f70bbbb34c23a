#include "analytics/Analytics.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/TsvrReporter.h"
#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"

namespace QuenlorNet::Analytics {

void RegisterAnalytics() {
  using Foundation::ComponentFactory;
  Engine::ComponentRegistry::Add<AnalyticsManager>("AnalyticsManager");
  Engine::ComponentRegistry::Add<Tessivar::TsvrReporter>("TsvrReporter");
  Foundation::CoreApplication::Factories().analyticsManager = ComponentFactory<AnalyticsManager>::Make();
}

}  // namespace QuenlorNet::Analytics
