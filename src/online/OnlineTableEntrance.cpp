#include "online/OnlineTableEntrance.h"

#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "online/OnlineGameBridge.h"

namespace Tessivar {

void OnlineTableEntrance::Enter() {
  using TransitionType = SceneTransitionManager::TransitionType;
  auto handOver = [](Engine::Scene&) { OnlineGameBridge::Current().PushNextGameContextOnScreen(); };
  CoreApplication::Instance()->SceneTransitionManager()->DisplayScene("GameScreen", TransitionType::FadeOutIn, 1, false,
                                                                      handOver);
}

}  // namespace Tessivar
