#include "online/OnlineTableEntrance.h"

#include "analytics/AnalyticsEvents.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "online/OnlineGameBridge.h"
#include "screens/table/TableEntrance.h"

namespace Tessivar {

Engine::Routine OnlineTableEntrance::Enter() {
  co_await Engine::Until(TableEntrance::IsOpen);
  if (OnlineGameBridge::Current().CurrentGameId() == 0) co_return;
  auto handOver = [](Engine::Scene&) { OnlineGameBridge::Current().PushNextGameContextOnScreen(); };
  using TransitionType = SceneTransitionManager::TransitionType;
  CoreApplication::Instance()->SceneTransitionManager()->DisplayScene("GameScreen", TransitionType::FadeOutIn, 1, false,
                                                                      handOver);
}

}  // namespace Tessivar
