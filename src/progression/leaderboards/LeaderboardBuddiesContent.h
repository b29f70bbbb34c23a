#pragma once

#include <vector>

#include "progression/leaderboards/ILeaderboardContent.h"
#include "webservices/AwaitedCall.h"
#include "webservices/BuddyEndpoints.h"
#include "webservices/PlayerSearchEndpoints.h"

namespace Tessivar {

// The user among his friends, by how they do online. It is loaded as soon as the screen is there.
class LeaderboardBuddiesContent : public ILeaderboardContent {
 public:
  void Init(LeaderboardCanvas& leaderboardCanvas) override;
  void Display() override;
  void Clean() override;

 private:
  using OnlineGames = std::optional<std::vector<User::OnlineGame>>;

  int32_t GetNumberOfCellsInTableView(TableView&) override;
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) override;

  bool IsForSomebodyElse() const;  // than who is signed in
  void Load();
  void BuddiesRequestOnCompletion(const UserBuddiesGetListEndpoint::Page* page);
  void UserSearchRequestOnCompletion(const UserSearchByIdEndpoint::Page* page);
  void SetPlayerData(int32_t userId, const OnlineGames& onlineGames);
  void EndLoading(bool isComplete);
  void ShowPlayers();

  std::vector<LeaderboardStanding> _playerDataList;  // the first has his own place once it is shown
  int32_t _currentPlayer = 0;                        // his account
  AwaitedCall _request;
  bool _isComplete = false, _isShown = false;
};

}  // namespace Tessivar
