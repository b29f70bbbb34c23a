#pragma once

#include <string>
#include <variant>

#include "engine/core/Geometry.h"
#include "engine/input/Key.h"

// What can happen at the device, one record each. Positions are pixels of the screen, y up.
namespace Engine {

struct MouseMoved {
  Vec2 position;
};
struct MouseButtonChanged {  // the primary button
  bool isDown;
};
struct WheelTurned {
  Vec2 lines;  // up and right are positive
};
struct TouchBegan {
  int finger;
  Vec2 position;
};
struct TouchMoved {
  int finger;
  Vec2 position;
};
struct TouchEnded {
  int finger;
};
struct KeyChanged {  // a held key that repeats goes down again
  Key key;
  bool isDown;
};
struct TextTyped {
  std::string text;
};
struct GamepadAdded {
  int gamepad;
  std::string name;
};
struct GamepadRemoved {
  int gamepad;
};
struct GamepadButtonChanged {
  int gamepad;
  int button;  // an SDL_GameControllerButton
  bool isDown;
};
struct GamepadAxisMoved {
  int gamepad;
  int axis;     // an SDL_GameControllerAxis
  float value;  // -1 to 1, up and right are positive
};

using InputEvent =
    std::variant<MouseMoved, MouseButtonChanged, WheelTurned, TouchBegan, TouchMoved, TouchEnded, KeyChanged, TextTyped,
                 GamepadAdded, GamepadRemoved, GamepadButtonChanged, GamepadAxisMoved>;

}  // namespace Engine
