/*
 * Turns a queue of device events into a state of mouse, fingers, keys and gamepads that stays
 * fixed for one frame. BeginFrame ends the one-frame flags of the last frame, then hands the
 * waiting events in order to the Show overloads. When one returns false, its event stays at the
 * front and opens the next frame, with all behind it. Queries such as Button and Axis read this
 * state and change nothing, and find their names in the two tables below.
 */
#include "engine/input/Input.h"

#include <SDL_gamecontroller.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Engine {

namespace {

struct NamedButton {
  std::string_view name;
  std::vector<Key> keys;
  int gamepadButton = SDL_CONTROLLER_BUTTON_INVALID;
};
struct NamedAxis {
  std::string_view name;
  Key negativeKey, positiveKey;
  int negativeButton, positiveButton;
  int stick;
};

// ActsOnFocus reads this table too: a key added here stops sharing a frame with typed text, unless
// its row is "Shift".
const NamedButton kButtons[] = {
    {"Submit", {Key::Enter, Key::KeypadEnter}, SDL_CONTROLLER_BUTTON_A},
    {"Cancel", {Key::Escape, Key::Back}, SDL_CONTROLLER_BUTTON_B},
    {"Tab", {Key::Tab}},
    {"Shift", {Key::LeftShift, Key::RightShift}},
    {"Previous", {}, SDL_CONTROLLER_BUTTON_LEFTSHOULDER},
    {"Next", {}, SDL_CONTROLLER_BUTTON_RIGHTSHOULDER},
    {"Edit", {Key::F2}, SDL_CONTROLLER_BUTTON_Y},
};
const NamedAxis kAxes[] = {
    {"Horizontal", Key::Left, Key::Right, SDL_CONTROLLER_BUTTON_DPAD_LEFT, SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
     SDL_CONTROLLER_AXIS_LEFTX},
    {"Vertical", Key::Down, Key::Up, SDL_CONTROLLER_BUTTON_DPAD_DOWN, SDL_CONTROLLER_BUTTON_DPAD_UP,
     SDL_CONTROLLER_AXIS_LEFTY},
};
constexpr float kStickRest = 0.25f;  // sticks never come back to exactly 0

Input* current = nullptr;

// Enter, Tab and their like may change who hears what is typed: they share no frame with it.
bool ActsOnFocus(Key key) {
  return std::any_of(std::begin(kButtons), std::end(kButtons), [key](const NamedButton& button) {
    // Shift is held while one writes. If it counted here, the letter after it would wait for the
    // next frame.
    return button.name != "Shift" && std::find(button.keys.begin(), button.keys.end(), key) != button.keys.end();
  });
}

bool HasActedOnFocus(const auto& keys) {
  return std::any_of(keys.begin(), keys.end(), [](auto& key) { return key.wentDown && ActsOnFocus(key.key); });
}

void EndFrame(Press& press) { press.wentDown = press.wentUp = false; }

void Change(Press& press, bool isDown) {
  // A change to the state it already has sets no flag, so a held key that repeats doesn't go down
  // again.
  if (press.isHeld == isDown) return;
  press.isHeld = isDown;
  (isDown ? press.wentDown : press.wentUp) = true;
}

// The flags are joined one by one: with Enter held while KeypadEnter goes up, "Submit" is both
// held and gone up.
void Join(Press& all, const Press& one) {
  all.wentDown |= one.wentDown;
  all.isHeld |= one.isHeld;
  all.wentUp |= one.wentUp;
}

}  // namespace

Input::Input() {
  // Thrown before current is set, so the first input stays the current one.
  if (current) throw std::logic_error("there is an input already");
  current = this;
}

Input::~Input() { current = nullptr; }
Input& Input::Current() { return *current; }

void Input::BeginFrame() {
  _wheel = Vec2(0);
  _anyKeyWentDown = false;
  _keystrokes.clear();
  EndFrame(_mouseButton);
  // Ended touches stayed for one frame to show their wentUp. They have to go before EndFrame
  // clears that flag, or they would stay in the list for good.
  std::erase_if(_touches, [](const Touch& touch) { return touch.wentUp; });
  std::erase_if(_keys, [](const HeldKey& key) { return !key.isHeld; });
  for (auto& touch : _touches) EndFrame(touch);
  for (auto& key : _keys) EndFrame(key);
  for (auto& gamepad : _gamepads) {
    for (auto& button : gamepad.buttons) EndFrame(button);
  }
  // An event is taken off the queue after it was shown. One that waits holds back those of other
  // devices too, which keeps the order in which things happened.
  auto show = [this](const auto& event) { return Show(event); };
  while (!_waiting.empty() && std::visit(show, _waiting.front())) _waiting.pop_front();
}

Press Input::Primary() const {
  Press primary = _mouseButton;
  if (!_touches.empty()) Join(primary, _touches.front());
  return primary;
}

// A key that isn't listed gives a Press with nothing set. One let go in this frame is still
// listed.
Press Input::KeyState(Key key) const {
  for (auto& held : _keys) {
    if (held.key == key) return held;
  }
  return {};
}

std::string Input::TypedText() const {
  std::string text;
  for (auto& stroke : _keystrokes) text += stroke.text;
  return text;
}

Press Input::Button(std::string_view name) const {
  Press all;
  for (auto& button : kButtons) {
    if (button.name != name) continue;
    for (Key key : button.keys) Join(all, KeyState(key));
    if (button.gamepadButton == SDL_CONTROLLER_BUTTON_INVALID) continue;
    // The index is in range because GamepadAdded gives each gamepad the full number of buttons.
    for (auto& gamepad : _gamepads) Join(all, gamepad.buttons[button.gamepadButton]);
  }
  return all;
}

float Input::Axis(std::string_view name) const {
  auto isOn = [](const Press& key) { return key.isHeld || key.wentDown; };  // a short press ends in its frame
  for (auto& axis : kAxes) {
    if (axis.name != name) continue;
    bool isNegative = isOn(KeyState(axis.negativeKey)), isPositive = isOn(KeyState(axis.positiveKey));
    float strongest = 0;
    for (auto& gamepad : _gamepads) {
      isNegative |= isOn(gamepad.buttons[axis.negativeButton]);
      isPositive |= isOn(gamepad.buttons[axis.positiveButton]);
      float value = gamepad.axes[axis.stick];
      // The stick furthest from rest wins: 0.3 and -0.8 give -0.8, while 0.2 alone stays 0. Values
      // past the rest zone are not rescaled.
      if (std::abs(value) > std::max(kStickRest, std::abs(strongest))) strongest = value;
    }
    // Keys and the D-pad go before the sticks. Both directions at once give 1 - 1 = 0, even with a
    // stick tilted.
    return isNegative || isPositive ? float(isPositive) - float(isNegative) : strongest;
  }
  return 0;
}

bool Input::Show(const MouseMoved& event) {
  // A move after a press or release waits, so the position in this frame is where the button
  // changed.
  if (_mouseButton.wentDown || _mouseButton.wentUp) return false;
  _hasMouse = true;
  _pointerPosition = event.position;
  return true;
}

bool Input::Show(const MouseButtonChanged& event) {
  // One change per frame: a quick click shows its press in one frame and its release in the next.
  if (_mouseButton.wentDown || _mouseButton.wentUp) return false;
  Change(_mouseButton, event.isDown);
  return true;
}

bool Input::Show(const WheelTurned& event) {
  _wheel += event.lines;
  return true;
}

bool Input::Show(const TouchBegan& event) {
  if (FindTouch(event.finger)) return false;  // its end is shown in this frame
  Touch touch;
  touch.wentDown = touch.isHeld = true;
  touch.finger = event.finger;
  touch.position = event.position;
  // Further fingers leave the pointer where the first one put it.
  if (_touches.empty()) _pointerPosition = event.position;
  _touches.push_back(touch);
  _hasMouse = false;
  return true;
}

bool Input::Show(const TouchMoved& event) {
  auto* touch = FindTouch(event.finger);
  // An unknown finger's event is used up. Returning false would hold the queue at it.
  if (!touch) return true;
  if (touch->wentDown) return false;
  touch->position = event.position;
  if (touch == &_touches.front()) _pointerPosition = event.position;
  return true;
}

bool Input::Show(const TouchEnded& event) {
  auto* touch = FindTouch(event.finger);
  if (!touch) return true;
  // A tap that began and ended between two frames is spread over two, so its press is seen as held
  // first.
  if (touch->wentDown) return false;
  Change(*touch, false);
  return true;
}

bool Input::Show(const KeyChanged& event) {
  // Enter or Tab went down in this frame and may move the selection. What follows waits, to reach
  // whoever is selected then.
  if (HasActedOnFocus(_keys)) return false;
  auto held = std::find_if(_keys.begin(), _keys.end(), [&](auto& key) { return key.key == event.key; });
  if (!event.isDown) {
    if (held != _keys.end()) Change(*held, false);
    return true;
  }
  // Let go and pressed again in one frame: wentDown may be set already, and the second press would
  // be lost.
  if (held != _keys.end() && held->wentUp) return false;
  bool isRepeated = held != _keys.end() && held->isHeld;
  // The other order: after "a" and then Tab, the "a" is shown in this frame and Tab in the next.
  if (!isRepeated && ActsOnFocus(event.key) && !TypedText().empty()) return false;
  if (held == _keys.end()) held = _keys.insert(_keys.end(), HeldKey{{}, event.key});
  _anyKeyWentDown |= !isRepeated;
  Change(*held, true);

  // Repeats add a keystroke too, though they set no wentDown. The modifiers are read after Change,
  // so LeftShift's own keystroke is shifted.
  _keystrokes.push_back({event.key, {}, IsAnyHeld({Key::LeftShift, Key::RightShift}), IsCommandHeld()});
  return true;
}

// A shortcut writes nothing, though systems send its letter. AltGr is there to write: "@".
bool Input::Show(const TextTyped& event) {
  if (HasActedOnFocus(_keys)) return false;
  // AltGr can arrive as left Control with right Alt, so a held RightAlt outweighs the others. The
  // dropped text returns true, for it is done with and not waiting.
  if ((IsCommandHeld() || IsAnyHeld({Key::LeftAlt})) && !IsAnyHeld({Key::RightAlt})) return true;
  _keystrokes.push_back({Key::None, event.text});
  return true;
}

bool Input::Show(const GamepadAdded& event) {
  if (FindGamepad(event.gamepad)) return true;
  // Sized for all of SDL's buttons and axes at once, so that Button and Axis can index without a
  // check.
  _gamepads.push_back({event.gamepad, event.name, std::vector<Press>(SDL_CONTROLLER_BUTTON_MAX),
                       std::vector<float>(SDL_CONTROLLER_AXIS_MAX)});
  return true;
}

bool Input::Show(const GamepadRemoved& event) {
  std::erase_if(_gamepads, [&](const Gamepad& gamepad) { return gamepad.id == event.gamepad; });
  return true;
}

bool Input::Show(const GamepadButtonChanged& event) {
  auto* gamepad = FindGamepad(event.gamepad);
  if (!gamepad || event.button < 0 || event.button >= SDL_CONTROLLER_BUTTON_MAX) return true;
  auto& button = gamepad->buttons[event.button];
  // A second press after a release waits. A press and release in one frame don't: both flags are
  // set and isHeld is false.
  if (event.isDown && button.wentUp) return false;
  Change(button, event.isDown);
  return true;
}

bool Input::Show(const GamepadAxisMoved& event) {
  auto* gamepad = FindGamepad(event.gamepad);
  if (gamepad && event.axis >= 0 && event.axis < SDL_CONTROLLER_AXIS_MAX) gamepad->axes[event.axis] = event.value;
  return true;
}

bool Input::IsAnyHeld(std::initializer_list<Key> keys) const {
  return std::any_of(keys.begin(), keys.end(), [this](Key key) { return KeyState(key).isHeld; });
}

bool Input::IsCommandHeld() const {
  return IsAnyHeld({Key::LeftControl, Key::RightControl, Key::LeftCommand, Key::RightCommand});
}

// The pointer leads into _touches and holds until that vector changes.
Touch* Input::FindTouch(int finger) {
  auto found = std::find_if(_touches.begin(), _touches.end(), [&](auto& touch) { return touch.finger == finger; });
  return found == _touches.end() ? nullptr : &*found;
}

Gamepad* Input::FindGamepad(int id) {
  auto found = std::find_if(_gamepads.begin(), _gamepads.end(), [&](auto& gamepad) { return gamepad.id == id; });
  return found == _gamepads.end() ? nullptr : &*found;
}

}  // namespace Engine
