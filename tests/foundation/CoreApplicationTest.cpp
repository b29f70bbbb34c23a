/*
 * Runs the application component in a real world, with scenes written as XML into a test folder,
 * and checks its services, quitting, pausing, routines, view changes, display modes and frame
 * rates. Load brings a scene in, after which tests reach the application through its static
 * instance. Factories, the quitting flag, the key-value store, the asset folder, the data caches
 * and the device are shared by the whole process, so the fixture puts them back after each test.
 * Factories have to be set before Load, because the application uses them when it starts.
 */
#include "foundation/CoreApplication.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/platform/Device.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplicationDelegate.h"
#include "foundation/EventManager.h"
#include "foundation/FPSController.h"
#include "foundation/Foundation.h"
#include "foundation/KeyValueStore.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

// Stand-ins for services of higher rooms.
namespace Tessivar {
class NetworkParameters : public Engine::DataAsset {
 public:
  void Describe(Engine::Fields&) override {}
};
class OAuthGate {};
class AnalyticsManager : public Engine::Component {
 protected:
  // Stores 60 if it is told before the application counts as quitting, and -1 if after, so the
  // saved value gives away the order.
  void OnQuitting() override { KeyValueStore::SetInt("TimePreviousSession", CoreApplication::IsQuitting() ? -1 : 60); }
  int QuitOrder() const override { return -2; }
};
}  // namespace Tessivar

namespace {

using Tessivar::NetworkParameters;

struct CoreApplicationTest : testing::Test {
  LogCapture log;
  TestFolder folder;
  // These two keep the values from before the constructor's body changes them, for the destructor
  // to restore.
  std::filesystem::path assets = Engine::AssetFolder();
  Engine::Device device = Engine::Device::Current();
  std::unique_ptr<Engine::World> world = std::make_unique<Engine::World>();

  CoreApplicationTest() {
    RegisterFoundation();
    Engine::ComponentRegistry::Add<Tessivar::CoreApplicationDelegate>("Delegate");
    Engine::ComponentRegistry::Add<AnalyticsManager>();
    CoreApplication::Factories().analyticsManager = ComponentFactory<AnalyticsManager>::Make();
    Engine::SetAssetFolder(folder.path);
    // Without this, data cached from another test's folder could be found under the same name.
    Engine::DataFile::ForgetAll();
    Engine::DataAsset::ForgetAll();
  }
  ~CoreApplicationTest() override {
    CoreApplication::Factories() = {};
    CoreApplication::SetIsQuitting(false);
    KeyValueStore::ResetInstance();
    // Destroyed by hand, while the asset folder is still the test's own.
    world.reset();
    Engine::SetAssetFolder(assets);
    Engine::DataFile::ForgetAll();
    Engine::DataAsset::ForgetAll();
    Engine::Device::Pretend(device);
  }

  // Takes the component tags as raw XML and puts them on one root object. Loading spreads over
  // frames, so the world is stepped until it is done.
  void Load(const std::string& scene, const std::string& components) {
    folder.Write("scenes/" + scene + ".xml",
                 "<scene><object name=\"" + scene + "Root\">" + components + "</object></scene>");
    auto loading = world->LoadScene(scene);
    while (!loading->IsDone()) world->Step(0.1f);
  }
};

TEST_F(CoreApplicationTest, HandsOutItsServicesAndSurvivesScenesAlone) {
  EXPECT_EQ(CoreApplication::Instance(), nullptr);
  EXPECT_TRUE(log.Has("[Error][CoreApplication] Missing CoreApplication Instance"));
  Load("Splash", "<CoreApplication/><EventManager/><Delegate/>");
  auto* application = CoreApplication::Instance();
  ASSERT_TRUE(application);
  EXPECT_TRUE(application->EventManager() && application->CoreApplicationDelegate());
  // A missing service is logged and comes back as null; it does not stop the others.
  EXPECT_EQ(application->AnalyticsManager(), nullptr);
  EXPECT_TRUE(log.Has("[Error][CoreApplication] Missing AnalyticsManager component"));
  EXPECT_EQ(application->LocalizationManager()->GetLocalizedText("key"), "key");

  // The second scene brings an application of its own. The first one has to win, and to outlive
  // the scene it came from.
  Load("MainScreen", "<CoreApplication/><EventManager/><Delegate/>");
  world->UnloadScene(*world->FindScene("Splash"));
  world->Step(0.1f);
  EXPECT_EQ(CoreApplication::Instance(), application);
  int calls = 0;
  // Runs in the next step, and once, so one event manager is still at work after the change of
  // scenes.
  EventManager::QueueEvent([&] { ++calls; });
  world->Step(0.1f);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(world->FindAll<CoreApplication>(true).size(), 1u);
}

TEST_F(CoreApplicationTest, GoesOnWithoutServicesWhenItsStartFails) {
  // With this factory set the application needs parameters, but the scene names none, so its start
  // fails.
  CoreApplication::Factories().networkParameters = [](Engine::DataAsset& asset) {
    return dynamic_cast<NetworkParameters*>(&asset);
  };
  Load("Splash", "<CoreApplication/><EventManager/>");
  world->Step(0.1f);
  EXPECT_TRUE(log.Has("[Error][CoreApplication] NetworkParameters must be set for CoreApplication to work"));
  EXPECT_TRUE(log.Has("std::invalid_argument"));
  // The exception has to be caught inside the application: the component itself may not be
  // reported as failing.
  EXPECT_FALSE(log.Has("failed when started") || log.Has("failed when updated"));
  EXPECT_EQ(CoreApplication::Instance()->LocalizationManager(), nullptr);
}

TEST_F(CoreApplicationTest, GivesServicesWhatTheyNeedInOrder) {
  // The type has to be registered before the XML element of the same name can become an asset.
  Engine::DataAsset::Register<NetworkParameters>();
  folder.Write("data/Network.xml", "<NetworkParameters/>");
  auto& factories = CoreApplication::Factories();
  factories.networkParameters = [](Engine::DataAsset& asset) { return dynamic_cast<NetworkParameters*>(&asset); };
  factories.oauthGate = [](NetworkParameters& parameters) {
    // The parameters are already handed out while the gate is being made, so a service can reach
    // what comes before it in the order.
    EXPECT_EQ(CoreApplication::Instance()->NetworkParameters(), &parameters);
    return std::make_shared<Tessivar::OAuthGate>();
  };
  Load("Splash", "<CoreApplication networkParameters=\"Network\"/>");
  EXPECT_TRUE(CoreApplication::Instance()->OAuthGate());
}

TEST_F(CoreApplicationTest, KeepsWhatTheAnalyticsStoreWhenItQuits) {
  Load("Splash", "<CoreApplication/><EventManager/><AnalyticsManager/><Delegate/>");
  world->Quit();
  EXPECT_TRUE(CoreApplication::IsQuitting());
  // Once the application has quit, reading gives the default, 7, so the stored value is looked up
  // in the file instead.
  EXPECT_EQ(KeyValueStore::GetInt("TimePreviousSession", 7), 7);
  EXPECT_THAT(Engine::Files::Read(folder.path / "preferences.json").value_or(""),
              testing::HasSubstr("LinuxTimePreviousSession\": 60"));
}

TEST_F(CoreApplicationTest, StoresValuesWhenPaused) {
  Load("Splash", "<CoreApplication/>");
  KeyValueStore::SetString("DisplayMode", "Big");
  world->SetPaused(true);
  EXPECT_TRUE(std::filesystem::exists(folder.path / "preferences.json"));
}

TEST_F(CoreApplicationTest, ExecutesRoutinesFrameByFrameOrAtOnceOnOtherThreads) {
  // Static because a member function of a local struct cannot use the test's ordinary local
  // variables.
  static std::string story;
  struct Tale {
    static Engine::Routine Tell() {
      story += "a";
      co_await Engine::NextFrame();
      story += "b";
    }
  };
  Load("Splash", "<CoreApplication/>");
  // Runs up to the first wait at once; the rest follows in the next step.
  CoreApplication::ExecuteRoutine(Tale::Tell());
  EXPECT_EQ(std::exchange(story, ""), "a");
  world->Step(0.1f);
  EXPECT_EQ(std::exchange(story, ""), "b");
  // No frames come on this thread, so the routine goes through its wait and finishes in the call.
  // Joining comes before the story is read.
  std::thread([] { CoreApplication::ExecuteRoutine(Tale::Tell()); }).join();
  EXPECT_EQ(std::exchange(story, ""), "ab");
}

struct Ears : Engine::Entity {
  std::string heard;
  void OnAspect() { heard += "aspect "; }
  void OnOrientation() { heard += "orientation "; }
  void OnMode() { heard += "mode "; }
};

TEST_F(CoreApplicationTest, TellsHowTheViewChanges) {
  Load("Splash", "<CoreApplication/>");
  auto& preferences = *CoreApplication::Instance()->Preferences();
  Ears ears;
  preferences.AspectDidChange.Subscribe(&ears, &Ears::OnAspect);
  preferences.InterfaceOrientationDidChange.Subscribe(&ears, &Ears::OnOrientation);
  // Each view is compared with the last usable one. Sizes with a zero side are passed over, so 300
  // by 400 after them is no change, and a square no longer counts as portrait.
  struct {
    Engine::Vec2 size;
    const char* expected;
  } views[] = {{{1600, 900}, ""}, {{400, 300}, "aspect "}, {{300, 400}, "aspect orientation "}, {{0, 0}, ""},
               {{300, 0}, ""},    {{300, 400}, ""},        {{500, 500}, "aspect orientation "}};
  for (auto& view : views) {
    world->SetScreen({.size = view.size});
    world->Step(0.1f);
    EXPECT_EQ(std::exchange(ears.heard, ""), view.expected) << view.size.x << " " << view.size.y;
  }
  EXPECT_EQ(preferences.Aspect(), 1);
}

TEST_F(CoreApplicationTest, ChoosesADisplayModeForTheDeviceOnce) {
  using Mode = Preferences::DisplayMode;
  using Type = Engine::Device::Type;
  Load("Splash", "<CoreApplication/>");
  // A stored mode goes before the device's. An empty one means that no key is written, while
  // "Unknown" and "huge" are treated as if nothing were stored.
  struct {
    const char* stored;
    Type type;
    float inches;
    Mode expected;
  } cases[] = {{"", Type::Handheld, 6, Mode::Small},      {"", Type::Handheld, 10, Mode::Regular},
               {"", Type::Desktop, 13, Mode::Regular},    {"", Type::Desktop, 24, Mode::Big},
               {"", Type::Console, 40, Mode::Small},      {"", Type::Other, 6, Mode::Unknown},
               {"Big", Type::Handheld, 6, Mode::Big},     {"Unknown", Type::Handheld, 6, Mode::Small},
               {"huge", Type::Desktop, 13, Mode::Regular}};
  for (auto& test : cases) {
    auto other = device;
    other.type = test.type;
    Engine::Device::Pretend(other);
    // Sides of 60 and 80 make a diagonal of 100 pixels per inch: 6 inches give 360 by 480, whose
    // diagonal is 600 at 100 dpi.
    world->SetScreen({.size = {test.inches * 60, test.inches * 80}, .dpi = 100});
    KeyValueStore::DeleteKey("DisplayMode");
    if (*test.stored) KeyValueStore::SetString("DisplayMode", test.stored);
    EXPECT_EQ(Preferences().InterfaceDisplayMode(), test.expected) << test.stored << test.inches;
  }
  // The last case left a desktop behind. The diagonal is about 2203 pixels, or 14.7 inches at 150,
  // which is still regular.
  world->SetScreen({.size = {1080, 1920}, .dpi = 0});  // read as 150
  KeyValueStore::DeleteAll();
  Ears ears;
  Preferences preferences;
  preferences.InterfaceDisplayModeDidChange.Subscribe(&ears, &Ears::OnMode);
  EXPECT_EQ(preferences.InterfaceDisplayMode(), Mode::Regular);
  // A mode worked out from the device is not stored, only one that is set. Setting the same mode
  // twice tells the listener twice.
  EXPECT_FALSE(KeyValueStore::HasKey("DisplayMode"));
  preferences.SetInterfaceDisplayMode(Mode::Big);
  preferences.SetInterfaceDisplayMode(Mode::Big);
  EXPECT_EQ(ears.heard, "mode mode ");
  EXPECT_EQ(KeyValueStore::GetString("DisplayMode", ""), "Big");
}

TEST_F(CoreApplicationTest, RunsAtTheHighestRateThatAnythingAliveAsksFor) {
  Load("Splash", "<CoreApplication/>");
  auto& center = CoreApplication::Instance()->NotificationCenter();
  FPSController controller(60);
  Ears a, b;
  auto vanishes = std::make_unique<Ears>();
  // Reads the rate right after posting, without a step, so a request has to take effect at once.
  auto rate = [&](const Notification& notification) {
    center.PostNotification(notification);
    return world->TargetFrameRate();
  };
  EXPECT_EQ(world->TargetFrameRate(), 60);
  // The controller's 60 holds only while nobody asks: a single request for 30 lowers the rate.
  EXPECT_EQ(rate(FpsModifierNotification(&a, 30)), 30);
  EXPECT_EQ(rate(FpsModifierNotification(&b, 90)), 90);
  // A new request replaces the sender's old one: 90 gives way to 20, and the 30 of the other is
  // the highest left.
  EXPECT_EQ(rate(FpsModifierNotification(&b, 20)), 30);
  EXPECT_EQ(rate(FpsModifierNotification(vanishes.get(), 120)), 120);
  // A sender that is gone no longer counts, though it never withdrew its 120. With b withdrawn
  // too, only the 30 remains.
  vanishes.reset();
  EXPECT_EQ(rate(AnimationManagerDestroyedNotification(&b)), 30);
  EXPECT_EQ(rate(AnimationManagerDestroyedNotification(&a)), 60);
}

}  // namespace
