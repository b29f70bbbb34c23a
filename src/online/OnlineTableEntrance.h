#pragma once

namespace Tessivar {

// The way to the table for the game that the bridge is bound to.
class OnlineTableEntrance {
 public:
  // Not while scenes change: see TableEntrance::IsOpen.
  static void Enter();
};

}  // namespace Tessivar
