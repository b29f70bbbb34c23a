#include "hub/players/Players.h"

#include "engine/scene/ComponentRegistry.h"
#include "hub/players/LinkButtons.h"
#include "hub/players/PlayerListModulePlayerListCellTsvr.h"
#include "hub/players/PlayerListModuleSearchList.h"
#include "hub/players/PlayerOverlayManager.h"
#include "hub/players/PlayersListsLayout.h"

namespace Tessivar {

void RegisterPlayers() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<BuddyButton>("BuddyButton");
  ComponentRegistry::Add<IgnoreButton>("IgnoreButton");
  ComponentRegistry::Add<PlayerListModuleBuddyList>("PlayerListModuleBuddyList");
  ComponentRegistry::Add<PlayerListModuleCell>("PlayerListModuleCell");
  ComponentRegistry::Add<PlayerListModuleIgnoredList>("PlayerListModuleIgnoredList");
  ComponentRegistry::Add<PlayerListModulePlayerList>("PlayerListModulePlayerList");
  ComponentRegistry::Add<PlayerListModulePlayerListCell>("PlayerListModulePlayerListCell");
  ComponentRegistry::Add<PlayerListModulePlayerListCellBuddiesTsvr>("PlayerListModulePlayerListCellBuddiesTsvr");
  ComponentRegistry::Add<PlayerListModulePlayerListCellTsvr>("PlayerListModulePlayerListCellTsvr");
  ComponentRegistry::Add<PlayerListModulePlayerSearchCell>("PlayerListModulePlayerSearchCell");
  ComponentRegistry::Add<PlayerListModuleRecentOpponentList>("PlayerListModuleRecentOpponentList");
  ComponentRegistry::Add<PlayerListModuleSearchList>("PlayerListModuleSearchList");
  ComponentRegistry::Add<PlayerListTab>("PlayerListTab");
  ComponentRegistry::Add<PlayerOverlayManager>("PlayerOverlayManager");
  ComponentRegistry::Add<PlayersListsContentController>("PlayersListsContentController");
  ComponentRegistry::Add<PlayersListsLayout>("PlayersListsLayout");
  ComponentRegistry::Add<PresenceUI>("PresenceUI");
  ComponentRegistry::Add<ShowPlayerListModuleNotificationSender>("ShowPlayerListModuleNotificationSender");
}

}  // namespace Tessivar
