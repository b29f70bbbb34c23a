/*
 * Leads to the game screen with a fade and has the bridge push its game's context in the scene
 * callback, so the bridge must be bound to the game before.
 */
#include "online/OnlineTableEntrance.h"

#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "online/OnlineGameBridge.h"

namespace Tessivar {

void OnlineTableEntrance::Enter() {
  using TransitionType = SceneTransitionManager::TransitionType;
  auto handOver = [](Engine::Scene&) { OnlineGameBridge::Current().PushNextGameContextOnScreen(); };
  // The lobby doesn't lead him to a game that he has played meanwhile.
  auto& unseen = CoreApplication::Instance()->OstrelayManager()->LobbyWorkflow()->UnseenTable;
  // This is a reference, so the reset clears the workflow's own record. Another unseen table stays
  // noted.
  if (unseen == OnlineGameBridge::Current().CurrentGameId()) unseen.reset();
  CoreApplication::Instance()->SceneTransitionManager()->DisplayScene("GameScreen", TransitionType::FadeOutIn, 1, false,
                                                                      handOver);
}

}  // namespace Tessivar
