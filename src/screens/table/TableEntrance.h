#pragma once

#include "controller/GameController.h"

namespace Tessivar {

// The way to the table.
class TableEntrance {
 public:
  // Not while scenes change. To be asked before a game is started, for nobody would show it.
  static bool IsOpen();
  // Shows a game that has just been started. The button that led here is for the analytics.
  static void Enter(std::shared_ptr<RulesEngine::GameController> game, const char* button);
};

}  // namespace Tessivar
