/*
 * Builds an achievement manager over a key-value store made for the test, so that a test can say
 * what the device remembered and read what is unlocked. The store must be in place and filled
 * before the manager is built, because the manager takes its list from there. Restart keeps the
 * store and replaces the manager, like opening the application again.
 */
#pragma once

#include "foundation/KeyValueStore.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/TessivarAchievementManagerDelegate.h"
#include "tests/support/LogCapture.h"

// The game's achievements on a device that remembers some.
struct Achievements {
  static constexpr auto kStored = "AchievementManager.UnlockedAchievements";

  LogCapture log;
  Tessivar::NotificationCenter& notifCenter;
  std::unique_ptr<Tessivar::AchievementManager> manager;

  explicit Achievements(Tessivar::NotificationCenter& center, const std::string& stored = "") : notifCenter(center) {
    Tessivar::KeyValueStore::SetInstance(std::make_shared<Tessivar::NonPersistentKeyValueStore>());
    Tessivar::KeyValueStore::SetString(kStored, stored);
    Restart();
  }
  ~Achievements() { Tessivar::KeyValueStore::ResetInstance(); }

  void Restart() {
    manager = std::make_unique<Tessivar::AchievementManager>(
        std::make_unique<Tessivar::TessivarAchievementManagerDelegate>(notifCenter), notifCenter);
  }
  // The identifier must be a known one, as the manager answers null for others. The reference
  // doesn't survive a Restart.
  Tessivar::AchievementSystem& Get(int32_t identifier) { return *manager->AchievementSystemForIdentifier(identifier); }
  std::string Unlocked() const {
    std::string unlocked;
    for (auto& achievement : manager->GetAllAchievementSystems()) {
      if (achievement->IsUnlocked()) unlocked += std::to_string(achievement->Id()) + " ";
    }
    return unlocked;
  }
};
