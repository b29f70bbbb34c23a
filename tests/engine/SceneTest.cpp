/*
 * Checks in which order a World creates, enables, starts, updates, disables and destroys
 * components, and how XML files become objects, references and event bindings. Tests write their
 * files below a temporary asset folder, load or instantiate them and step the world. Teller
 * components append their lifecycle calls to the global story, and the log sink gathers messages.
 * Reading the story empties it, so an expectation covers only what happened since the last
 * reading.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

std::string story;  // what happened, in order

// The note is written before the hook runs, so whatever a hook causes stands after it in the
// story. A Teller without a name leaves only a space, hence the double spaces in some expected
// texts.
class Teller : public Component {
 public:
  std::string _is;
  Event<int> _told;
  Ref<Teller> _friend;
  Template<Teller> _child;
  std::vector<Ref<Object>> _others;
  int _heard = 0;
  std::function<void(Teller&)> whenCreated, whenUpdated, whenDisabled;

  void OnHear(int value) { _heard += value; }
  // These names are the attributes the XML may use; listing OnHear lets bindings such as
  // "clock.OnHear" and Send find the method by name.
  void Describe(Fields& fields) override {
    fields("is", _is);
    fields("told", _told);
    fields("friend", _friend);
    fields("child", _child);
    fields("others", _others);
    fields("OnHear", &Teller::OnHear);
  }
  Routine Count() {
    while (true) {
      story += _is + " counts. ";
      co_await NextFrame();
    }
  }

 protected:
  void Tell(const char* what) { story += _is + " " + what + ". "; }
  void OnCreated() override {
    Tell("created");
    if (whenCreated) whenCreated(*this);
  }
  void OnEnabled() override { Tell("enabled"); }
  void OnStarted() override { Tell("started"); }
  void OnUpdate() override {
    Tell("updated");
    if (whenUpdated) whenUpdated(*this);
  }
  void OnDisabled() override {
    Tell("disabled");
    if (whenDisabled) whenDisabled(*this);
  }
  void OnDestroyed() override { Tell("destroyed"); }
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() {
    ComponentRegistry::Add<Teller>();
    folder = std::filesystem::temp_directory_path() / ("scene-test-" + std::to_string(getpid()));
    for (auto* sub : {"scenes", "templates/widgets"}) std::filesystem::create_directories(folder / sub);
    old = AssetFolder();
    SetAssetFolder(folder);
    oldSink = Log::SetSink([this](auto, auto text) { log += std::string(text) + "\n"; });
    story.clear();
  }
  // The sink goes back first because its lambda writes to log, which ends with the fixture.
  ~SceneTest() override {
    Log::SetSink(oldSink);
    SetAssetFolder(old);
    std::filesystem::remove_all(folder);
  }
  void Write(const std::string& path, const std::string& text) { std::ofstream(folder / (path + ".xml")) << text; }
  std::string Told() { return std::exchange(story, {}); }

  std::filesystem::path folder, old;
  Log::Sink oldSink;
  std::string log;
  World world;
};

void WaitFor(World& world, const SceneLoading& loading) {
  while (!loading.IsDone()) world.Step(0.1f);
}

TEST_F(SceneTest, ASceneIsCreatedThenEnabledThenStartedThenUpdated) {
  Write("scenes/Two", R"(<scene>
    <object name="A"><Teller is="a"/><object name="B"><Teller is="b"/></object></object>
    <object name="Off" active="false"><Teller is="off"/></object>
    <object name="C"><Teller is="c"/></object>
  </scene>)");
  WaitFor(world, *world.LoadScene("Two"));
  // Each stage runs through the whole scene, parents before children, before the next begins.
  // "off" is missing because its object is inactive in the file.
  EXPECT_EQ(Told(),
            "a created. b created. c created. a enabled. b enabled. c enabled. a started. b started. c started. "
            "a updated. b updated. c updated. ");

  // B hangs below A, so Off is the second root. Its Teller is created and enabled within the call,
  // but starting waits for a step, and the scene goes before one comes.
  auto& off = *world.FindScene("Two")->Roots()[1];
  off.SetActive(true);
  EXPECT_EQ(Told(), "off created. off enabled. ");
  world.UnloadScene(*world.FindScene("Two"));
  EXPECT_EQ(Told(), "a disabled. b disabled. off disabled. c disabled. ");
  // Destruction waits for this step and takes the roots from last to first, each parent before its
  // child.
  world.Step(0.1f);
  EXPECT_EQ(Told(), "c destroyed. off destroyed. a destroyed. b destroyed. ");
  EXPECT_EQ(log, "");
}

TEST_F(SceneTest, WhatIsMadeDuringUpdatesIsUpdatedInTheNextFrame) {
  Write("templates/child", R"(<object name="Child"><Teller is="child"/></object>)");
  auto& parent = Object::Create("Parent").Add<Teller>();
  parent._is = "parent";
  // Destroy takes effect only after the hook has returned: "on." still follows it, and the child
  // made just before is created and enabled, then goes with its parent without having started.
  parent.whenUpdated = [&](Teller& self) {
    self.whenUpdated = nullptr;
    Template<Teller>("child").Instantiate(&self.Owner());
    self.Owner().Destroy();
    story += "on. ";
  };
  Told();
  world.Step(0.1f);
  EXPECT_EQ(Told(),
            "parent started. parent updated. child created. child enabled. on. parent disabled. child disabled. "
            "parent destroyed. child destroyed. ");
}

TEST_F(SceneTest, SwitchingOffEndsRoutinesAndACreationMaySwitchItselfOff) {
  auto& object = Object::Create("Object");
  auto& teller = object.Add<Teller>();
  teller._is = "t";
  teller.StartRoutine(teller.Count());
  object.SetActive(false);
  object.SetActive(true);
  Told();
  world.Step(0.1f);
  // No "t counts." appears: switching off ended the routine and switching on did not bring it
  // back. Starting was still due and happens once, although the Teller was enabled twice.
  EXPECT_EQ(Told(), "t started. t updated. ");

  auto& shy = Object::Create("Shy");
  shy.SetActive(false);
  // On an inactive object Add does not create yet, which leaves time to set the hook. The hook
  // switches the object off, so enabling is left out.
  shy.Add<Teller>().whenCreated = [](Teller& self) { self.Owner().SetActive(false); };
  shy.SetActive(true);
  EXPECT_EQ(Told(), " created. ");
}

TEST_F(SceneTest, WhatIsMadeWhileASceneGoesStays) {
  Write("scenes/Old", R"(<scene><object name="A"><Teller is="a"/></object></scene>)");
  Write("scenes/New", R"(<scene><object name="B"/></scene>)");
  WaitFor(world, *world.LoadScene("Old"));
  WaitFor(world, *world.LoadScene("New"));
  auto& old = *world.FindScene("Old");
  Ref<Object> made;
  old.Find<Teller>()->whenDisabled = [&](Teller&) { made = &Object::Create("Made"); };
  // New objects join the active scene, so making the dying scene active is what puts "Made" at
  // risk; it must land in the remaining one.
  world.SetActiveScene(old);
  world.UnloadScene(old);
  EXPECT_EQ(world.FindScene("Old"), nullptr);
  world.Step(0.1f);
  ASSERT_TRUE(made);
  EXPECT_EQ(made->Scene(), world.FindScene("New"));
}

TEST_F(SceneTest, ASceneWithABrokenTemplateIsNotLoaded) {
  Write("templates/torn", "<object><object");
  Write("scenes/Uses", R"(<scene><object template="torn"/></scene>)");
  Write("scenes/Names", R"(<scene><object><Teller child="torn"/></object></scene>)");
  for (auto* scene : {"Uses", "Names"}) {
    auto loading = world.LoadScene(scene);
    WaitFor(world, *loading);
    EXPECT_TRUE(loading->HasFailed()) << scene;
    EXPECT_TRUE(world.Scenes().empty()) << scene;
  }
}

TEST_F(SceneTest, NothingIsEnabledBeforeAllIsCreatedNorAfterItsLastCalls) {
  auto& object = Object::Create("Object");
  object.SetActive(false);
  auto& a = object.Add<Teller>();
  auto& b = object.Add<Teller>();
  a._is = "a", b._is = "b";
  a.whenCreated = [](Teller& self) { self.Owner().Add<Teller>(); };
  b.whenDisabled = [](Teller& self) { self.SetEnabled(false); };
  object.SetActive(true);
  // Both Tellers present at the start are created before either is enabled. The one added by a's
  // hook runs through both calls inside Add, hence before b is created.
  EXPECT_EQ(Told(), "a created.  created.  enabled. b created. a enabled. b enabled. ");

  // What makes objects as it goes leaves nothing behind, either.
  a.whenDisabled = [](Teller&) { Object::Create("Late").Add<Teller>()._is = "late"; };
  world.Clear();
  // b switches itself off while being disabled and is still told only once. "Late" is made in the
  // middle of clearing and is cleared after the others.
  EXPECT_EQ(Told(),
            "a disabled.  created.  enabled. b disabled.  disabled. a destroyed. b destroyed.  destroyed. "
            "late disabled. late destroyed. ");
}

TEST_F(SceneTest, TemplatesAreUsedChangedAndWired) {
  Write("templates/seat", R"(<object name="Seat" size="100 50" id="me">
    <Teller is="seat" told="clock.OnHear"/>
    <object id="clock" position="1 2"><Teller is="clock"/></object>
  </object>)");
  // Inside an instance, a Teller element changes the one from the template instead of adding
  // another, and set reaches an inner object by its id. What is not named, such as the size,
  // stays.
  Write("templates/table", R"(<object name="Table" rect="stretch" id="table">
    <Teller is="table" friend="left/clock" others="left left/clock" told="left/clock.OnHear(5); table.OnHear"/>
    <object template="seat" id="left" position="7 8">
      <Teller is="left"/>
      <set id="clock" active="false"><Teller is="changed"/></set>
    </object>
  </object>)");
  auto& table = Template<Teller>("table").Instantiate();
  EXPECT_EQ(log, "");
  auto& seat = *table.Owner().FindChild("Seat");
  EXPECT_EQ(seat.Find<Teller>()->_is, "left");
  EXPECT_EQ(seat.Transform().Size(), Vec2(100, 50));
  EXPECT_EQ(seat.Transform().AnchoredPosition(), Vec2(7, 8));
  ASSERT_TRUE(table._friend);
  EXPECT_EQ(table._friend->_is, "changed");
  EXPECT_FALSE(table._friend->Owner().IsActive());
  EXPECT_EQ(table._others.size(), 2u);

  // The first binding passes its fixed 5, the second the event's own value, so clock hears 5 and
  // table 3. Clear leaves the bindings from the file in place: with the first switched off, the
  // next call brings table to 6, and Send turns "10" into a number for 16.
  table._told(3);
  EXPECT_EQ(table._friend->_heard, 5);
  EXPECT_EQ(table._heard, 3);
  table._told.Bindings()[0]->enabled = false;
  table._told.Clear();
  table._told(3);
  EXPECT_EQ(table._friend->_heard, 5);
  EXPECT_EQ(table._heard, 6);
  EXPECT_TRUE(table.Owner().Send("OnHear", "10"));
  EXPECT_EQ(table._heard, 16);
}

// "board" is in both files: each means its own.
TEST_F(SceneTest, NamesMeanTheSameHoweverATemplateIsUsed) {
  Write("templates/widgets/popup", R"(<object id="popup">
    <Teller is="popup" friend="board"/><object id="board"><Teller is="stage"/></object>
  </object>)");
  Write("templates/rules", R"(<object name="Rules" template="widgets/popup">
    <set id="board">
      <object id="board"><Teller is="rules" friend="board" told="popup.OnHear"/></object>
    </set>
  </object>)");
  Write("templates/page", R"(<object><object template="rules" id="rules"/></object>)");
  // The page wraps the same rules in one more object. Either way the Tellers are found as popup,
  // stage and rules, in this order.
  for (auto* path : {"rules", "page"}) {
    auto popup = Template<Teller>(path).Instantiate().Owner().FindAllInChildren<Teller>();
    ASSERT_EQ(popup.size(), 3u);
    popup[2]->_told(7);
    EXPECT_EQ(popup[0]->_heard, 7);
    EXPECT_EQ(popup[0]->_friend, popup[1]);
    EXPECT_EQ(popup[2]->_friend, popup[2]);
  }
  EXPECT_EQ(log, "");
}

TEST_F(SceneTest, ErrorsNameFileAndLine) {
  Write("templates/broken", R"(<object name="Broken" siz="1 2">
    <Teller iss="x"/>
    <Tellr/>
    <Teller friend="nobody" told="me.OnHear"/>
    <object template="nowhere"/>
    <object id="two"><Teller/><Teller told="two.OnHear"/></object>
  </object>)");
  world.Instantiate("broken");
  EXPECT_EQ(log,
            "templates/broken.xml:1: an object cannot have siz=\"1 2\"\n"
            "templates/broken.xml:3: no component is named \"Tellr\"\n"
            "templates/nowhere.xml: there is no such file among the assets\n"
            "templates/broken.xml:5: the template templates/nowhere cannot be used\n"
            "templates/broken.xml:2: Teller has no field \"iss\"\n"
            "templates/broken.xml:4: nothing here has the id \"me\"\n"
            "templates/broken.xml:4: nothing here has the id \"nobody\"\n"
            "templates/broken.xml:6: \"two.OnHear\" is an operation of two components\n");
}

TEST_F(SceneTest, RectanglesAreRightAtOnceAndPosesSurviveANewParent) {
  auto& panel = Object::Create("Panel").Transform();
  panel.SetSizeDelta({200, 100});
  auto& child = Object::Create("Child", world.ActiveScene().Roots()[0].get()).Transform();
  child.SetAnchors({0, 0}, {1, 1});
  child.SetOffsets({10, 20}, {-30, -5});
  // The panel reaches from -100 to 100 and from -50 to 50. With its offsets the child spans -90 to
  // 70 and -30 to 45, which is 160 by 75 around (-10, 7.5); Rect counts from that centre.
  EXPECT_EQ(child.Rect(), (Rect{-80, -37.5f, 160, 75}));
  EXPECT_EQ(child.LocalPosition(), Vec3(-10, 7.5f, 0));
  panel.SetSizeDelta({300, 100});
  EXPECT_EQ(child.Size(), Vec2(260, 75));
  panel.SetPosition({7, 7, 0});
  EXPECT_EQ(child.RectIn(panel), (Rect{-140, -30, 260, 75}));

  auto& tilted = Object::Create("Tilted");
  tilted.Transform().SetLocalEulerAngles({10, 40, 30});
  tilted.Transform().SetLocalPosition({1, 2, 3});
  auto& card = Object::Create("Card");
  card.Transform().SetLocalPosition({5, 6, 7});
  card.Transform().SetLocalEulerAngles({0, 90, 0});
  card.SetParent(&tilted);
  EXPECT_LT(glm::distance(card.Transform().Position(), Vec3(5, 6, 7)), 1e-4f);
  EXPECT_LT(glm::distance(card.Transform().Forward(), Vec3(1, 0, 0)), 1e-4f);

  auto& closed = Object::Create("Closed");
  closed.Transform().SetLocalScale(Vec3(0));
  auto place = card.Transform().LocalPosition();
  // A scale of zero cannot be inverted to work out a matching pose, so the local values stay,
  // whereas the move under Tilted kept position and direction in the world.
  card.SetParent(&closed);
  EXPECT_EQ(card.Transform().LocalPosition(), place);
  EXPECT_EQ(card.Transform().LocalScale(), Vec3(1));
}

}  // namespace
