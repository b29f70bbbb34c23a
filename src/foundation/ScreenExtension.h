#pragma once

namespace Tessivar {

class ScreenExtension {
 public:
  // Of what the game is shown on: its window, or the whole screen of a phone.
  static float DiagonalLengthInch();
};

}  // namespace Tessivar
