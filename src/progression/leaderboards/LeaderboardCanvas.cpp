/*
 * Turns the mode, the period filter and the friends switch into one of four boards, and shows the
 * places and notes around it. A change of any of them ends in DisplayLeaderboard, which cleans
 * every board before it starts the one that Content picks. That board can report back through
 * SetProgress, SetBestPlayer and SetCurrentPlayer, and gets its rows from RegularCell and
 * ActionCell. The progress also decides whether choosing the same mode or filter again loads anew.
 */
#include "progression/leaderboards/LeaderboardCanvas.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "ui/TableRows.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

void LeaderboardCanvas::Describe(Engine::Fields& fields) {
  ReturningScreen::Describe(fields);
  fields("regularCell", _regularCellTemplate);
  fields("actionCell", _actionCellTemplate);
  fields("table", _tableView);
  fields("bestPlayer", _bestPlayer);
  fields("currentPlayer", _currentPlayer);
  fields("focusPlayer", _focusPlayerButton);
  fields("filters", _filters);
  fields("buddyFilter", _buddyFilter);
  fields("buddies", _buddyObject);
  fields("pointsNote", _pointsNote);
  fields("spinner", _spinner);
  fields("error", _errorPopup);
  fields("nobody", _nobodyNote);
  fields("nobodyText", _nobodyText);
  fields("OnSoloClicked", &LeaderboardCanvas::OnSoloClicked);
  fields("OnPassAndPlayClicked", &LeaderboardCanvas::OnPassAndPlayClicked);
  fields("OnOnlineClicked", &LeaderboardCanvas::OnOnlineClicked);
  fields("OnLocalClicked", &LeaderboardCanvas::OnLocalClicked);
  fields("OnDayClicked", &LeaderboardCanvas::OnDayClicked);
  fields("OnWeekClicked", &LeaderboardCanvas::OnWeekClicked);
  fields("OnEverClicked", &LeaderboardCanvas::OnEverClicked);
  fields("OnCurrentPlayerClicked", &LeaderboardCanvas::OnCurrentPlayerClicked);
  fields("SetBuddyMode", &LeaderboardCanvas::SetBuddyMode);
}

void LeaderboardCanvas::OnCreated() {
  ReturningScreen::OnCreated();
  for (auto* board : _sourceData) board->Init(*this);
  CoreApplication::Instance()->OAuthGate()->OnUserDetailsUpdated.Subscribe(this, [this](auto& user) {
    // A failed board is tried again once there is a user; one that has loaded is left as it is.
    if (_progress == Progress::Failed && user) DisplayLeaderboard();
  });
}

void LeaderboardCanvas::OnStarted() { SetGameMode(GameMode::Solo); }

void LeaderboardCanvas::OnUpdate() {
  // The note follows from the progress and the best player's row, so no board has to switch it. It
  // stays hidden while loading and after a failure.
  _nobodyNote->SetActive(_progress == Progress::Done && !_bestPlayer->Owner().IsActive());
}

// --- Which board

void LeaderboardCanvas::SetGameMode(Tessivar::GameMode gameMode) {
  if (_gameMode == gameMode && _progress != Progress::Failed) return;
  if (_gameMode != gameMode) SetCurrentPlayer({});  // points say nothing among ranks
  _gameMode = gameMode;
  bool isOnline = gameMode == GameMode::Online;
  _gameFilter = isOnline ? GameFilter::Ever : GameFilter::Local;
  // Solo leaves all filters open, pass and play only Local, and online only Ever. This has to come
  // before OnSubmitted, which a button ignores while it is not interactable.
  for (size_t i = 0; i < _filters.size(); ++i) {
    _filters[i]->SetInteractable(gameMode == GameMode::Solo || static_cast<GameFilter>(i) == _gameFilter);
  }
  _filters[static_cast<size_t>(_gameFilter)]->OnSubmitted();
  // Content asks for the friends before it asks for Solo, so a switch left on would put them in
  // place of the world's solo games.
  if (!isOnline) {
    _buddyStatus = BuddyStatus::Off;
    _buddyFilter->SetStatus("Off");
  }
  _buddyObject->SetActive(isOnline);
  _pointsNote->SetActive(!isOnline);
  DisplayLeaderboard();
}

void LeaderboardCanvas::SetGameFilter(GameFilter gameFilter) {
  if (_gameFilter == gameFilter && _progress != Progress::Failed) return;
  _gameFilter = gameFilter;
  DisplayLeaderboard();
}

void LeaderboardCanvas::SetBuddyMode(const std::string& status) {
  auto buddyStatus = status == "On" ? BuddyStatus::On : BuddyStatus::Off;
  if (_buddyStatus == buddyStatus) return;
  _buddyStatus = buddyStatus;
  DisplayLeaderboard();
}

// The order decides: Local comes first, so neither the friends switch nor the mode matters there,
// and _online is what is left.
ILeaderboardContent& LeaderboardCanvas::Content() {
  if (_gameFilter == GameFilter::Local) return _local;
  if (_buddyStatus == BuddyStatus::On) return _buddies;
  if (_gameMode == GameMode::Solo) return _soloOnline;
  return _online;
}

void LeaderboardCanvas::DisplayLeaderboard() {
  // Cleaning comes first: a paged board aborts its requests there, so that a late answer does not
  // fill the table under the new board.
  for (auto* board : _sourceData) board->Clean();
  _focusPlayerButton->SetInteractable(false);
  // Done is only the start: a paged board sets Loading in its Display, while the local one has its
  // entries at once and leaves it.
  SetProgress(Progress::Done);
  _nobodyText->Show(_buddyStatus == BuddyStatus::On ? "Leaderboards.NoBuddies" : "Leaderboards.Nobody");
  Content().Display();
}

void LeaderboardCanvas::OnCurrentPlayerClicked() {
  _gameMode == GameMode::Solo ? _soloOnline.FocusOnPlayer() : _online.FocusOnPlayer();
}

// --- What it shows

void LeaderboardCanvas::SetProgress(Progress progress) {
  _progress = progress;
  _spinner->SetActive(progress == Progress::Loading);
  _errorPopup->SetActive(progress == Progress::Failed);
}

void LeaderboardCanvas::Show(LeaderboardRegularCell& row, const LeaderboardStanding& standing) {
  // Only rank -1 hides the row; a standing with rank 0 is still shown, with a dash for its rank.
  if (standing.rank == -1) return row.Owner().SetActive(false);
  row.SetSoloOrPassAndPlay(standing, _gameMode != GameMode::Online);
}

TableViewCell& LeaderboardCanvas::RegularCell(const LeaderboardStanding& standing) {
  auto& cell = ReusableCell(*_tableView, _regularCellTemplate);
  Show(cell, standing);
  return cell;
}

TableViewCell& LeaderboardCanvas::ActionCell(bool isUpward, LeaderboardActionCell::LoadMore loadMore) {
  auto& cell = ReusableCell(*_tableView, _actionCellTemplate);
  cell.Setup(isUpward, std::move(loadMore));
  return cell;
}

}  // namespace Tessivar
