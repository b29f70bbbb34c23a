/*
 * Feeds a shared table with one list of players, under a controller that knows all the lists.
 * Enabling registers the module there and disabling removes it; Show makes it the table's data
 * source and refreshes. A refresh asks the derived class for its players through
 * PopulateAndRefresh, and RefreshDataInternal rebuilds the rows from them. The table itself is
 * touched only while this module is its data source.
 */
#include "hub/players/PlayerListModule.h"

#include "engine/scene/Fields.h"
#include "hub/SignedInServer.h"
#include "hub/players/PlayerOverlayManager.h"
#include "ui/TableRows.h"

namespace Tessivar {

namespace {
constexpr auto kModuleName = "PlayerListModule";
}

void PlayerListModule::Describe(Engine::Fields& fields) {
  fields("cellModel", _cellModel);
  fields("playerOverlayManager", _playerOverlayManager);
  fields("useFilter", _useFilter);
  fields("translationKeyFilterField", _translationKeyFilterField);
  fields("tabIcon", _tabIcon);
  fields("moduleNameKey", _moduleNameKey);
  fields("emptyKey", _emptyKey);
  fields("activationObjectsSync", _activationObjectsSync);
}

void PlayerListModule::OnEnabled() {
  _controller = Owner().Find<PlayersListsContentController>();
  if (_controller) return _controller->AddModule(*this);
  QlorLogger::Warning(kModuleName,
                      [&] { return Engine::Log::TypeName(typeid(*this)) + " module has not found a controller !"; });
}

void PlayerListModule::OnDisabled() {
  if (CoreApplication::IsQuitting()) return;
  Hide();
  if (!_controller) return;
  _controller->RemoveModule(*this);
  // Another list may have taken over the table meanwhile, and its data source must stay.
  if (FeedsTable()) _controller->TableView()->SetDataSource(nullptr);
}

void PlayerListModule::Show(TableView& tableView) {
  if (_isShown || !_controller) return;
  _controller->SetPlayerOverlayManager(_playerOverlayManager.Get());
  _controller->SetDefaultSentenceForInputField(_translationKeyFilterField);
  // Has to come first, since ScrollToTop and the reload do nothing while another module feeds the
  // table.
  tableView.SetDataSource(this);
  ScrollToTop();
  for (auto& object : _activationObjectsSync) {
    if (object) object->SetActive(true);
  }
  RefreshData();
  _isShown = true;
}

void PlayerListModule::Hide() {
  if (CoreApplication::IsQuitting() || !_isShown) return;
  for (auto& object : _activationObjectsSync) {
    if (object) object->SetActive(false);
  }
  _isShown = false;
  // The filter ends with the showing, so the list comes back unfiltered.
  _filterText.reset();
}

void PlayerListModule::Dispose() {
  if (_isShown) Hide();
}

void PlayerListModule::SetPlayerListPicker(IPlayerListPicker* picker) {
  // Ends the tie to the former picker first, so that only the present one's selection refreshes
  // the list; null merely detaches.
  _selectionSubscription.End();
  _playerListPicker = picker;
  if (picker) _selectionSubscription = picker->SelectedPlayersUpdated.Subscribe(this, &PlayerListModule::RefreshData);
}

// --- Players

void PlayerListModule::RefreshData() {
  PopulateAndRefresh();
  auto* card = _playerOverlayManager.Get();
  if (!card || !card->IsShown() || !FeedsTable()) return;
  // Shows the open card again with the link as it is now, since the refresh may follow a change of
  // that link.
  card->Show(*card->Player(), _controller->GetLinkWithPlayer(*card->Player()), {});
}

void PlayerListModule::RefreshDataInternal(const Players& playerList) {
  _playerList.Clear();
  if (IsAvailable()) FilterPlayer(playerList);
  if (!FeedsTable()) return;
  _controller->ShowCount(_playerList.size(), WhyEmpty(playerList));
  _controller->TableView()->ReloadData();
}

// The order matters: no connection comes first, then a list still awaited, which says nothing.
// After that an empty source gets the list's own text, and a source with players means that the
// filter left nobody.
std::string PlayerListModule::WhyEmpty(const Players& playerList) const {
  if (!IsAvailable()) return "PlayersLists.NoConnection";
  if (_controller->IsAwaited(playerList)) return "";
  return playerList.empty() ? _emptyKey : "PlayersLists.NobodyFits";
}

bool PlayerListModule::FeedsTable() const {
  auto* table = _controller ? _controller->TableView() : nullptr;
  return table && table->DataSource() == this;
}

void PlayerListModule::ScrollToTop() {
  if (FeedsTable()) _controller->TableView()->Owner().Find<Engine::ScrollView>()->SetVerticalPosition(1);
}

bool PlayerListModule::IsAvailable() const { return SignedInServer::Get() != nullptr; }

void PlayerListModule::FilterPlayer(const Players& playerList) {
  for (auto& player : playerList) {
    // Finds the text anywhere in the name and minds the case: "an" matches "Dana" but not "Andy",
    // and an empty text matches everybody. The rows are copies, so they follow the source only at
    // the next refresh.
    if (!_filterText || player.name().find(*_filterText) != std::string::npos) *_playerList.Add() = player;
  }
}

void PlayerListModule::FilterTextHasChanged(const std::string& filter) {
  _filterText = filter;
  ScrollToTop();
  PopulateAndRefresh();
}

// --- Rows

float PlayerListModule::GetHeightForCellIndexInTableView(TableView&, int32_t) {
  // Taken from the template, so all rows are equally high whatever the index.
  return _cellModel.Read().Transform().SizeDelta().y;
}

TableViewCell& PlayerListModule::GetCellForIndexInTableView(TableView& tableView, int32_t index) {
  auto& cell = ReusableCell(tableView, _cellModel);
  // A model that is no IPlayerCell is still returned as a row, only without data.
  if (auto* playerCell = dynamic_cast<IPlayerCell*>(&cell)) SetData(*playerCell, index);
  return cell;
}

void PlayerListModule::SetData(IPlayerCell& cell, int32_t index) {
  auto& player = _playerList[index];
  cell.SetOwnerOfThisGame(PlayerIsOwner(player));  // the row may have shown somebody else
  cell.SetData(player, _controller->GetLinkWithPlayer(player), {});
}

}  // namespace Tessivar
