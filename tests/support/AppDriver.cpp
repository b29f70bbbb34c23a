/*
 * Plays an application from test code, frame by frame. Find turns a name into an object, PixelsOf
 * and Reach turn the object into a pixel, and the input methods push events and call Step, which
 * moves the fixed clock and then the world. Load and both waits get on by Step as well. Pixels
 * have y down here, and Flip converts them where the engine is asked or told. Show takes the clock
 * away that Step needs, so it comes last.
 */
#include "tests/support/AppDriver.h"

#include <SDL_gamecontroller.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <numeric>
#include <ranges>
#include <set>
#include <thread>

#include "engine/core/Jobs.h"
#include "engine/core/Utf8.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/ScenePicker.h"
#include "engine/input/Dispatch.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Fields.h"

using namespace Engine;

namespace {

ScreenFacts FactsOf(Vec2 size, float dpi) { return {size, dpi, {0, 0, size.x, size.y}}; }

void EachActive(Object& object, const std::function<void(Object&)>& visit) {
  if (!object.IsActive()) return;
  visit(object);
  for (size_t i = 0; i < object.ChildCount(); ++i) EachActive(object.Child(i), visit);
}

// A button's label and its face, for instance.
bool ArePressedTogether(Object& one, const Object& other) {
  auto* handler = FindHandler<PressHandler>(&one);
  // Without the test for null, two objects that have no handler would count as pressed together.
  return handler && handler == FindHandler<PressHandler>(const_cast<Object*>(&other));
}

// How many letters have to be added, left out or changed to get from one name to the other; case doesn't count.
size_t Distance(std::string_view from, std::string_view to) {
  // row[j] is the distance from the letters of from read so far to the first j letters of to. From
  // "ab" to "b" the row goes 0 1, then 1 1, then 2 1; its last entry, 1, is the result.
  std::vector<size_t> row(to.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (size_t i = 0; i < from.size(); ++i) {
    size_t diagonal = std::exchange(row[0], i + 1);
    for (size_t j = 0; j < to.size(); ++j) {
      size_t changed = diagonal + (std::tolower(from[i]) != std::tolower(to[j]));
      diagonal = row[j + 1];
      row[j + 1] = std::min({changed, diagonal + 1, row[j] + 1});
    }
  }
  return row.back();
}

// The last name is the object's own; those before it are of ancestors, in their order.
bool HasPath(const Object* object, std::string_view path) {
  // Read from the back: for "Menu/Play" the object itself must be called Play, and only then are
  // parents climbed until one is called Menu. The nearest such ancestor will do, as it leaves the
  // most ancestors for the names before it.
  bool isOwnName = true;
  while (!path.empty()) {
    auto slash = path.rfind('/');
    auto name = slash == path.npos ? path : path.substr(slash + 1);
    while (object && object->Name() != name && !isOwnName) object = object->Parent();
    if (!object || object->Name() != name) return false;
    object = object->Parent();
    isOwnName = false;
    path = slash == path.npos ? std::string_view() : path.substr(0, slash);
  }
  return true;
}

struct {
  Ref<Object> object;
  Vec2 pixel{0};
  double time = 0;
} lastTap;

}  // namespace

AppDriver::NoDevices::NoDevices() {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
}

AppDriver::AppDriver(const Setup& setup) : _application(FactsOf(setup.screen, setup.dpi)), _step(setup.step) {
  if (setup.compose) setup.compose();
  if (!setup.scene.empty()) Load(setup.scene);
}

void AppDriver::Load(const std::string& scene) {
  auto loading = World().LoadScene(scene);
  WaitUntil([&] { return loading->IsDone(); });
  if (!loading->Target()) throw std::runtime_error("the scene " + scene + " cannot be loaded");
}

void AppDriver::SetScreen(Vec2 size) { World().SetScreen(FactsOf(size, World().Screen().dpi)); }

void AppDriver::Step(int frames) {
  // Once a wait for the pool has run out, later frames pass 0, so a long job costs the full wait
  // once and not in each frame. The clock moves before the world, so that the frame reads the new
  // time.
  for (int i = 0; i < frames; ++i) {
    // What the pool was given is done by the next frame, as long as it ends at all: so that runs are alike.
    _isPoolBusy = !Jobs::WaitUntilIdle(_isPoolBusy ? 0 : 0.5);
    _clock->Advance(_step);
    World().Step(_step);
    // An object that went away and came back counts as new to Tap, even at the same pixel.
    if (lastTap.object && !lastTap.object->IsActiveInTree()) lastTap.object = nullptr;
  }
}

bool AppDriver::WaitUntil(const std::function<bool()>& condition, float seconds) {
  double end = _clock->Seconds() + seconds;
  while (!condition()) {
    // The condition is tested before the time, so it gets a last chance after the final frame. 10
    // seconds at a step of 0.1 are about 100 frames, however long they really take.
    if (_clock->Seconds() >= end) return false;
    // Gives the pool some real time; otherwise the game's time could run out while a job is still
    // at work.
    if (_isPoolBusy) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Step();
  }
  return true;
}

bool AppDriver::Await(const std::function<bool()>& condition, double seconds) {
  auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Step();
  }
  return true;
}

Object* AppDriver::Find(std::string_view what) {
  // 0 means that no number was given; "Cell#2" gives 3 and so picks found[2]. A mark without
  // digits alone behind it stays part of the name.
  size_t index = 0;
  auto name = what;
  if (auto mark = what.rfind('#'); mark != what.npos && mark + 1 < what.size()) {
    auto digits = what.substr(mark + 1);
    if (digits.find_first_not_of("0123456789") == digits.npos) {
      index = std::stoul(std::string(digits)) + 1;
      name = what.substr(0, mark);
    }
  }
  // From strict to loose: the first test that finds something decides, so a text that contains
  // "Play" can't win over an object of that name.
  const std::function<bool(Object&)> tests[] = {
      [&](Object& object) { return HasPath(&object, name); },
      [&](Object& object) { return TextOf(object) == name; },
      [&](Object& object) { return TextOf(object).find(name) != std::string::npos; },
  };
  for (auto& fits : tests) {
    std::vector<Object*> found;
    auto collect = [&](Object& object) {
      if (fits(object)) found.push_back(&object);
    };
    World().EachRoot([&](Object& root) { EachActive(root, collect); });
    // A number counts all that were found, reachable or not; one past the end gives null, without
    // trying the looser tests.
    if (index > 0 && !found.empty()) return index <= found.size() ? found[index - 1] : nullptr;
    for (auto* object : found) {
      if (Reach(*object)) return object;
    }
    // Nothing can be reached, but the object is there, and Tap can say what covers it.
    if (!found.empty()) return found.front();
  }
  return nullptr;
}

Object& AppDriver::Get(std::string_view what) {
  if (auto* object = Find(what)) return *object;
  throw std::runtime_error("there is no " + std::string(what) + "; the nearest are " + NearestNames(what));
}

// Of objects, switched off or not, and of the texts they show.
std::string AppDriver::NearestNames(std::string_view what) const {
  // Sorted by distance, then by name. Equal entries fall together, so a row of cells of one name
  // takes up one of the five places.
  std::set<std::pair<size_t, std::string>> names;
  auto ownName = what.substr(what.rfind('/') + 1);
  std::function<void(Object&)> visit = [&](Object& object) {
    const char* remark = object.IsActiveInTree() ? "" : " (off)";
    bool isPath = ownName != what && object.Parent();
    names.emplace(Distance(ownName, object.Name()),
                  (isPath ? object.Parent()->Name() + "/" : "") + object.Name() + remark);
    if (auto text = TextOf(object); !text.empty()) names.emplace(Distance(what, text), text + remark);
    for (size_t i = 0; i < object.ChildCount(); ++i) visit(object.Child(i));
  };
  Engine::World::Current().EachRoot(visit);
  std::string nearest;
  for (auto& [distance, name] : names | std::views::take(5)) nearest += (nearest.empty() ? "" : ", ") + name;
  return nearest;
}

std::string AppDriver::TextOf(const Object& object) {
  for (auto& component : object.Components()) {
    FieldFinder finder("text");
    component->Describe(finder);
    if (finder.type && *finder.type->type == typeid(std::string)) return *static_cast<std::string*>(finder.value);
  }
  return {};
}

Rect AppDriver::PixelsOf(const Object& object) const {
  auto rect = object.Transform().Rect();
  Vec2 min(INFINITY), max(-INFINITY);
  // A turned object can have its extremes at any corner; the result is the upright box around
  // them. Flip comes before min and max, because it reverses the order of y.
  for (Vec2 corner : {Vec2(rect.x, rect.y), {rect.Right(), rect.y}, {rect.x, rect.Top()}, {rect.Right(), rect.Top()}}) {
    Vec2 pixel = Flip(ScenePicker::PixelOf(object, Vec3(corner, 0)));
    min = glm::min(min, pixel);
    max = glm::max(max, pixel);
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

std::optional<Vec2> AppDriver::Reach(const Object& object) const {
  auto place = PixelsOf(object), screen = FactsOf(World::Current().Screen().size, 1).safeArea;
  // The centre first, then a point in each quarter, so that a partly covered object can still be
  // tapped. A place at 100, 100 that is 200 wide and 40 high gives 200, 120 and then 150, 110.
  for (Vec2 part : {Vec2(0.5f), {0.25f, 0.25f}, {0.75f, 0.25f}, {0.25f, 0.75f}, {0.75f, 0.75f}}) {
    Vec2 pixel = Vec2(place.x, place.y) + part * place.Size();
    if (!screen.Contains(pixel)) continue;
    auto* top = _application.Picker().ObjectAt(Flip(pixel));
    // Things in space stand for themselves: the picker knows only the interface.
    if (top ? top->IsInside(object) || object.IsInside(*top) || ArePressedTogether(*top, object)
            : !Canvas::Around(object)) {
      return pixel;
    }
  }
  return std::nullopt;
}

// Its own inverse: on a screen 720 high, y 100 becomes 620 and 620 becomes 100 again.
Vec2 AppDriver::Flip(Vec2 pixel) const { return {pixel.x, Engine::World::Current().Screen().size.y - pixel.y}; }

void AppDriver::Tap(std::string_view what) {
  auto& object = Get(what);
  if (auto pixel = Reach(object)) {
    // A person looks at what is new in the same place; the second half of a double click wouldn't count for it.
    constexpr double kLook = 0.3;
    constexpr float kSamePlace = 24;
    // Another object within 24 pixels of the last tap has to wait: after a tap at 2.0 it gets its
    // own at 2.3 at the earliest. lastTap outlives a driver, so a world whose time is still below
    // that of the last tap doesn't wait.
    bool isNew = !(lastTap.object == &object) && glm::distance(*pixel, lastTap.pixel) < kSamePlace;
    while (isNew && World().Time() >= lastTap.time && World().Time() < lastTap.time + kLook) Step();
    lastTap = {&object, *pixel, 0};  // the tap may end the object
    Tap(*pixel);
    lastTap.time = World().Time();
    return;
  }
  auto* top = _application.Picker().ObjectAt(Flip(PixelsOf(object).Center()));
  throw std::runtime_error(std::string(what) + (top ? " is covered by " + top->Name() : " takes no pointer"));
}

void AppDriver::Tap(Vec2 pixel) {
  Input().Push(MouseMoved{Flip(pixel)});
  Input().Push(MouseButtonChanged{true});
  Step();
  Input().Push(MouseButtonChanged{false});
  Step();
}

void AppDriver::Drag(Vec2 from, Vec2 to, float seconds) {
  Input().Push(MouseMoved{Flip(from)});
  Input().Push(MouseButtonChanged{true});
  Step();
  // At least two moves: 0.1 seconds at a step of 0.1 would be a single jump, and so passes the
  // midpoint first. In the last round i equals steps, which ends the drag exactly at its target.
  int steps = std::max(2, static_cast<int>(seconds / _step));
  for (int i = 1; i <= steps; ++i) {
    Input().Push(MouseMoved{Flip(glm::mix(from, to, static_cast<float>(i) / steps))});
    Step();
  }
  Input().Push(MouseButtonChanged{false});
  Step();
}

void AppDriver::Show() {
  // Ends the fixed time, so that Run goes by the real one. The variable is unset before Run, to
  // leave SDL free to choose a driver with a window.
  _clock.reset();
  unsetenv("SDL_VIDEODRIVER");
  _application.Run("Driver");
}

void AppDriver::Type(const std::string& text) {
  // Goes by whole UTF-8 letters, two frames each. "A" pushes the key whose value is that of "a",
  // together with the text "A" and without Shift; a letter of several bytes has no key.
  for (size_t at = 0; at < text.size();) {
    size_t end = Utf8::After(text, at);
    auto letter = text.substr(at, end - at);
    // What no key stands for comes as text alone: from a dead key or an input method.
    auto key = letter.size() == 1 ? Key(std::tolower(letter[0])) : Key::None;
    if (key != Key::None) Input().Push(KeyChanged{key, true});
    Input().Push(TextTyped{letter});
    Step();
    if (key != Key::None) Input().Push(KeyChanged{key, false});
    Step();
    at = end;
  }
}

void AppDriver::Press(std::string_view keys) {
  // All names are looked up before anything is pushed, so an unknown one throws without leaving a
  // key down. The order is kept, so that in "Control+V" the modifier goes down first.
  std::vector<Key> pressed;
  for (std::string_view rest = keys; !rest.empty();) {
    auto plus = rest.find('+');
    std::string name(rest.substr(0, plus));
    rest = plus == rest.npos ? std::string_view() : rest.substr(plus + 1);
    auto key = EnumFromName<Key>(name);
    if (!key) key = EnumFromName<Key>("Left" + name);
    if (!key) throw std::runtime_error("there is no key " + name);
    pressed.push_back(*key);
  }
  for (Key key : pressed) Input().Push(KeyChanged{key, true});
  Step();
  for (Key key : pressed) Input().Push(KeyChanged{key, false});
  Step();
}

void AppDriver::PressPad(const std::string& button) {
  constexpr int kPad = 1;
  int code = SDL_GameControllerGetButtonFromString(button.c_str());
  if (code == SDL_CONTROLLER_BUTTON_INVALID) throw std::runtime_error("no gamepad has a button " + button);
  // Added with the first press only; the event goes in before that of the button, which refers to
  // the pad by kPad.
  if (Input().Gamepads().empty()) Input().Push(GamepadAdded{kPad, "Pad"});
  for (bool isDown : {true, false}) {
    Input().Push(GamepadButtonChanged{kPad, code, isDown});
    Step();
  }
}

std::string AppDriver::Tree(const Object* root) const {
  std::string tree;
  if (root) {
    Describe(*root, 0, tree);
  } else {
    Engine::World::Current().EachRoot([&](Object& object) { Describe(object, 0, tree); });
  }
  return tree;
}

void AppDriver::Describe(const Object& object, int depth, std::string& tree) const {
  tree += std::string(2 * depth, ' ') + object.Name();
  if (!object.IsActive()) {
    tree += " (off)\n";
    return;
  }
  auto place = PixelsOf(object);
  if (place.width > 0) {
    tree += fmt::format(" [{} {} {} {}]", std::lround(place.x), std::lround(place.y), std::lround(place.width),
                        std::lround(place.height));
  }
  for (auto& component : object.Components()) {
    tree += " " + ComponentRegistry::NameOf(*component) + (component->IsEnabled() ? "" : "(off)");
  }
  if (auto text = TextOf(object); !text.empty()) tree += " \"" + text + "\"";
  tree += "\n";
  for (size_t i = 0; i < object.ChildCount(); ++i) Describe(object.Child(i), depth + 1, tree);
}
