/*
 * Registers the component types of the players' lists with the engine, in a single function that
 * is one plain run of calls without a condition, a result or any state of its own.
 */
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
  // The type is the whole entry: Add gets no object and no name here. The calls stand in
  // alphabetical order of the type names, which makes a missing or doubled entry easy to spot.
  ComponentRegistry::Add<BuddyButton>();
  ComponentRegistry::Add<IgnoreButton>();
  ComponentRegistry::Add<PlayerListModuleBuddyList>();
  ComponentRegistry::Add<PlayerListModuleCell>();
  ComponentRegistry::Add<PlayerListModuleIgnoredList>();
  ComponentRegistry::Add<PlayerListModulePlayerList>();
  ComponentRegistry::Add<PlayerListModulePlayerListCell>();
  ComponentRegistry::Add<PlayerListModulePlayerListCellBuddiesTsvr>();
  ComponentRegistry::Add<PlayerListModulePlayerListCellTsvr>();
  ComponentRegistry::Add<PlayerListModulePlayerSearchCell>();
  ComponentRegistry::Add<PlayerListModuleRecentOpponentList>();
  ComponentRegistry::Add<PlayerListModuleSearchList>();
  ComponentRegistry::Add<PlayerListTab>();
  ComponentRegistry::Add<PlayerOverlayManager>();
  ComponentRegistry::Add<PlayersListsContentController>();
  ComponentRegistry::Add<PlayersListsLayout>();
  ComponentRegistry::Add<PresenceUI>();
  ComponentRegistry::Add<ShowPlayerListModuleNotificationSender>();
}

}  // namespace Tessivar
