#include "progression/Progression.h"

#include "foundation/CoreApplication.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/TessivarAchievementManagerDelegate.h"
#include "screens/application/ScreenServices.h"

namespace Tessivar {

void RegisterProgression() {
  ScreenServices::Current().achievementManager = [] {
    auto& notifCenter = CoreApplication::Instance()->NotificationCenter();
    return std::make_shared<AchievementManager>(std::make_unique<TessivarAchievementManagerDelegate>(notifCenter),
                                                notifCenter);
  };
}

}  // namespace Tessivar
