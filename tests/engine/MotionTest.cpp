/*
 * Checks that animation clips, the Animator and particles turn their data into the right poses at
 * given times. The fixture makes a temporary asset folder, registers the types and gathers log
 * lines; tests write XML into that folder, load it by name, then sample or step by hand and
 * compare fields. An empty list of lines means that the data was accepted without complaint.
 * Loaded assets are kept under their names, so they have to be forgotten before a file is
 * rewritten or the folder changes.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

class Lamp : public Component {
 public:
  Color light;
  std::string picture = "none";
  // A kind of field that a clip cannot move; one of the broken curves aims at it.
  std::vector<int> list;
  // The names given here, after the component's own, are what curves refer to, as in "Lamp.light".
  void Describe(Fields& fields) override {
    fields("light", light);
    fields("picture", picture);
    fields("list", list);
  }
};

class MotionTest : public testing::Test {
 protected:
  MotionTest() {
    std::string name = testing::TempDir() + "motion-XXXXXX";
    // mkdtemp replaces the X's in the string itself, so it needs a buffer it can write to.
    folder = mkdtemp(name.data());
    std::filesystem::create_directories(folder / "data");
    std::filesystem::create_directories(folder / "templates");
    old = AssetFolder();
    SetAssetFolder(folder);
    RegisterMotion();
    ComponentRegistry::Add<Lamp>();
    oldSink = Log::SetSink([this](auto, auto text) { lines.emplace_back(text); });
    // The members are built before this body runs, so the door exists by now. The lamp comes after
    // the registration of its type.
    lamp = &Object::Create("Lamp", &door).Add<Lamp>();
  }
  ~MotionTest() override {
    // The sink writes to this fixture's lines, so it must be replaced before they are destroyed.
    Log::SetSink(oldSink);
    DataAsset::ForgetAll();
    SetAssetFolder(old);
    std::filesystem::remove_all(folder);
  }

  void Write(const std::string& path, const std::string& text) { std::ofstream(folder / (path + ".xml")) << text; }
  std::shared_ptr<AnimationClip> Clip(const std::string& name, const std::string& curves) {
    Write("data/" + name, "<AnimationClip><curves>" + curves + "</curves></AnimationClip>");
    return DataAsset::Load<AnimationClip>(name);
  }

  std::filesystem::path folder, old;
  Log::Sink oldSink;
  std::vector<std::string> lines;
  World world;
  Object& menu = Object::Create("Menu");
  // Declared after the menu because it takes the menu as its parent.
  Object& door = Object::Create("Door", &menu);
  Lamp* lamp;
};

TEST_F(MotionTest, AClipPosesAnObjectAsAtAnyTime) {
  auto clip = Clip("open", R"(
    <curve object="Door" field="position" ease="linear" keys="1: 0 0; 3: 100 -10; 4: 0 0"/>
    <curve object="Door" field="active" keys="0: false; 2: true; 4: false"/>
    <curve object="Door/Lamp" field="Lamp.light" keys="0: #000000; 2: #ffffff80"/>
    <curve object="Door/Lamp" field="Lamp.picture" keys="0: dark; 2.5: bright"/>
    <curve object="Door/Lamp" field="Lamp.enabled" keys="0: true; 4: false"/>)");
  ASSERT_TRUE(clip);
  // The length is the time of the last key of any curve.
  EXPECT_EQ(clip->Length(), 4);
  // The position keys give only x and y, so the 7 in z must survive every sample.
  door.Transform().SetLocalPosition({5, 5, 7});
  // The times jump back and forth, which shows that a pose depends on the time alone and not on
  // the sample before. Time 2 lies halfway between keys 1 and 3, hence 50 and -5. Time 9 holds the
  // last keys and -1 the first. Text does not blend: it stays "dark" until 2.5.
  struct {
    float time;
    Vec3 position;
    bool isActive;
    float red;
    std::string picture;
  } cases[] = {{2, {50, -5, 7}, true, 1, "dark"},
               {9, {0, 0, 7}, false, 1, "bright"},
               {3, {100, -10, 7}, true, 1, "bright"},
               {1, {0, 0, 7}, false, 0.5f, "dark"},
               {-1, {0, 0, 7}, false, 0, "dark"}};
  for (auto& [time, position, isActive, red, picture] : cases) {
    clip->Sample(menu, time);
    EXPECT_EQ(door.Transform().LocalPosition(), position) << time;
    EXPECT_EQ(door.IsActive(), isActive) << time;
    EXPECT_EQ(lamp->light.r, red) << time;
    EXPECT_EQ(lamp->picture, picture) << time;
    EXPECT_EQ(lamp->IsEnabled(), time < 4) << time;
  }
  EXPECT_THAT(lines, testing::IsEmpty());
}

// The curves fail on, in turn, an unknown object, a component the object lacks, a kind of field
// that cannot be animated, a bad color, a bad truth value and keys out of order. Each is sampled
// twice and must still be logged once.
TEST_F(MotionTest, WhatAClipCannotMoveIsToldOnce) {
  for (std::string curve : {R"(<curve object="Window" field="position" keys="0: 1 1"/>)",
                            R"(<curve object="Door" field="Lamp.light" keys="0: #ffffff"/>)",
                            R"(<curve object="Door/Lamp" field="Lamp.list" keys="0: 1"/>)",
                            R"(<curve object="Door/Lamp" field="Lamp.light" keys="0: red"/>)",
                            R"(<curve object="Door" field="active" keys="0: yes"/>)",
                            R"(<curve object="Door" field="position" keys="1: 0 0; 0: 1 1"/>)"}) {
    lines.clear();
    // Every round writes the same file name, so both caches are cleared or the previous curve
    // would be used again.
    DataAsset::ForgetAll();
    DataFile::ForgetAll();
    auto clip = Clip("broken", curve);
    for (int i = 0; i < 2; ++i) clip->Sample(menu, 0);
    EXPECT_EQ(lines.size(), 1u) << curve;
  }
}

TEST_F(MotionTest, AnAnimatorGoesFromStateToStateAsItsDataSays) {
  // The curve names no object, so it moves the one that is animated. The clip lasts one second,
  // four steps of 0.25.
  Clip("swing", R"(<curve field="scale" ease="linear" keys="0: 0 0; 1: 1 1"/>)");
  Write("templates/menu", R"(<object name="Menu"><Animator>
    <states>
      <state name="Closed"/>
      <state name="Opening" clip="swing"/>
      <state name="Opened" clip="swing" loop="true"/>
      <state name="Closing" clip="swing" backward="true"/>
    </states>
    <transitions>
      <transition from="Closed" to="Opening" when="IsOpened !IsBusy"/>
      <transition from="Opening" to="Opened"/>
      <transition to="Closing" when="Close"/>
      <transition from="Closing" to="Closed"/>
    </transitions>
  </Animator></object>)");
  auto& object = world.Instantiate("menu");
  auto& animator = *object.Find<Animator>();
  auto step = [&](const char* state, float scale) {
    world.Step(0.25f);
    EXPECT_EQ(animator.State(), state);
    EXPECT_FLOAT_EQ(object.Transform().LocalScale().x, scale) << state;
  };
  animator.SetBool("IsOpened", true);
  animator.SetBool("IsBusy", true);
  // Opening needs IsOpened and not IsBusy, so nothing starts yet; Closed has no clip and leaves
  // the scale at 1.
  step("Closed", 1);
  animator.SetBool("IsBusy", false);
  step("Opening", 0);
  // The step that enters a state shows its clip at the start. A transition without a condition
  // waits for the clip's end, so 1.0 is still shown before Opened begins at 0.
  for (float scale : {0.25f, 0.5f, 0.75f, 1.0f}) step("Opening", scale);
  // In a loop the end is the start again: 0.75 is followed by 0.0, not 1.0.
  for (float scale : {0.0f, 0.25f, 0.5f, 0.75f, 0.0f, 0.25f}) step("Opened", scale);
  // Left true, this would lead from Closed straight back to Opening. The transition to Closing
  // names no state to come from, so the trigger works from Opened.
  animator.SetBool("IsOpened", false);
  animator.SetTrigger("Close");
  for (float scale : {1.0f, 0.75f, 0.5f, 0.25f, 0.0f}) step("Closing", scale);
  step("Closed", 0);
  step("Closed", 0);
  animator.Play("Opened");
  EXPECT_EQ(animator.State(), "Opened");
  EXPECT_THAT(lines, testing::IsEmpty());
  animator.Play("Ajar");
  EXPECT_EQ(lines.size(), 1u);
}

TEST_F(MotionTest, ParticlesComeOutFlyAndFade) {
  Particles sparks;
  sparks.rate = 10;
  sparks.life = {1, 1};
  ASSERT_TRUE(ParseField("#ff0000 #ff00ff", sparks.color));
  for (int i = 0; i < 30; ++i) sparks.Advance(0.1f, true, {20, 10});
  // Ten a second, each living one second, settle at about ten; one more or less depends on where
  // the steps fall.
  EXPECT_NEAR(sparks.All().size(), 10, 1);
  for (auto& particle : sparks.All()) {
    EXPECT_EQ(particle.color.r, 1);
    EXPECT_EQ(particle.color.g, 0);
    // Places are measured from the middle of the 20 by 10 area, so x stays within 10 and y does
    // not exceed 5.
    EXPECT_LE(std::abs(particle.position.x), 10);
    EXPECT_LE(particle.position.y, 5);
  }
  // The first is the oldest, close to the end of its life and mostly faded.
  EXPECT_LT(sparks.All().front().Opacity(), 0.5f);
  sparks.Advance(0.5f, false, {20, 10});
  // With no new ones coming, half a second leaves about half; 0.6 more takes even the youngest
  // past its one second.
  EXPECT_NEAR(sparks.All().size(), 5, 1);
  sparks.Advance(0.6f, false, {20, 10});
  EXPECT_TRUE(sparks.All().empty());
}

TEST_F(MotionTest, ALastingParticleIsThereAtOnceAndStaysAlmostAsItIs) {
  Particles glow;
  glow.isLasting = true;
  glow.Advance(0, true, {20, 10});
  // Gives the particle a moment to appear; for the ten seconds after that it must remain single
  // and nearly opaque, then vanish in the first step that is told to stop.
  glow.Advance(0.15f, true, {20, 10});
  for (int i = 0; i < 100; ++i) {
    ASSERT_EQ(glow.All().size(), 1u);
    EXPECT_GE(glow.All().front().Opacity(), 0.89f);
    glow.Advance(0.1f, true, {20, 10});
  }
  glow.Advance(0.1f, false, {20, 10});
  EXPECT_TRUE(glow.All().empty());
}

}  // namespace
