#include "online/Online.h"

#include "online/OnlineGameBridge.h"

namespace Tessivar {

void RegisterOnline() {
  auto bridge = std::make_shared<OnlineGameBridge>();
  auto& services = ScreenServices::Current();
  services.onlineGameBridge = bridge;
  services.onlineTable = bridge;
  RulesEngine::IOnlineGames::SetCurrent(bridge);
}

}  // namespace Tessivar
