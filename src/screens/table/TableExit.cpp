/*
 * Leaves a running game, either for another one with the same players or for the main screen. Both
 * ways first check that no transition is running, then stop the game, then ask for a scene. What
 * comes after that waits in a callback that the new scene is given to.
 */
#include "screens/table/TableExit.h"

#include <optional>

#include "analytics/AnalyticsEvents.h"
#include "foundation/CoreApplication.h"
#include "foundation/RandomGenerator.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "screens/application/ScreenServices.h"
#include "screens/menu/MainScreenCanvas.h"
#include "screens/table/GameScreen.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

using RulesEngine::GameController;
using TransitionType = SceneTransitionManager::TransitionType;

namespace {

bool IsSignedInElsewhere() {
  auto* server = CoreApplication::Instance()->OstrelayManager();
  return server && server->ServerConnection() && server->ServerConnection()->IsSignedInElsewhere();
}

// No value means that the player stays on the main screen itself, without a setup screen.
std::optional<NavigationAction> SetupScreenOf(GameMode mode) {
  switch (mode) {
    case GameMode::Solo:
    case GameMode::PassAndPlay:
      return NavigationAction::LocalGameSetup;
    case GameMode::AroundMe:
      return NavigationAction::AroundMeGameSetup;
    case GameMode::Online:
      if (IsSignedInElsewhere()) break;  // it would sign in again, and throw the other device out
      return NavigationAction::OnlineGameSetup;
    case GameMode::Undefined:
      break;
  }
  return {};
}

}  // namespace

void TableExit::Rematch(GameController& game) {
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  if (transition->IsTransitioning()) return;
  game.StopGame();
  auto settings = game.GameSettings();
  // Only the seed and the launch method change; the players and their seats stay as they were in
  // the settings.
  settings->seed = LCGRandomGenerator().Rand();
  settings->launchMethod = "rematch";
  transition->DisplayScene("GameScreen", TransitionType::FadeOutIn, 1, true, [settings](Engine::Scene& scene) {
    // The new game starts only when its scene is there, so that no moves are made without a screen
    // to show them.
    auto next = std::make_shared<GameController>();
    auto* screen = scene.Find<GameScreen>();
    if (screen && next->StartGame(settings)) screen->PushNextContext(next);
  });
}

void TableExit::Quit(GameController* game) {
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  if (transition->IsTransitioning()) return;
  if (game) game->StopGame();
  if (auto& bridge = ScreenServices::Current().onlineGameBridge) bridge->LeaveTable();
  // The mode is read now and captured by value, because the callback must not rely on the game
  // still being there.
  auto mode = game ? game->GameMode() : GameMode::Undefined;
  transition->DisplayScene("MainScreen", TransitionType::FadeOutIn, 1, false, [mode](Engine::Scene& scene) {
    // Asked only when the main screen is there, so that a sign-in on another device during the
    // transition still counts.
    auto setup = SetupScreenOf(mode);
    auto* mainScreen = scene.Find<MainScreenCanvas>();
    if (mainScreen && setup) mainScreen->PerformNavigationAction(*setup);
  });
  AnalyticsEvents::LogScreenDisplayEvent("main_screen", "outgame", "back_button_clicked");
}

}  // namespace Tessivar
