/*
 * Leads from another screen to the table with a game that is already running. Enter asks for the
 * table's scene and gives the game to its GameScreen through a callback.
 */
#include "screens/table/TableEntrance.h"

#include "analytics/AnalyticsEvents.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

bool TableEntrance::IsOpen() { return !CoreApplication::Instance()->SceneTransitionManager()->IsTransitioning(); }

void TableEntrance::Enter(std::shared_ptr<RulesEngine::GameController> game, const char* button) {
  // The copy of the pointer keeps the game alive until the scene is there to take it.
  auto handOver = [game](Engine::Scene& scene) {
    if (auto* screen = scene.Find<GameScreen>()) screen->PushNextContext(game);
  };
  using TransitionType = SceneTransitionManager::TransitionType;
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  // If the scene isn't shown, nothing is logged either.
  if (!transition->DisplayScene("GameScreen", TransitionType::FadeOutIn, 1, false, handOver)) return;
  AnalyticsEvents::LogScreenDisplayEvent("game_screen", "ingame", button);
}

}  // namespace Tessivar
