/*
 * Unlocks achievements straight in the achievement system and checks what the player gets to see
 * of them. Each test starts the application on its main screen and lets 20 frames pass before it
 * taps anything. One path goes through the gallery of portholes with its notes, the other through
 * the banners, which show one unlocked achievement after another.
 */
#include <gtest/gtest.h>

#include "app/Compose.h"
#include "engine/scene/DataAsset.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "progression/achievements/AchievementManager.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

struct AchievementScreensTest : testing::Test {
  LogCapture log;
  AppDriver driver{{.scene = "MainScreen", .step = 0.05f, .compose = Compose}};

  static void SetUpTestSuite() { Engine::DataAsset::ForgetAll(); }  // where the servers of other tests were
  AchievementScreensTest() { driver.Step(20); }

  static void Unlock(int32_t id) {
    TessivarApplicationDelegate::Instance()->AchievementManager()->AchievementSystemForIdentifier(id)->MarkAsUnlocked(
        false, true);
  }
  // Steps until it is told of this one, and of no other meanwhile.
  bool IsNext(const std::string& name) {
    // The banner has 1 to appear and 5 to go. Waiting until the name is gone matters: the next
    // call would otherwise read the same banner again. A wrong name ends the chain at once.
    return driver.WaitUntil([&] { return driver.IsThere("AchievementBanner"); }, 1) &&
           AppDriver::TextOf(driver.Get("AchievementBanner/label")) == name &&
           driver.WaitUntil([&] { return !driver.IsThere(name); }, 5);
  }
};

TEST_F(AchievementScreensTest, EachPortholeTellsWhatItIs) {
  // This one is secret until it is unlocked. Counting starts at 0, so picture#26 is the 27th and
  // last porthole.
  Unlock(735);
  driver.Tap("achievements");
  driver.Step(20);
  EXPECT_TRUE(driver.IsThere("picture#26"));  // 26 that are no secret, and one that isn't any longer
  EXPECT_FALSE(driver.IsThere("picture#27"));
  EXPECT_FALSE(driver.IsThere("note"));
  driver.Tap("picture#0");
  driver.Step(5);
  EXPECT_TRUE(driver.IsThere("Captain of the table") && driver.IsThere("Win a game."));
  driver.Tap("picture#1");
  driver.Step(5);
  EXPECT_TRUE(driver.IsThere("A whale of a win") && !driver.IsThere("Captain of the table"));
  EXPECT_FALSE(driver.IsThere("frame#1")) << "one at a time";
  // A second tap on the same porthole closes its note and takes the frame away.
  driver.Tap("picture#1");
  driver.Step(5);
  EXPECT_FALSE(driver.IsThere("note") || driver.IsThere("frame"));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(AchievementScreensTest, BackLeadsToWhereOneCameFrom) {
  driver.Tap("achievements");
  driver.Step(20);
  driver.Press("Escape");
  driver.Step(20);
  EXPECT_TRUE(driver.IsThere("Menu") && !driver.IsThere("Achievements/portholes"));
  driver.Tap("play");
  driver.Step(20);
  driver.Tap("local");
  driver.Step(20);
  driver.Tap("achievements");
  driver.Step(20);
  EXPECT_FALSE(driver.IsThere("LocalGameSetup"));
  driver.Tap("back");
  driver.Step(20);
  EXPECT_TRUE(driver.IsThere("LocalGameSetup") && !driver.IsThere("Achievements/portholes"));
  driver.Tap("back");
  driver.Step(20);
  EXPECT_TRUE(driver.IsThere("Menu"));
  EXPECT_EQ(log.Errors(), "");
}

// Whatever happens on the screen meanwhile.
TEST_F(AchievementScreensTest, BannersFollowEachOther) {
  // This notification names no achievement, so it must not bring a banner: the first one expected
  // below is that of 719.
  CoreApplication::Instance()->NotificationCenter().PostNotification(
      AchievementSystem::kAchievementUnlockedNotificationName);
  // All three are unlocked before the next frame, so their banners have to queue, and keep their
  // order through the change of scene.
  for (int id : {719, 720, 721}) Unlock(id);
  driver.Step(5);
  CoreApplication::Instance()->SceneTransitionManager()->DisplayScene(
      "GameScreen", SceneTransitionManager::TransitionType::FadeOutIn, 1, false);
  EXPECT_TRUE(IsNext("Captain of the table"));
  EXPECT_TRUE(driver.IsThere("Table"));
  EXPECT_TRUE(IsNext("A whale of a win"));
  EXPECT_TRUE(IsNext("Slow and steady"));
  driver.Step(10);
  EXPECT_FALSE(driver.IsThere("AchievementBanner"));
}

TEST_F(AchievementScreensTest, TheOldSailorsCode) {
  auto press = [this](std::initializer_list<const char*> keys) {
    for (auto* key : keys) driver.Press(key);
    driver.Step(2);
  };
  // The fourth key should be a second Down, so Left breaks the code off. The full code then starts
  // with the next Up and still lacks its A, so there is no banner yet.
  press({"Up", "Up", "Down", "Left", "Up", "Up", "Down", "Down", "Left", "Right", "Left", "Right", "B"});
  EXPECT_FALSE(driver.IsThere("AchievementBanner"));
  press({"A"});
  EXPECT_TRUE(driver.IsThere("The old sailor’s code")) << "a wrong key starts it over";
}

}  // namespace
