/*
 * Declares the lists of friends, ignored players, lobby players and recent opponents as variations
 * of one module. Each has a fixed module name and a PopulateAndRefresh that hands its players to
 * RefreshDataInternal. Those that derive from OwnersListModule can also be reduced to owners of
 * this game.
 */
#pragma once

#include "hub/players/PlayerListModule.h"
#include "server/LobbyWorkflow.h"

namespace Tessivar {

// A list whose players may or may not own this game; the user can leave out those who don't.
class OwnersListModule : public PlayerListModule {
 public:
  void Show(TableView& tableView) override;
  // The state passed in is ignored: the filter reads the toggle itself when it runs.
  void OwnerFilterStatusHasChanged(bool state) override;
  bool PlayerIsOwner(const Player& player) const override { return OstrelayHelper::OwnThisGame(player); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void FilterPlayer(const Players& playerList) override;
  void RemoveAllButOwners();

 private:
  // May be unset; then nobody is left out for not owning the game.
  Engine::Ref<Engine::Toggle> _playerOwnerOfGameFilter;
};

class PlayerListModuleBuddyList : public OwnersListModule {
 public:
  static constexpr auto kModuleName = "BuddyList";
  std::string ModuleName() const override { return kModuleName; }

 protected:
  void PopulateAndRefresh() override { RefreshDataInternal(_controller->BuddiesList()); }
};

class PlayerListModuleIgnoredList : public PlayerListModule {
 public:
  static constexpr auto kModuleName = "IgnoredList";
  std::string ModuleName() const override { return kModuleName; }

 protected:
  void PopulateAndRefresh() override { RefreshDataInternal(_controller->IgnoredList()); }
};

// Those who are in the lobby with the user.
class PlayerListModulePlayerList : public PlayerListModule {
 public:
  static constexpr auto kModuleName = "PlayerList";
  std::string ModuleName() const override { return kModuleName; }
  void Show(TableView& tableView) override;
  void Hide() override;

 protected:
  void PopulateAndRefresh() override;
  bool IsAvailable() const override;

 private:
  // Filled by Show if there is a lobby and ended by Hide, so that lobby events don't refresh a
  // hidden list.
  Engine::Subscriptions _whileShown;
};

class PlayerListModuleRecentOpponentList : public OwnersListModule {
 public:
  static constexpr auto kModuleName = "RecentOpponent";
  std::string ModuleName() const override { return kModuleName; }
  void Show(TableView& tableView) override;

 protected:
  void PopulateAndRefresh() override { RefreshDataInternal(_controller->RecentOpponentList()); }
  bool IsAvailable() const override;
};

}  // namespace Tessivar
