/*
 * Fetches the device's entries for the canvas's mode, takes their order as the ranks, and splits
 * them between the best player's place and the table.
 */
#include "progression/leaderboards/LeaderboardLocalContent.h"

#include "progression/leaderboards/LeaderboardCanvas.h"

namespace Tessivar {

void LeaderboardLocalContent::Display() {
  _entries = LocalLeaderboardData::GetLocalEntries(Canvas().GameMode());
  Canvas().SetBestPlayer(_entries.empty() ? LeaderboardStanding() : Standing(0));
  ShowRows();
}

LeaderboardStanding LeaderboardLocalContent::Standing(size_t place) const {
  auto& entry = _entries[place];
  return {static_cast<int32_t>(place) + 1, entry.loginName, entry.score, entry.quenlorId};
}

TableViewCell& LeaderboardLocalContent::GetCellForIndexInTableView(TableView&, int32_t index) {
  // Row 0 is place 1 and so rank 2, since place 0 stands beside the table.
  return Canvas().RegularCell(Standing(static_cast<size_t>(index) + 1));
}

}  // namespace Tessivar
