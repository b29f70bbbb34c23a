#pragma once

#include <string>

#include "hub/CommunityHubSkin.h"
#include "hub/players/IPlayerListPicker.h"
#include "ui/TableView.h"

namespace Tessivar {

// One of the lists that the players' tab can show in its table.
class IPlayerListModule : public ITableViewDataSource {
 public:
  virtual void Show(TableView& tableView) = 0;
  virtual void Hide() = 0;
  // Hides it if it is shown.
  virtual void Dispose() = 0;
  // Takes its players from where they come from, and fills the table anew.
  virtual void RefreshData() = 0;
  virtual void FilterTextHasChanged(const std::string& filter) = 0;
  virtual void OwnerFilterStatusHasChanged(bool state) = 0;
  virtual bool UseSearchField() const = 0;
  // Has nobody to show before something is written in that field.
  virtual bool BeginsWithText() const = 0;
  // Tells the lists apart: "BuddyList", "IgnoredList", "PlayerList", "RecentOpponent" or "Search".
  virtual std::string ModuleName() const = 0;
  virtual const CommunityHubSkin::TabIcons& TabIcon() const = 0;
  virtual const std::string& ModuleNameKey() const = 0;
  virtual IPlayerListPicker* PlayerListPicker() const = 0;
  virtual void SetPlayerListPicker(IPlayerListPicker* picker) = 0;
};

}  // namespace Tessivar
