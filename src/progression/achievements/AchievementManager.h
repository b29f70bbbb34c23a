#pragma once

#include <set>

#include "engine/core/Event.h"
#include "progression/achievements/AchievementManagerDelegate.h"
#include "webservices/AwardEndpoints.h"

namespace Tessivar {

// Holds the game's achievements for the whole run, remembers on the device which ones are unlocked, and keeps them in
// step with the awards of the player's account: what one of them has, the other gets with the next sign-in or start.
class AchievementManager : public Engine::Entity {
 public:
  AchievementManager(std::unique_ptr<AchievementManagerDelegate> managerDelegate, NotificationCenter& notifCenter);

  Tessivar::NotificationCenter& NotificationCenter() const { return _notifCenter; }
  // In the order of their registration.
  const std::vector<std::unique_ptr<AchievementSystem>>& GetAllAchievementSystems() const {
    return _achievementSystems;
  }
  // None if there is no such achievement.
  AchievementSystem* AchievementSystemForIdentifier(int32_t identifier) const;
  void ResetUnlockedAchievements();

 private:
  void Init();
  void OnAchievementUnlocked(const Notification& notification);
  void AddToUnlocked(const AchievementSystem& achievement);

  void FollowCommunityHub();
  void SyncAchievement();
  void UpdateLocalAchievementWithOnlineData(std::shared_ptr<const PaginatedResult<AwardData>> awards);
  void SendLocalAchievementNoSyncToServer(const std::vector<AchievementSystem*>& achievements);
  void OnAwardsSent(const std::vector<AwardData>& awards, const WebError* error);

  std::unique_ptr<AchievementManagerDelegate> _managerDelegate;
  Tessivar::NotificationCenter& _notifCenter;
  std::vector<std::unique_ptr<AchievementSystem>> _achievementSystems;
  // Also those that this version doesn't know.
  std::set<int32_t> _unlockedAchievementList;
  std::set<int32_t> _achievementsOnTheirWay;
};

}  // namespace Tessivar
