/*
 * Drives widgets through a whole world: tests place them at fixed points, push raw mouse events
 * into the shared input and step the world, so that the interaction module turns them into state
 * changes, clicks, drags and wheel turns. Widgets report through events to one listener entity,
 * and the tests compare what was collected with the expected sequence. Time passes only in Frame,
 * 0.02 seconds a call.
 */
#include <gtest/gtest.h>

#include "engine/drawing/CanvasGroup.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Interaction.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/ToggleGroup.h"
#include "tests/engine_screen/FlatPicker.h"

using namespace Engine;

namespace {

class WidgetsTest : public testing::Test {
 protected:
  WidgetsTest() {
    world.AddModule(interaction);
    Object::Create("Events").Add<EventSystem>();
  }
  // Its lower left corner lies at a point of the parent's.
  static Object& Panel(Vec2 at, Vec2 size, Object* parent = nullptr) {
    auto& object = Object::Create("Panel", parent);
    object.Transform().SetPivot({0, 0});
    object.Transform().SetAnchors({0, 0}, {0, 0});
    object.Transform().SetSizeDelta(size);
    object.Transform().SetAnchoredPosition(at);
    return object;
  }
  void Frame(std::initializer_list<InputEvent> events = {}) {
    for (auto& event : events) input.Push(event);
    world.Step(0.02f);
  }
  // Press and release go into separate frames, so the widget shows its pressed state before the
  // click. The pointer stays at this point afterwards.
  void Tap(Vec2 at) {
    Frame({MouseMoved{at}, MouseButtonChanged{true}});
    Frame({MouseButtonChanged{false}});
  }

  World world;
  Input input;
  FlatPicker picker;
  // Has to be declared after input and picker, since members are built in this order and it takes
  // both.
  Interaction interaction{input, picker};
  Entity listener;
};

class Card : public Button {
 public:
  std::string shown;

 protected:
  void DoStateTransition(State state, bool instant) override {
    // Indexed by the state's number, so the order must match the enumerators. An exclamation mark
    // records an instant transition.
    constexpr const char* kNames[] = {"normal", "highlighted", "pressed", "disabled"};
    shown += std::string(kNames[static_cast<int>(state)]) + (instant ? "! " : " ");
  }
};

TEST_F(WidgetsTest, AButtonShowsItsStateAndObeysItsGroup) {
  auto& panel = Panel({0, 0}, {200, 100});
  auto& group = panel.Add<CanvasGroup>();
  auto& card = Panel({0, 0}, {100, 100}, &panel).Add<Card>();
  int clicks = 0;
  card.clicked.Subscribe(&listener, [&] { ++clicks; });
  // Empties the record on reading, so each check sees only what came since the last one.
  auto shown = [&card] { return std::exchange(card.shown, {}); };
  EXPECT_EQ(shown(), "normal! ");

  Frame({MouseMoved{{50, 50}}});
  EXPECT_EQ(shown(), "highlighted ");
  Frame({MouseButtonChanged{true}});
  EXPECT_EQ(shown(), "pressed ");
  // At x 150 the pointer is off the card, which ends at 100. While the button is held, leaving
  // shows highlighted and returning shows pressed again; the release over the card still counts as
  // a click.
  Frame({MouseMoved{{150, 50}}});
  Frame({MouseMoved{{50, 50}}, MouseButtonChanged{false}});
  EXPECT_EQ(shown(), "highlighted pressed highlighted ");
  EXPECT_EQ(clicks, 1);

  // The group alone disables the card: neither pointer nor submit may click it, and one transition
  // is shown.
  group.SetInteractable(false);
  Tap({50, 50});
  EXPECT_FALSE(EventSystem::Submit(card.Owner()) && clicks > 1);
  EXPECT_EQ(shown(), "disabled ");
  EXPECT_EQ(clicks, 1);
  group.SetInteractable(true);
  card.SetInteractable(false);
  card.SetInteractable(true);
  EventSystem::Submit(card.Owner());
  EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
  auto& group = Panel({0, 0}, {0, 0}).Add<ToggleGroup>();
  std::string told;
  Toggle* toggles[3];
  for (int i = 0; i < 3; ++i) {
    // The toggles cover x from 0 to 100, 100 to 200 and 200 to 300, so a tap at 150 hits number 1.
    toggles[i] = &Panel({i * 100, 0}, {100, 100}).Add<Toggle>();
    toggles[i]->SetGroup(&group);
    toggles[i]->valueChanged.Subscribe(&listener,
                                       [&told, i](bool isOn) { told += (isOn ? "+" : "-") + std::to_string(i) + " "; });
  }
  auto heard = [&told] { return std::exchange(told, {}); };
  EXPECT_FALSE(group.IsAnyOn());
  Tap({50, 50});
  EXPECT_EQ(heard(), "+0 ");
  Tap({50, 50});
  EXPECT_EQ(heard(), "+0 ");  // it has to stay on, and says so again
  // The toggle that goes off reports before the one that comes on.
  Tap({150, 50});
  EXPECT_EQ(heard(), "-0 +1 ");
  toggles[2]->SetOn(true);
  toggles[2]->SetOn(true);
  EXPECT_EQ(heard(), "-1 +2 ");
  // Silent for the whole group: number 2 goes off without a report as well.
  toggles[0]->SetOnSilently(true);
  EXPECT_EQ(heard(), "");
  EXPECT_EQ(group.FindOn(), toggles[0]);
  // Overrides the rule that one has to stay on, which binds only taps here.
  group.TurnAllOff();
  EXPECT_EQ(heard(), "-0 ");
  EXPECT_FALSE(group.IsAnyOn());

  group.SetAllowsNone(true);
  Tap({50, 50});
  Tap({50, 50});
  EXPECT_EQ(heard(), "+0 -0 ");
}

TEST_F(WidgetsTest, ASliderFollowsThePointerAndTellsOnlyChanges) {
  auto& slider = Panel({100, 0}, {200, 20}).Add<Slider>();
  std::vector<float> told;
  slider.valueChanged.Subscribe(&listener, [&told](float value) { told.push_back(value); });
  slider.SetRange(0, 10);
  slider.SetWholeNumbers(true);
  slider.SetValue(0);
  // The slider runs from x 100 to 300, so 150 means 2.5 of 10 and 152 means 2.6. Both become 3,
  // which is told once; 900 is held at 10.
  Frame({MouseMoved{{150, 10}}, MouseButtonChanged{true}});
  Frame({MouseMoved{{152, 10}}});
  Frame({MouseMoved{{900, 50}}});
  Frame({MouseButtonChanged{false}});
  EXPECT_EQ(told, (std::vector<float>{3, 10}));
  slider.SetValueSilently(4);
  slider.SetValue(4);
  EXPECT_EQ(told.size(), 2u);
  // The value 4 no longer fits, so it is cut to 2 and told.
  slider.SetRange(0, 2);
  EXPECT_EQ(told.back(), 2);
}

// Content 500 high hangs from the top edge of a viewport 100 high, which leaves 400 to scroll.
// Scrolled is 0 at the top and 400 at the bottom.
class ScrollViewTest : public WidgetsTest {
 protected:
  ScrollViewTest() {
    viewport.Transform().SetSizeDelta({100, 100});
    content.Transform().SetPivot({0, 1});
    content.Transform().SetAnchors({0, 1}, {0, 1});
    content.Transform().SetAnchoredPosition({0, 0});
    view.SetContent(&content);
    view.valueChanged.Subscribe(&listener, [this](Vec2 position) { told = position.y; });
    Frame();
  }
  float Scrolled() { return content.Transform().AnchoredPosition().y; }

  // The order matters: the content needs the viewport as its parent, and the view is added to the
  // viewport.
  Object& viewport = Panel({0, 0}, {100, 100});
  Object& content = Panel({0, 0}, {100, 500}, &viewport);
  ScrollView& view = viewport.Add<ScrollView>();
  float told = -1;
};

TEST_F(ScrollViewTest, PositionsGoFromBottomToTop) {
  EXPECT_EQ(view.VerticalPosition(), 1);
  // A quarter up from the bottom is three quarters down from the top: 0.75 of 400 is 300. The
  // listener hears of it only in the next frame.
  view.SetVerticalPosition(0.25f);
  EXPECT_FLOAT_EQ(Scrolled(), 300);
  EXPECT_FLOAT_EQ(view.VerticalPosition(), 0.25f);
  EXPECT_EQ(told, 1);
  Frame();
  EXPECT_FLOAT_EQ(told, 0.25f);

  // Content smaller than the viewport has nowhere to scroll, so it counts as at the top and glides
  // back there.
  content.Transform().SetSizeDelta({100, 60});
  Frame();
  Frame();
  EXPECT_EQ(view.VerticalPosition(), 1);
  for (int i = 0; i < 60; ++i) Frame();
  EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, ItIsDraggedGlidesOnAndSpringsBack) {
  Frame({MouseMoved{{50, 20}}, MouseButtonChanged{true}});
  for (int y = 30; y <= 80; y += 10) Frame({MouseMoved{{50, y}}});
  float dragged = Scrolled();
  EXPECT_GT(dragged, 40);
  Frame({MouseButtonChanged{false}});
  for (int i = 0; i < 10; ++i) Frame();
  EXPECT_GT(Scrolled(), dragged + 10);

  view.SetVerticalPosition(1);
  Frame({MouseMoved{{50, 90}}, MouseButtonChanged{true}});
  // The pointer pulls 90 beyond the top, but the content follows less than 60 of it.
  for (int y = 80; y >= 0; y -= 10) Frame({MouseMoved{{50, y}}});
  EXPECT_LT(Scrolled(), -10);
  EXPECT_GT(Scrolled(), -60);  // gives way, but ever less
  Frame({MouseButtonChanged{false}});
  for (int i = 0; i < 60; ++i) Frame();
  EXPECT_NEAR(Scrolled(), 0, 0.01f);

  // One wheel step moves 60. Nine steps back from 120 would pass the top, yet the content stops at
  // 0 in the same frame.
  Frame({WheelTurned{{0, -2}}});
  EXPECT_NEAR(Scrolled(), 120, 0.01f);
  Frame({WheelTurned{{0, 9}}});
  EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

}  // namespace
