#pragma once

#include <set>

#include "progression/achievements/AchievementManagerDelegate.h"

namespace Tessivar {

// Holds the game's achievements for the whole run, and remembers on the device which ones are unlocked.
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
  void SaveUnlockedAchievements() const;

  std::unique_ptr<AchievementManagerDelegate> _managerDelegate;
  Tessivar::NotificationCenter& _notifCenter;
  std::vector<std::unique_ptr<AchievementSystem>> _achievementSystems;
  // Also those that this version doesn't know.
  std::set<int32_t> _unlockedAchievementList;
};

}  // namespace Tessivar
