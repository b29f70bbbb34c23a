/*
 * Checks how keys, a gamepad and taps move the focus, and which layer hears the back key. Most
 * tests place named buttons, press keys through the driver and compare the names that had the
 * focus after each, as collected by After. Layers decide which controls can be reached at all, and
 * links between controls or their order decide where Tab goes. Frames are stepped between an input
 * and its check, because the focus settles during them.
 */
#include <SDL_gamecontroller.h>
#include <gtest/gtest.h>

#include "engine/widgets/Button.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Slider.h"
#include "tests/support/Screen.h"
#include "ui/UINavigationManager.h"

using namespace Tessivar;
using Engine::Button;
using Engine::Vec2;

namespace {

struct NavigationTest : testing::Test {
  Screen screen;
  UINavigationManager& manager = *screen.application.UINavigationManager();

  // Puts the Focusable on the same object as the button, so that the name of the focus is the
  // button's. Larger y values lie higher on the screen.
  Focusable& PutFocusable(const std::string& name, Vec2 position, Engine::Object* parent = nullptr) {
    return screen.Put<Button>(name, position, parent).Owner().Add<Focusable>();
  }
  std::string Focused() { return manager.CurrentFocusable() ? manager.CurrentFocusable()->Owner().Name() : ""; }
  // The focus after each key.
  std::string After(std::initializer_list<const char*> keys) {
    std::string story;
    for (auto* key : keys) {
      screen.driver.Press(key);
      // Two frames let the focus settle. Without a focus the name is empty, so such a key adds
      // just a blank to the story.
      screen.driver.Step(2);
      story += Focused() + " ";
    }
    return story;
  }
};

TEST_F(NavigationTest, KeysMoveTheFocusToWhatLiesThere) {
  //  A      B
  //     C
  //  D
  auto& a = PutFocusable("A", {-200, 150});
  auto& b = PutFocusable("B", {200, 150});
  PutFocusable("C", {-100, 20});
  auto& d = PutFocusable("D", {-200, -100});
  // D lies far below A, but the link makes it the next for Tab, and the link back serves
  // Shift+Tab. The arrows go by position.
  a.SetNext(&d);
  d.SetPrevious(&a);
  screen.driver.Step();
  // Left from B picks A, straight across, although C is nearer: about 327 units away against 400.
  // The last Down finds nothing below D and leaves the focus there.
  EXPECT_EQ(After({"Tab", "Tab", "Shift+Tab", "Right", "Left", "Down", "Down", "Down"}), "A D A B A C D D ");

  // One that cannot be pressed is passed over.
  b.Selectable()->SetInteractable(false);
  // From D, Up reaches C and then A. With B out of use, Right finds C, which lies to the right of
  // A and lower.
  EXPECT_EQ(After({"Up", "Up", "Right"}), "C A C ");
  int pressed = 0;
  screen.driver.Get<Button>("C").clicked.Subscribe(&b, [&] { ++pressed; });
  EXPECT_EQ(After({"Enter"}), "C ");
  EXPECT_EQ(pressed, 1);
}

// One and Two link to each other and both are disabled, so a search that just follows the links
// would never end. It has to give up and leave the focus on Start.
TEST_F(NavigationTest, ARingOfDisabledControlsIsNoTrap) {
  auto& start = PutFocusable("Start", {0, 100});
  auto& one = PutFocusable("One", {0, 0});
  auto& two = PutFocusable("Two", {0, -100});
  start.SetNext(&one);
  one.SetNext(&two);
  two.SetNext(&one);
  screen.driver.Step();
  // Disabled only after a frame, when the links are already in place.
  one.Selectable()->SetInteractable(false);
  two.Selectable()->SetInteractable(false);
  EXPECT_EQ(After({"Tab", "Tab"}), "Start Start ");
}

// The tree's order, not the places, says what comes next; links of their own go first.
TEST_F(NavigationTest, TabGoesRoundInARing) {
  auto& popup = screen.driver.World().Instantiate("widgets/popup");
  PutFocusable("A", {0, 0}, &popup);
  auto& b = PutFocusable("B", {-200, 0}, &popup);
  auto& c = PutFocusable("C", {0, 100}, &popup);
  // Created before E, so that D, though one level deeper, comes between B and E in the tree's
  // order.
  auto& group = Engine::Object::Create("Group", &popup);
  PutFocusable("D", {200, 0}, &group);
  auto& e = PutFocusable("E", {100, 0}, &popup);
  screen.driver.Step();
  c.Selectable()->SetInteractable(false);
  // C is disabled and passed over; after E the ring closes at A. Backwards from A it is E, D and
  // B.
  EXPECT_EQ(After({"Tab", "Tab", "Tab", "Tab", "Tab"}), "A B D E A ");
  EXPECT_EQ(After({"Shift+Tab", "Shift+Tab", "Shift+Tab"}), "E D B ");
  // The link leads from B straight to E, past D; E has none, so Tab goes on round the ring to A.
  b.SetNext(&e);
  EXPECT_EQ(After({"Tab", "Tab"}), "E A ");
}

// A screen and what stands beside it, below an open popup that keeps the focus to itself.
TEST_F(NavigationTest, TabGoesFromTheScreenToThePanelAndBackWhereALostFocusStays) {
  // Makes a panel with a layer whose ring is closed; only the popup below is modal and shuts out
  // the others.
  auto makeLayer = [this](const char* name, bool isModal) -> Engine::Object& {
    auto& object = screen.Panel(name);
    auto& layer = object.Add<FocusableLayer>();
    SetField(layer, "modal", isModal);
    SetField(layer, "ring", true);
    return object;
  };
  auto& panel = makeLayer("Panel", false);
  auto& banner = PutFocusable("Banner", {300, 100}, &panel);
  PutFocusable("Close", {300, 0}, &panel);
  auto& menu = makeLayer("Menu", false);
  // Marked as the place to begin, so the first Tab lands here although the panel was created
  // earlier.
  SetField(PutFocusable("Play", {0, 0}, &menu), "firstFocusable", true);
  PutFocusable("Rules", {0, -100}, &menu);
  screen.driver.Step();
  // After Rules, the last of the menu, Tab goes on to the panel's Banner, and after Close back to
  // Play. Shift+Tab crosses the same border the other way.
  EXPECT_EQ(After({"Tab", "Tab", "Tab", "Tab", "Tab", "Shift+Tab"}), "Play Rules Banner Close Play Close ");
  After({"Shift+Tab"});
  // The focus stands on Banner when it vanishes. It must pass to Close in the same panel, not jump
  // to the menu.
  banner.Owner().SetActive(false);
  screen.driver.Step(3);
  EXPECT_EQ(Focused(), "Close");

  auto& popup = makeLayer("Popup", true);
  PutFocusable("Yes", {0, 50}, &popup);
  PutFocusable("No", {0, -50}, &popup);
  screen.driver.Step(2);
  // The first Tab already gives No, because the popup has drawn the focus to Yes when it opened.
  // Menu and panel are out of reach from then on.
  EXPECT_EQ(After({"Tab", "Tab", "Tab"}), "No Yes No ");
}

TEST_F(NavigationTest, BackDropsTheFocusThenReachesTheTopmostLayer) {
  PutFocusable("Below", {0, 100});
  std::string story;
  auto& popup = screen.Panel("Popup");
  auto& layer = popup.Add<FocusableLayer>();
  PutFocusable("Inside", {0, 0}, &popup);
  layer.OnBackAction.Subscribe(&layer, [&] { story += "popup "; });
  // Subscribed to show that the popup's layer keeps the back key to itself.
  manager.OnBackAction.Subscribe(&layer, [&] { story += "application "; });
  screen.driver.Step();
  EXPECT_EQ(After({"Tab", "Up"}), "Inside Inside ");  // the modal layer hides the one below
  // The first Escape only takes the focus away, and no handler hears of it; the second one reaches
  // the popup.
  EXPECT_EQ(After({"Escape"}), " ");
  EXPECT_EQ(story, "");
  After({"Escape"});
  EXPECT_EQ(story, "popup ");  // nobody below hears of it

  // With the popup hidden, its layer no longer shuts out the button below.
  popup.SetActive(false);
  EXPECT_EQ(After({"Tab"}), "Below ");
}

// The table's slide comes up while a popup is open, and the next sheet of a sign-in while an alert lies over it.
TEST_F(NavigationTest, KeysAreForWhatThePlayerSeesWhateverComesUpBelow) {
  auto& world = screen.driver.World();
  std::string story;
  auto hear = [&](Engine::Object& object, const char* name) {
    // A layer that the object already has is used, so that none gets a second. The handler assigns
    // instead of appending, so the story names whoever heard the key last.
    auto* found = object.Find<FocusableLayer>();
    auto& layer = found ? *found : object.Add<FocusableLayer>();
    layer.OnBackAction.Subscribe(&layer, [&story, name] { story = name; });
  };
  auto back = [&] {
    After({"Escape"});
    return story;
  };
  auto& settings = world.Instantiate("widgets/popup");
  hear(settings, "settings");
  // The slide comes up later than the settings but lies below them, so it hears the key only once
  // they are closed.
  hear(screen.Panel("Slide"), "slide");
  EXPECT_EQ(back(), "settings");
  settings.SetActive(false);
  EXPECT_EQ(back(), "slide");

  auto& signIn = world.Instantiate("widgets/popup");
  world.KeepAcrossScenes(signIn);
  hear(signIn, "sign-in");
  auto& alert = world.Instantiate("widgets/popup");
  hear(alert, "alert");
  world.KeepAcrossScenes(alert);
  EXPECT_EQ(back(), "alert");
  // The sheet belongs to the sign-in, which lies under the alert. Neither its late arrival nor the
  // return of the settings may draw the key away from the alert.
  hear(Engine::Object::Create("Sheet", &signIn), "sheet");
  settings.SetActive(true);
  EXPECT_EQ(back(), "alert");
  alert.SetActive(false);
  // With the alert gone, the sheet comes before the sign-in that contains it and before the
  // settings.
  EXPECT_EQ(back(), "sheet");
}

// With a gamepad something always has the focus, except on the way back.
TEST_F(NavigationTest, AGamepadGetsBackAndIsNotMovedTwiceByAHeldStick) {
  PutFocusable("A", {-200, 0});
  PutFocusable("B", {0, 0});
  PutFocusable("C", {200, 0});
  auto& input = screen.driver.Input();
  // Presses and releases, each with a frame of its own, and returns the name of the focus
  // afterwards.
  auto press = [&](int button) {
    for (bool isDown : {true, false}) {
      input.Push(Engine::GamepadButtonChanged{1, button, isDown});
      screen.driver.Step();
    }
    return Focused();
  };
  input.Push(Engine::GamepadAdded{1, "Pad"});
  screen.driver.Step(2);
  // The arrival of a gamepad is enough to set the focus, without any button.
  EXPECT_EQ(Focused(), "A");
  input.Push(Engine::GamepadAxisMoved{1, SDL_CONTROLLER_AXIS_LEFTX, 1});
  // The stick stays pushed for five frames, but the focus may move only once, to B and not on to
  // C.
  screen.driver.Step(5);
  EXPECT_EQ(Focused(), "B");

  int back = 0;
  manager.OnBackAction.Subscribe(&manager, [&] { ++back; });
  // The first press only drops the focus, so the counter stays at 0. The second one counts as
  // back, and afterwards the focus returns to A by itself.
  EXPECT_EQ(press(SDL_CONTROLLER_BUTTON_B), "");
  EXPECT_EQ(back, 0);
  press(SDL_CONTROLLER_BUTTON_B);
  EXPECT_EQ(back, 1);
  EXPECT_EQ(Focused(), "A");
}

TEST_F(NavigationTest, TheFocusFollowsWhereOneBeginsUntilThePlayerMovesIt) {
  auto& table = screen.Panel("Table");
  // Such a layer gives no control the focus until one marked as the first turns up, so Menu alone
  // doesn't get it.
  SetField(table.Add<FocusableLayer>(), "waitsForFirst", true);
  PutFocusable("Menu", {-200, 0}, &table);
  auto now = [this] {
    screen.driver.Step(2);
    return Focused();
  };
  screen.driver.Input().Push(Engine::GamepadAdded{1, "Pad"});
  EXPECT_EQ(now(), "");
  SetField(PutFocusable("Card", {0, 0}, &table), "firstFocusable", true);
  EXPECT_EQ(now(), "Card");
  auto& pass = PutFocusable("Pass", {0, -100}, &table);
  EXPECT_EQ(now(), "Card");
  // An only choice outranks the first focusable and draws the focus away from Card; when it
  // vanishes, Card gets it back.
  pass.SetOnlyChoice(true);
  EXPECT_EQ(now(), "Pass");
  pass.Owner().SetActive(false);
  EXPECT_EQ(now(), "Card");

  // From here on the player has moved the focus himself, so the return of Pass must not take it
  // from Menu.
  EXPECT_EQ(After({"Left"}), "Menu ");
  pass.Owner().SetActive(true);
  EXPECT_EQ(now(), "Menu");
}

TEST_F(NavigationTest, NoWayFurtherLeavesAControlItsSize) {
  auto& small = PutFocusable("Small", {0, 0}).Owner().Transform();
  // A scale other than 1 shows whether a control returns to its own size or to a fixed one.
  small.SetLocalScale(Engine::Vec3(0.5f));
  screen.driver.Step();
  // Short frames let the checks catch the control while its size is still changing.
  screen.driver.SetStep(0.02f);
  After({"Tab", "Left"});
  EXPECT_GT(small.LocalScale().x, 0.5f);
  After({"Left"});
  // 0.55 is a tenth above 0.5. A second push during the growth must not start from the enlarged
  // size, or the control would get bigger each time.
  EXPECT_LE(small.LocalScale().x, 0.55f);
  screen.driver.Step(20);
  EXPECT_EQ(small.LocalScale().x, 0.5f);
}

TEST_F(NavigationTest, KeysOpenADropDownAndChooseFromIt) {
  auto& languages = *screen.driver.World().Instantiate("widgets/dropdown", &screen.canvas).Find<Engine::Dropdown>();
  for (auto* language : {"Deutsch", "English", "Polski"}) languages.AddOption({language, {}});
  screen.driver.Step();
  // Tab sets the focus, Enter opens the list, Down goes from the first language to the second, and
  // Enter chooses it: index 1.
  After({"Tab", "Enter", "Down", "Enter"});
  EXPECT_EQ(languages.Value(), 1);
  // Opens the list again; the first Escape drops the focus and only the second closes the list.
  After({"Enter", "Escape"});
  EXPECT_TRUE(languages.IsOpen());  // only the focus went
  After({"Escape"});
  EXPECT_FALSE(languages.IsOpen());
}

TEST_F(NavigationTest, ArrowsMoveASliderThatHasTheFocus) {
  auto& volume = *screen.driver.World().Instantiate("widgets/slider", &screen.canvas).Find<Engine::Slider>();
  PutFocusable("Right", {300, 0});
  PutFocusable("Below", {0, -100});
  screen.driver.Step();
  // Right and Left change the value instead of moving on to the button at the side. Three steps up
  // and one down leave two, which make 0.2.
  EXPECT_EQ(After({"Tab", "Right", "Right", "Right", "Left"}), "slider slider slider slider slider ");
  EXPECT_FLOAT_EQ(volume.Value(), 0.2f);
  volume.SetRange(0, 3);
  // With whole numbers each key moves the value by 1, so two presses reach 2.
  volume.SetWholeNumbers(true);
  After({"Right", "Right"});
  EXPECT_EQ(volume.Value(), 2);
  // At the upper end further presses still don't leave the slider. Down isn't used by it and moves
  // the focus as usual.
  EXPECT_EQ(After({"Right", "Right", "Down"}), "slider slider Below ");
}

TEST_F(NavigationTest, InputIsBlockedUntilEveryRequestHasEnded) {
  int pressed = 0;
  auto& button = screen.Put<Button>("Play", {0, 0});
  button.clicked.Subscribe(&button, [&] { ++pressed; });
  manager.BeginIgnoringInteractionEvents("popup");
  manager.BeginIgnoringInteractionEvents("scene");
  // Two requests are open under different names, so the end of one must not let input through yet.
  manager.EndIgnoringInteractionEvents("popup");
  screen.driver.Tap("Play");
  screen.driver.Step();
  EXPECT_EQ(pressed, 0);
  manager.EndIgnoringInteractionEvents("scene");
  screen.driver.Tap("Play");
  // One, not two: the tap made during the block was dropped, not kept for later.
  EXPECT_EQ(pressed, 1);
}

TEST_F(NavigationTest, ATapOpensAFieldAndTabGoesOnTypingInTheNext) {
  auto& first = screen.Put<Engine::InputField>("First", {0, 100});
  auto& second = screen.Put<Engine::InputField>("Second", {0, 0});
  // The link tells Tab where to go on from the first field.
  first.Owner().Add<Focusable>().SetNext(&second.Owner().Add<Focusable>());
  screen.driver.Step();
  screen.driver.Tap("First");
  screen.driver.Step(2);
  screen.driver.Type("a");
  // Has to move the typing along with the focus, so that "b" needs no further tap.
  screen.driver.Press("Tab");
  screen.driver.Step(2);
  screen.driver.Type("b");
  EXPECT_EQ(first.Text() + second.Text(), "ab");
  screen.driver.Press("Enter");
  screen.driver.Step(2);
  // Enter ends the typing, but the focus stays on the field, so keys can go on from there.
  EXPECT_FALSE(second.IsFocused());
  EXPECT_EQ(Focused(), "Second");
}

}  // namespace
