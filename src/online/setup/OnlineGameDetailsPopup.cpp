/*
 * Shows one online game, either a table in the lobby or a game with a status report, and sends the
 * user's decisions about it to the server. SetGameDetails and SetStatusReport choose between the
 * two; each then picks the buttons and redraws name, players and indicators. A press locks the
 * buttons until the answer either closes the popup or shows the game anew, which unlocks them.
 * News from the server about the same game leads to the same redraw. Answers may come late, so
 * they are checked against the game that is shown by then.
 */
#include "online/setup/OnlineGameDetailsPopup.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/ActivityIndicatorButton.h"
#include "hub/SignedInServer.h"
#include "hub/players/PlayersListsHelper.h"
#include "online/setup/ObserversPopup.h"
#include "online/setup/OnlineGameDebugInfos.h"
#include "online/setup/OnlineSetupAlerts.h"
#include "rules/TessivarProtoExtensions.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "server/OstrelayHelper.h"
#include "ui/DurationFormater.h"
#include "ui/PopUp.h"

namespace Tessivar {

using Severity = QlorTester::Severity;

namespace {

OstrelayManager& Server() { return *CoreApplication::Instance()->OstrelayManager(); }

// Whole seconds, rounded down: 90500 milliseconds give 90, and 999 give 0, which still shows a
// clock. -1 stands for a player without one and hides it.
int32_t RemainingSeconds(const async::StatusReport& report, int32_t localId) {
  constexpr int64_t kMilliseconds = 1000;
  for (auto& clock : report.clock()) {
    if (clock.player_id() == localId && clock.has_clock())
      return static_cast<int32_t>(clock.clock().remaining() / kMilliseconds);
  }
  return -1;
}

ObserversPopup::ObserversType Observers(const async::GameConfiguration& configuration) {
  using ObserversType = ObserversPopup::ObserversType;
  // Decides first: observable_by is not looked at for a game that can't be watched.
  if (!configuration.lurkable()) return ObserversType::None;
  return configuration.observable_by() == async::GameConfiguration::BUDDIES ? ObserversType::Buddies
                                                                            : ObserversType::All;
}

// False without an error, since an empty optional equals neither code.
bool IsTooLate(OptionalErrorCode error) { return error == async::WRONG_STATE || error == async::UNKNOWN_GAME; }

const char* ReasonOf(async::LobbyStartGameDeniedRequest::StartError denial) {
  using Denied = async::LobbyStartGameDeniedRequest;
  return denial == Denied::NOT_ENOUGH_PLAYER ? "OnlineDetails.NotStarted.Changed"
         : denial == Denied::UNKNOWN_GAME    ? "OnlineSetup.Denied.Gone"
                                             : "OnlineDetails.NotStarted.Other";
}

}  // namespace

void OnlineGameDetailsPopup::Describe(Engine::Fields& fields) {
  fields("close", _closeButton);
  fields("earlyStart", _earlyStartButton);
  fields("resume", _resumeGameButton);
  fields("observe", _observeGameButton);
  fields("leave", _leaveGameButton);
  fields("withdraw", _withdrawGameButton);
  fields("cancelInvitation", _cancelInvitationButton);
  fields("acceptInvitation", _acceptInvitationButton);
  fields("declineInvitation", _declineInvitationButton);
  fields("title", _gameNameButton);
  fields("gameName", _gameNameLabel);
  fields("gameId", _gameIdLabel);
  fields("robot", _robotIndicator);
  fields("ranked", _rankedIndicator);
  fields("karma", _karmaIndicator);
  fields("observers", _observersIndicator);
  fields("private", _privateIndicator);
  fields("timeout", _timeoutLabel);
  fields("table", _playersTableView);
  fields("players", _players);
  fields("regularInfos", _regularInfosContainer);
  fields("debugInfos", _debugInfosContainer);
  fields("debugText", _debugInfosLabel);
  fields("Dismiss", &OnlineGameDetailsPopup::Dismiss);
  fields("OnBackAction", &OnlineGameDetailsPopup::OnBackAction);
  fields("OnLeaveButtonClicked", &OnlineGameDetailsPopup::OnLeaveButtonClicked);
  fields("OnEarlyStartButtonClicked", &OnlineGameDetailsPopup::OnEarlyStartButtonClicked);
  fields("OnResumeGameButtonClicked", &OnlineGameDetailsPopup::OnResumeGameButtonClicked);
  fields("OnObserveGameButtonClicked", &OnlineGameDetailsPopup::OnObserveGameButtonClicked);
  fields("OnWithdrawButtonClicked", &OnlineGameDetailsPopup::OnWithdrawButtonClicked);
  fields("OnDeclineInvitationButtonClicked", &OnlineGameDetailsPopup::OnDeclineInvitationButtonClicked);
  fields("OnAcceptInvitationButtonClicked", &OnlineGameDetailsPopup::OnAcceptInvitationButtonClicked);
  fields("OnGameNameButtonClicked", &OnlineGameDetailsPopup::OnGameNameButtonClicked);
}

void OnlineGameDetailsPopup::OnEnabled() {
  auto onLobbyGame = [this](const async::GameDetails& game) { OnLobbyGame(game); };
  // Lobby events bring the whole table and can be shown at once. The two below tell only which
  // game is meant, so a new report has to be fetched.
  auto& lobby = *Server().LobbyWorkflow();
  WhileEnabled(lobby.NewPlayer.Subscribe(this, [=](auto& game, int32_t) { onLobbyGame(game); }));
  WhileEnabled(lobby.PlayerLeftGame.Subscribe(this, [=](auto& game, auto&) { onLobbyGame(game); }));
  WhileEnabled(Server().GeneralWorkflow()->invitationAnsweredListener.Subscribe(
      this, [this](int64_t gameId, auto&, bool) { OnGameNews(gameId); }));
  WhileEnabled(Server().GameWorkflow()->gameAbortedListener.Subscribe(
      this, [this](const async::GameAbortedRequest& news) { OnGameNews(news.game_id()); }));
}

// --- The game

void OnlineGameDetailsPopup::SetGameDetails(const async::GameDetails& gameDetails) {
  _gameDetails = gameDetails;
  // One of the two is set and the other cleared. The rest of the class tells by this which kind of
  // game it shows.
  _statusReport.reset();
  if (IsActiveAndEnabled()) ShowGameDetails();
}

void OnlineGameDetailsPopup::SetStatusReport(const async::StatusReport& statusReport) {
  _statusReport = statusReport;
  _gameDetails.reset();
  if (IsActiveAndEnabled()) ShowStatusReport();
}

const async::GameConfiguration& OnlineGameDetailsPopup::GameConfiguration() const {
  // Needs one of the two setters to have run: without details the report is read unchecked.
  return _gameDetails ? _gameDetails->configuration() : _statusReport->configuration();
}

const OnlineGameBridge::OnlinePlayers& OnlineGameDetailsPopup::Players() const {
  return _gameDetails ? _gameDetails->players() : _statusReport->players();
}

// --- What is shown

// Who came first may begin without the others.
void OnlineGameDetailsPopup::ShowGameDetails() {
  QlorLogger::Info(kModuleName, [&] { return fmt::format("Display GameDetails for game #{:X}", GameId()); });
  // The size is tested first, so an empty list is not indexed.
  bool isHost = Players().size() >= 2 && Players()[0].w_w_w_id() == SignedInServer::PlayerId();
  ShowButtons({{&_leaveGameButton, true}, {&_earlyStartButton, isHost}});
  // A lobby table has no scores, and those of an earlier report must not show up in its rows.
  _summary.Clear();
  ShowGame();
  _debugInfosLabel->SetText(OnlineGameDebugInfos::Of(*_gameDetails));
}

void OnlineGameDetailsPopup::ShowStatusReport() {
  auto& report = *_statusReport;
  QlorLogger::Info(kModuleName, [&] {
    return fmt::format("Display StatusReport for game #{:X} with status: {}", GameId(),
                       OstrelayHelper::NameOf(report.status()));
  });
  int32_t user = SignedInServer::PlayerId(), localId = OstrelayHelper::PlayerLocalId(report, user);
  bool canBeResumed = OstrelayHelper::CanBeResumed(report, user);
  // A game that can be resumed is not treated as an invitation, whatever its status, so the
  // buttons for the two don't mix.
  bool isInvitation = !canBeResumed && report.status() == async::WAITING_INVITATION;
  bool isAsked = isInvitation && OstrelayHelper::IsInvitationPending(report, localId);
  // The user who sent the invitation can cancel it, while one who still owes an answer can accept
  // or decline.
  ShowButtons({{&_closeButton, true},
               {&_resumeGameButton, canBeResumed},
               {&_withdrawGameButton, canBeResumed && OstrelayHelper::IsForfeitable(report, user)},
               {&_cancelInvitationButton, isInvitation && report.invitation().invited_by() == localId},
               {&_acceptInvitationButton, isAsked},
               {&_declineInvitationButton, isAsked}});
  // A failed parse may leave part of the data behind. Cleared, the summary has no scores, and the
  // rows hide them.
  if (!_summary.ParseFromString(report.summary_data())) _summary.Clear();
  ShowGame();
  _debugInfosLabel->SetText(OnlineGameDebugInfos::Of(report));
}

void OnlineGameDetailsPopup::ShowGame() {
  _gameNameLabel->SetText(OnlineGameSettings::ShownName(GameConfiguration().name()));
  _gameIdLabel->SetText(fmt::format("#{:X}", GameId()));
  // Before UpdateIndicators, which reads the settings stored here.
  ShowPlayers(OnlineGameSettings::Read(GameConfiguration().data()));
  UpdateIndicators();
}

void OnlineGameDetailsPopup::UpdateIndicators() {
  auto& configuration = GameConfiguration();
  _robotIndicator->SetStatus(configuration.game_mode() == async::GameConfiguration::SYNCHRONOUS ? "instant"
                                                                                                : "timeout");
  _rankedIndicator->SetStatus(configuration.rated() ? "ranked" : "not_ranked");
  _karmaIndicator->SetStatus(std::to_string(PlayersListsHelper::DotIndexFromKarma(configuration.min_karma())));
  // Settings that can't be read count as open cards.
  bool areCardsHidden = _settings && _settings->observed_content() != 0;
  using Content = ObserversPopup::ObservedContentType;
  _observersIndicator->SetStatus(
      ObserversPopup::StatusOf(Observers(configuration), areCardsHidden ? Content::PrivateData : Content::PublicData));
  _privateIndicator->SetStatus(configuration.private_() ? "private" : "public");
  _timeoutLabel->Show("OnlineDetails.Time", DurationFormater::Format(configuration.timeout(), true, 2));
}

void OnlineGameDetailsPopup::ShowPlayers(const std::optional<TessivarProto::Settings>& settings) {
  _settings = settings;
  _playerDescriptors.clear();
  // Rows exist only if there are settings, which is why FillRow may use _settings without a check.
  if (settings) _playerDescriptors = OnlineGameBridge::GeneratePlayerDescriptors(*settings, Players());
  _players.Show(*_playersTableView, static_cast<int32_t>(_playerDescriptors.size()),
                [this](OnlineGameDetailsPlayerTableViewCell& row, int32_t seat) { FillRow(row, seat); });
}

// The server numbers the players by their index, from 1; the scores come by seat.
void OnlineGameDetailsPopup::FillRow(OnlineGameDetailsPlayerTableViewCell& row, int32_t seat) {
  auto* color = TessivarApplicationDelegate::UserColor();
  // Seat 0 has the user's colour and each further seat the next one: seat 2 is two steps on.
  for (int32_t i = 0; i < seat; ++i) color = color->Next();
  // The summary may be empty or shorter than the table; -1 then hides the score.
  int32_t score = seat < _summary.scores_size() ? static_cast<int32_t>(_summary.scores(seat)) : -1;
  int32_t remainingTime = -1;
  bool isActive = false, isAwaited = false;
  if (_statusReport) {
    // If seat 1 maps to index 2, its player is number 3 for the server. Clock, invitation and turn
    // are all looked up by this number.
    auto localId = static_cast<int32_t>(_settings->seat_to_player_index(seat)) + 1;
    remainingTime = RemainingSeconds(*_statusReport, localId);
    isAwaited = OstrelayHelper::IsInvitationPending(*_statusReport, localId);
    // While an invitation is open nobody is to move, even if the report names an active player.
    isActive = _statusReport->status() != async::WAITING_INVITATION && _statusReport->active_player() == localId;
  }
  row.Setup(*_playerDescriptors[static_cast<size_t>(seat)], *color, score, remainingTime, isActive, isAwaited);
}

void OnlineGameDetailsPopup::ShowDebugInfos(bool showDebugInfos) {
  _gameNameButton->SetStatus(showDebugInfos ? "id" : "name");
  _regularInfosContainer->SetActive(!showDebugInfos);
  _debugInfosContainer->SetActive(showDebugInfos);
}

// --- Buttons

std::array<const OnlineGameDetailsPopup::Button*, 9> OnlineGameDetailsPopup::AllButtons() const {
  // Pointers to the members, so that ShowButtons can find a button by its address. One that is
  // missing here would be neither hidden nor locked with the others.
  return {&_closeButton,
          &_earlyStartButton,
          &_resumeGameButton,
          &_observeGameButton,
          &_leaveGameButton,
          &_withdrawGameButton,
          &_cancelInvitationButton,
          &_acceptInvitationButton,
          &_declineInvitationButton};
}

// All others go.
void OnlineGameDetailsPopup::ShowButtons(std::initializer_list<std::pair<const Button*, bool>> buttons) {
  // A new set of buttons also ends the wait for an answer.
  ActivateAllButtons();
  for (auto* button : AllButtons()) {
    // A button is shown if it is listed with true; one listed with false is hidden just like one
    // that isn't listed.
    bool isShown = std::count(buttons.begin(), buttons.end(), std::pair(button, true)) > 0;
    (*button)->Owner().SetActive(isShown);
  }
}

void OnlineGameDetailsPopup::ActivateAllButtons() {
  for (auto* button : AllButtons()) {
    (*button)->SetInteractable(true);
    // Not each button needs an indicator here, but one that is passed to WaitAt does.
    if (auto* indicator = (*button)->Owner().Find<ActivityIndicatorButton>()) indicator->SetWaiting(false);
  }
}

void OnlineGameDetailsPopup::DeactivateAllButtons() {
  for (auto* button : AllButtons()) (*button)->SetInteractable(false);
}

// For the answer to a press.
void OnlineGameDetailsPopup::WaitAt(const Button& pressed) {
  // Keeps a second request from being sent before the first is answered.
  DeactivateAllButtons();
  pressed->Owner().Find<ActivityIndicatorButton>()->SetWaiting(true);
}

// --- What the server tells

void OnlineGameDetailsPopup::OnLobbyGame(const async::GameDetails& gameDetails) {
  // The lobby reports on other tables, too. _gameDetails is tested first because GameId() needs a
  // game to be set.
  if (_gameDetails && gameDetails.game_id() == GameId()) SetGameDetails(gameDetails);
}

void OnlineGameDetailsPopup::OnGameNews(int64_t gameId) {
  // The number tells in a failed test who asked: 1 after accepting, 3 after news, 4 after an
  // answer that came too late.
  if (_statusReport && gameId == GameId()) Update(gameId, 3);
}

// Whatever comes of it, the user can go on.
void OnlineGameDetailsPopup::Update(int64_t gameId, int32_t code) {
  auto onReport = [this, gameId, code](OptionalErrorCode error, const async::StatusReport* report) {
    auto describe = [&] {
      // Reads the error, so it may be called only when there is one.
      return fmt::format("Failed to get information for game #{:X} ({})", gameId, OstrelayHelper::NameOf(*error));
    };
    // Another game may have been set since the request; its view must not be overwritten by this
    // answer.
    if (!_statusReport || gameId != GameId()) return;
    bool isGone = error ? *error == async::UNKNOWN_GAME : report->status() == async::ABORTED;
    // Applies if the popup still shows an open invitation. A running game that was aborted is
    // shown with its new report instead.
    if (isGone && _statusReport->status() == async::WAITING_INVITATION) return EndInvitation();
    // Both ways unlock the buttons: the new report through ShowButtons, a failure directly, with
    // the old report still on view.
    QlorTester::Test(!error, Severity::Error, kModuleName, describe, code) ? SetStatusReport(*report)
                                                                           : ActivateAllButtons();
  };
  Server().GeneralWorkflow()->GetGameInformation(Guarded(onReport), gameId);
}

// One refusal is enough. Whoever declined or called it off himself is on his way out, and knows.
void OnlineGameDetailsPopup::EndInvitation() {
  // Aborted news and the answer to the user's own request can both lead here; the first one closes
  // the popup, the second finds it closing.
  if (Owner().Find<PopUp>()->IsClosing()) return;
  bool isHost = _statusReport->invitation().invited_by() ==
                OstrelayHelper::PlayerLocalId(*_statusReport, SignedInServer::PlayerId());
  Dismiss();
  OnlineSetupAlerts::Show(Text(isHost ? "Ostrelay.PushNotif.Title.RefusedInvitation" : "OnlineSetup.Denied.Title"),
                          Text("OnlineSetup.Denied.Gone"));
}

// --- What the user does

void OnlineGameDetailsPopup::Dismiss() {
  auto* popup = Owner().Find<PopUp>();
  if (popup->IsClosing()) return;
  DeactivateAllButtons();
  // Moved out and run after the popup has closed. An empty callback is allowed.
  popup->closed.Subscribe(popup, [callback = std::move(DismissCallback)] {
    if (callback) callback();
  });
  popup->Close(kModuleName);
}

// An invitation that can't be declined or called off any more has just been ended, or answered, by somebody else.
void OnlineGameDetailsPopup::End(OptionalErrorCode error) {
  // The invitation has changed meanwhile, so the popup asks for its state instead of showing an
  // error. If the game is gone, Update ends in EndInvitation; otherwise the new report appears.
  if (IsTooLate(error) && _statusReport && _statusReport->status() == async::WAITING_INVITATION)
    return Update(GameId(), 4);
  Dismiss();
  // No error means that the request went through, and closing is answer enough.
  if (error) OnlineSetupAlerts::ShowError(*error);
}

// The key works also while an answer is awaited.
void OnlineGameDetailsPopup::OnBackAction() {
  // With a status report, going back just closes the popup. At a lobby table it means leaving the
  // table, as the leave button does.
  if (!_gameDetails) return Dismiss();
  // The button is locked while a request is under way, and the key must not send another.
  if (_leaveGameButton->Interactable()) OnLeaveButtonClicked();
}

// A table that somebody has just filled begins, and one that is gone needs no word either.
void OnlineGameDetailsPopup::OnLeaveButtonClicked() {
  WaitAt(_leaveGameButton);
  // WRONG_STATE and UNKNOWN_GAME are passed on as no error, so End closes without an alert; other
  // errors are shown.
  auto onLeft = [this](OptionalErrorCode error) { End(IsTooLate(error) ? std::nullopt : error); };
  Server().LobbyWorkflow()->LeaveGame(Guarded(onLeft), GameId());
}

// An inviter withdraws the whole game.
void OnlineGameDetailsPopup::OnWithdrawButtonClicked() {
  WaitAt(_withdrawGameButton);
  // Both buttons lead here and at most one of them is visible, so both are set waiting. The second
  // call locks the buttons again but leaves the first indicator on.
  WaitAt(_cancelInvitationButton);
  Server().GameWorkflow()->GameForfeit(Guarded(&OnlineGameDetailsPopup::End), GameId());
}

void OnlineGameDetailsPopup::OnDeclineInvitationButtonClicked() {
  WaitAt(_declineInvitationButton);
  Server().GeneralWorkflow()->AnswerInvitation(Guarded(&OnlineGameDetailsPopup::End), GameId(), false);
}

// How the game stands now tells more than the answer.
void OnlineGameDetailsPopup::OnAcceptInvitationButtonClicked() {
  WaitAt(_acceptInvitationButton);
  // The callback ignores the result of the answer. It keeps the id from the moment of the press,
  // so Update can tell if another game is shown by then.
  Server().GeneralWorkflow()->AnswerInvitation(Guarded([this, gameId = GameId()] { Update(gameId, 1); }), GameId(),
                                               true);
}

void OnlineGameDetailsPopup::OnEarlyStartButtonClicked() {
  constexpr int kPlayerCount = RulesEngine::Player::kPlayerCount;
  // Missing settings count as 0 players and fail the test below.
  int count = _settings ? _settings->players_size() : 0;
  auto describe = [&] { return fmt::format("Expected {} players, but received {}", kPlayerCount, count); };
  if (!QlorTester::Test(count == kPlayerCount, Severity::Error, kModuleName, describe, 2)) {
    return OnlineSetupAlerts::Show(Text("Ostrelay.NothingToShow.Title"), Text("Ostrelay.NothingToShow.Message"));
  }
  WaitAt(_earlyStartButton);
  auto settings = *_settings;
  // The order matters: a seat still unknown after the online players have been entered goes to a
  // bot.
  OnlineGameSetupDataModel::FillWithOnlinePlayersInSettings(settings, Players());
  OnlineGameSetupDataModel::ReplaceUnknownPlayersWithBotsInSettings(settings);
  // Shows the table with its bots before the server has answered, and stores these settings in
  // _settings.
  ShowPlayers(settings);
  QlorLogger::Info(kModuleName, [&] {
    auto shown = OnlineGameSettings::Disclosed(settings);
    return "EarlyStart\n" + RulesEngine::TessivarProtoExtensions::PrettyPrint(&shown, 0);
  });
  // Who is refused still sits there, and the others wait for him: he sees how the table stands, and may try again.
  auto onStarted = [this](OptionalErrorCode error, LobbyWorkflow::StartError denial) {
    constexpr auto kGone = async::LobbyStartGameDeniedRequest::UNKNOWN_GAME;
    // Without a denial, value_or gives kGone, so a start that worked, a plain error and a game
    // that is gone all go to End. Any other denial, such as NOT_ENOUGH_PLAYER, draws the table
    // again: that reads the settings from the configuration, takes back the bots shown above and
    // unlocks the buttons.
    denial.value_or(kGone) == kGone ? End(error) : ShowGameDetails();
    if (denial) OnlineSetupAlerts::ShowError(Text(ReasonOf(*denial)));
  };
  Server().LobbyWorkflow()->StartGame(Guarded(onStarted), GameId(), true, settings.SerializeAsString());
}

void OnlineGameDetailsPopup::OnResumeGameButtonClicked() {
  WaitAt(_resumeGameButton);
  // The report is there because ShowStatusReport is what offers this button. Without a callback
  // the buttons stay locked.
  if (SwitchToGameCallback) SwitchToGameCallback(*_statusReport);
}

void OnlineGameDetailsPopup::OnObserveGameButtonClicked() {
  if (ObserveGameCallback) ObserveGameCallback(*_statusReport);
}

// Goes by what is visible now, so no flag has to be kept in step.
void OnlineGameDetailsPopup::OnGameNameButtonClicked() { ShowDebugInfos(!_debugInfosContainer->IsActive()); }

}  // namespace Tessivar
