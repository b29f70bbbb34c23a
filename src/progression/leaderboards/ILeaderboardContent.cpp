/*
 * Gives the boards a common row height and two ways to put their own rows into the shared table:
 * from the top, or with a chosen row in sight.
 */
#include "progression/leaderboards/ILeaderboardContent.h"

#include "progression/leaderboards/LeaderboardCanvas.h"

namespace Tessivar {

float ILeaderboardContent::GetHeightForCellIndexInTableView(TableView&, int32_t) {
  return Canvas().RegularCellHeight();
}

void ILeaderboardContent::ShowRows() {
  auto& table = Canvas().TableView();
  // 1 is the top of the scroll range.
  table.Owner().Find<Engine::ScrollView>()->SetVerticalPosition(1);
  table.SetDataSource(this);
}

void ILeaderboardContent::ShowRows(int32_t focusedRow, TableView::CellAnchor anchor) {
  auto& table = Canvas().TableView();
  // Comes before the focus, which needs this board's rows in the table.
  table.SetDataSource(this);
  int32_t count = GetNumberOfCellsInTableView(table);
  // An empty board has no row to focus, and clamp needs an upper bound that is not below 0. With 5
  // rows, a wish for row 9 becomes row 4.
  if (count > 0) table.FocusOnCellAtIndex(std::clamp(focusedRow, 0, count - 1), anchor, false);
}

}  // namespace Tessivar
