/*
 * Registers the component types and the data asset type of achievements and leaderboards, then
 * provides the two services that the application uses for them. Leaderboards are built at once and
 * shared from then on. The achievement manager is only given as a function that builds one when
 * called.
 */
#include "progression/Progression.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "progression/achievements/AchievementButton.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/AchievementsCanvas.h"
#include "progression/achievements/TessivarAchievementManagerDelegate.h"
#include "progression/achievements/UnlockedAchievementBanners.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "progression/leaderboards/Leaderboards.h"
#include "screens/application/ScreenServices.h"

namespace Tessivar {

void RegisterProgression() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<AchievementButton>();
  ComponentRegistry::Add<AchievementsCanvas>();
  ComponentRegistry::Add<LeaderboardActionCell>();
  ComponentRegistry::Add<LeaderboardButton>();
  ComponentRegistry::Add<LeaderboardCanvas>();
  ComponentRegistry::Add<LeaderboardRegularCell>();
  ComponentRegistry::Add<UnlockedAchievementBanner>();
  ComponentRegistry::Add<UnlockedAchievementBanners>();
  Engine::DataAsset::Register<AchievementsUIData>();
  ScreenServices::Current().leaderboards = std::make_shared<Leaderboards>();
  // A function, so that the application and its notification centre are looked up when the manager
  // is built, not during registration. Delegate and manager get the same centre.
  ScreenServices::Current().achievementManager = [] {
    auto& notifCenter = CoreApplication::Instance()->NotificationCenter();
    return std::make_shared<AchievementManager>(std::make_unique<TessivarAchievementManagerDelegate>(notifCenter),
                                                notifCenter);
  };
}

}  // namespace Tessivar
