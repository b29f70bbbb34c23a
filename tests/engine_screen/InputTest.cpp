/*
 * Feeds input events to Interaction and checks which components hear of them and in what order,
 * and what Input itself reports. The handlers all write into one shared string; Frame() pushes its
 * events, steps the world once and takes the string away, so an expected text is the whole story
 * of one frame. Panels are 100 high from y 0, so pointers at y 5 differ only in where they are
 * across. The last test starts from SDL events, which WindowInput turns into the engine's own.
 */
#include <gtest/gtest.h>

#include "engine/input/EventSystem.h"
#include "engine/input/Interaction.h"
#include "engine/input/WindowInput.h"
#include "engine/window/Window.h"
#include "tests/engine_screen/FlatPicker.h"

using namespace Engine;

namespace {

std::string story;  // what the handlers heard, in order

struct Presses : Component, PressHandler {
  void OnPressed(const Pointer&) override { story += Owner().Name() + " pressed. "; }
  void OnReleased(const Pointer&) override { story += Owner().Name() + " released. "; }
  void OnClicked(const Pointer&) override {
    story += Owner().Name() + " clicked. ";
    // Blocks from within the click, so a test sees what becomes of other presses in the midst of a
    // frame.
    if (blocks) EventSystem::SetBlocked(true);
  }
  bool blocks = false;
};
struct Hovers : Component, HoverHandler {
  void OnPointerEntered(const Pointer&) override { story += Owner().Name() + " entered. "; }
  void OnPointerLeft(const Pointer&) override { story += Owner().Name() + " left. "; }
};
struct Drags : Component, DragHandler, ScrollHandler {
  void OnDragBegan(const Pointer&) override { story += Owner().Name() + " drag. "; }
  void OnDragged(const Pointer& p) override { story += "by " + std::to_string(static_cast<int>(p.delta.x)) + ". "; }
  void OnDragEnded(const Pointer&) override { story += Owner().Name() + " drop. "; }
  void OnScrolled(const Pointer&, Vec2 lines) override { story += "wheel " + std::to_string(int(lines.y)) + ". "; }
};
struct Selects : Component, SelectHandler, KeyHandler {
  void OnSelected() override { story += Owner().Name() + " selected. "; }
  void OnDeselected() override { story += Owner().Name() + " deselected. "; }
  void OnKeystroke(const Keystroke& stroke) override {
    // A command is marked with ^. Typed text is written as it is, a key without text by its name.
    story += (stroke.isCommand ? "^" : "") + (stroke.text.empty() ? NameOf(stroke.key) : stroke.text) + " ";
  }
};

class InputTest : public testing::Test {
 protected:
  InputTest() {
    system = &Object::Create("Events").Add<EventSystem>();
    // The string outlives each test, so leftovers of the one before have to go.
    story.clear();
  }
  Object& Panel(const char* name, float x, float width, Object* parent = nullptr) {
    auto& object = Object::Create(name, parent);
    // With the pivot in the corner, a panel covers x to x + width.
    object.Transform().SetPivot({0, 0});
    object.Transform().SetSizeDelta({width, 100});
    object.Transform().SetPosition({x, 0, 0});
    return object;
  }
  std::string Frame(std::initializer_list<InputEvent> events = {}) {
    for (auto& event : events) input.Push(event);
    world.Step(0.1f);
    return std::exchange(story, {});
  }

  World world;
  Input input;
  FlatPicker picker;
  Interaction interaction{input, picker};
  EventSystem* system;
};

// The icon takes no presses, so its parent, the button, gets them. Hovering is told to both, the
// inner one first.
TEST_F(InputTest, APressClicksTheFirstAncestorThatTakesIt) {
  auto& button = Panel("Button", 0, 100);
  button.Add<Presses>();
  button.Add<Hovers>();
  Panel("Icon", 20, 20, &button).Add<Hovers>();

  // A press and a release that arrive together take two frames.
  EXPECT_EQ(Frame({MouseMoved{{25, 5}}, MouseButtonChanged{true}, MouseButtonChanged{false}}),
            "Icon entered. Button entered. Button pressed. ");
  // The release waits for the next frame, so that a tap shorter than a frame is still seen as down
  // by those who ask Input once a frame.
  EXPECT_TRUE(input.Primary().wentDown);
  EXPECT_TRUE(system->IsPointerOverInterface());
  EXPECT_EQ(Frame(), "Button released. Button clicked. ");

  // Moved within the button it still is a click, released elsewhere it isn't.
  Frame({MouseButtonChanged{true}});
  EXPECT_EQ(Frame({MouseMoved{{95, 5}}, MouseButtonChanged{false}}), "Icon left. Button released. Button clicked. ");
  Frame({MouseButtonChanged{true}});
  EXPECT_EQ(Frame({MouseMoved{{300, 5}}, MouseButtonChanged{false}}), "Button left. Button released. ");
  EXPECT_FALSE(system->IsPointerOverInterface());
}

// The threshold lies between 4 and 10: at 104 nothing happens yet, at 110 the list takes over, and
// the cell is released without a click.
TEST_F(InputTest, ADragBeyondTheThresholdTakesThePressFromWhatLiesInside) {
  auto& list = Panel("List", 0, 500);
  list.Add<Drags>();
  Panel("Cell", 0, 500, &list).Add<Presses>();
  EXPECT_EQ(Frame({MouseMoved{{100, 5}}, MouseButtonChanged{true}}), "Cell pressed. ");
  EXPECT_EQ(Frame({MouseMoved{{104, 5}}}), "");
  // The first step is counted from the last frame, not from the press: 110 - 104 = 6.
  EXPECT_EQ(Frame({MouseMoved{{110, 5}}}), "Cell released. List drag. by 6. ");
  // The list ends at 500, but a drag under way goes on outside it.
  EXPECT_EQ(Frame({MouseMoved{{600, 5}}}), "by 490. ");
  // The way back, 100 - 600, is told before the drop, so no part of the movement is lost.
  EXPECT_EQ(Frame({MouseMoved{{100, 5}}, MouseButtonChanged{false}}), "by -500. List drop. ");
  EXPECT_EQ(Frame({WheelTurned{{0, -2}}}), "wheel -2. ");
}

// Each finger keeps its own press and its own place; the first also serves as the primary pointer.
// The mouse, which didn't move, is over nothing.
TEST_F(InputTest, FingersArePointersOfTheirOwn) {
  Panel("A", 0, 100).Add<Presses>();
  Panel("B", 200, 100).Add<Presses>();
  EXPECT_EQ(Frame({TouchBegan{0, {5, 5}}, TouchBegan{1, {205, 5}}, TouchBegan{2, {500, 5}}}), "A pressed. B pressed. ");
  EXPECT_TRUE(input.Primary().wentDown);
  EXPECT_EQ(input.PointerPosition(), Vec2(5, 5));
  EXPECT_TRUE(system->IsPointerOverInterface(1));
  EXPECT_FALSE(system->IsPointerOverInterface(2));
  EXPECT_FALSE(system->IsPointerOverInterface(Pointer::kMouse));
  // Told by finger, not in the order of the events. Finger 0 ends over B but began on A, so A is
  // released without a click; B's click comes from finger 1.
  EXPECT_EQ(Frame({TouchEnded{1}, TouchMoved{0, {205, 5}}, TouchEnded{0}}), "A released. B released. B clicked. ");
}

TEST_F(InputTest, APressSelectsAndTheSelectedHearsKeys) {
  auto& field = Panel("Field", 0, 100);
  field.Add<Selects>();
  EXPECT_EQ(Frame({MouseMoved{{5, 5}}, MouseButtonChanged{true}}), "Field selected. ");
  EXPECT_TRUE(system->HasPressSelected());
  // Backspace goes down twice with no release between, as a held key repeats, and is heard twice.
  // Control counts as held for its own stroke already, hence ^LeftControl.
  EXPECT_EQ(Frame({MouseButtonChanged{false}, TextTyped{"é"}, KeyChanged{Key::Backspace, true},
                   KeyChanged{Key::Backspace, true}, KeyChanged{Key::LeftControl, true}, KeyChanged{Key::V, true}}),
            "é Backspace Backspace ^LeftControl ^V ");
  EXPECT_TRUE(input.AnyKeyWentDown() && input.WentDown(Key::V));
  // True only in the frame of the press that selected.
  EXPECT_FALSE(system->HasPressSelected());
  EXPECT_EQ(Frame({MouseMoved{{300, 5}}, MouseButtonChanged{true}}), "Field deselected. ");
}

// Control or the left Alt keep typed text out. The right Alt, which is AltGr on many keyboards,
// lets it in, even along with the left Control that some systems report with it.
TEST_F(InputTest, AShortcutWritesNothingButAltGrDoes) {
  struct Case {
    std::vector<Key> held;
    std::string written;
  };
  for (auto& [held, written] : {Case{{Key::LeftAlt}, ""}, Case{{Key::RightAlt}, "@"}, Case{{Key::RightControl}, ""},
                                Case{{Key::LeftControl, Key::RightAlt}, "@"}, Case{{Key::LeftShift}, "@"}}) {
    for (Key key : held) input.Push(KeyChanged{key, true});
    Frame({TextTyped{"@"}});
    EXPECT_EQ(input.TypedText(), written) << NameOf(held.front());
    // Released again, or the next case would start with these keys held.
    for (Key key : held) input.Push(KeyChanged{key, false});
    Frame();
  }
}

TEST_F(InputTest, BlockedInputCancelsWhatIsUnderWay) {
  auto& first = Panel("First", 0, 100).Add<Presses>();
  first.blocks = true;
  Panel("Second", 200, 100).Add<Presses>();
  Frame({TouchBegan{0, {5, 5}}, TouchBegan{1, {205, 5}}});
  // The first click blocks input, so in the same frame the second press is called off: released,
  // not clicked.
  EXPECT_EQ(Frame({TouchEnded{0}}), "First released. First clicked. Second released. ");
  // The block holds for all event systems: a new one doesn't become current either.
  Object::Create("More").Add<EventSystem>();
  EXPECT_EQ(EventSystem::Current(), nullptr);
  // This press was already called off, so the finger's end has nothing left to tell.
  EXPECT_EQ(Frame({TouchEnded{1}}), "");
  EventSystem::SetBlocked(false);
  EXPECT_EQ(EventSystem::Current(), system);
  system->SetEnabled(false);
  EXPECT_NE(EventSystem::Current(), system);
}

TEST_F(InputTest, NamedInputsJoinKeysAndGamepads) {
  // A slight 0.1 on the stick counts as rest, so the axis reads 0; -0.8 further down comes through
  // unchanged.
  Frame({GamepadAdded{7, "Pad"}, GamepadAxisMoved{7, 0, 0.1f}, GamepadButtonChanged{7, 0, true}});
  EXPECT_EQ(input.Gamepads()[0].name, "Pad");
  EXPECT_TRUE(input.Button("Submit").wentDown);
  EXPECT_EQ(input.Axis("Horizontal"), 0);
  Frame({GamepadAxisMoved{7, 0, -0.8f}, KeyChanged{Key::Up, true}});
  EXPECT_FLOAT_EQ(input.Axis("Horizontal"), -0.8f);
  EXPECT_EQ(input.Axis("Vertical"), 1);
  // The gamepad goes while its stick is still at -0.8; the axis has to fall back to 0 without an
  // event that says so.
  Frame({GamepadRemoved{7}, KeyChanged{Key::Up, false}, KeyChanged{Key::KeypadEnter, true}});
  EXPECT_TRUE(input.Button("Submit").wentDown);
  EXPECT_EQ(input.Axis("Horizontal"), 0);
  EXPECT_EQ(input.Axis("Vertical"), 0);
  // Down and up in one frame still move the axis for that frame; it rests again in the next.
  Frame({KeyChanged{Key::Right, true}, KeyChanged{Key::Right, false}});
  EXPECT_EQ(input.Axis("Horizontal"), 1);
  Frame({});
  EXPECT_EQ(input.Axis("Horizontal"), 0);
}

TEST_F(InputTest, AWindowsEventsAreMeasuredInPixelsFromBelow) {
  // SDL picks its driver when its video starts, so this comes before the window.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window window("", 200, 100, false);
  SDL_Window* shown = SDL_GL_GetCurrentWindow();
  WindowInput events(input);
  Vec2 screen(400, 200);  // two pixels a unit
  auto take = [&](SDL_Event event) { events.Take(event, screen); };

  SDL_Event press{};
  press.button = {.type = SDL_MOUSEBUTTONDOWN, .windowID = SDL_GetWindowID(shown), .button = SDL_BUTTON_LEFT};
  press.button.x = 50;
  press.button.y = 10;
  take(press);
  auto finger = [&](SDL_EventType type, SDL_FingerID id) {
    SDL_Event event{};
    // Fingers come as shares of the window, with y from above: 0.25 * 400 = 100 and 200 - 0.25 *
    // 200 = 150.
    event.tfinger = {.type = type, .fingerId = id, .x = 0.25f, .y = 0.25f};
    take(event);
  };
  finger(SDL_FINGERDOWN, 1001);
  finger(SDL_FINGERDOWN, 1002);
  Frame();
  EXPECT_TRUE(input.MouseButton().wentDown);
  ASSERT_EQ(input.Touches().size(), 2u);
  EXPECT_EQ(input.Touches()[1].finger, 1);
  EXPECT_EQ(input.Touches()[1].position, Vec2(100, 150));
  finger(SDL_FINGERUP, 1001);
  finger(SDL_FINGERDOWN, 1003);  // takes the number that is free again
  // The old finger's end and the new one's start share number 0, so they take a frame each. The
  // new touch is then listed last, behind finger 1.
  Frame();
  EXPECT_EQ(input.Touches().size(), 2u);
  Frame();
  EXPECT_EQ(input.Touches().back().finger, 0);
  press.type = SDL_MOUSEBUTTONUP;
  take(press);
  Frame();
  // The middle of the mouse's unit: (50 + 0.5) * 2 = 101 across, and 200 - (10 + 0.5) * 2 = 179
  // from below.
  EXPECT_EQ(input.PointerPosition(), Vec2(101, 179));
}

}  // namespace
