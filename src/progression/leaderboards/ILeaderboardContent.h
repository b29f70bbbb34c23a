#pragma once

#include <algorithm>
#include <string>

#include "ui/TableView.h"

namespace Tessivar {

class LeaderboardCanvas;

// How somebody stands on a board.
struct LeaderboardStanding {
  int32_t rank = -1;  // from 1; -1 for nobody
  std::string name;
  int64_t score = 0;
  int32_t playerId = 0;  // the account's; 0 without one
};

// One of the boards that fill the table of the leaderboards in turn. The best player has a place of his own beside it.
class ILeaderboardContent : public ITableViewDataSource {
 public:
  // Once, when the screen is created.
  virtual void Init(LeaderboardCanvas& leaderboardCanvas) { _leaderboardCanvas = &leaderboardCanvas; }
  virtual void Display() = 0;
  // Gives up what it is doing, and forgets its rows.
  virtual void Clean() = 0;

 protected:
  LeaderboardCanvas& Canvas() const { return *_leaderboardCanvas; }

  float GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) override;
  // Its own, in place of another board's: from the first one, or with one of them in sight.
  void ShowRows();
  void ShowRows(int32_t focusedRow, TableView::CellAnchor anchor);

 private:
  LeaderboardCanvas* _leaderboardCanvas = nullptr;  // it owns this one
};

}  // namespace Tessivar
