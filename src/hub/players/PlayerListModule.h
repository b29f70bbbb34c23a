#pragma once

#include <string>
#include <vector>

#include "hub/players/IPlayerListModule.h"
#include "hub/players/PlayerListModuleCell.h"
#include "hub/players/PlayersListsContentController.h"

namespace Tessivar {

// What the lists of players have in common. A list says where its players come from, and who of them is left out.
class PlayerListModule : public Engine::Component, public IPlayerListModule {
 public:
  using Player = PlayersListsContentController::Player;
  using Players = PlayersListsContentController::Players;

  void Show(TableView& tableView) override;
  void Hide() override;
  void Dispose() final;
  void RefreshData() final;
  void FilterTextHasChanged(const std::string& filter) override;
  void OwnerFilterStatusHasChanged(bool /*state*/) override {}
  virtual bool PlayerIsOwner(const Player& /*player*/) const { return false; }

  bool UseSearchField() const final { return _useFilter; }
  bool BeginsWithText() const override { return false; }
  const CommunityHubSkin::TabIcons& TabIcon() const final { return _tabIcon; }
  const std::string& ModuleNameKey() const final { return _moduleNameKey; }
  IPlayerListPicker* PlayerListPicker() const final { return _playerListPicker.Get(); }
  void SetPlayerListPicker(IPlayerListPicker* picker) final;

  int32_t GetNumberOfCellsInTableView(TableView&) final { return _playerList.size(); }
  float GetHeightForCellIndexInTableView(TableView&, int32_t index) final;
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) final;
  void Describe(Engine::Fields& fields) override;

 protected:
  // Gives the players to RefreshDataInternal.
  virtual void PopulateAndRefresh() = 0;
  void RefreshDataInternal(const Players& playerList);
  // All lists share one table. One that is only refreshed keeps its place; what is new begins at the top.
  void ScrollToTop();
  // Appends to the rows whoever of the source is to be seen.
  virtual void FilterPlayer(const Players& playerList);
  void SetData(IPlayerCell& cell, int32_t index);
  // Whether the players can be had at all now.
  virtual bool IsAvailable() const;
  // The key of what the panel says when there are no rows.
  virtual std::string WhyEmpty(const Players& playerList) const;
  const std::string& EmptyKey() const { return _emptyKey; }

  void OnEnabled() override;
  void OnDisabled() override;

  bool IsShown() const { return _isShown; }

  Engine::Ref<PlayersListsContentController> _controller;
  Players _playerList;  // the rows
  std::optional<std::string> _filterText;

 private:
  bool FeedsTable() const;

  Engine::Template<TableViewCell> _cellModel;
  Engine::Ref<PlayerOverlayManager> _playerOverlayManager;
  bool _useFilter = false;
  std::string _translationKeyFilterField, _moduleNameKey, _emptyKey;
  CommunityHubSkin::TabIcons _tabIcon;
  std::vector<Engine::Ref<Engine::Object>> _activationObjectsSync;  // active while it is shown
  bool _isShown = false;
  Engine::Ref<IPlayerListPicker> _playerListPicker;
  Engine::Subscription _selectionSubscription;
};

}  // namespace Tessivar
