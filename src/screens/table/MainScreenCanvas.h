#pragma once

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

namespace Tessivar {

enum class NavigationAction : int32_t {
  MainScreen,
  LocalGameSetup,
  OnlineGameSetup,
  AroundMeGameSetup,
  GameScreen,
  Leaderboard,
  Achievement
};

// The way from the main screen to the others. There is only one so far: to the next game against the computer.
class MainScreenCanvas : public Engine::Component {
 public:
  void PerformNavigationAction(NavigationAction action);

 private:
  Engine::Routine OpenNextGame();
};

}  // namespace Tessivar
