#include "online/Online.h"

#include "engine/scene/ComponentRegistry.h"
#include "online/OnlineGameBridge.h"
#include "online/setup/OnlineGameSetupCanvas.h"

namespace Tessivar {

void RegisterOnline() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<AdvancedGameSetupController>("AdvancedGameSetupController");
  ComponentRegistry::Add<BuddyPickerPopup>("BuddyPickerPopup");
  ComponentRegistry::Add<InviteGameSetupController>("InviteGameSetupController");
  ComponentRegistry::Add<OnlineGameDetailsPopup>("OnlineGameDetailsPopup");
  ComponentRegistry::Add<OnlineGameSetupCanvas>("OnlineGameSetupCanvas");
  ComponentRegistry::Add<OnlineGameSetupJoinResumeController>("OnlineGameSetupJoinResumeController");
  ComponentRegistry::Add<OnlineGameSetupMenuController>("OnlineGameSetupMenuController");
  ComponentRegistry::Add<OnlineGameSetupNewGameController>("OnlineGameSetupNewGameController");
  ComponentRegistry::Add<OnlineGameSetupObserveController>("OnlineGameSetupObserveController");
  ComponentRegistry::Add<PasswordPopup>("PasswordPopup");
  ComponentRegistry::Add<QuickGameSetupController>("QuickGameSetupController");
  ComponentRegistry::Add<TimeoutPopup>("TimeoutPopup");
  auto bridge = std::make_shared<OnlineGameBridge>();
  auto& services = ScreenServices::Current();
  services.onlineGameBridge = bridge;
  services.onlineTable = bridge;
  RulesEngine::IOnlineGames::SetCurrent(bridge);
}

}  // namespace Tessivar
