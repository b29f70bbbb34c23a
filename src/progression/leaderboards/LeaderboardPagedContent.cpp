/*
 * Loads a ranked board page by page and lays it out as table rows, leaving the requests themselves
 * to its subclasses. Display asks for the first page and for the user's standing side by side,
 * through two separate calls. After that LoadMore extends what is held at either end, and
 * FocusOnPlayer replaces it with a page around the user. Offsets count from 0: the best player,
 * who is shown beside the table, has offset 0, and the table starts at 1.
 */
#include "progression/leaderboards/LeaderboardPagedContent.h"

#include "foundation/CoreApplication.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "webservices/AccountEndpoints.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

void LeaderboardPagedContent::Clean() {
  _pageRequest.Abort();
  _playerRequest.Abort();
  _entries.reset();
}

void LeaderboardPagedContent::BeginLoading() {
  // Emptied before ShowRows, or the old rows would stay in the table under the spinner.
  _entries.reset();
  Canvas().SetProgress(LeaderboardCanvas::Progress::Loading);
  ShowRows();
}

void LeaderboardPagedContent::Display() {
  Canvas().SetBestPlayer({});
  BeginLoading();
  RequestPage(_pageRequest, 0, kItemPerPage, [this](const Page* page) { page ? OnFirstPage(*page) : FailEntirely(); });
  FindPlayer();
}

// --- Pages

void LeaderboardPagedContent::Fail() {
  _entries.reset();
  ShowRows();
  Canvas().SetProgress(LeaderboardCanvas::Progress::Failed);
}

void LeaderboardPagedContent::FailEntirely() {
  Canvas().SetBestPlayer({});
  // Zero makes the next FocusOnPlayer start over with Display. Fail alone keeps the total, so that
  // a jump to the player can be tried again.
  _maxElementInLeaderboard = 0;
  Fail();
}

void LeaderboardPagedContent::OnFirstPage(const Page& page) {
  Canvas().SetProgress(LeaderboardCanvas::Progress::Done);
  bool isEmpty = page.total <= 0 || page.entries.empty();
  _maxElementInLeaderboard = isEmpty ? 0 : page.total;
  _entries.emplace(2 * kItemPerPage, 1);
  Canvas().SetBestPlayer(isEmpty ? LeaderboardStanding() : page.entries.front());
  // The first entry has already gone to the best player's place. An empty page is kept out because
  // begin() + 1 needs an entry.
  if (!isEmpty) _entries->AddGreaterEntries({page.entries.begin() + 1, page.entries.end()});
  ShowRows();
}

bool LeaderboardPagedContent::LoadMore(Direction direction) {
  if (_pageRequest.IsPending() || !_entries) return false;
  auto& held = _entries->DisplayedEntriesIndexRange();
  bool isDown = direction == Direction::Down;
  // Upward from 38 this asks for 25 entries from 13; upward from 11 it asks for 10 from 1, so that
  // nothing comes twice and offset 0 is left out.
  int32_t offset = isDown ? held.max : std::max(1, held.min - kItemPerPage);
  int32_t limit = isDown ? kItemPerPage : std::min(held.min - 1, kItemPerPage);
  RequestPage(_pageRequest, offset, limit,
              [this, direction](const Page* page) { page ? OnMore(direction, *page) : FailEntirely(); });
  return true;
}

// What was on the screen stays there.
void LeaderboardPagedContent::OnMore(Direction direction, const Page& page) {
  auto count = static_cast<int32_t>(page.entries.size());
  if (direction == Direction::Down) {
    _entries->AddGreaterEntries(page.entries);
    // With 24 entries and a button below them, 25 more make 50 rows if there is still more to
    // come. Row 50 - 25 - 1 = 24 is where the button was, and now holds the first new entry.
    ShowRows(RowCount() - count - 1, TableView::CellAnchor::Bottom);
  } else {
    _entries->AddLowerEntries(page.entries);
    ShowRows(count, TableView::CellAnchor::Top);
  }
}

// --- The user

void LeaderboardPagedContent::FindPlayer() {
  if (auto& user = CoreApplication::Instance()->OAuthGate()->UserDetails()) return FindStanding(*user);
  _playerRequest.Execute(UserUserGetUserDetailsEndpoint(Extras::None),
                         [this](const std::shared_ptr<const User>& user, const WebError*) {
                           user ? FindStanding(*user) : Canvas().SetCurrentPlayer({});
                         });
}

void LeaderboardPagedContent::FindStanding(const User& user) {
  RequestStanding(_playerRequest, user, [this](const LeaderboardStanding& standing) {
    _player = standing;
    Canvas().SetCurrentPlayer(_player);
    if (_player.rank > 0) Canvas().EnableFocusPlayerButton();
  });
}

void LeaderboardPagedContent::FocusOnPlayer() {
  if (_pageRequest.IsPending()) return;
  if (_maxElementInLeaderboard == 0) return Display();
  BeginLoading();
  // Starts about half a page before him: rank 40 gives offset 28, rank 5 gives 1.
  int32_t offset = std::max(1, _player.rank - kItemPerPage / 2);
  RequestPage(_pageRequest, offset, kItemPerPage,
              [this, offset](const Page* page) { page ? OnPageAroundPlayer(offset, *page) : Fail(); });
}

void LeaderboardPagedContent::OnPageAroundPlayer(int32_t offset, const Page& page) {
  if (page.entries.empty()) return Display();
  Canvas().SetProgress(LeaderboardCanvas::Progress::Done);
  _entries.emplace(2 * kItemPerPage, offset);
  _entries->AddGreaterEntries(page.entries);
  auto found = std::find_if(page.entries.begin(), page.entries.end(),
                            [this](auto& entry) { return entry.playerId == _player.playerId; });
  auto row = found == page.entries.end() ? 0 : static_cast<int32_t>(found - page.entries.begin());
  // HasPreviousButton counts as 1 when a button row comes first, so the entry at 11 is row 12. If
  // nobody on the page matches, the table opens at its first entry.
  ShowRows(row + HasPreviousButton(), TableView::CellAnchor::Middle);
}

// --- Rows

int32_t LeaderboardPagedContent::GetNumberOfCellsInTableView(TableView&) { return RowCount(); }

float LeaderboardPagedContent::GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) {
  return IsActionRow(index) ? Canvas().ActionCellHeight()
                            : ILeaderboardContent::GetHeightForCellIndexInTableView(tableView, index);
}

TableViewCell& LeaderboardPagedContent::GetCellForIndexInTableView(TableView&, int32_t index) {
  // A button row at the top pushes the entries down by one: row 1 is then entry 0.
  if (!IsActionRow(index)) return Canvas().RegularCell((*_entries)[index - HasPreviousButton()]);
  auto direction = HasPreviousButton() && index == 0 ? Direction::Top : Direction::Down;
  return Canvas().ActionCell(direction == Direction::Top, [this, direction] { return LoadMore(direction); });
}

}  // namespace Tessivar
