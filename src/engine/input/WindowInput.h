#pragma once

#include <SDL_events.h>
#include <SDL_gamecontroller.h>

#include <map>

#include "engine/input/Input.h"

namespace Engine {

// Feeds the input with a window's events, and with the gamepads that come and go.
class WindowInput {
 public:
  explicit WindowInput(Input& input);
  ~WindowInput();
  WindowInput(const WindowInput&) = delete;

  // The screen's size in pixels: windows measure in units of their own.
  void Take(const SDL_Event& event, Vec2 screen);

 private:
  void TakeTouch(const SDL_TouchFingerEvent& touch, uint32_t type, Vec2 screen);
  void OpenGamepad(int index);
  int NumberOf(SDL_FingerID finger);

  Input& _input;
  std::map<SDL_JoystickID, SDL_GameController*> _gamepads;
  std::vector<SDL_FingerID> _fingers;  // by their numbers; they take the lowest that is free
};

}  // namespace Engine
