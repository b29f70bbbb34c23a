#pragma once

#include "engine/core/Routine.h"

namespace Tessivar {

// The way to the table for the game that the bridge is bound to.
class OnlineTableEntrance {
 public:
  // While scenes change, nobody is let in: it waits, and goes unless the game has been left meanwhile.
  static Engine::Routine Enter();
};

}  // namespace Tessivar
