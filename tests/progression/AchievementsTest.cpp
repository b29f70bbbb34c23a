/*
 * Checks how the list of unlocked achievements is read from the device and written back. A test
 * fills the store with text, lets a notification or a direct unlock change it, and compares the
 * stored text with what the manager reports.
 */
#include <gtest/gtest.h>

#include "tests/progression/Achievements.h"

using namespace Tessivar;

namespace {

TEST(AchievementManager, AreRememberedOnTheDevice) {
  NotificationCenter notifCenter;
  Achievements achievements(notifCenter, "725,718");
  EXPECT_EQ(achievements.manager->GetAllAchievementSystems().size(), 33u);
  EXPECT_EQ(achievements.Unlocked(), "718 725 ");
  EXPECT_EQ(achievements.Get(718).Progress(), 1);
  EXPECT_EQ(achievements.manager->AchievementSystemForIdentifier(1), nullptr);

  notifCenter.PostNotification("CreditsDidFinishToScroll");
  EXPECT_EQ(KeyValueStore::GetString(Achievements::kStored, ""), "718,725,735");
  achievements.Restart();
  EXPECT_EQ(achievements.Unlocked(), "718 725 735 ");
  // What was unlocked before the restart has nothing left to wait for.
  EXPECT_FALSE(notifCenter.HasObserver(&achievements.Get(735), "CreditsDidFinishToScroll"));
}

// Whatever can be read counts, and what only another version knows is kept.
TEST(AchievementManager, ADamagedListStopsNothing) {
  NotificationCenter notifCenter;
  Achievements achievements(notifCenter, "718,,x7,99999999999999,4711, ,72");
  // 72 and 718 are known. 4711 can be read but isn't known, so it is missing here and yet returns
  // in the text written below.
  EXPECT_EQ(achievements.Unlocked(), "72 718 ");
  achievements.Get(719).MarkAsUnlocked(false, true);
  EXPECT_EQ(KeyValueStore::GetString(Achievements::kStored, ""), "72,718,719,4711");
}

}  // namespace
