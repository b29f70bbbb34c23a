/*
 * Registers the online components, the push-notification factory and one OnlineGameBridge that
 * serves the rest of the program. The bridge is created once and published under three interfaces,
 * so all of them share its state. Its switch events are tied to ShownOnlineGame before it is
 * published, so no early switch is missed.
 */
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
    // Set before the event goes out, so that listeners who read CurrentGameId find the new game.
    shown.CurrentGameId = context.gameId;
    shown.OnSwitchToGame(context.gameId);
  });
  // The lobby is told by the id alone: 0 stands for no game, and no event follows.
  bridge.OnSwitchToLobby.Subscribe(&bridge, [&shown] { shown.CurrentGameId = 0; });
}

}  // namespace

void RegisterOnline() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<AdvancedGameSetupController>();
  ComponentRegistry::Add<BuddyPickerPopup>();
  ComponentRegistry::Add<InviteGameSetupController>();
  ComponentRegistry::Add<ObserversPopup>();
  ComponentRegistry::Add<OnlineGameDetailsPlayerTableViewCell>();
  ComponentRegistry::Add<OnlineGameDetailsPopup>();
  ComponentRegistry::Add<OnlineGameSetupCanvas>();
  ComponentRegistry::Add<OnlineGameSetupHeadTableViewCell>();
  ComponentRegistry::Add<OnlineGameSetupJoinResumeController>();
  ComponentRegistry::Add<OnlineGameSetupJoinTableViewCell>();
  ComponentRegistry::Add<OnlineGameSetupMenuController>();
  ComponentRegistry::Add<OnlineGameSetupNewGameController>();
  ComponentRegistry::Add<OnlineGameSetupObserveController>();
  ComponentRegistry::Add<OnlineGameSetupTitleJoinTableViewCell>();
  ComponentRegistry::Add<OnlineGameSetupTitleResumeTableViewCell>();
  ComponentRegistry::Add<PasswordPopup>();
  ComponentRegistry::Add<PlayerAvatarIndicator>();
  ComponentRegistry::Add<QuickGameSetupController>();
  ComponentRegistry::Add<TimeoutPopup>();
  ComponentRegistry::Add<RemoteGameAlerts>();
  Engine::DataAsset::Register<PushNotificationManagerData>();
  // The service is read when the factory runs, not now, so it may still be set after this
  // registration.
  CoreApplication::Factories().pushNotificationManager = [] {
    return std::make_shared<PushNotificationManager>(IPushService::Current());
  };
  auto bridge = std::make_shared<OnlineGameBridge>();
  Follow(*bridge);
  auto& services = ScreenServices::Current();
  // OnlineGameBridge::Current() casts this entry back without a check, so it must be an
  // OnlineGameBridge.
  services.onlineGameBridge = bridge;
  services.onlineTable = bridge;
  RulesEngine::IOnlineGames::SetCurrent(bridge);
}

}  // namespace Tessivar
