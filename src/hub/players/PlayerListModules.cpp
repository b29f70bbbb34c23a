/*
 * Feeds player lists from their sources and, where the user wants it, takes out those who don't
 * own this game. OwnersListModule does the latter in a step after the inherited filter. The lobby
 * list reads its players from the lobby and follows the lobby's events from Show to Hide. Recent
 * opponents are requested from the controller when their list comes up.
 */
#include "hub/players/PlayerListModules.h"

#include "engine/scene/Fields.h"
#include "hub/SignedInServer.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

void OwnersListModule::Describe(Engine::Fields& fields) {
  PlayerListModule::Describe(fields);
  fields("playerOwnerOfGameFilter", _playerOwnerOfGameFilter);
}

// While nobody has said what owners are known by, there is nothing to choose.
void OwnersListModule::Show(TableView& tableView) {
  if (_playerOwnerOfGameFilter) {
    auto& feature = CoreApplication::Instance()->ApplicationBaseOnlineFeature();
    _playerOwnerOfGameFilter->SetOn(false);
    _playerOwnerOfGameFilter->Owner().SetActive(!feature.tag.empty() && !feature.webcard.empty());
  }
  PlayerListModule::Show(tableView);
}

void OwnersListModule::OwnerFilterStatusHasChanged(bool) {
  ScrollToTop();
  RefreshData();
}

// RemoveAllButOwners erases from _playerList, so it has to come after the inherited filter.
void OwnersListModule::FilterPlayer(const Players& playerList) {
  PlayerListModule::FilterPlayer(playerList);
  RemoveAllButOwners();
}

void OwnersListModule::RemoveAllButOwners() {
  if (!_playerOwnerOfGameFilter || !_playerOwnerOfGameFilter->IsOn()) return;
  auto isNoOwner = [this](auto& player) { return !PlayerIsOwner(player); };
  // PlayerIsOwner is virtual, so a list can bring its own test. The order of the rest is kept: of
  // an owner, a non-owner and an owner, the first and third remain.
  _playerList.erase(std::remove_if(_playerList.begin(), _playerList.end(), isNoOwner), _playerList.end());
}

void PlayerListModulePlayerList::Show(TableView& tableView) {
  auto* server = CoreApplication::Instance()->OstrelayManager();
  auto* lobby = server ? server->LobbyWorkflow() : nullptr;
  // IsShown is read before the inherited Show, so that showing a list that is already up doesn't
  // subscribe twice.
  if (!IsShown() && lobby) {
    _whileShown += lobby->LobbyPlayersUpdated.Subscribe(this, [this](auto& players) { RefreshDataInternal(players); });
    _whileShown += lobby->EnteredLobby.Subscribe(this, &PlayerListModulePlayerList::PopulateAndRefresh);
    _whileShown += lobby->ExitedLobby.Subscribe(this, &PlayerListModulePlayerList::PopulateAndRefresh);
  }
  PlayerListModule::Show(tableView);
}

void PlayerListModulePlayerList::Hide() {
  if (!CoreApplication::IsQuitting()) _whileShown.End();
  PlayerListModule::Hide();
}

bool PlayerListModulePlayerList::IsAvailable() const { return SignedInServer::Lobby() != nullptr; }

void PlayerListModulePlayerList::PopulateAndRefresh() {
  auto* lobby = SignedInServer::Lobby();
  // Without a lobby the list becomes empty, so the old rows go when the user leaves it.
  RefreshDataInternal(lobby ? lobby->LobbyPlayers() : Players());
}

void PlayerListModuleRecentOpponentList::Show(TableView& tableView) {
  if (!IsShown() && _controller) _controller->GetRecentOpponentList();
  OwnersListModule::Show(tableView);
}

bool PlayerListModuleRecentOpponentList::IsAvailable() const {
  auto* gate = CoreApplication::Instance()->OAuthGate();
  return gate && gate->IsSignedIn();
}

}  // namespace Tessivar
