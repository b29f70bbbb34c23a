/*
 * Ranks the signed-in user among his buddies. Loading runs in two stages: the pages of buddies
 * give names and ids, then a search by those ids gives ranks and scores, which SetPlayerData
 * writes into the entries already listed. Both stages finish in EndLoading, and ShowPlayers sorts
 * the list and hands it to the canvas. The best player goes to his own place, so the table's rows
 * begin with the second. _currentPlayer tells whose list it is, so that a change of user leads to
 * a new load.
 */
#include "progression/leaderboards/LeaderboardBuddiesContent.h"

#include <algorithm>
#include <cmath>

#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

void LeaderboardBuddiesContent::Init(LeaderboardCanvas& leaderboardCanvas) {
  ILeaderboardContent::Init(leaderboardCanvas);
  CoreApplication::Instance()->OAuthGate()->OnUserDetailsUpdated.Subscribe(&leaderboardCanvas, [this] {
    // Updates about the same user do not reload. If the board is hidden, the next Display notices
    // the change by the same test.
    if (_isShown && IsForSomebodyElse()) Display();
  });
  // Starts early, so that the list may be ready when the board is first shown.
  Load();
}

void LeaderboardBuddiesContent::Display() {
  _isShown = true;
  // Loads for a new user, or again after a failure. A load already under way for the same user is
  // left to go on.
  if (IsForSomebodyElse() || (!_isComplete && !_request.IsPending())) Load();
  if (_request.IsPending()) Canvas().SetProgress(LeaderboardCanvas::Progress::Loading);
  ShowPlayers();
}

// Before it is shown it may go on loading.
void LeaderboardBuddiesContent::Clean() {
  if (std::exchange(_isShown, false)) _request.Abort();
}

// --- Loading

bool LeaderboardBuddiesContent::IsForSomebodyElse() const {
  auto& user = CoreApplication::Instance()->OAuthGate()->UserDetails();
  // 0 stands for nobody signed in, as in Load, so signing out counts as a change too.
  return _currentPlayer != (user ? user->UserId : 0);
}

void LeaderboardBuddiesContent::Load() {
  _playerDataList.clear();
  _currentPlayer = 0;
  if (auto& user = CoreApplication::Instance()->OAuthGate()->UserDetails()) {
    _currentPlayer = user->UserId;
    // The user goes in first, before SetPlayerData looks for his entry. His rank and score stay 0
    // if his details lack this game.
    _playerDataList.push_back({0, user->LoginName.value_or(""), 0, user->UserId});
    SetPlayerData(user->UserId, user->Onlinegames);
  }
  UserBuddiesGetListEndpoint buddies(-1, -1);
  buddies.SetSilentFailure(true);
  _request.Execute(buddies, [this](auto& page, const WebError*) { BuddiesRequestOnCompletion(page.get()); });
}

void LeaderboardBuddiesContent::BuddiesRequestOnCompletion(const UserBuddiesGetListEndpoint::Page* page) {
  // A failed load is marked incomplete, which lets the next Display try again.
  if (!page) return EndLoading(false);
  for (auto& buddy : page->Elements) _playerDataList.push_back({0, buddy.Name, 0, buddy.Id});
  if (page->Next) {
    // Returns here for each further page. The search below has to wait until all the ids are
    // known.
    return page->Next(_request.Await([this](auto& next, const WebError*) { BuddiesRequestOnCompletion(next.get()); }));
  }
  // Nobody is signed in and there are no buddies, so there is nobody to search for. That counts as
  // complete.
  if (_playerDataList.empty()) return EndLoading(true);
  std::vector<int32_t> ids;
  for (auto& player : _playerDataList) ids.push_back(player.playerId);
  _request.Execute(UserSearchByIdEndpoint(ids, Extras::Onlinegames, -1, -1),
                   [this](auto& found, const WebError*) { UserSearchRequestOnCompletion(found.get()); });
}

void LeaderboardBuddiesContent::UserSearchRequestOnCompletion(const UserSearchByIdEndpoint::Page* page) {
  if (!page) return EndLoading(false);
  for (auto& user : page->Elements) SetPlayerData(user.UserId, user.Onlinegames);
  if (!page->Next) return EndLoading(true);
  page->Next(_request.Await([this](auto& next, const WebError*) { UserSearchRequestOnCompletion(next.get()); }));
}

void LeaderboardBuddiesContent::SetPlayerData(int32_t userId, const OnlineGames& onlineGames) {
  // The details may come without any games. The entry then keeps its rank and score of 0.
  if (!onlineGames) return;
  auto& name = CoreApplication::Instance()->NetworkParameters()->GameType;
  auto game = std::find_if(onlineGames->begin(), onlineGames->end(), [&](auto& one) { return one.game == name; });
  auto player =
      std::find_if(_playerDataList.begin(), _playerDataList.end(), [&](auto& one) { return one.playerId == userId; });
  if (game == onlineGames->end() || player == _playerDataList.end()) return;
  // A known player without a rank gets 0, because -1 marks an empty standing.
  player->rank = std::max(game->rank, 0);  // -1 for who has none yet
  // Rounded down: 1523.7 becomes 1523.
  player->score = static_cast<int64_t>(std::floor(game->rankScore));
}

void LeaderboardBuddiesContent::EndLoading(bool isComplete) {
  _isComplete = isComplete;
  // A load that ends while the board is hidden must not touch the canvas, which another board may
  // be filling. Display shows the result later.
  if (!_isShown) return;
  Canvas().SetProgress(LeaderboardCanvas::Progress::Done);
  ShowPlayers();
}

// --- Rows

void LeaderboardBuddiesContent::ShowPlayers() {
  // Equal scores keep their order in the list. This must come before the best player is taken from
  // the front.
  std::stable_sort(_playerDataList.begin(), _playerDataList.end(), [](auto& a, auto& b) { return a.score > b.score; });
  auto user = std::find_if(_playerDataList.begin(), _playerDataList.end(),
                           [this](auto& one) { return one.playerId == _currentPlayer; });
  // During a load the list is half filled, so both places get an empty standing instead.
  bool isKnown = !_request.IsPending();
  Canvas().SetBestPlayer(isKnown && !_playerDataList.empty() ? _playerDataList.front() : LeaderboardStanding());
  Canvas().SetCurrentPlayer(isKnown && user != _playerDataList.end() ? *user : LeaderboardStanding());
  ShowRows();
}

int32_t LeaderboardBuddiesContent::GetNumberOfCellsInTableView(TableView&) {
  // One less than the players, as the best is shown apart: 5 players give 4 rows. An empty list
  // would give -1, hence the lower bound of 0.
  return _request.IsPending() ? 0 : std::max(static_cast<int32_t>(_playerDataList.size()) - 1, 0);
}

TableViewCell& LeaderboardBuddiesContent::GetCellForIndexInTableView(TableView&, int32_t index) {
  // Skips the best player: row 0 is entry 1 of the sorted list.
  return Canvas().RegularCell(_playerDataList[static_cast<size_t>(index) + 1]);
}

}  // namespace Tessivar
