/*
 * Takes SceneTransitionManager through fades, preloads, reloads and failures with scenes written
 * to a temporary folder. Witness components and the manager's events append to one story, which
 * shows the order of things. The screen's cover is read from the drawn frame, and Blocker counts
 * whether interaction is shut off and released again. Finish steps a transition to its end and
 * checks that the blocking is over.
 */
#include <gtest/gtest.h>

#include <future>

#include "engine/core/Jobs.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/DataFile.h"
#include "foundation/Foundation.h"
#include "foundation/InteractionBlocker.h"
#include "foundation/KeyValueStore.h"
#include "foundation/screen/FoundationScreen.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;
using Type = SceneTransitionManager::TransitionType;

namespace {

// Global because the Witness components are made from the scene file and have no way to the
// fixture.
std::string story;

class Blocker : public Engine::Component, public InteractionBlocker {
 public:
  // Begins less ends: 1 during a transition, and 0 once every begin has had its end.
  int count = 0;
  void BeginIgnoringInteractionEvents(const std::string&) override { ++count; }
  void EndIgnoringInteractionEvents(const std::string&) override { --count; }
};

// Says what happens to its scene.
class Witness : public Engine::Component {
 protected:
  void OnEnabled() override { Tell("enabled"); }
  void OnStarted() override { Tell("started"); }
  void OnDisabled() override { Tell("disabled"); }

 private:
  void Tell(const char* what) { story += Owner().Name() + " " + what + ". "; }
};

struct SceneTransitionTest : testing::Test, Engine::Entity {
  LogCapture log;
  std::filesystem::path assets = Engine::AssetFolder();
  AppDriver driver{{.step = 0.1f}};
  TestFolder folder;
  SceneTransitionManager* manager = nullptr;
  Blocker* blocker = nullptr;

  SceneTransitionTest() {
    RegisterFoundation();
    RegisterFoundationScreen();
    Engine::ComponentRegistry::Add<Blocker>();
    Engine::ComponentRegistry::Add<Witness>();
    Engine::SetAssetFolder(folder.path);
    Engine::DataFile::ForgetAll();
    // Root has to outlive its scene, since the tests go on using the manager and the blocker after
    // "Old" was unloaded.
    Write("Old", "<object name=\"Root\"><CoreApplication/><SceneTransitionManager/><Blocker/></object>");
    Write("New", "");
    driver.Load("Old");
    manager = driver.World().Find<SceneTransitionManager>();
    blocker = driver.World().Find<Blocker>();
    manager->SceneWillLoad.Subscribe(this, [](const std::string& name) { story += name + " will load. "; });
    manager->SceneDidLoad.Subscribe(this, [](auto& scene) { story += scene.Name() + " did load. "; });
    manager->SceneWillUnload.Subscribe(this, [](auto& scene) { story += scene.Name() + " will unload. "; });
    manager->SceneDidUnload.Subscribe(this, [](auto& scene) { story += scene.Name() + " did unload. "; });
    // Forgets what the first load told, so that a story begins with the transition under test.
    story.clear();
  }
  ~SceneTransitionTest() override {
    KeyValueStore::ResetInstance();
    Engine::SetAssetFolder(assets);
    Engine::DataFile::ForgetAll();
  }

  void Write(const std::string& scene, const std::string& more) {
    folder.Write("scenes/" + scene + ".xml",
                 "<scene>" + more + "<object name=\"" + scene + "\"><Witness/></object></scene>");
  }
  // How strongly the scene is covered, from 0 to 1.
  float Cover() {
    // The cover is drawn last, and the top byte of its colour is the opacity: 0x99 is 153, and 153
    // / 255 gives 0.6. Without vertices nothing is covered.
    auto vertices = Engine::SceneDrawing::Current().Frame().Vertices();
    return vertices.empty() ? 0 : (vertices.back().color >> 24) / 255.0f;
  }
  // Steps until the transition is over and gives the covers that were seen.
  std::vector<float> Finish() {
    std::vector<float> covers;
    // The limit of 100 steps turns a transition that never ends into a failed check.
    for (int i = 0; i < 100 && manager->IsTransitioning(); ++i) {
      driver.Step();
      covers.push_back(Cover());
    }
    EXPECT_FALSE(manager->IsTransitioning());
    EXPECT_EQ(blocker->count, 0);
    return covers;
  }
  size_t SceneCount() { return driver.World().Scenes().size(); }
};

TEST_F(SceneTransitionTest, CoversTheOldSceneThenShowsTheNewOne) {
  manager->DisplayScene("New", Type::FadeOutIn, 1, false);
  EXPECT_EQ(blocker->count, 1);
  // Refused with a log entry while the first transition runs on undisturbed to "New".
  manager->DisplayScene("Old", Type::None, 0, false);
  EXPECT_TRUE(log.Has("Displaying a scene during a transition is not supported"));
  driver.Step(3);
  // Half of the duration goes to covering: three steps of 0.1 out of 0.5 make 0.6.
  EXPECT_NEAR(Cover(), 0.6f, 0.01f);
  EXPECT_TRUE(manager->IsCurrentScene("Old"));
  auto covers = Finish();
  // The new scene is enabled before the old one goes, but started only after it is gone.
  EXPECT_EQ(story,
            "New will load. New enabled. New did load. Old will unload. Old disabled. Old did unload. New started. ");
  // After the 0.6 above come 0.8 on the way up and 0.8, 0.6, 0.4 and 0.2 on the way down, which
  // makes 5.
  EXPECT_EQ(std::count_if(covers.begin(), covers.end(), [](float cover) { return cover > 0 && cover < 1; }), 5);
  EXPECT_EQ(SceneCount(), 1u);
}

TEST_F(SceneTransitionTest, JumpsWithoutADuration) {
  manager->DisplayScene("New", Type::FadeOutIn, 0, false);
  // No time passes at all now, so a transition without a duration must end without it. A cover
  // that was computed as 0 / 0 would fail both comparisons below.
  driver.SetStep(0);
  auto covers = Finish();
  for (float cover : covers) EXPECT_TRUE(cover == 0 || cover == 1) << cover;
  EXPECT_TRUE(manager->IsCurrentScene("New"));
}

TEST_F(SceneTransitionTest, WhatWasPreloadedIsAsNewAsAReload) {
  manager->PreLoadScene("New");
  driver.Step(20);
  manager->DisplayScene("New", Type::FadeOutIn, 0.2f, true);
  Finish();
  EXPECT_TRUE(manager->IsCurrentScene("New"));
  // The preloaded copy must not be left over beside the reloaded scene.
  EXPECT_EQ(SceneCount(), 1u);
}

TEST_F(SceneTransitionTest, ShowsAPreloadedSceneAtOnce) {
  manager->PreLoadScene("New");
  driver.Step(20);
  EXPECT_TRUE(manager->IsCurrentScene("Old"));
  manager->DisplayScene("New", Type::None, 1, false);
  // Logged within the call, before any step, because the scene was loaded in advance.
  EXPECT_TRUE(log.Has("Finish loading scene: New"));
  EXPECT_EQ(blocker->count, 1);
  // Type None never covers the screen, even with a duration of 1.
  for (float cover : Finish()) EXPECT_EQ(cover, 0);
  EXPECT_TRUE(manager->IsCurrentScene("New"));
  EXPECT_EQ(SceneCount(), 1u);
}

TEST_F(SceneTransitionTest, ReloadsTheActiveScene) {
  auto* old = &driver.World().ActiveScene();
  // Both scenes are called "Old", so the name can't tell them apart. This reference turns empty
  // when the first one is destroyed.
  Engine::Ref<Engine::Scene> before = old;
  std::promise<void> mayRead;
  auto isFree = mayRead.get_future().share();
  for (int i = 0; i < 1000; ++i) Engine::Jobs::Run([isFree] { isFree.wait(); });  // a slow device: the pool is busy
  manager->DisplayScene("Old", Type::FadeOutIn, 0.2f, true);
  driver.Step(10);
  // Ten steps are 1 second, far more than the fade needs. The cover stays closed and the old scene
  // stays alive for as long as the new one can't be read.
  EXPECT_EQ(Cover(), 1);
  EXPECT_TRUE(before);
  // Lets all the waiting jobs end, so the pool gets round to reading the scene.
  mayRead.set_value();
  while (before) driver.Step();
  Finish();
  EXPECT_TRUE(manager->IsCurrentScene("Old"));
  EXPECT_EQ(SceneCount(), 1u);
}

TEST_F(SceneTransitionTest, UncoversTheOldSceneWhenTheNewOneCannotBeLoaded) {
  // With and without a fade, a failed load must end the transition, release the interaction and
  // leave the old scene current.
  for (auto type : {Type::FadeOutIn, Type::None}) {
    manager->DisplayScene("Missing", type, 0.2f, false);
    Finish();
    EXPECT_TRUE(manager->IsCurrentScene("Old"));
  }
  EXPECT_EQ(log.Count("[Error][SceneTransitionManager] Scene not found during loading"), 2);
  // The failures must not leave the manager stuck: the next transition works as usual.
  manager->DisplayScene("New", Type::FadeOut, 0.2f, false);
  Finish();
  EXPECT_TRUE(manager->IsCurrentScene("New"));
}

TEST_F(SceneTransitionTest, ActivatesASceneThatIsThereAlreadyUnderFullCover) {
  driver.Load("New");
  manager->DisplayScene("New", Type::FadeIn, 0.2f, false);
  driver.Step();
  // FadeIn doesn't cover gradually: the very first step is already at 1, and it only gets lighter
  // from there.
  EXPECT_EQ(Cover(), 1);
  Finish();
  EXPECT_TRUE(manager->IsCurrentScene("New"));
  EXPECT_EQ(SceneCount(), 1u);
}

}  // namespace
