#include <gtest/gtest.h>

#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/TessivarAchievementManagerDelegate.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

constexpr auto kStored = "AchievementManager.UnlockedAchievements";

// The game's achievements on a device that remembers these.
struct Achievements {
  LogCapture log;
  NotificationCenter notifCenter;
  std::unique_ptr<AchievementManager> manager;

  explicit Achievements(const std::string& stored) {
    KeyValueStore::SetInstance(std::make_shared<NonPersistentKeyValueStore>());
    KeyValueStore::SetString(kStored, stored);
    Restart();
  }
  ~Achievements() { KeyValueStore::ResetInstance(); }

  void Restart() {
    manager = std::make_unique<AchievementManager>(std::make_unique<TessivarAchievementManagerDelegate>(notifCenter),
                                                   notifCenter);
  }
  AchievementSystem& Get(int32_t identifier) { return *manager->AchievementSystemForIdentifier(identifier); }
  std::string Unlocked() {
    std::string unlocked;
    for (auto& achievement : manager->GetAllAchievementSystems()) {
      if (achievement->IsUnlocked()) unlocked += std::to_string(achievement->Id()) + " ";
    }
    return unlocked;
  }
};

TEST(Achievements, AreRememberedOnTheDevice) {
  Achievements achievements("725,718");
  EXPECT_EQ(achievements.manager->GetAllAchievementSystems().size(), 33u);
  EXPECT_EQ(achievements.Unlocked(), "718 725 ");
  EXPECT_EQ(achievements.Get(718).Progress(), 1);
  EXPECT_EQ(achievements.manager->AchievementSystemForIdentifier(1), nullptr);

  achievements.notifCenter.PostNotification("CreditsDidFinishToScroll");
  EXPECT_EQ(KeyValueStore::GetString(kStored, ""), "718,725,735");
  achievements.Restart();
  EXPECT_EQ(achievements.Unlocked(), "718 725 735 ");
  EXPECT_FALSE(achievements.notifCenter.HasObserver(&achievements.Get(735), "CreditsDidFinishToScroll"));
}

// Whatever can be read counts, and what only another version knows is kept.
TEST(Achievements, ADamagedListStopsNothing) {
  Achievements achievements("718,,x7,99999999999999,4711, ,72");
  EXPECT_EQ(achievements.Unlocked(), "72 718 ");
  achievements.Get(719).MarkAsUnlocked(false, true);
  EXPECT_EQ(KeyValueStore::GetString(kStored, ""), "72,718,719,4711");
}

}  // namespace
