#include "online/Online.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "hub/ShownOnlineGame.h"
#include "online/OnlineGameBridge.h"
#include "online/PushNotificationManager.h"
#include "online/PushNotificationManagerData.h"
#include "online/RemoteGameAlerts.h"
#include "online/setup/OnlineGameSetupCanvas.h"

namespace Tessivar {

namespace {

// The panel beside the table follows it.
void Follow(OnlineGameBridge& bridge) {
  auto& shown = ShownOnlineGame::Current();
  bridge.OnSwitchToGame.Subscribe(&bridge, [&shown](const OnlineGameBridge::GameContext& context) {
    shown.CurrentGameId = context.gameId;
    shown.OnSwitchToGame(context.gameId);
  });
  bridge.OnSwitchToLobby.Subscribe(&bridge, [&shown] { shown.CurrentGameId = 0; });
}

}  // namespace

void RegisterOnline() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<AdvancedGameSetupController>("AdvancedGameSetupController");
  ComponentRegistry::Add<BuddyPickerPopup>("BuddyPickerPopup");
  ComponentRegistry::Add<InviteGameSetupController>("InviteGameSetupController");
  ComponentRegistry::Add<ObserversPopup>("ObserversPopup");
  ComponentRegistry::Add<OnlineGameDetailsPlayerTableViewCell>("OnlineGameDetailsPlayerTableViewCell");
  ComponentRegistry::Add<OnlineGameDetailsPopup>("OnlineGameDetailsPopup");
  ComponentRegistry::Add<OnlineGameSetupCanvas>("OnlineGameSetupCanvas");
  ComponentRegistry::Add<OnlineGameSetupHeadTableViewCell>("OnlineGameSetupHeadTableViewCell");
  ComponentRegistry::Add<OnlineGameSetupJoinResumeController>("OnlineGameSetupJoinResumeController");
  ComponentRegistry::Add<OnlineGameSetupJoinTableViewCell>("OnlineGameSetupJoinTableViewCell");
  ComponentRegistry::Add<OnlineGameSetupMenuController>("OnlineGameSetupMenuController");
  ComponentRegistry::Add<OnlineGameSetupNewGameController>("OnlineGameSetupNewGameController");
  ComponentRegistry::Add<OnlineGameSetupObserveController>("OnlineGameSetupObserveController");
  ComponentRegistry::Add<OnlineGameSetupTitleJoinTableViewCell>("OnlineGameSetupTitleJoinTableViewCell");
  ComponentRegistry::Add<OnlineGameSetupTitleResumeTableViewCell>("OnlineGameSetupTitleResumeTableViewCell");
  ComponentRegistry::Add<PasswordPopup>("PasswordPopup");
  ComponentRegistry::Add<PlayerAvatarIndicator>("PlayerAvatarIndicator");
  ComponentRegistry::Add<QuickGameSetupController>("QuickGameSetupController");
  ComponentRegistry::Add<TimeoutPopup>("TimeoutPopup");
  ComponentRegistry::Add<RemoteGameAlerts>("RemoteGameAlerts");
  Engine::DataAsset::Register<PushNotificationManagerData>("PushNotificationManagerData");
  CoreApplication::Factories().pushNotificationManager = [] {
    return std::make_shared<PushNotificationManager>(IPushService::Current());
  };
  auto bridge = std::make_shared<OnlineGameBridge>();
  Follow(*bridge);
  auto& services = ScreenServices::Current();
  services.onlineGameBridge = bridge;
  services.onlineTable = bridge;
  RulesEngine::IOnlineGames::SetCurrent(bridge);
}

}  // namespace Tessivar
