/*
 * Tests small interface parts one by one: durations as text, status buttons, panels that close
 * behind the pointer, scaling to a shape, shared label sizes, eased moves, audio and grouped
 * buttons. Each test builds its objects on a Screen of its own and fills fields with SetField
 * where no data file does it. Frames are stepped by hand, so fades and layouts get just the time
 * the test gives them. Complaints are read back through LogCapture.
 */
#include <gtest/gtest.h>

#include "engine/core/Jobs.h"
#include "engine/text/Label.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Screen.h"
#include "ui/AudioManager.h"
#include "ui/BaseGroupButtons.h"
#include "ui/DurationFormater.h"
#include "ui/Easing.h"
#include "ui/Modifiers.h"
#include "ui/PointerOver.h"
#include "ui/ResponsiveText.h"
#include "ui/StatusWidgets.h"

using namespace Tessivar;
using Engine::Object;
using Engine::Ref;

namespace {

TEST(DurationTest, NamesTheLargestUnits) {
  Screen screen;
  // 90061 is a day, an hour, a minute and a second, and a limit of two units keeps the first two.
  // Units of zero are passed over and don't count, so 86405 gives "1d 5s". A negative time or a
  // limit of zero gives an empty text.
  struct {
    int32_t seconds;
    bool isShort;
    int32_t units;
    const char* text;
  } cases[] = {{0, true, 1, "0s"},    {90061, false, 2, "1 day 1 hour"},
               {3600, true, 3, "1h"}, {86405, true, 2, "1d 5s"},
               {-1, true, 2, ""},     {60, true, 0, ""}};
  for (auto& one : cases) EXPECT_EQ(DurationFormater::Format(one.seconds, one.isShort, one.units), one.text);
}

TEST(StatusTest, AButtonShowsTheObjectOfItsStatusAndState) {
  Screen screen;
  auto& object = screen.Panel("Button");
  object.SetActive(false);
  auto& button = object.Add<StatusButton>();
  auto& cycle = object.Add<StatusButtonCycle>();
  auto& shared = screen.Panel("Shared");
  auto& pressed = screen.Panel("Pressed");
  auto& other = screen.Panel("Other");
  // Each status lists its objects by state, and the third is the one for Pressed. A null entry
  // there falls back on the first, so "off" shows other even while the button is pressed.
  SetField(button, "statuses",
           std::vector<StatusButton::StatusSpecification>{{"on", {&shared, nullptr, &pressed, nullptr}},
                                                          {"off", {&other, nullptr, nullptr, nullptr}}});
  cycle.SetStatus("off");  // also before it was ever shown
  cycle.SetStatus("on");
  object.SetActive(true);
  auto shown = [&] {
    return std::string(shared.IsActive() ? "S" : "") + (pressed.IsActive() ? "P" : "") + (other.IsActive() ? "O" : "");
  };
  EXPECT_EQ(shown(), "S");
  button.SetShownState(StatusButton::State::Pressed);
  EXPECT_EQ(shown(), "P");
  std::string heard;
  cycle.OnClick.Subscribe(&cycle, [&](const std::string& status) { heard += status; });
  // The state is still Pressed here. A click changes only the status, and OnClick hands on the new
  // one: "off", then "on".
  button.clicked();
  EXPECT_EQ(shown(), "O");  // it has none of its own for a press
  button.clicked();
  EXPECT_EQ(heard, "offon");
  LogCapture log;
  // An unknown status is logged and leaves the old one in place.
  button.SetStatus("lost");
  EXPECT_TRUE(log.Has("Button/StatusButton doesn't know \"lost\" status"));
  EXPECT_EQ(button.Status(), "on");
}

TEST(PointerOverTest, AnOpenedPanelClosesOnceThePointerWasThereAndHasLeft) {
  Screen screen;
  auto& panel = screen.Panel("Panel");
  panel.SetActive(false);
  auto& group = panel.Add<Engine::CanvasGroup>();
  auto& system = panel.Add<PointerOverSystem>();
  SetField(system, "target", Ref<Engine::CanvasGroup>(&group));
  auto& item = screen.Put<PointerOverItem>("Item", {0, 0}, &panel);
  item.SetSystem(&system);
  group.SetAlpha(0);
  for (int round = 0; round < 2; ++round) {
    system.Switch();
    // Twenty frames without a pointer leave the panel open: its absence counts only after it has
    // entered once.
    screen.driver.Step(20);
    EXPECT_TRUE(panel.IsActive());
    EXPECT_EQ(group.Alpha(), 1);
    item.OnPointerEntered({});
    screen.driver.Step();
    if (round == 0) {
      system.Hide();  // while the pointer is still there
    } else {
      item.OnPointerLeft({});
    }
    screen.driver.Step(6);
    EXPECT_FALSE(panel.IsActive());
  }
}

TEST(ResponsiveTest, ARectangleLiesBetweenTheNearestTwoShapes) {
  Screen screen;
  screen.driver.World().Instantiate("widgets/popup");
  auto* stage = screen.driver.Find("popup/stage");
  ASSERT_TRUE(stage);
  screen.driver.Step(3);
  EXPECT_NEAR(stage->Transform().LocalScale().x, 1, 0.01f);
  screen.driver.SetScreen({1024, 768});
  screen.driver.Step(3);
  EXPECT_NEAR(stage->Transform().LocalScale().x, 1.333f, 0.01f);
  screen.driver.SetScreen({1152, 768});  // 1.5: between 1.33 and 1.78
  screen.driver.Step(3);
  // 1.5 lies (1.5 - 1.333) / (1.778 - 1.333) = 0.375 of the way from the narrow shape to the wide
  // one, so the scale falls by that part of 0.333, to about 1.208.
  EXPECT_NEAR(stage->Transform().LocalScale().x, 1.333f - 0.333f * 0.375f, 0.01f);
}

// On a wide screen, objects of 100 by 50 at the top, each placed by a modifier from a data file.
struct ModifierTest : testing::Test {
  Screen screen;
  LogCapture log;

  Engine::Transform& Place(const std::string& modifier) {
    auto& object = screen.Panel("Board");
    // Kept inactive until the description is read, so that the modifier first acts with its data
    // complete. The uneven start values let a test tell what was kept from what was set.
    object.SetActive(false);
    auto& place = object.Transform();
    place.SetAnchors({0.5f, 1}, {0.5f, 1});
    place.SetSizeDelta({100, 50});
    place.SetAnchoredPosition({3, 4});
    place.SetLocalScale({2, 2, 1});
    auto& added = object.Add<RectModifier>();
    auto file = Engine::DataFile::Parse("board.xml", modifier);
    Engine::DataValue data(*file, file->Root(), "", Engine::DataValue::Form::Element, nullptr);
    data.ReadRecord([&](Engine::Fields& fields) { added.Describe(fields); });
    object.SetActive(true);
    return place;
  }
};

// The screen is wider than high, so the specification for aspect 1 applies; its place name sets
// anchors and pivot together. What a mode doesn't name keeps its value, and with parameters="8"
// the scale is taken but the position beside it is not.
TEST_F(ModifierTest, APlaceIsNamedAsForObjectsAndTheRestIsKept) {
  auto& named = Place(R"(<RectModifier strategy="PerAspect"><aspects>
    <spec aspect="0.99" rect="center" margins="0 0 0 0" scale="1"/>
    <spec aspect="1" rect="bottom-left" position="10 20" size="30 40" scale="1.5"/>
  </aspects></RectModifier>)");
  EXPECT_EQ(named.AnchorMax(), Engine::Vec2(0, 0));
  EXPECT_EQ(named.Pivot(), Engine::Vec2(0, 0));
  EXPECT_EQ(named.AnchoredPosition(), Engine::Vec2(10, 20));
  EXPECT_EQ(named.SizeDelta(), Engine::Vec2(30, 40));
  EXPECT_EQ(named.LocalScale(), Engine::Vec3(1.5f, 1.5f, 1));

  auto& moved = Place(R"(<RectModifier><modes><mode position="7 8"/></modes></RectModifier>)");
  EXPECT_EQ(moved.AnchoredPosition(), Engine::Vec2(7, 8));
  EXPECT_EQ(moved.AnchorMin(), Engine::Vec2(0.5f, 1));
  EXPECT_EQ(moved.SizeDelta(), Engine::Vec2(100, 50));
  EXPECT_EQ(moved.LocalScale(), Engine::Vec3(2, 2, 1));

  auto& scaled =
      Place(R"(<RectModifier parameters="8"><modes><mode position="7 8" scale="3"/></modes></RectModifier>)");
  EXPECT_EQ(scaled.AnchoredPosition(), Engine::Vec2(3, 4));
  EXPECT_EQ(scaled.LocalScale(), Engine::Vec3(3, 3, 1));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(ModifierTest, AReferencesShapeCountsWhereverItsPivotIs) {
  auto& reference = screen.Panel("Reference");
  reference.Transform().SetAnchors({0, 0}, {0, 0});
  auto& place = Place(R"(<RectModifier strategy="PerAspect"><aspects>
    <spec aspect="0.5" scale="1"/>
    <spec aspect="2" scale="4"/>
  </aspects></RectModifier>)");
  SetField(*screen.canvas.FindInChildren<RectModifier>(), "reference", Engine::Ref<Engine::Object>(&reference));
  for (Engine::Vec2 pivot : {Engine::Vec2(0.5f, 0.5f), Engine::Vec2(0, 0), Engine::Vec2(0.5f, 1)}) {
    reference.Transform().SetPivot(pivot);
    // With a height of 200 the widths give aspects of 0.5, 1 and 2. An aspect of 1 lies a third of
    // the way from 0.5 to 2, hence the scale 1 + 3 / 3 = 2.
    for (auto [width, scale] : {std::pair{100, 1}, {200, 2}, {400, 4}}) {
      reference.Transform().SetSize({width, 200});
      screen.driver.Step(2);
      EXPECT_FLOAT_EQ(place.LocalScale().x, scale) << pivot.x << " " << pivot.y;
    }
  }
}

TEST_F(ModifierTest, WhatOneSpecificationNamesAllName) {
  Place(R"(<RectModifier strategy="PerAspect"><aspects>
    <spec aspect="0.99" position="1 2"/>
    <spec aspect="1" position="1 2" scale="2"/>
    <spec aspect="2" margins="0 0 0 0"/>
    <spec aspect="3" size="1 2"><modes><mode position="1 2"/></modes></spec>
  </aspects></RectModifier>)");
  // The number after the file's name counts from the RectModifier tag as 1, so 3 is the
  // specification that adds a scale to what the first one names.
  EXPECT_EQ(log.Errors(),
            "board.xml:3: \"scale\" is not named by every specification\n"
            "board.xml:4: \"margins\" is not named by every specification\n"
            "board.xml:5: \"size\" belongs into its modes\n");
}

TEST(ResponsiveTest, LabelsShareTheSizeThatFitsAllOfThem) {
  Screen screen;
  auto& homogenizer = screen.Panel("Labels").Add<FontSizeHomogenizer>();
  std::vector<Ref<Engine::Label>> labels;
  for (auto* text : {"Hi", "A rather long line", "Middling"}) {
    auto& label = screen.Put<Engine::Label>(text, {0, 0}, nullptr, {150, 40});
    label.SetText(text);
    labels.push_back(&label);
  }
  SetField(homogenizer, "labels", labels);
  screen.driver.Step(6);
  EXPECT_EQ(labels[0]->FontSize(), labels[1]->FontSize());
  EXPECT_EQ(labels[2]->FontSize(), labels[1]->FontSize());
  // The longest text decides: it has to fit into the width of 150, with one unit to spare, and the
  // other two take its size.
  EXPECT_LT(labels[1]->PreferredSize().x, 151);
  EXPECT_FALSE(labels[0]->IsAutoSized());
}

TEST(EasingTest, AMoveStartsWhereItsObjectIsWhenItBegins) {
  Screen screen;
  auto& item = screen.Put<PointerOverItem>("Item", {0, 0});
  auto& place = item.Transform();
  std::string story;
  auto move = Easing::MoveTo(&item.Owner(), {200, 0, 0}, 0.2f, Easing::EaseType::Linear, [&] { story = "there"; });
  place.SetLocalPosition({100, 0, 0});
  // The start is read only now, so the move leads from 100 and not from where the object was when
  // the move was made. StartRoutine runs the first part at once, half of the 0.2, which gives 150;
  // the callback comes a frame after the arrival.
  item.StartRoutine(std::move(move));
  EXPECT_NEAR(place.LocalPosition().x, 150, 0.01f);
  screen.driver.Step();
  EXPECT_EQ(place.LocalPosition().x, 200);
  EXPECT_EQ(story, "");
  screen.driver.Step();
  EXPECT_EQ(story, "there");
  // Without a duration the target is reached within StartRoutine itself.
  item.StartRoutine(Easing::MoveTo(&item.Owner(), {0, 0, 0}, 0));
  EXPECT_EQ(place.LocalPosition().x, 0);
}

TEST(AudioManagerTest, MusicFadesOverAndSoundsGoWhenTheyAreOver) {
  Screen screen;
  auto& object = screen.Panel("Audio");
  auto& audio = object.Add<AudioManager>();
  SetField(audio, "assets", Engine::Asset<AudioAssets>(Engine::DataAsset::Load<AudioAssets>("AudioAssets")));
  audio.PlayMusic("menu-music");
  EXPECT_TRUE(screen.driver.Await([&] { return object.Find<Engine::AudioPlayer>()->Volume() > 0; }));
  screen.driver.Step(12);
  audio.PlayMusic("in-game-music");
  audio.PlaySound("achievement-unlock", 0.6f);
  screen.driver.Step(3);
  EXPECT_EQ(audio.ToString(), "musics:2 sounds:1");  // one fades out, one waits
  // Background jobs don't keep time with the frames, so they are awaited before the 100 frames in
  // which the old music and the sound come to their end.
  EXPECT_TRUE(Engine::Jobs::WaitUntilIdle(60));
  screen.driver.Step(100);
  EXPECT_EQ(audio.ToString(), "musics:1 sounds:0");
  LogCapture log;
  audio.PlaySound("menu-music");
  EXPECT_TRUE(log.Has("Trying to find menu-music in wrong category Sound"));
}

class PlainGroupButton : public BaseGroupButtons {
 protected:
  void UpdateState(ButtonState) override {}
};

TEST(GroupButtonsTest, TheLastOneTappedStaysHighlightedInItsGroup) {
  Screen screen(0.02f);
  auto put = [&screen](const char* name, float x, const char* group) -> BaseGroupButtons& {
    auto& button = screen.Put<PlainGroupButton>(name, {x, 0});
    SetField(button, "groupName", std::string(group));
    return button;
  };
  auto& day = put("Day", -200, "when");
  auto& week = put("Week", 0, "when");
  auto& friends = put("Friends", 200, "who");
  using State = BaseGroupButtons::ButtonState;
  screen.driver.Tap("Friends");
  screen.driver.Tap("Day");
  screen.driver.Tap("Week");
  // Tapping Week releases Day, which shares its group, but not Friends in another. Below, a hover
  // highlights Day only until the pointer leaves, while Week, tapped last, keeps its highlight
  // without the pointer.
  EXPECT_EQ(day.State(), State::Normal);
  EXPECT_EQ(week.State(), State::Highlighted);
  EXPECT_EQ(friends.State(), State::Highlighted);
  week.OnPointerLeft({});
  day.OnPointerEntered({});
  EXPECT_EQ(week.State(), State::Highlighted);
  EXPECT_EQ(day.State(), State::Highlighted);
  day.OnPointerLeft({});
  EXPECT_EQ(day.State(), State::Normal);
}

}  // namespace
