/*
 * Translates SDL's events into the engine's own and pushes them to Input in the order they come.
 * On the way, positions become screen pixels with y up, finger ids become small numbers, and stick
 * values become -1 to 1 with up positive. It also opens the game controllers and owns their
 * handles, kept by instance id until they are unplugged or it is destroyed.
 */
#include "engine/input/WindowInput.h"

#include <SDL.h>

#include <algorithm>

namespace Engine {

namespace {

// Marks a free place in _fingers.
constexpr SDL_FingerID kNoFinger = -1;

Vec2 PixelAt(int x, int y, uint32_t windowId, Vec2 screen) {
  int width = 0, height = 0;
  if (auto* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
  // An unknown window leaves both at 0, and dividing by them has to be avoided.
  if (width <= 0 || height <= 0) return Vec2(0);
  // The half aims at the middle of the pixel. In a window of 800 x 600 on a screen of 1600 x 1200,
  // (0, 0) becomes (1, 1199).
  return {(x + 0.5f) / width * screen.x, (1 - (y + 0.5f) / height) * screen.y};
}

}  // namespace

WindowInput::WindowInput(Input& input) : _input(input) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // fingers are pointers of their own
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);  // without it there are no gamepads, and that is all
}

WindowInput::~WindowInput() {
  // The handles are closed before the subsystem that they belong to.
  for (auto& [id, gamepad] : _gamepads) SDL_GameControllerClose(gamepad);
  SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void WindowInput::Take(const SDL_Event& event, Vec2 screen) {
  switch (event.type) {
    case SDL_MOUSEMOTION:
      _input.Push(MouseMoved{PixelAt(event.motion.x, event.motion.y, event.motion.windowID, screen)});
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) break;
      // The position goes first, for Input holds back moves that follow a change of the button.
      _input.Push(MouseMoved{PixelAt(event.button.x, event.button.y, event.button.windowID, screen)});
      _input.Push(MouseButtonChanged{event.type == SDL_MOUSEBUTTONDOWN});
      break;
    case SDL_MOUSEWHEEL:
      _input.Push(WheelTurned{{event.wheel.preciseX, event.wheel.preciseY}});
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      TakeTouch(event.tfinger, event.type, screen);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      _input.Push(KeyChanged{Key(event.key.keysym.sym), event.type == SDL_KEYDOWN});
      break;
    case SDL_TEXTINPUT:
      _input.Push(TextTyped{event.text.text});
      break;
    case SDL_CONTROLLERDEVICEADDED:
      // Here SDL gives a device index. On removal the same field holds the instance id, which is
      // the key of _gamepads.
      OpenGamepad(event.cdevice.which);
      break;
    case SDL_CONTROLLERDEVICEREMOVED:
      if (auto gamepad = _gamepads.find(event.cdevice.which); gamepad != _gamepads.end()) {
        SDL_GameControllerClose(gamepad->second);
        _gamepads.erase(gamepad);
        _input.Push(GamepadRemoved{event.cdevice.which});
      }
      break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      _input.Push(
          GamepadButtonChanged{event.cbutton.which, event.cbutton.button, event.type == SDL_CONTROLLERBUTTONDOWN});
      break;
    case SDL_CONTROLLERAXISMOTION: {
      bool isVertical = event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
      // SDL's range is -32768 to 32767, so the lowest value would come out just below -1. Its
      // vertical stick axes point down and are turned over.
      float value = std::max(-1.0f, event.caxis.value / 32767.0f);
      _input.Push(GamepadAxisMoved{event.caxis.which, event.caxis.axis, isVertical ? -value : value});
      break;
    }
  }
}

void WindowInput::TakeTouch(const SDL_TouchFingerEvent& touch, uint32_t type, Vec2 screen) {
  Vec2 position{touch.x * screen.x, (1 - touch.y) * screen.y};
  int finger = NumberOf(touch.fingerId);
  if (type == SDL_FINGERDOWN) _input.Push(TouchBegan{finger, position});
  if (type == SDL_FINGERMOTION) _input.Push(TouchMoved{finger, position});
  if (type == SDL_FINGERUP) {
    _input.Push(TouchEnded{finger});
    // The number is free at once, perhaps before Input has shown the end. A new touch with it then
    // waits there.
    _fingers[finger] = kNoFinger;
  }
}

int WindowInput::NumberOf(SDL_FingerID finger) {
  auto found = std::find(_fingers.begin(), _fingers.end(), finger);
  // A known finger keeps its number, a new one takes the first free place or a new one at the end.
  // If finger 0 of two lifts, the next touch is 0 and the other stays 1.
  if (found == _fingers.end()) found = std::find(_fingers.begin(), _fingers.end(), kNoFinger);
  if (found == _fingers.end()) found = _fingers.insert(found, finger);
  *found = finger;
  return static_cast<int>(found - _fingers.begin());
}

void WindowInput::OpenGamepad(int index) {
  auto* gamepad = SDL_GameControllerOpen(index);
  if (!gamepad) return;
  auto id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(gamepad));
  // SDL counts how often a controller is opened. Closing takes back the second opening, and the
  // handle in the map stays valid.
  if (!_gamepads.emplace(id, gamepad).second) return SDL_GameControllerClose(gamepad);
  auto* name = SDL_GameControllerName(gamepad);
  _input.Push(GamepadAdded{id, name ? name : "Gamepad"});
}

}  // namespace Engine
