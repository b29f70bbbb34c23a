#pragma once

#include <vector>

#include "progression/leaderboards/ILeaderboardContent.h"
#include "progression/leaderboards/LocalLeaderboardData.h"

namespace Tessivar {

// The games won on this device.
class LeaderboardLocalContent : public ILeaderboardContent {
 public:
  void Display() override;
  void Clean() override { _entries.clear(); }

 private:
  int32_t GetNumberOfCellsInTableView(TableView&) override {
    return std::max(static_cast<int32_t>(_entries.size()) - 1, 0);
  }
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) override;
  LeaderboardStanding Standing(size_t place) const;

  std::vector<LocalLeaderboardEntry> _entries;  // the first has his own place
};

}  // namespace Tessivar
