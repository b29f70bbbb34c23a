#pragma once

#include "controller/GameController.h"

namespace Tessivar {

// The ways out of a game. Both stop it; while scenes change already, neither does anything.
class TableExit {
 public:
  // The same players in the same seats, at a new table.
  static void Rematch(RulesEngine::GameController& game);
  // To the main screen, where games like this one are set up. A table without a game can be left, too: to the menu,
  // like an online one whose player has signed in on another device.
  static void Quit(RulesEngine::GameController* game);
};

}  // namespace Tessivar
