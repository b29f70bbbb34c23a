/*
 * Leads from the main screen to the table, where a new solo game is started, whichever action is
 * asked for.
 */
#include "screens/table/MainScreenCanvas.h"

#include "analytics/AnalyticsEvents.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "screens/table/GameScreen.h"
#include "screens/table/SoloGame.h"

namespace Tessivar {

void MainScreenCanvas::PerformNavigationAction(NavigationAction) { StartRoutine(OpenNextGame()); }

Engine::Routine MainScreenCanvas::OpenNextGame() {
  // A transition that is still running is waited for, frame by frame, before the next is asked
  // for.
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  while (transition->IsTransitioning()) co_await Engine::NextFrame();
  auto start = [](Engine::Scene& scene) {
    AnalyticsEvents::LogScreenDisplayEvent("game_screen", "ingame", "play_button_clicked");
    // The game is created only if the scene has a screen to take it.
    if (auto* screen = scene.Find<GameScreen>()) screen->PushNextContext(SoloGame::Start());
  };
  transition->DisplayScene("GameScreen", SceneTransitionManager::TransitionType::FadeOutIn, 1, false, start);
}

}  // namespace Tessivar
