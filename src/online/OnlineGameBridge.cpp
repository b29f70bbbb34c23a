/*
 * Keeps the table in step with the game server and decides what covers it. SwitchToGame binds the
 * game, which clears what was known before, queues a context and starts its rebuild;
 * PushNextGameContextOnScreen hands ready contexts to the table in the order of their arrival.
 * News of the link, the heartbeat and the game changes a few flags, from which DueNotice picks one
 * notice. After a new sign-in an unfinished game is asked for again, and stays marked as outdated
 * until a fresh state is pushed or the request fails.
 */
#include "online/OnlineGameBridge.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/platform/Clock.h"
#include "foundation/CoreApplication.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

using Notice = BridgedTable::Notice;

OnlineGameBridge::OnlineGameBridge(std::unique_ptr<BridgedTable> table) : _table(std::move(table)) {}
OnlineGameBridge::~OnlineGameBridge() = default;

OnlineGameBridge& OnlineGameBridge::Current() {
  return static_cast<OnlineGameBridge&>(*ScreenServices::Current().onlineGameBridge);
}

// --- The link

void OnlineGameBridge::StartListeningToOstrelay() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  if (manager && manager->GameWorkflow()) ListenTo(*manager);
}

void OnlineGameBridge::ListenTo(OstrelayManager& manager) {
  // Listening twice would handle each message twice, so earlier subscriptions end first.
  StopListeningToOstrelay();
  _manager = &manager;
  auto& game = *manager.GameWorkflow();
  _subscriptions += game.actionRequiredListener.Subscribe(this, &OnlineGameBridge::ActionRequired);
  _subscriptions += game.gameStateUpdatedListener.Subscribe(this, &OnlineGameBridge::GameStateUpdated);
  _subscriptions += game.playerTimeoutListener.Subscribe(this, &OnlineGameBridge::PlayerTimeout);
  _subscriptions += game.playerReplacedListener.Subscribe(this, &OnlineGameBridge::PlayerReplaced);
  _subscriptions += game.gameAbortedListener.Subscribe(
      this, [this](const async::GameAbortedRequest& news) { GameAborted(news.game_id()); });
  _subscriptions += game.PresenceDidChange.Subscribe(this, &OnlineGameBridge::OnPresences);
  auto& authentication = *manager.AuthenticationWorkflow();
  _subscriptions +=
      authentication.Authenticated.Subscribe(this, &OnlineGameBridge::AuthenticationWorkflowDidAuthenticate);
  _subscriptions +=
      authentication.DeAuthenticated.Subscribe(this, &OnlineGameBridge::AuthenticationWorkflowDidDeAuthenticate);
  _subscriptions +=
      manager.ServerConnection()->GaveUp.Subscribe(this, &OnlineGameBridge::AuthenticationWorkflowDidDeAuthenticate);
  _subscriptions +=
      manager.HeartbeatWorkflow()->HeartbeatStateDidChange.Subscribe(this, &OnlineGameBridge::HeartbeatStateDidChange);
}

void OnlineGameBridge::StopListeningToOstrelay() {
  _subscriptions.End();
  _manager = nullptr;
}

bool OnlineGameBridge::IsAuthenticated() const {
  auto* authentication = _manager ? _manager->AuthenticationWorkflow() : nullptr;
  return authentication && authentication->State() == AuthenticationWorkflow::AuthenticationState::Authenticated;
}

std::optional<int32_t> OnlineGameBridge::AuthenticatedPlayerGlobalId() const {
  // One read of the atomic, so the value tested is the value returned. Losing the link doesn't
  // reset it.
  int32_t id = _authenticatedPlayerGlobalId;
  return id > 0 ? std::optional(id) : std::nullopt;
}

void OnlineGameBridge::HeartbeatStateDidChange(HeartbeatState state) {
  // Kept without a game too, so a game bound later starts from the last known heartbeat.
  _heartbeat = state;
  if (_currentGameId == 0) return;
  QlorLogger::Info(kModuleName, [state] { return "HeartbeatStateDidChange heartbeatState:" + Engine::NameOf(state); });
  UpdateNotice();
}

void OnlineGameBridge::AuthenticationWorkflowDidDeAuthenticate() {
  if (_currentGameId == 0) return;
  // A finished game whose last move is confirmed can't be overtaken by others' moves, so it
  // doesn't become outdated.
  _isOutdated = !IsEndShown();
  UpdateNotice();
}

void OnlineGameBridge::AuthenticationWorkflowDidAuthenticate() {
  _authenticatedPlayerGlobalId = _manager->AuthenticationWorkflow()->AuthenticatedPlayer()->w_w_w_id();
  // A move played for others may have been lost with the link, so those turns may be played again.
  _playedInBackground.clear();
  // Set before OnServerSpoke, which already chooses the notice from it.
  _isOutdated = _currentGameId != 0 && !IsEndShown();
  OnServerSpoke();
  if (_currentGameId == 0) return;
  if (!IsEndShown()) return ReloadCurrentGame();
  // An ended game isn't reloaded, so the server is told of the table's game here instead of in
  // Push. The outcome follows in case it was seen while signed out, when ConfirmOutcome sends
  // nothing.
  _manager->GameWorkflow()->SwitchToGame(_currentGameId);
  ConfirmOutcome(_currentGameId);
}

// The game is over and the server knows: there is nothing to come.
bool OnlineGameBridge::IsEndShown() const {
  auto* game = _currentContext ? _currentContext->gameController->Game() : nullptr;
  return game && game->IsOver() && !_isMoveUnconfirmed;
}

void OnlineGameBridge::OnPresences(const GameWorkflow::Presences& changes) {
  for (auto& [player, presence] : changes) _presences[player] = presence;
  PresenceDidChange();
}

IOnlineTable::Presence OnlineGameBridge::PlayerInGamePresence(int32_t localPlayerId) {
  auto found = _presences.find(localPlayerId);
  return found == _presences.end() ? Presence::unknown : found->second;
}

// The server must know the move that ended the game: until it does, its answer is awaited.
void OnlineGameBridge::GameOutcomeConfirmation(int64_t gameId, int32_t localPlayerId) {
  // Remembered even when it can't be sent yet: the next sign-in tries again.
  _seenOutcome = {gameId, localPlayerId};
  UpdateNotice();
  if (!_isMoveUnconfirmed) ConfirmOutcome(gameId);
}

void OnlineGameBridge::ConfirmOutcome(int64_t gameId) {
  if (_seenOutcome.gameId != gameId || !IsAuthenticated()) return;
  _manager->GameWorkflow()->GameOutcomeConfirmation(gameId, _seenOutcome.localPlayerId);
}

// --- What covers the table

void OnlineGameBridge::UpdateNotice() { _table->SetNotice(DueNotice()); }

// The first reason counts: those behind it may end before it does.
Notice OnlineGameBridge::DueNotice() const {
  if (_currentGameId == 0 || !_manager || !_table->IsLoaded() || IsEndShown()) return Notice::None;
  if (_isAborted) return Notice::Aborted;
  // Comes before the outdated mark, since without a sign-in the reason is the link itself: coming
  // back, taken over elsewhere, or given up.
  if (!IsAuthenticated()) {
    auto& connection = *_manager->ServerConnection();
    return connection.IsComingBack()          ? Notice::WaitingOrBack
           : connection.IsSignedInElsewhere() ? Notice::SignedInElsewhere
                                              : Notice::LinkGivenUp;
  }
  if (_hasNothingToShow) return Notice::NothingToShow;
  // Outdated outranks Unstable: with both, the player gets the notice that has a way back.
  if (_isOutdated || _heartbeat == HeartbeatState::Failure) return Notice::WaitingOrBack;
  return _heartbeat == HeartbeatState::Unstable ? Notice::Waiting : Notice::None;
}

// Whatever it says, it is there.
void OnlineGameBridge::OnServerSpoke() {
  _heartbeat = HeartbeatState::Stable;
  UpdateNotice();
}

void OnlineGameBridge::AskForGame(int64_t gameId, OnReport onReport, std::function<void()> onError) {
  // The answer may come after the bridge is gone, so self is tested before use. onReport gets no
  // such test here: callers make their own.
  auto onAnswer = [=, self = Engine::Ref<OnlineGameBridge>(this)](OptionalErrorCode error, const StatusReport* report) {
    if (report) return onReport(*report);
    QlorLogger::Warning(kModuleName, [&] {
      return fmt::format("Failed to get information for game #{:X} ({})", gameId, OstrelayHelper::NameOf(*error));
    });
    if (self && *error == async::UNKNOWN_GAME) self->GameAborted(gameId);  // the server has lost it
    if (onError) onError();
  };
  _manager->GeneralWorkflow()->GetGameInformation(onAnswer, gameId);
}

void OnlineGameBridge::ReloadCurrentGame() {
  if (!IsAuthenticated() || _currentGameId == 0) return;  // the next sign-in asks
  auto self = Engine::Ref<OnlineGameBridge>(this);
  // At once: what the server tells next is newer, and must not be cleared away.
  auto onReport = [self](const StatusReport& report) {
    if (self && self->_currentGameId == report.game_id()) self->SwitchToGame(report);
  };
  // Without a report the table keeps the state it has, so the notice must not go on waiting for a
  // newer one.
  AskForGame(_currentGameId, onReport, [self, gameId = _currentGameId] {
    if (!self || self->_currentGameId != gameId) return;
    self->_isOutdated = false;
    self->UpdateNotice();
  });
}

// --- The game of the table

void OnlineGameBridge::Clear() {
  // Leaves _isOutdated, the heartbeat and the seen outcome alone: they belong to the link or must
  // outlast a reload of the same game. Queued contexts that haven't been pushed are dropped.
  _clocks = {};
  _onScreenGameContextCount = 0;
  _currentGameId = 0;
  _currentContext = nullptr;
  _onScreenGameContexts.clear();
  _presences.clear();
  _stage = {};
  _isMoveUnconfirmed = _hasNothingToShow = _isAborted = false;
}

void OnlineGameBridge::Bind(int64_t gameId, const async::GameConfiguration& configuration) {
  // Must come before Clear sets the id to 0. The same game keeps its mark until a fresh state is
  // pushed; another one starts without it.
  if (gameId != _currentGameId) _isOutdated = false;
  Clear();
  _currentGameId = gameId;
  _clocks.fill(configuration.timeout());
  CachePreferedPlayerColor();
  UpdateNotice();
}

void OnlineGameBridge::CachePreferedPlayerColor() {
  if (!TessivarApplicationDelegate::Instance()) return;
  auto* color = TessivarApplicationDelegate::UserColor();
  for (auto& seat : _seatColors) seat = std::exchange(color, color->Next());
}

void OnlineGameBridge::SwitchToGame(const GameDetails& details) {
  Bind(details.game_id(), details.configuration());
  Diagnose("SwitchToGame", "Switch To Game",
           [&] { return fmt::format("From GameDetails\ngame: #{:X}", details.game_id()); });
  auto context = MakeContext(details.game_id(), false, false);
  RegisterOnScreenGameContext(context);
  Reload(context, {details.game_id(), {}, details.configuration().data(), details.players(), _seatColors});
  OnSwitchToGame(*context);
}

// The table's last move went with the link, and has to be made again while the player's time runs.
bool OnlineGameBridge::HasLostMove(const StatusReport& report) const {
  if (!_isOutdated || !_isMoveUnconfirmed || !_currentContext) return false;
  // A replay of 13 actions against a report at turn 12 means that the last move hasn't arrived; 12
  // against 12 means that it has.
  return static_cast<int32_t>(_currentContext->gameController->Replay().ActionsCount()) > report.turn_index();
}

void OnlineGameBridge::SwitchToGame(const StatusReport& report) {
  // Asked before Bind, which clears the context and the unconfirmed mark that this looks at.
  bool isAtOnce = HasLostMove(report);
  Bind(report.game_id(), report.configuration());
  // Comes after Bind, since Clear takes back _isAborted.
  if (report.status() == async::ABORTED) GameAborted(report.game_id());
  int32_t account = AuthenticatedPlayerGlobalId().value_or(0);
  bool isActive = OstrelayHelper::IsPlayerActive(report, account);
  // Who gave up or ran out of time isn't asked any more, though it may still be his turn.
  bool mustPlay = OstrelayHelper::IsTurnOfPlayer(report, account) &&
                  !OstrelayHelper::HasPlayerForfeited(report, account) &&
                  !OstrelayHelper::HasPlayerTimedOut(report, account);
  // True also for the user's own turn once he has given up or timed out, if he still counts as
  // active: mustPlay is false then.
  bool playsForOthers = isActive && !mustPlay;
  _stage = {report.turn_index(), mustPlay};
  Diagnose("SwitchToGame", "Switch To Game", [&] {
    return fmt::format(
        "From StatusReport\ngame: #{:X}\nplayer local id: {}\n\nactive: {}\nactive player id: {}\nyour turn: {}\n"
        "turn player id: {}{}",
        report.game_id(), OstrelayHelper::PlayerLocalId(report, account), isActive, report.active_player(), mustPlay,
        report.turn_id(), playsForOthers ? "\n\nwill play in background" : "");
  });
  auto context = MakeContext(report.game_id(), mustPlay, false);
  context->clocks = report.clock();
  context->isAtOnce = isAtOnce;
  // Queued before the rebuild starts, so the order is that of arrival and not of whichever rebuild
  // ends first.
  RegisterOnScreenGameContext(context);
  Reload(context, RecordOf(report));
  // Once for each turn: a server that refuses the move would be asked again and again.
  bool isNew = _playedInBackground.count({report.game_id(), report.turn_index()}) == 0;
  if (playsForOthers && isNew) {
    // Marked before playing, so a repeated report for turn 12 of the same game doesn't play it
    // twice.
    _playedInBackground.insert({report.game_id(), report.turn_index()});
    PlayForAnotherPlayerInBackground(RecordOf(report));
  }
  OnSwitchToGame(*context);
}

void OnlineGameBridge::LeaveGame(int64_t gameId) {
  if (!QlorTester::Test(_currentGameId != 0, Severity::Warning, kModuleName, "Trying to LeaveGame without game", 2)) {
    return;
  }
  auto describe = [&] {
    return fmt::format("Trying to LeaveGame #{:X}, but CurrentGameId is #{:X}", gameId, _currentGameId);
  };
  if (QlorTester::Test(gameId == _currentGameId, Severity::Warning, kModuleName, describe, 3)) LeaveTable();
}

void OnlineGameBridge::LeaveTable() {
  if (_currentGameId == 0) return;
  Clear();
  // Clear keeps this mark for reloads, but without a game there is nothing to be outdated.
  _isOutdated = false;
  UpdateNotice();
  OnSwitchToLobby();
}

// --- Contexts

OnlineGameBridge::SharedContext OnlineGameBridge::MakeContext(int64_t gameId, bool currentPlayerMustPlay,
                                                              bool replayLastAction, Purpose purpose) {
  auto context = std::make_shared<GameContext>();
  context->gameId = gameId;
  context->gameController = std::make_shared<GameController>();
  context->currentPlayerMustPlay = currentPlayerMustPlay;
  context->replayLastAction = replayLastAction;
  // Push hands this over together with the clocks, so their times belong to the arrival and not to
  // the end of the rebuild.
  context->cameAt = Engine::Clock::Seconds();
  context->purpose = purpose;
  // The game may be played on the pool, and longer than the bridge lives. At the table it may still go on when a newer
  // state has come in its place: nothing is sent of that.
  auto self = Engine::Ref<OnlineGameBridge>(this);
  // The handlers live in the controller that the context owns; a shared pointer in them would make
  // a cycle, and neither would be freed.
  auto weak = std::weak_ptr(context);
  auto send = [self, weak](GameController* controller, RulesEngine::Replay& replay, Player* player) {
    auto context = weak.lock();
    if (!context) return;
    // This refusal is for table contexts alone: those made ahead of the table or for others go on
    // to send, whatever currentPlayerMustPlay says.
    bool isForbidden = context->purpose == Purpose::Table && !context->currentPlayerMustPlay;
    if (isForbidden) return InvalidSendLastEventToServer(*controller, *player);
    SendLastEventToServer(self, context, *controller, replay, *player);
  };
  auto& controller = *context->gameController;
  controller.sendLastEventToServerHandler.Subscribe(&controller, send);
  if (purpose != Purpose::Table) return context;
  controller.moveSubmittedListener.Subscribe(&controller, [self, weak] {
    auto context = weak.lock();
    if (self && context && context->currentPlayerMustPlay) self->OnMoveSubmitted(context);
  });
  return context;
}

void OnlineGameBridge::RegisterOnScreenGameContext(const SharedContext& context) {
  context->index = ++_onScreenGameContextCount;
  QlorLogger::Info(kModuleName, [&] { return fmt::format("RegisterOnScreenGameContext #{}", context->index); });
  _onScreenGameContexts.push_back(context);
}

void OnlineGameBridge::PushNextGameContextOnScreen() {
  // Stops at the first context that isn't ready: with #1 still rebuilding, a finished #2 waits
  // behind it. Without a loaded table all stay queued.
  while (_table->IsLoaded() && !_onScreenGameContexts.empty() && _onScreenGameContexts.front()->ready) {
    auto context = _onScreenGameContexts.front();
    _onScreenGameContexts.pop_front();
    Push(context);
  }
  // Also when nothing was pushed, as the table may just have been loaded, and DueNotice gives None
  // before that.
  UpdateNotice();
}

void OnlineGameBridge::Push(const SharedContext& context) {
  QlorLogger::Info(kModuleName, [&] { return fmt::format("PushNextGameContextOnScreen #{}", context->index); });
  // Read before the context is replaced. It is 0 for the first push after Bind, so a signed-in
  // server is told of the game then, and not for later states of it.
  int64_t previousId = _currentContext ? _currentContext->gameId : 0;
  _currentContext = context;
  if (context->gameId != previousId && IsAuthenticated()) _manager->GameWorkflow()->SwitchToGame(context->gameId);
  // Must run before the push, which sends _clocks.
  UpdatePlayerClocks(*context);
  _table->PushNextContext(context->gameController, {{_clocks.begin(), _clocks.end()}, context->cameAt},
                          context->isAtOnce);
  _hasNothingToShow = false;
  bool isReloaded = previousId == 0;  // what comes after an earlier one may be from before the link was lost
  if (isReloaded && IsAuthenticated()) _isOutdated = false;
}

// The server tells the players by their index, from 1. Whatever it leaves out keeps its value.
void OnlineGameBridge::UpdatePlayerClocks(const GameContext& context) {
  constexpr int64_t kMilliseconds = 1000;
  // Gives for each seat the player's index from 0. With {2, 0, 3, 1}, a clock for player 3 belongs
  // to index 2 and so to seat 0.
  auto& players = context.gameController->GameSettings()->seatToPlayerIndex;
  for (auto& clock : context.clocks) {
    auto isPlayers = [&](uint32_t index) { return static_cast<int32_t>(index) + 1 == clock.player_id(); };
    auto seat = static_cast<size_t>(std::find_if(players.begin(), players.end(), isPlayers) - players.begin());
    if (!clock.has_clock() || seat == players.size()) continue;
    // Whole seconds, rounded down: 95500 ms become 95.
    _clocks[seat] = static_cast<int32_t>(clock.clock().remaining() / kMilliseconds);
  }
}

}  // namespace Tessivar
