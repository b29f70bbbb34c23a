#pragma once

#include <deque>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/InputEvents.h"

namespace Engine {

// A button, key or finger: "went down" and "went up" hold for one frame.
struct Press {
  bool wentDown = false, isHeld = false, wentUp = false;
};

struct Touch : Press {
  int finger = 0;
  Vec2 position{0};
};

// One thing typed, in its order: a key with its modifiers, or text.
struct Keystroke {
  Key key = Key::None;
  std::string text;
  bool isShifted = false;
  bool isCommand = false;  // Control, or Command on a Mac
};

struct Gamepad {
  int id = 0;
  std::string name;
  std::vector<Press> buttons;
  std::vector<float> axes;
};

// What the player's hands do in this frame; the same from its first call to its last. There is one at a time.
class Input {
 public:
  Input();
  ~Input();
  Input(const Input&) = delete;
  static Input& Current();

  // Of the mouse or the first finger, whichever moved last. Pixels, y up.
  Vec2 PointerPosition() const { return _pointerPosition; }
  Press Primary() const;  // the mouse's main button or the first finger
  std::span<const Touch> Touches() const { return _touches; }
  Vec2 Wheel() const { return _wheel; }  // lines turned in this frame

  Press KeyState(Key key) const;
  bool WentDown(Key key) const { return KeyState(key).wentDown; }
  bool AnyKeyWentDown() const { return _anyKeyWentDown; }
  std::span<const Keystroke> Keystrokes() const { return _keystrokes; }
  std::string TypedText() const;

  const std::vector<Gamepad>& Gamepads() const { return _gamepads; }

  // By the names in the table of Input.cpp: "Submit", "Cancel", "Tab", "Shift", "Previous", "Next", "Edit".
  Press Button(std::string_view name) const;
  // "Horizontal" and "Vertical", -1 to 1 and not smoothed; exactly 0 at rest.
  float Axis(std::string_view name) const;

  // Whatever feeds it, the window or the app driver, pushes what happened. The next frame shows it, up to where a
  // pointer would go down and up or move away from its press in one frame: the rest waits.
  void Push(InputEvent event) { _waiting.push_back(std::move(event)); }
  void BeginFrame();

  // The mouse alone, for whoever tells it from fingers.
  Press MouseButton() const { return _mouseButton; }
  bool HasMouse() const { return _hasMouse; }  // it moved since a finger was down last

 private:
  struct HeldKey : Press {
    Key key;
  };
  // Each returns false when its event has to wait for the next frame.
  bool Show(const MouseMoved& event);
  bool Show(const MouseButtonChanged& event);
  bool Show(const WheelTurned& event);
  bool Show(const TouchBegan& event);
  bool Show(const TouchMoved& event);
  bool Show(const TouchEnded& event);
  bool Show(const KeyChanged& event);
  bool Show(const TextTyped& event);
  bool Show(const GamepadAdded& event);
  bool Show(const GamepadRemoved& event);
  bool Show(const GamepadButtonChanged& event);
  bool Show(const GamepadAxisMoved& event);
  bool IsAnyHeld(std::initializer_list<Key> keys) const;
  bool IsCommandHeld() const;
  Touch* FindTouch(int finger);
  Gamepad* FindGamepad(int id);

  std::deque<InputEvent> _waiting;
  Vec2 _pointerPosition{0}, _wheel{0};
  Press _mouseButton;
  bool _hasMouse = false, _anyKeyWentDown = false;
  std::vector<Touch> _touches;
  std::vector<HeldKey> _keys;
  std::vector<Keystroke> _keystrokes;
  std::vector<Gamepad> _gamepads;
};

}  // namespace Engine
