/*
 * Sends what the user does in his games to the server and passes on what the server tells about
 * them. Init stores the connection and the sign-in workflow and has to come first; Listen then
 * runs at a sign-in, and its subscriptions end when the sign-in does. Requests with a completion
 * check the sign-in, fill a message and call Ask with handlers for the answers and for an error.
 * Tests of an answer against its request don't change what the completion gets. Presences belong
 * to one game at a time, from SwitchToGame to LeaveGame.
 */
#include "server/GameWorkflow.h"

#include "engine/core/Jobs.h"
#include "foundation/EventManager.h"
#include "server/Answers.h"
#include "server/OstrelayManager.h"
#include "server/Overloaded.h"

namespace Tessivar {

using Severity = QlorTester::Severity;
using async::ErrorRequest;

namespace {

constexpr auto kModuleName = "GameWorkflow";

// Puts the name of the field before the placeholders: "GameId" gives "GameId {} mismatch with
// request {}". The code tells which test it was, so a new test needs a number that this module
// doesn't use yet.
template <class Received, class Wanted>
void Check(const Received& received, const Wanted& wanted, const char* what, int32_t code) {
  std::string format = std::string(what) + " {} mismatch with request {}";
  Compare(kModuleName, received, wanted, format, code);
}

}  // namespace

// Both pointers are kept without owning what they point to; the manager's objects have to outlive
// their use here.
void GameWorkflow::Init(OstrelayManager& manager) {
  _serverConnection = manager.ServerConnection();
  _authenticationWorkflow = manager.AuthenticationWorkflow();
  _authenticationWorkflow->Authenticated.Subscribe(this, &GameWorkflow::Listen);
  _authenticationWorkflow->DeAuthenticated.Subscribe(this, [this] { _whileAuthenticated.End(); });
}

// The message type follows from the listener's own type. The handler holds the listener by
// reference, so it has to be an event of this object, not a local one.
template <class Message>
void GameWorkflow::PassOn(Engine::Event<const Message&>& listener) {
  _whileAuthenticated += _serverConnection->Received<Message>().Subscribe(
      this, [&listener](const Message& message) { listener(message); });
}

// These subscriptions are added to _whileAuthenticated, which DeAuthenticated ends. Without that
// end between two sign-ins a message would be passed on twice.
void GameWorkflow::Listen() {
  PassOn(gameCreatedListener);
  PassOn(actionRequiredListener);
  PassOn(userDataUpdateRequiredListener);
  PassOn(playerTimeoutListener);
  PassOn(playerReplacedListener);
  PassOn(gameAbortedListener);
  PassOn(gameStateUpdatedListener);
  PassOn(gameUserDataUpdatedListener);
  PassOn(clientDataListener);
}

// Authenticating counts as not signed in. Callers don't wait for the sign-in to finish: they
// complete with WRONG_STATE and send nothing.
bool GameWorkflow::IsAuthenticated(const char* what, int32_t code) const {
  return QlorTester::Test(
      _authenticationWorkflow->State() == AuthenticationWorkflow::AuthenticationState::Authenticated, Severity::Error,
      kModuleName, [&] { return fmt::format("Trying to {} without being authenticated", what); }, code);
}

// --- Moves

void GameWorkflow::CommitAction(OnDone completion, Commit commit) {
  // From another thread the call queues itself with its arguments and returns. The sign-in is
  // therefore tested when the queued call runs, and the completion can't come before that.
  if (!Engine::Jobs::IsMainThread()) {
    return EventManager::QueueEvent(this, &GameWorkflow::CommitAction, std::move(completion), std::move(commit));
  }
  if (!IsAuthenticated("CommitAction", 1)) return Complete(completion, async::WRONG_STATE);
  async::CommitActionRequest request;
  request.set_game_id(commit.gameId);
  request.set_player_id(commit.localPlayerId);
  request.set_next_state(commit.nextState);
  request.mutable_next_player_ids()->Add(commit.nextPlayerIds.begin(), commit.nextPlayerIds.end());
  // Set only when given; an empty text counts as given.
  if (commit.nextSummaryData) request.set_next_summary_data(*commit.nextSummaryData);
  request.set_turn_index(commit.turnIndex);
  request.set_next_simultaneous(commit.nextSimultaneous);
  request.mutable_simultaneous_players()->Add(commit.simultaneousPlayers.begin(), commit.simultaneousPlayers.end());
  request.set_broadcast(commit.broadcast);

  // Both answer handlers copy commit, so the state, which may be long and is already in the
  // request, is dropped first. Its length is kept for the test in onUpdated and has to be taken
  // before clear.
  size_t stateSize = commit.nextState.size();
  commit.nextState.clear();
  auto onCommited = [=](const async::ActionCommitedRequest& answer) {
    Check(answer.game_id(), commit.gameId, "GameId", 2);
    // This answer names the turn that follows: a commit with turnIndex 7 expects 8.
    QlorTester::Test(
        answer.turn_index() == commit.turnIndex + 1, Severity::Error, kModuleName,
        [&] { return fmt::format("turnIndex {} mismatch with request {}", answer.turn_index(), commit.turnIndex); }, 3);
    Complete(completion, std::nullopt);
  };
  auto onUpdated = [=](const async::GameStateUpdatedRequest& answer) {
    Check(answer.game_id(), commit.gameId, "GameId", 4);
    Check(answer.player_id(), commit.localPlayerId, "PlayerId", 5);
    // Here the turn is the one that was sent: 7 expects 7, unlike in onCommited.
    Check(answer.turn_index(), commit.turnIndex, "TurnIndex", 6);
    Check(answer.state().size(), stateSize, "State data length", 7);
    Complete(completion, std::nullopt);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code()); };
  // Either answer completes the commit. The types listed here have to match the handlers in
  // Overloaded.
  _serverConnection->Ask<async::ActionCommitedRequest, async::GameStateUpdatedRequest>(
      std::move(request), Overloaded{onCommited, onUpdated, onError});
}

void GameWorkflow::GameOver(OnGameOver completion, int64_t gameId, std::vector<com::velmarch::FinalScore> finalScore,
                            std::vector<com::velmarch::PlayerAchievementUpdate> achievementsAwarded,
                            OptionalBytes data) {
  // Queued as in CommitAction; a last move and the end of the game that are called one after the
  // other from another thread keep their order.
  if (!Engine::Jobs::IsMainThread()) {
    return EventManager::QueueEvent(this, &GameWorkflow::GameOver, std::move(completion), gameId, std::move(finalScore),
                                    std::move(achievementsAwarded), std::move(data));
  }
  if (!IsAuthenticated("GameOver", 19)) return Complete(completion, async::WRONG_STATE, nullptr, nullptr);
  async::GameOverRequest request;
  request.set_game_id(gameId);
  request.mutable_finalscores()->Add(finalScore.begin(), finalScore.end());
  request.mutable_achievements_awarded()->Add(achievementsAwarded.begin(), achievementsAwarded.end());
  if (data) request.set_data(*data);
  auto onOutcome = [=](const async::GameOutcomeRequest& answer) {
    Check(answer.game_id(), gameId, "GameId", 20);
    // Both pointers lead into the answer and hold only during the completion, which has to copy
    // what it wants to keep. On an error both are null.
    Complete(completion, std::nullopt, &answer.ranking_update(), &answer.karma_update());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr, nullptr); };
  _serverConnection->Ask<async::GameOutcomeRequest>(std::move(request), Overloaded{onOutcome, onError});
}

// --- Other data

void GameWorkflow::UpdateUserData(OnDone completion, int64_t gameId, const std::string& userData, int32_t localPlayerId,
                                  bool expectMoreData, bool broadcast) {
  // There is no step to the main thread here, nor in the methods below, so they have to be called
  // on it.
  if (!IsAuthenticated("UpdateUserData", 8)) return Complete(completion, async::WRONG_STATE);
  async::UpdateUserDataRequest request;
  request.set_game_id(gameId);
  request.set_user_data(userData);
  request.set_player_id(localPlayerId);
  request.set_expect_more_data(expectMoreData);
  request.set_broadcast(broadcast);
  // Only the length of the data is captured, since it is all that the test needs; the bytes are in
  // the request.
  auto onUpdated = [=, size = userData.size()](const async::UserDataUpdatedRequest& answer) {
    Check(answer.game_id(), gameId, "GameId", 9);
    Check(answer.user_data().size(), size, "UserData length", 10);
    Check(answer.player_id(), localPlayerId, "PlayerId", 11);
    Complete(completion, std::nullopt);
  };
  // This kind of answer is compared by game and player, not by the length of the data.
  auto onGameUpdated = [=](const async::GameUserDataUpdatedRequest& answer) {
    Check(answer.game_id(), gameId, "GameId", 12);
    Check(answer.player_id(), localPlayerId, "PlayerId", 13);
    Complete(completion, std::nullopt);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code()); };
  _serverConnection->Ask<async::UserDataUpdatedRequest, async::GameUserDataUpdatedRequest>(
      std::move(request), Overloaded{onUpdated, onGameUpdated, onError});
}

void GameWorkflow::MulticastData(OnDone completion, int64_t gameId, const std::string& data,
                                 const LocalIds& recipientIds, bool presentPlayersOnly,
                                 const async::NotificationData* notificationData) {
  if (!IsAuthenticated("MulticastData", 14)) return Complete(completion, async::WRONG_STATE);
  async::MulticastDataRequest request;
  request.set_game_id(gameId);
  request.set_data(data);
  request.mutable_recipient_ids()->Add(recipientIds.begin(), recipientIds.end());
  request.set_present_players_only(presentPlayersOnly);
  // Copied into the request at once, so the caller's object need not last until the answer.
  if (notificationData) *request.mutable_notification() = *notificationData;
  // The answer has the same type as the messages that Listen passes on to clientDataListener.
  auto onSent = [=, size = data.size()](const async::ClientDataRequest& answer) {
    Check(answer.game_id(), gameId, "GameId", 15);
    Check(answer.data().size(), size, "UserData length", 16);
    Complete(completion, std::nullopt);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code()); };
  _serverConnection->Ask<async::ClientDataRequest>(std::move(request), Overloaded{onSent, onError});
}

void GameWorkflow::GameForfeit(std::function<void(OptionalErrorCode, std::optional<bool>)> completion, int64_t gameId) {
  if (!IsAuthenticated("GameForfeit", 17)) return Complete(completion, async::WRONG_STATE, std::nullopt);
  async::GameForfeitRequest request;
  request.set_game_id(gameId);
  auto onForfeited = [=](const async::GameForfeitedRequest& answer) {
    Check(answer.game_id(), gameId, "GameId", 18);
    // The flag has a value only with a real answer. After an error it is nullopt, which keeps "not
    // aborted" apart from "not known".
    Complete(completion, std::nullopt, answer.aborted());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), std::nullopt); };
  _serverConnection->Ask<async::GameForfeitedRequest>(std::move(request), Overloaded{onForfeited, onError});
}

void GameWorkflow::PlayerClocksStatus(std::function<void(OptionalErrorCode, const Clocks*)> completion,
                                      int64_t gameId) {
  if (!IsAuthenticated("PlayerClocksStatus", 21)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::GetClocksRequest request;
  request.set_game_id(gameId);
  auto onClocks = [=](const async::ClocksStatusRequest& answer) {
    Check(answer.game_id(), gameId, "GameId", 22);
    // The clocks lie inside the answer, so the pointer must not be kept after the completion.
    Complete(completion, std::nullopt, &answer.clock());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection->Ask<async::ClocksStatusRequest>(std::move(request), Overloaded{onClocks, onError});
}

// Goes out without a test of the sign-in and without a completion: the caller doesn't learn here
// whether it arrived.
void GameWorkflow::GameOutcomeConfirmation(int64_t gameId, int32_t localPlayerId) {
  async::GameOutcomeConfirmationRequest request;
  request.set_game_id(gameId);
  request.set_player_id(localPlayerId);
  _serverConnection->Send(std::move(request));
}

// Sent in the same way as GameOutcomeConfirmation, with no answer awaited.
void GameWorkflow::GameAbortedConfirmation(int64_t gameId, int32_t localPlayerId) {
  async::GameAbortedConfirmationRequest request;
  request.set_game_id(gameId);
  request.set_player_id(localPlayerId);
  _serverConnection->Send(std::move(request));
}

// --- The game on the screen

void GameWorkflow::SwitchToGame(int64_t gameId) {
  // One game may follow another without LeaveGame, so the old subscription is ended here. The new
  // one is made before the server is told, so that the first update for this game finds its
  // handler.
  _whileInGame.End();
  _whileInGame = _serverConnection->Received<async::PlayerPresenceUpdateRequest>().Subscribe(
      this, &GameWorkflow::OnPresenceUpdate);
  _currentGameId = gameId;
  // Local ids count from 1 in each game: player 2 of the last game would otherwise be taken for
  // player 2 of this one.
  _presences.clear();
  async::SwitchedToGameRequest request;
  request.set_game_id(gameId);
  _serverConnection->Send(std::move(request));
}

void GameWorkflow::LeaveGame(int64_t gameId) {
  // The first test has to stay first: when it fails, || skips the second, which reads
  // *_currentGameId. A late call for the game before changes nothing: after SwitchToGame(5) and
  // SwitchToGame(6), LeaveGame(5) warns and game 6 stays.
  if (!QlorTester::Test(_currentGameId.has_value(), Severity::Warning, kModuleName,
                        "LeaveGame can be called after SwitchToGame", 25) ||
      !QlorTester::Test(
          *_currentGameId == gameId, Severity::Warning, kModuleName,
          [&] { return fmt::format("Try to LeaveGame #{:X}, but _currentGameId is #{:X}", gameId, *_currentGameId); },
          26)) {
    return;
  }
  _whileInGame.End();
  _currentGameId.reset();
  _presences.clear();
  // A request without a game id stands for having no game on the screen.
  _serverConnection->Send(async::SwitchedToGameRequest());
}

GameWorkflow::Presence GameWorkflow::PlayerInGamePresence(int32_t playerId) const {
  // Asking with no game on the screen is an error; asking for a player not heard of yet is a
  // warning, as happens between SwitchToGame and the first update. Both give unknown.
  if (!QlorTester::Test(_currentGameId.has_value(), Severity::Error, kModuleName,
                        "Presence is available after having called SwitchToGame", 23)) {
    return Presence::unknown;
  }
  auto found = _presences.find(playerId);
  bool isKnown = QlorTester::Test(
      found != _presences.end(), Severity::Warning, kModuleName,
      [&] { return fmt::format("Presence for {} is not registered", playerId); }, 24);
  // found is read only when the test held, as it may be the end of the map.
  return isKnown ? found->second : Presence::unknown;
}

// Whoever stands in several lists is what the last one says.
void GameWorkflow::OnPresenceUpdate(const async::PlayerPresenceUpdateRequest& update) {
  // The changes are gathered apart from _presences, so listeners get just the ids of this update,
  // and a handler that calls LeaveGame doesn't empty the map it is reading.
  Presences changes;
  auto take = [&](auto& ids, Presence presence) {
    for (int32_t id : ids) _presences[id] = changes[id] = presence;
  };
  // The order of these three decides: an id both in present and in in_game ends as inGame, in both
  // maps.
  take(update.present(), Presence::present);
  take(update.absent(), Presence::absent);
  take(update.in_game(), Presence::inGame);
  // Raised after _presences is up to date, so a handler that calls PlayerInGamePresence sees the
  // new state.
  PresenceDidChange(changes);
}

}  // namespace Tessivar
