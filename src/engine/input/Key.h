/*
 * Gives the keys that code asks for the numbers of their SDL key codes, so a code from SDL becomes
 * a Key by a plain cast. EnumNames<Key> pairs each of them except None with its text. A new key
 * needs a line in both places to have a name.
 */
#pragma once

#include <SDL_keycode.h>

#include "engine/core/EnumNames.h"

namespace Engine {

// The keys that the game asks for by name. Any other key has its SDL key code as value.
enum class Key : int {
  // The same value as SDL's unknown key. Keystrokes that carry text have it.
  None = 0,
  Enter = SDLK_RETURN,
  KeypadEnter = SDLK_KP_ENTER,
  Escape = SDLK_ESCAPE,
  Back = SDLK_AC_BACK,  // of phones
  Tab = SDLK_TAB,
  Space = SDLK_SPACE,
  Backspace = SDLK_BACKSPACE,
  Delete = SDLK_DELETE,
  Left = SDLK_LEFT,
  Up = SDLK_UP,
  Right = SDLK_RIGHT,
  Down = SDLK_DOWN,
  Home = SDLK_HOME,
  End = SDLK_END,
  PageUp = SDLK_PAGEUP,
  PageDown = SDLK_PAGEDOWN,
  LeftShift = SDLK_LSHIFT,
  RightShift = SDLK_RSHIFT,
  LeftControl = SDLK_LCTRL,
  RightControl = SDLK_RCTRL,
  LeftAlt = SDLK_LALT,
  RightAlt = SDLK_RALT,  // AltGr, where there is one
  LeftCommand = SDLK_LGUI,
  RightCommand = SDLK_RGUI,
  F2 = SDLK_F2,
  // SDL's letter codes follow the keyboard layout, not the place of the key, and are the same with
  // Shift held.
  A = SDLK_a,
  B = SDLK_b,
  C = SDLK_c,
  V = SDLK_v,
  X = SDLK_x,
  Z = SDLK_z,
};

// A Key can hold an SDL code that has no row here, so not each value has a name.
template <>
struct EnumNames<Key> {
  static constexpr std::pair<std::string_view, Key> kNames[] = {
      {"Enter", Key::Enter},
      {"KeypadEnter", Key::KeypadEnter},
      {"Escape", Key::Escape},
      {"Back", Key::Back},
      {"Tab", Key::Tab},
      {"Space", Key::Space},
      {"Backspace", Key::Backspace},
      {"Delete", Key::Delete},
      {"Left", Key::Left},
      {"Up", Key::Up},
      {"Right", Key::Right},
      {"Down", Key::Down},
      {"Home", Key::Home},
      {"End", Key::End},
      {"PageUp", Key::PageUp},
      {"PageDown", Key::PageDown},
      {"LeftShift", Key::LeftShift},
      {"RightShift", Key::RightShift},
      {"LeftControl", Key::LeftControl},
      {"RightControl", Key::RightControl},
      {"LeftAlt", Key::LeftAlt},
      {"RightAlt", Key::RightAlt},
      {"LeftCommand", Key::LeftCommand},
      {"RightCommand", Key::RightCommand},
      {"F2", Key::F2},
      {"A", Key::A},
      {"B", Key::B},
      {"C", Key::C},
      {"V", Key::V},
      {"X", Key::X},
      {"Z", Key::Z},
  };
};

}  // namespace Engine
