/*
 * Follows whether the user is in the server's lobby, keeps the lists shown there and sends his
 * requests about its tables. EnterLobby and ExitLobby queue their completions and send a request;
 * the server's messages, its errors or a lost authentication then decide where _state settles.
 * SetState empties the lists at each change and, once the user is in or out, calls the completions
 * and then the events. Lists come deflated: Read unpacks them on the job pool and shows one only
 * if nothing newer came. Requests about tables need InLobby and answer through their completion.
 */
#include "server/LobbyWorkflow.h"

#include <algorithm>

#include "engine/core/Jobs.h"
#include "foundation/EventManager.h"
#include "server/Answers.h"
#include "server/OstrelayHelper.h"
#include "server/Overloaded.h"

namespace Tessivar {

using Severity = QlorTester::Severity;
using async::ErrorRequest;

namespace {

constexpr auto kModuleName = "LobbyWorkflow";

// Fields not copied here keep their protobuf defaults, so a reader of LobbyPlayers can rely on
// these seven alone.
com::velmarch::Player Enlarged(const async::SmallPlayer& small) {
  com::velmarch::Player player;
  player.set_w_w_w_id(small.w_w_w_id());
  player.set_name(small.name());
  player.set_karma(small.karma());
  player.set_rank_score(small.rank_score());
  player.set_rank(small.rank());
  player.set_nb_games(small.nb_games());
  player.set_language(small.language());
  return player;
}

// Read calls Contents with the message it has parsed, and the type of that message picks the
// overload. This one has to build new entries, as the message holds another type of player than
// the list.
LobbyWorkflow::List<com::velmarch::Player> Contents(async::LobbyPlayerListRequest::PlayerList&& list) {
  LobbyWorkflow::List<com::velmarch::Player> players;
  for (auto& small : list.players()) *players.Add() = Enlarged(small);
  return players;
}

// The games have the right type already, so they are moved out of the parsed message, which Read
// doesn't use again.
LobbyWorkflow::List<async::GameDetails> Contents(async::GameList&& list) { return std::move(*list.mutable_games()); }

}  // namespace

// Sending a request never makes the user count as in or out. That takes a message from the server,
// an error that OnError accepts or a lost authentication.
LobbyWorkflow::LobbyWorkflow(ServerConnection& serverConnection, AuthenticationWorkflow& authenticationWorkflow)
    : _serverConnection(serverConnection), _authenticationWorkflow(authenticationWorkflow) {
  auto& connection = serverConnection;
  connection.Received<async::LobbyEnteredRequest>().Subscribe(this, [this] { SetState(LobbyState::InLobby); });
  connection.Received<async::LobbyExitedRequest>().Subscribe(this, [this] { SetState(LobbyState::NotInLobby); });
  connection.Received<ErrorRequest>().Subscribe(this, &LobbyWorkflow::OnError);
  // Each of the three lists has its own counter, so a new list of players doesn't make a list of
  // games late.
  connection.Received<async::LobbyPlayerListRequest>().Subscribe(this, [this](auto& message) {
    Read<async::LobbyPlayerListRequest::PlayerList>(message.player_list(), _lobbyPlayers, LobbyPlayersUpdated,
                                                    _playersNumber);
  });
  connection.Received<async::LobbyGameListRequest>().Subscribe(this, [this](auto& message) {
    Read<async::GameList>(message.game_list(), _lobbyGames, LobbyGamesUpdated, _gamesNumber);
  });
  connection.Received<async::ObservableGameListRequest>().Subscribe(this, [this](auto& message) {
    Read<async::GameList>(message.game_list(), _observableGames, ObservableGamesUpdated, _observableNumber);
  });
  // Passed on without touching the lists or the joined ids. The same message type also answers
  // JoinGame, and it is there that the user's own seat is recorded.
  connection.Received<async::LobbyNewPlayerRequest>().Subscribe(
      this, [this](auto& message) { NewPlayer(message.game(), message.joining_player()); });
  // Here too nothing is stored: the user's own leaving is recorded in LeaveGame, which awaits the
  // same type as its answer.
  connection.Received<async::LobbyPlayerLeftGameRequest>().Subscribe(
      this, [this](auto& message) { PlayerLeftGame(message.game(), message.leaving_player()); });
  authenticationWorkflow.Authenticated.Subscribe(this, &LobbyWorkflow::OnAuthenticated);
  authenticationWorkflow.DeAuthenticated.Subscribe(this, &LobbyWorkflow::OnDeAuthenticated);
}

// --- The way in and out

void LobbyWorkflow::SetState(LobbyState state) {
  // A repeated state changes nothing: the lists stay, and completions that wait go on waiting. A
  // second LobbyEnteredRequest while InLobby thus doesn't empty the lists.
  if (_state == state) return;
  // Runs before _state changes, so whoever is told of the emptied lists still reads the old state
  // from State().
  ClearLists();
  _state = state;
  QlorLogger::Info(kModuleName, [&] { return "LobbyState: " + Engine::NameOf(state); });
  // EnteringLobby and ExitingLobby are only steps on the way: completions stay queued until the
  // user is settled in or out.
  if (state != LobbyState::InLobby && state != LobbyState::NotInLobby) return;
  bool isIn = state == LobbyState::InLobby;
  auto tell = (isIn ? EnteredLobby : ExitedLobby).Capture();  // who is told before the completions subscribe others
  auto enter = [&] { Deliver(_enterLobbyCompletionHandlers, isIn, "Enter"); };
  auto exit = [&] { Deliver(_exitLobbyCompletionHandlers, !isIn, "Exit"); };
  // Those who wanted the opposite hear false first, then those who wanted this get true. If an
  // enter and an exit completion both wait when the state becomes NotInLobby, the enter one gets
  // false, the exit one gets true, and ExitedLobby comes last.
  isIn ? (exit(), enter()) : (enter(), exit());
  tell();
}

// Going in from outside empties the lists twice, once for EnteringLobby and once for InLobby, so a
// list that came in between is dropped. The events are sent even when a list was empty already.
void LobbyWorkflow::ClearLists() {
  ++_playersNumber, ++_gamesNumber, ++_observableNumber;  // what is still being read is late
  _lobbyPlayers.Clear();
  LobbyPlayersUpdated(_lobbyPlayers);
  _lobbyGames.Clear();
  LobbyGamesUpdated(_lobbyGames);
  _lobbyJoinedGameIds.clear();
  LobbyJoinedGameIdsUpdated(_lobbyJoinedGameIds);
  _observableGames.Clear();
  ObservableGamesUpdated(_observableGames);
}

// Whoever is added meanwhile waits for the next change.
void LobbyWorkflow::Deliver(Completions& completions, bool isSuccess, const char* name) {
  // The queue is emptied before the first call because a completion may itself call EnterLobby or
  // ExitLobby, which would change the queue while the loop runs over it.
  auto delivered = std::exchange(completions, {});
  for (size_t i = 0; i < delivered.size(); ++i) {
    QlorLogger::Debug(
        kModuleName, [&] { return fmt::format("Calling {} Lobby Completion {} / {}", name, i + 1, delivered.size()); });
    delivered[i](isSuccess);
  }
}

// Completes at once with false when the user isn't authenticated or, unless forced, is still on
// his way out, and with true when he is in already. Otherwise the completion waits for SetState.
void LobbyWorkflow::EnterLobby(OnDone completion, bool forceSendingRequest) {
  using AuthenticationState = AuthenticationWorkflow::AuthenticationState;
  if (!QlorTester::Test(_authenticationWorkflow.State() == AuthenticationState::Authenticated, Severity::Error,
                        kModuleName, "Trying to enter the Lobby without being authenticated", 1)) {
    return Complete(completion, false);
  }
  bool isFree = QlorTester::Test(_state != LobbyState::ExitingLobby, Severity::Warning, kModuleName,
                                 "Trying to enter the Lobby while previous exit is still processing", 2);
  if (!isFree && !forceSendingRequest) return Complete(completion, false);
  if (!QlorTester::Test(_exitLobbyCompletionHandlers.empty(), Severity::Warning, kModuleName,
                        "Previous Exit Lobby completion will be discarted", 3)) {
    _exitLobbyCompletionHandlers.clear();
  }
  // A forced call from inside goes back to EnteringLobby and empties the lists. Should the server
  // answer PLAYER_ALREADY_IN_LOBBY, OnError sets InLobby again and the completion still gets true.
  if (_state == LobbyState::InLobby && !forceSendingRequest) {
    QlorLogger::Debug(kModuleName, "Already in the Lobby");
    return Complete(completion, true);
  }
  // Queued before the next check, so that a second caller shares the request under way: two calls
  // from NotInLobby send one EnterLobbyRequest, and LobbyEnteredRequest gives true to both.
  if (completion) _enterLobbyCompletionHandlers.push_back(std::move(completion));
  if (_state == LobbyState::EnteringLobby && !forceSendingRequest) {
    return QlorLogger::Debug(kModuleName, "Already entering the Lobby");
  }
  SetState(LobbyState::EnteringLobby);
  // OnError compares this id with that of the failed packet. After a forced repeat only the newest
  // request counts, and an ordinary error on the older one no longer moves the state.
  _wayPacketId = _serverConnection.Send(async::EnterLobbyRequest());
}

// Takes the same steps as EnterLobby in the other direction: false at once without authentication
// or, unless forced, while still entering, and true at once when the user is outside already.
void LobbyWorkflow::ExitLobby(OnDone completion, bool forceSendingRequest) {
  using AuthenticationState = AuthenticationWorkflow::AuthenticationState;
  if (!QlorTester::Test(_authenticationWorkflow.State() == AuthenticationState::Authenticated, Severity::Error,
                        kModuleName, "Trying to exit the Lobby without being authenticated", 5)) {
    return Complete(completion, false);
  }
  bool isFree = QlorTester::Test(_state != LobbyState::EnteringLobby, Severity::Warning, kModuleName,
                                 "Trying to exit the Lobby while previous entering is still processing", 6);
  // A forced exit during the entry leaves the enter completions in their queue. When
  // LobbyExitedRequest comes, they get false and the exit completion gets true.
  if (!isFree && !forceSendingRequest) return Complete(completion, false);
  if (!QlorTester::Test(_exitLobbyCompletionHandlers.empty(), Severity::Warning, kModuleName,
                        "Previous Exit Lobby completion will be discarted", 7)) {
    _exitLobbyCompletionHandlers.clear();
  }
  if (_state == LobbyState::NotInLobby && !forceSendingRequest) {
    QlorLogger::Debug(kModuleName, "Already not in the Lobby");
    return Complete(completion, true);
  }
  if (completion) _exitLobbyCompletionHandlers.push_back(std::move(completion));
  if (_state == LobbyState::ExitingLobby && !forceSendingRequest) {
    return QlorLogger::Debug(kModuleName, "Already exiting the Lobby");
  }
  // The lists are emptied here, before the server has agreed. If it refuses, the user is back
  // InLobby with empty lists until new ones come.
  SetState(LobbyState::ExitingLobby);
  _wayPacketId = _serverConnection.Send(async::ExitLobbyRequest());
}

// Settled without a word from the server, so completions still waiting are called now: false for
// entering, true for exiting.
void LobbyWorkflow::OnDeAuthenticated() {
  // Must be read before SetState overwrites the state. A user who was already on his way out isn't
  // brought back later.
  _deAuthenticatedWhileInLobby = _state == LobbyState::EnteringLobby || _state == LobbyState::InLobby;
  SetState(LobbyState::NotInLobby);
}

void LobbyWorkflow::OnAuthenticated() {
  // EnterLobby tests the authentication itself, so State() must already be Authenticated when this
  // event comes. Being forced, it sends the request whatever _state says. There is no completion:
  // EnteredLobby tells that he is back.
  if (_deAuthenticatedWhileInLobby && AutomaticallyEnterLobbyAgainAfterReAuthentication) EnterLobby({}, true);
}

// The first two settle where the user is, whatever they answer; otherwise he stays where he was.
void LobbyWorkflow::OnError(const ErrorRequest& error, int64_t packetId) {
  // Taken from any error that arrives here, whichever packet caused it. An exit answered with this
  // code counts as done: the state goes from ExitingLobby to NotInLobby and the exit completions
  // get true.
  if (error.code() == async::PLAYER_NOT_IN_LOBBY) {
    QlorLogger::Warning(kModuleName, "Player was not already in the lobby");
    SetState(LobbyState::NotInLobby);
  } else if (error.code() == async::PLAYER_ALREADY_IN_LOBBY) {
    QlorLogger::Warning(kModuleName, "Player was already in the lobby");
    SetState(LobbyState::InLobby);
  } else if (packetId == _wayPacketId && _state == LobbyState::EnteringLobby) {
    // Entering was refused, so the enter completions get false. An error with another packet's id
    // and another code changes nothing.
    SetState(LobbyState::NotInLobby);
  } else if (packetId == _wayPacketId && _state == LobbyState::ExitingLobby) {
    // The exit failed and the user is still inside: the exit completions get false, and
    // EnteredLobby is sent once more.
    SetState(LobbyState::InLobby);
  }
}

// --- Lists

// Long lists take a while: they are read on the pool. One that can't be read leaves the last one in place.
template <class Inside, class T>
void LobbyWorkflow::Read(const std::string& deflated, List<T>& list, Engine::Event<const List<T>&>& updated,
                         int32_t& number) {
  // Counted when the list arrives, compared when it is ready. If lists 1 and 2 come and 2 is read
  // first, 2 is shown, and 1 then finds the counter at 2 and is dropped. ClearLists raises the
  // counter too, so a list from before a change of state can't fill the emptied one again.
  auto show = [me = Engine::Ref<LobbyWorkflow>(this), &list, &updated, &number, wanted = ++number](auto& contents) {
    // The test of me comes first: number, list and updated refer to members of this object and
    // mustn't be touched once it is gone.
    if (!me || number != wanted) return;
    list = std::move(*contents);
    updated(list);
  };
  // The job takes its own copy of the text, so it needs nothing of the message after the handler
  // has returned.
  Engine::Jobs::Run([deflated, show] {
    auto inside = OstrelayHelper::GetObjectFromDeflateData<Inside>(deflated);
    // The counter was raised all the same, so an older list that is still being read won't be
    // shown either.
    if (!inside) return;
    auto contents = std::make_shared<List<T>>(Contents(std::move(*inside)));
    // The job itself changes no member and leaves that to the event queue. The shared pointer lets
    // the queued function be copied without copying the whole list.
    EventManager::QueueEvent([show, contents] { show(contents); });
  });
}

// The accessors below return their list whatever comes out of this test; only ObservableGames
// looks at the result.
bool LobbyWorkflow::IsAvailable(const char* what, int32_t code) const {
  return QlorTester::Test(
      _state == LobbyState::InLobby, Severity::Error, kModuleName,
      [&] { return fmt::format("{} are only available in the Lobby (LobbyState={})", what, Engine::NameOf(_state)); },
      code);
}

const LobbyWorkflow::List<com::velmarch::Player>& LobbyWorkflow::LobbyPlayers() const {
  IsAvailable("LobbyPlayers", 9);
  return _lobbyPlayers;
}

const LobbyWorkflow::List<async::GameDetails>& LobbyWorkflow::LobbyGames() const {
  IsAvailable("LobbyGames", 12);
  return _lobbyGames;
}

const LobbyWorkflow::GameIds& LobbyWorkflow::LobbyJoinedGameIds() const {
  IsAvailable("LobbyJoinedGames", 13);
  return _lobbyJoinedGameIds;
}

const LobbyWorkflow::List<async::GameDetails>& LobbyWorkflow::ObservableGames() const {
  if (IsAvailable("ObservableGames", 23)) {
    // Tested only inside the lobby, so a call from outside is reported once and not twice.
    QlorTester::Test(_subscribedToObservableGames, Severity::Warning, kModuleName,
                     "You should SubscribeToObservableGames", 24);
  }
  return _observableGames;
}

// --- Tables

bool LobbyWorkflow::IsInLobby(const char* what, int32_t code) const {
  // Unlike with IsAvailable, a failed test ends the call: the request methods complete at once
  // with WRONG_STATE and send nothing. EnteringLobby isn't enough.
  return QlorTester::Test(
      _state == LobbyState::InLobby, Severity::Error, kModuleName,
      [&] {
        return fmt::format("Trying to {} without being in the Lobby (LobbyState={})", what, Engine::NameOf(_state));
      },
      code);
}

// Takes out one entry at most and ignores an id that isn't there. No event is sent, so whoever
// shows the ids must read them again.
void LobbyWorkflow::ForgetJoinedGame(int64_t gameId) {
  auto found = std::find(_lobbyJoinedGameIds.begin(), _lobbyJoinedGameIds.end(), gameId);
  if (found != _lobbyJoinedGameIds.end()) _lobbyJoinedGameIds.erase(found);
}

void LobbyWorkflow::GetPlayerInformation(OnPlayer completion, int32_t playerId) {
  if (!IsInLobby("GetPlayerInformation", 10)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::AskPlayerInfoRequest request;
  request.set_player_id(playerId);
  auto onPlayer = [=](const async::LobbyPlayerInfoRequest& answer) {
    int32_t id = answer.player().w_w_w_id();
    // A wrong id is only reported, and the completion still gets what came. The same goes for the
    // tests of the answers in JoinGame, LeaveGame and StartGame.
    QlorTester::Test(
        id == playerId, Severity::Error, kModuleName,
        [&] { return fmt::format("Player information {} mismatch with request {}", id, playerId); }, 11);
    // The pointer leads into the answer, so a completion should copy what it wants to keep.
    Complete(completion, std::nullopt, &answer.player());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection.Ask<async::LobbyPlayerInfoRequest>(std::move(request), Overloaded{onPlayer, onError});
}

void LobbyWorkflow::CreateGame(OnGame completion, const async::GameConfiguration& gameConfiguration,
                               const std::string& password, const OptionalBytes& userData,
                               const OptionalBytes& initialState, const OptionalBytes& initialStateSummary) {
  if (!IsInLobby("CreateGame", 14)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::LobbyCreateGameRequest request;
  *request.mutable_configuration() = gameConfiguration;
  request.set_password(password);
  // Asks whether a value was given, not whether it has content: none leaves the field untouched,
  // while an empty string is set like any other.
  if (userData) request.set_user_data(*userData);
  if (initialState) request.set_initial_state(*initialState);
  if (initialStateSummary) request.set_initial_summary_data(*initialStateSummary);
  auto onCreated = [=, this](const async::LobbyGameCreatedRequest& answer) {
    // Creating a game counts as joining it. Its id is known only from the answer.
    _lobbyJoinedGameIds.push_back(answer.game().game_id());
    Complete(completion, std::nullopt, &answer.game());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection.Ask<async::LobbyGameCreatedRequest>(std::move(request), Overloaded{onCreated, onError});
}

// Ends in one of three ways: a game, a JoinError without an error code, or an error code alone. A
// missing error code therefore doesn't yet mean that the user has joined.
void LobbyWorkflow::JoinGame(OnJoined completion, int64_t gameId, const std::string& password,
                             const OptionalBytes& userData) {
  if (!IsInLobby("JoinGame", 15)) return Complete(completion, async::WRONG_STATE, std::nullopt, nullptr);
  async::LobbyJoinGameRequest request;
  request.set_game_id(gameId);
  request.set_password(password);
  if (userData) request.set_user_data(*userData);
  auto onJoined = [=, this](const async::LobbyNewPlayerRequest& answer) {
    int64_t id = answer.game().game_id();
    QlorTester::Test(
        id == gameId, Severity::Error, kModuleName,
        [&] { return fmt::format("Joined game {} mismatch with requested game {})", id, gameId); }, 16);
    // Records the table that the server names, even if another one was asked for.
    _lobbyJoinedGameIds.push_back(id);
    Complete(completion, std::nullopt, std::nullopt, &answer.game());
  };
  auto onDenied = [=](const async::LobbyJoinDeniedRequest& answer) {
    Complete(completion, std::nullopt, answer.cause(), nullptr);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), std::nullopt, nullptr); };
  _serverConnection.Ask<async::LobbyNewPlayerRequest, async::LobbyJoinDeniedRequest>(
      std::move(request), Overloaded{onJoined, onDenied, onError});
}

void LobbyWorkflow::LeaveGame(OnGame completion, int64_t gameId) {
  if (!IsInLobby("LeaveGame", 17)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::LobbyLeaveGameRequest request;
  request.set_game_id(gameId);
  auto onLeft = [=, this](const async::LobbyPlayerLeftGameRequest& answer) {
    auto& left = answer.leaving_player();
    auto& user = _authenticationWorkflow.AuthenticatedPlayer();
    // There may be no authenticated player at this point. The test then fails, and its text falls
    // back on an empty name and 0.
    QlorTester::Test(
        user && left.w_w_w_id() == user->w_w_w_id(), Severity::Error, kModuleName,
        [&] {
          return fmt::format("Current player {} ({}) mismatch with left player {} ({})", user ? user->name() : "",
                             user ? user->w_w_w_id() : 0, left.name(), left.w_w_w_id());
        },
        18);
    // Done even if the test failed, and before the completion is called, so that it finds
    // LobbyJoinedGameIds up to date.
    ForgetJoinedGame(answer.game().game_id());
    Complete(completion, std::nullopt, &answer.game());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection.Ask<async::LobbyPlayerLeftGameRequest>(std::move(request), Overloaded{onLeft, onError});
}

void LobbyWorkflow::StartGame(OnStarted completion, int64_t gameId, bool fillWithRobots, const OptionalBytes& data) {
  if (!IsInLobby("StartGame", 19)) return Complete(completion, async::WRONG_STATE, std::nullopt, nullptr);
  async::LobbyStartGameRequest request;
  request.set_game_id(gameId);
  request.set_fillwithrobots(fillWithRobots);
  if (data) request.set_data(*data);
  auto onStarted = [=, this](const async::GameCreatedRequest& answer) {
    int64_t id = answer.details().game_id();
    QlorTester::Test(
        id == gameId, Severity::Error, kModuleName,
        [&] { return fmt::format("Created game {} mismatch with start game request {}", id, gameId); }, 20);
    // A started game no longer counts among the joined tables of the lobby. After a refusal or an
    // error it stays there.
    ForgetJoinedGame(id);
    Complete(completion, std::nullopt, std::nullopt, &answer.details());
  };
  auto onDenied = [=](const async::LobbyStartGameDeniedRequest& answer) {
    Complete(completion, std::nullopt, answer.cause(), nullptr);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), std::nullopt, nullptr); };
  _serverConnection.Ask<async::GameCreatedRequest, async::LobbyStartGameDeniedRequest>(
      std::move(request), Overloaded{onStarted, onDenied, onError});
}

// --- Games to watch

void LobbyWorkflow::SubscribeToObservableGames(OnSubscribed completion, bool subscribe) {
  if (!IsInLobby("SubscribeToObservableGames", 25)) return Complete(completion, async::WRONG_STATE, false);
  // Set before the answer comes, so that ObservableGames doesn't warn meanwhile. An error sets it
  // to false.
  _subscribedToObservableGames = subscribe;
  async::SubscribeToObservableGameListRequest request;
  request.set_subscribe(subscribe);
  auto onSubscribed = [=](const async::SubscribedToObservableGameListRequest& answer) {
    // Says whether the server did what was asked, not whether the user is subscribed: after a
    // successful unsubscribing, false equals false and the completion gets true. A differing
    // answer gives false without an error code.
    bool isAsWished = QlorTester::Test(
        answer.subscribed() == subscribe, Severity::Error, kModuleName,
        [&] {
          return fmt::format("SubscribeToObservableGames {} mismatch with request {}", answer.subscribed(), subscribe);
        },
        26);
    Complete(completion, std::nullopt, isAsWished);
  };
  auto onError = [=, this](const ErrorRequest& error) {
    _subscribedToObservableGames = false;
    Complete(completion, error.code(), false);
  };
  _serverConnection.Ask<async::SubscribedToObservableGameListRequest>(std::move(request),
                                                                      Overloaded{onSubscribed, onError});
}

void LobbyWorkflow::StartObserveGame(OnObserved completion, int64_t gameId, bool observe) {
  if (!IsInLobby("StartObserveGame", 27)) return Complete(completion, async::WRONG_STATE, std::nullopt, nullptr);
  auto onObserved = [=](const async::GameObservedRequest& answer) {
    // The id is compared only when the status is OK. Another status is no error code: the
    // completion gets it as the status, with the code left none.
    QlorTester::Test(
        answer.status() != async::GameObservedRequest::OK || answer.game_id() == gameId, Severity::Error, kModuleName,
        [&] { return fmt::format("Observed game {} mismatch with request {}", answer.game_id(), gameId); }, 28);
    Complete(completion, std::nullopt, answer.status(), &answer.game_status());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), std::nullopt, nullptr); };
  // Starting and stopping are requests of different types with the same field and the same answer,
  // hence a generic lambda.
  auto ask = [&](auto request) {
    request.set_game_id(gameId);
    _serverConnection.Ask<async::GameObservedRequest>(std::move(request), Overloaded{onObserved, onError});
  };
  observe ? ask(async::StartObserveGameRequest()) : ask(async::StopObserveGameRequest());
}

// Goes through StartObserveGame with observe false, so the lobby test and the errors are the same.
// Only the status report is dropped.
void LobbyWorkflow::StopObserveGame(std::function<void(OptionalErrorCode, ObservedStatus)> completion, int64_t gameId) {
  auto passOn = [completion](OptionalErrorCode error, ObservedStatus status) { Complete(completion, error, status); };
  StartObserveGame([passOn](auto error, auto status, auto*) { passOn(error, status); }, gameId, false);
}

}  // namespace Tessivar
