/*
 * Keeps one table view with two kinds of rows: the user's own running games, and the lobby's open
 * tables that pass the filters. Server events and lobby updates refill _resumeGames and
 * _availableGameRaw, then Filter rebuilds _availableGame, finds the chosen game again and reloads
 * the rows. The table view asks back for the number, height and content of cells, all worked out
 * from a row's index. The choice is remembered by game id, since indexes shift with every change.
 * Lists of open tables hold pointers into the lobby's games, so they must be refilled when those
 * change and emptied when the screen is disabled.
 */
#include "online/setup/OnlineGameSetupJoinResumeController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Utf8.h"
#include "engine/scene/Fields.h"
#include "hub/SignedInServer.h"
#include "online/OnlineGameSettings.h"
#include "server/OstrelayHelper.h"
#include "ui/TableRows.h"

namespace Tessivar {

namespace {

// What a filter lets through now.
template <class Status>
std::function<bool(Status)> Passes(const StatusButton& filter) {
  // The value is read when this is called, so the result does not follow a later press of the
  // filter button; FilterInternal asks anew each time. A name that the enum lacks is a mistake in
  // the scene and throws.
  auto passing = Engine::EnumFromName<Status>(filter.Status());
  if (!passing) throw std::invalid_argument(filter.Owner().Name() + " filters by \"" + filter.Status() + "\"");
  // The values are compared as bits: a filter whose value has the bits of two states lets both
  // through.
  return [passing](Status status) { return (static_cast<int32_t>(*passing) & static_cast<int32_t>(status)) != 0; };
}

template <class Button>
void SetActive(const Engine::Ref<Button>& button, bool active) {
  if (button) button->Owner().SetActive(active);
}

}  // namespace

void OnlineGameSetupJoinResumeController::Describe(Engine::Fields& fields) {
  fields("table", _tableView);
  fields("head", _headerViewCell);
  fields("resumeTitle", _resumeTitleViewCell);
  fields("resumeRow", _resumeViewCell);
  fields("joinTitle", _joinTitleViewCell);
  fields("joinRow", _joinViewCell);
  fields("join", _joinButton);
  fields("resume", _resumeButton);
  fields("resumeLabel", _resumeLabel);
  fields("nameFilter", _inputFieldFilter);
  fields("botFilter", _botFilter);
  fields("rankFilter", _rankFilter);
  fields("privacyFilter", _privacyFilter);
  fields("note", _note);
  fields("Filter", &OnlineGameSetupJoinResumeController::Filter);
  fields("OnClicked", &OnlineGameSetupJoinResumeController::OnClicked);
}

OnlineGameSetupJoinResumeController::~OnlineGameSetupJoinResumeController() {
  // The table view may outlive this controller and would call a dead data source. A source that
  // somebody else has set meanwhile is left alone.
  if (_tableView && _tableView->DataSource() == this) _tableView->SetDataSource(nullptr);
}

// Done once, unlike the lobby subscriptions, which come and go with each enabling.
void OnlineGameSetupJoinResumeController::OnCreated() {
  _tableView->Init();
  _tableView->SetDataSource(this);
  _tableView->OnCellSelected.Subscribe(this, &OnlineGameSetupJoinResumeController::OnCellSelected);
}

void OnlineGameSetupJoinResumeController::OnEnabled() {
  // Lets the note say "waiting" until the first answer about the user's games, instead of claiming
  // that there are none.
  _isWaiting = true;
  // Has to precede ResetController: with _isAsking still set, that would only note another
  // question and never send one.
  _isAsking = _asksAgain = false;  // a link that was lost took its answer with it
  ResetController();
  SubscribeForLobbyGame();
  ShowRows();
  HideButtons();
}

void OnlineGameSetupJoinResumeController::OnDisabled() {
  if (CoreApplication::IsQuitting()) return;
  UnsubscribeForLobbyGame();
  // Once unsubscribed, nobody tells of changes in the lobby's list, so pointers into it must not
  // be kept.
  _resumeGames.clear();
  SetAvailableGameRaw({});
}

// --- What the server tells

OstrelayManager& OnlineGameSetupJoinResumeController::Server() {
  return *CoreApplication::Instance()->OstrelayManager();
}

void OnlineGameSetupJoinResumeController::SubscribeForLobbyGame() {
  // Takes arguments of whatever kind, so one lambda fits all four listeners. What they report is
  // not used; each is just a reason to ask for the games again.
  auto reset = [this](auto&&...) { ResetController(); };
  auto& lobby = *Server().LobbyWorkflow();
  _lobby += lobby.LobbyGamesUpdated.Subscribe(this, &OnlineGameSetupJoinResumeController::LobbyGamesUpdated);
  // Empties _availableGame too, so open tables are listed only after the next Filter.
  SetAvailableGameRaw(lobby.LobbyGames());
  _lobby += Server().GeneralWorkflow()->invitationAnsweredListener.Subscribe(this, reset);
  _lobby += Server().GameWorkflow()->gameCreatedListener.Subscribe(this, reset);
  _lobby += Server().GameWorkflow()->actionRequiredListener.Subscribe(this, reset);
  _lobby += Server().GameWorkflow()->gameAbortedListener.Subscribe(this, reset);
}

// However much happens meanwhile, one more question is enough.
void OnlineGameSetupJoinResumeController::ResetController() {
  // If three events come while a question is out, they set _asksAgain three times, and its answer
  // sends a single further question.
  if (std::exchange(_isAsking, true)) {
    _asksAgain = true;
    return;
  }
  auto onReports = [this](OptionalErrorCode error, const GeneralWorkflow::Reports* reports) {
    // Cleared before the check for being active, so that an answer that comes while the screen is
    // off does not block later questions.
    _isAsking = false;
    if (!IsActiveAndEnabled()) return;
    CurrentGamesUpdate(error, reports);
    // The flag is taken back before asking, otherwise every answer would cause another question.
    if (std::exchange(_asksAgain, false)) ResetController();
  };
  Server().GeneralWorkflow()->GetCurrentGamesInformation(Guarded(onReports));
}

// Those that wait for the user come first.
void OnlineGameSetupJoinResumeController::CurrentGamesUpdate(OptionalErrorCode errorCode,
                                                             const GeneralWorkflow::Reports* statusReportList) {
  _isWaiting = false;
  // Emptied even if an error came, so a failed answer leaves no old games listed. The list of
  // reports is read only when there is no error.
  _resumeGames.clear();
  auto& user = Server().AuthenticationWorkflow()->AuthenticatedPlayer();
  if (!errorCode && user) {
    int32_t id = user->w_w_w_id();
    std::copy_if(statusReportList->begin(), statusReportList->end(), std::back_inserter(_resumeGames),
                 [id](auto& report) { return OstrelayHelper::IsStillValid(report, id); });
    // Stable, so within both groups the games keep the order in which the server sent them.
    std::stable_partition(_resumeGames.begin(), _resumeGames.end(),
                          [id](auto& report) { return OstrelayHelper::IsPlayerActive(report, id); });
  }
  Filter();
}

// Sorting first replaces the pointers into the former list, then Filter builds the visible rows
// from the new ones.
void OnlineGameSetupJoinResumeController::LobbyGamesUpdated(const Games& lobbyGames) {
  SortLobbyGame(lobbyGames);
  Filter();
}

// Without those that the user has too little karma for; those that can't be played here come last.
void OnlineGameSetupJoinResumeController::SortLobbyGame(const Games& games) {
  SetAvailableGameRaw(games);
  auto& user = Server().AuthenticationWorkflow()->AuthenticatedPlayer();
  // Without a user the karma counts as 0, which leaves just the tables that ask for none.
  int32_t karma = user ? user->karma() : 0;
  // A table that asks for 50 stays for a user with 50 and goes for one with 49.
  std::erase_if(_availableGameRaw, [karma](auto* game) { return game->configuration().min_karma() > karma; });
  std::stable_partition(_availableGameRaw.begin(), _availableGameRaw.end(),
                        [](auto* game) { return OnlineGameSettings::CanBePlayedHere(game->configuration()); });
}

// Stores addresses, not copies: games must live on unchanged for as long as the lists are used.
// Both lists are cleared together, as _availableGame points to the same games.
void OnlineGameSetupJoinResumeController::SetAvailableGameRaw(const Games& games) {
  _availableGame.clear();
  _availableGameRaw.clear();
  for (auto& game : games) _availableGameRaw.push_back(&game);
}

// --- What is listed

void OnlineGameSetupJoinResumeController::FilterInternal() {
  auto& text = _inputFieldFilter->Text();
  // A blank text switches the name filter off; otherwise it would search for the spaces.
  bool isNamed = !Engine::Utf8::IsBlank(text);
  using Privacy = PrivacyStatusButton;
  using Ranking = RankingStatusButton;
  using HotSwap = HotSwapStatusButton;
  // Built once ahead of the loop, so the buttons are read a single time for all tables.
  auto passesPrivacy = Passes<Privacy>(*_privacyFilter);
  auto passesRanking = Passes<Ranking>(*_rankFilter);
  auto passesHotSwap = Passes<HotSwap>(*_botFilter);
  for (auto* game : _availableGameRaw) {
    auto& configuration = game->configuration();
    bool isInstant = configuration.game_mode() == async::GameConfiguration::SYNCHRONOUS;
    // A table must pass all the filters. The name may contain the text anywhere, but upper and
    // lower case must match, and spaces around the text count.
    if (passesPrivacy(configuration.private_() ? Privacy::onlyPrivate : Privacy::onlyPublic) &&
        passesRanking(configuration.rated() ? Ranking::ranked : Ranking::not_ranked) &&
        passesHotSwap(isInstant ? HotSwap::instant : HotSwap::timeout) &&
        (!isNamed || configuration.name().find(text) != std::string::npos)) {
      Offer(*game);
    }
  }
}

// The order matters: the index can only be found in the new list, and it must be right before
// ShowRows, because the cells compare themselves with it to show the selection.
void OnlineGameSetupJoinResumeController::Filter() {
  _availableGame.clear();
  FilterInternal();
  _selectedJoinIndex = IndexOfLastChosenGame();
  // The chosen game has gone or is filtered out, so there is nothing left for a button to act on.
  // _gameID stays, and the game is selected again if it comes back.
  if (_selectedJoinIndex < 0) HideButtons();
  NameResumeButton();
  ShowRows();
}

// Open tables are searched first, then the user's own games. The result is a row in the whole
// table view, not a place in one of the lists; -1 means that neither has the game.
int32_t OnlineGameSetupJoinResumeController::IndexOfLastChosenGame() const {
  auto open = std::find_if(_availableGame.begin(), _availableGame.end(),
                           [this](auto* game) { return game->game_id() == _gameID; });
  if (open != _availableGame.end())
    return GetFirstJoinCellIndex() + static_cast<int32_t>(open - _availableGame.begin());
  auto own =
      std::find_if(_resumeGames.begin(), _resumeGames.end(), [this](auto& game) { return game.game_id() == _gameID; });
  return own == _resumeGames.end() ? -1 : GetFirstResumeCellIndex() + static_cast<int32_t>(own - _resumeGames.begin());
}

void OnlineGameSetupJoinResumeController::ShowRows() {
  _tableView->ReloadData();
  bool isListEmpty = _resumeGames.empty() && _availableGame.empty();
  // The cases are tried in order: a row of either kind gives "games", an answer still due
  // "waiting", no open tables at all "none". What remains is "filtered": there are tables, but the
  // filters hide them.
  if (_note)
    _note->SetStatus(!isListEmpty ? "games" : _isWaiting ? "waiting" : _availableGameRaw.empty() ? "none" : "filtered");
}

// --- Rows

int32_t OnlineGameSetupJoinResumeController::GetJoinTitleCellIndex() const {
  // Row 0 is the head, so without own games the title follows at 1. With own games it comes right
  // after the last: if they start at row 2 and there are 3, they fill 2 to 4 and the title is 5.
  return _resumeGames.empty() ? 1 : GetFirstResumeCellIndex() + static_cast<int32_t>(_resumeGames.size());
}

// Also serves as the test of whether a row shows one of the user's games: heads, titles and rows
// outside give null. The pointer is good until _resumeGames is next changed.
const async::StatusReport* OnlineGameSetupJoinResumeController::ResumeGameAt(int32_t index) const {
  int32_t place = index - GetFirstResumeCellIndex();
  bool isThere = place >= 0 && place < static_cast<int32_t>(_resumeGames.size());
  return isThere ? &_resumeGames[static_cast<size_t>(place)] : nullptr;
}

const async::GameDetails* OnlineGameSetupJoinResumeController::AvailableGameAt(int32_t index) const {
  int32_t place = index - GetFirstJoinCellIndex();
  bool isThere = place >= 0 && place < static_cast<int32_t>(_availableGame.size());
  return isThere ? _availableGame[static_cast<size_t>(place)] : nullptr;
}

// Must agree with GetViewCellObjectModel, which throws for an index that belongs to no row.
int32_t OnlineGameSetupJoinResumeController::GetNumberOfCellsInTableView(TableView&) {
  return GetFirstJoinCellIndex() + static_cast<int32_t>(_availableGame.size());
}

const Engine::Template<TableViewCell>& OnlineGameSetupJoinResumeController::GetViewCellObjectModel(
    int32_t index) const {
  if (index == 0) return _headerViewCell;
  if (ResumeGameAt(index)) return _resumeViewCell;
  if (AvailableGameAt(index)) return _joinViewCell;
  // A title counts only if its list has entries; an empty list has no title row.
  if (!_resumeGames.empty() && index == GetResumeTitleCellIndex()) return _resumeTitleViewCell;
  if (!_availableGame.empty() && index == GetJoinTitleCellIndex()) return _joinTitleViewCell;
  throw std::out_of_range("Ask a cell outside of range");
}

float OnlineGameSetupJoinResumeController::GetHeightForCellIndexInTableView(TableView&, int32_t index) {
  // Read from the template, so a height can be given before a cell for that row exists.
  return GetViewCellObjectModel(index).Read().Transform().SizeDelta().y;
}

TableViewCell& OnlineGameSetupJoinResumeController::GetCellForIndexInTableView(TableView& tableView, int32_t index) {
  auto& cell = ReusableCell(tableView, GetViewCellObjectModel(index));
  // Null for the head and the titles, which need no content and are returned as they are.
  auto* row = dynamic_cast<OnlineGameSetupJoinTableViewCell*>(&cell);
  if (auto* report = ResumeGameAt(index); report && row) {
    int32_t user = SignedInServer::PlayerId();
    // Being the active player is not enough; the game must also be in a state that can be resumed.
    bool isMyTurn = OstrelayHelper::CanBeResumed(*report, user) && OstrelayHelper::IsPlayerActive(*report, user);
    bool isInvited = OstrelayHelper::IsInvitationPending(*report, OstrelayHelper::PlayerLocalId(*report, user));
    row->Setup(report->configuration(), report->players(), isMyTurn, isInvited);
  } else if (auto* game = AvailableGameAt(index); game && row) {
    // Nobody is awaited or invited at an open table, so both marks are off. They are still passed,
    // since a reused cell may carry them from another row.
    row->Setup(game->configuration(), game->players(), false, false);
  }
  // Reloading hands out cells anew, so the selection has to be put back on its row each time.
  if (row && index == _selectedJoinIndex) row->Select();
  return cell;
}

// --- Choosing one

// Nobody plays on before the invitation is answered.
void OnlineGameSetupJoinResumeController::NameResumeButton() {
  auto* report = SelectedResumeGame();
  if (!report || !_resumeLabel) return;
  _resumeLabel->SetKey(report->status() == async::WAITING_INVITATION ? "OnlineLists.Details" : "OnlineLists.Resume");
}

OnlineGameSetupJoinTableViewCell* OnlineGameSetupJoinResumeController::SelectedCell() const {
  // Null if the table view has no cell there or the row is a head or title, so callers check it.
  return dynamic_cast<OnlineGameSetupJoinTableViewCell*>(_tableView->GetCellAtIndex(_selectedJoinIndex));
}

void OnlineGameSetupJoinResumeController::HideButtons() {
  SetActive(_joinButton, false);
  SetActive(_resumeButton, false);
}

void OnlineGameSetupJoinResumeController::OnCellSelected(int32_t index) {
  // The old cell is found through _selectedJoinIndex, so this must happen before the index
  // changes.
  if (auto* cell = SelectedCell()) cell->Deselect();
  _selectedJoinIndex = index;
  // Hidden first, so that at most one of the two buttons shows afterwards. For a title row both
  // stay hidden, and _gameID keeps the game chosen before.
  HideButtons();
  if (auto* report = SelectedResumeGame()) {
    _gameID = report->game_id();
    NameResumeButton();
    SetActive(_resumeButton, true);
  } else if (auto* game = SelectedAvailableGame()) {
    _gameID = game->game_id();
    // A table that can't be played here may be selected, but offers no button to join it.
    SetActive(_joinButton, OnlineGameSettings::CanBePlayedHere(game->configuration()));
  }
  if (auto* cell = SelectedCell()) cell->Select();
}

// OnlineGameSetupCanvas switches this on when it asks for a seat and off when the last answer is
// in, whether the seat was won or not.
void OnlineGameSetupJoinResumeController::SetIsJoining(bool isJoining) {
  _joinButton->SetWaiting(isJoining);
  _joinButton->SetInteractable(!isJoining);
}

// The selected row decides what happens, not the button that was pressed. A handler that nobody
// has set is passed over.
void OnlineGameSetupJoinResumeController::OnClicked() {
  auto* report = SelectedResumeGame();
  auto* game = SelectedAvailableGame();
  if (report && ResumeGameHandler) ResumeGameHandler(*report);
  if (game && JoinGameHandler) JoinGameHandler(*game);
}

}  // namespace Tessivar
