/*
 * Plays the game server for clients in the same program. One thread runs an asio context and owns
 * the whole state: packets come in through Take, which signs a link in or has Answer hand the
 * request to the lobby, the games, the chat or the people. Refusals are thrown on the way and sent
 * back as errors. After a request, a sign-in or a lost link, TellChanges informs the others. The
 * public methods get at the state through Do, which puts their work on the thread, so no locks are
 * needed.
 */
#include "tests/support/GameServer.h"

#include <thread>

#include "server/OstrelayHelper.h"
#include "tests/support/gameserver/Chat.h"
#include "tests/support/gameserver/Lobby.h"

using namespace Tessivar;
using std::chrono::milliseconds;

namespace {

constexpr auto kGameType = "QJ";
constexpr milliseconds kTick{10}, kTimeForGoodbye{1000};

int64_t UnixMilliseconds() {
  return std::chrono::duration_cast<milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace

// All of it belongs to the thread.
struct GameServer::State {
  AccountOf accountOf;
  asio::io_context context;
  Links links;
  // Games is built with people, and the lobby and the chat with both, so the order of these
  // members has to stay.
  People people;
  Games games{people, UnixMilliseconds()};
  Lobby lobby{people, games};
  Chat chat{people, games};
  std::vector<std::string> received;
  asio::steady_timer tick{context};
  std::thread thread;

  State(AccountOf accounts, const SelfSigned* identity)
      : accountOf(std::move(accounts)),
        links(
            context, identity, [this](Link& link, const mm::Packet& packet) { Take(link, packet); },
            [this](Link& link) { OnLinkEnded(link); }) {
    // The timer gives the context work before the thread starts; run would return at once if there
    // were none. Each Tick sets it anew and so keeps the thread going.
    Tick();
    thread = std::thread([this] { context.run(); });
  }
  ~State() {
    // Handlers that are still queued are dropped. The thread has to be joined before the members
    // it uses are destroyed.
    context.stop();
    thread.join();
  }

  // Runs on the thread and waits for it.
  template <class F>
  auto Do(F work) {
    // The result of the work, or its exception, comes back through the future. Called on the
    // thread itself this would wait for itself for ever, so accountOf, which SignIn calls there,
    // must not use a method that goes through Do.
    return asio::post(context, asio::use_future(std::move(work))).get();
  }

  void Take(Link& link, const mm::Packet& packet);
  void SignIn(Link& link, const async::AsyncAuthRequest& request, int64_t id);
  void Answer(Person& person, const mm::Message& message, int64_t id);
  void Commit(Person& person, const async::CommitActionRequest& request, int64_t id);
  void SendStatistics(Person& person, int64_t id);
  void Leave(Person& person);
  void OnLinkEnded(Link& link);
  void TellChanges();
  void Tick();
};

void GameServer::State::Take(Link& link, const mm::Packet& packet) {
  auto& message = packet.payload();
  auto* request = OstrelayHelper::GetRequestByMessage(message);
  // Noted before anything is decided, so refused and unanswered requests are listed too.
  received.push_back(request ? request->GetDescriptor()->name() : "nothing");
  if (message.has_async_auth_request()) return SignIn(link, message.async_auth_request(), packet.id());
  if (message.has_async_disconnect_request()) return link.End();
  try {
    // Signing in and disconnecting, handled above, are the requests that need no person. Thrown
    // inside the try, so that it is answered like any other refusal.
    if (!link.person) throw Refusal{async::UNKNOWN_PLAYER};
    Answer(*link.person, message, packet.id());
  } catch (const Refusal& refusal) {
    async::ErrorRequest error;
    error.set_code(refusal.code);
    error.set_game_id(refusal.gameId);
    link.Send(error, packet.id());
  }
  TellChanges();
}

void GameServer::State::Answer(Person& person, const mm::Message& message, int64_t id) {
  using Kind = mm::Message;
  switch (message.request_case()) {
    case Kind::kPingRequest:
      // The request itself is sent back as the answer; a swallowed ping gets none.
      return links.faults.swallowsPings ? void() : person.Send(message.ping_request(), id);
    case Kind::kAskServerStatisticsRequest:
      return SendStatistics(person, id);
    case Kind::kAsyncUnlinkDeviceRequest: {
      async::AsyncDeviceUnlinkedRequest answer;
      *answer.mutable_device() = message.async_unlink_device_request().device();
      return person.Send(answer, id);
    }

    case Kind::kEnterLobbyRequest:
      if (links.faults.isLobbyClosed) throw Refusal{async::MAINTENANCE_MODE};
      return lobby.Enter(person, id);
    case Kind::kExitLobbyRequest:
      return lobby.Exit(person, id);
    case Kind::kAskPlayerInfoRequest:
      return lobby.SendPlayer(person, message.ask_player_info_request(), id);
    case Kind::kLobbyCreateGameRequest:
      return lobby.Create(person, message.lobby_create_game_request(), id);
    case Kind::kLobbyJoinGameRequest:
      return lobby.Join(person, message.lobby_join_game_request(), id);
    case Kind::kLobbyLeaveGameRequest:
      return lobby.Leave(person, message.lobby_leave_game_request(), id);
    case Kind::kLobbyStartGameRequest:
      return lobby.Start(person, message.lobby_start_game_request(), id);
    case Kind::kSubscribeToObservableGameListRequest:
      return lobby.SubscribeToObservableGames(person, message.subscribe_to_observable_game_list_request().subscribe(),
                                              id);
    case Kind::kStartObserveGameRequest:
      return games.Observe(person, message.start_observe_game_request().game_id(), id);
    case Kind::kStopObserveGameRequest:
      return games.Observe(person, message.stop_observe_game_request().game_id(), id);

    case Kind::kEngageGameWithFriendsRequest:
      return games.Invite(person, message.engage_game_with_friends_request(), id);
    case Kind::kAnswerInvitationRequest:
      return games.AnswerInvitation(person, message.answer_invitation_request(), id);
    case Kind::kCommitActionRequest:
      return Commit(person, message.commit_action_request(), id);
    case Kind::kGameForfeitRequest:
      return games.Forfeit(person, message.game_forfeit_request().game_id(), id);
    case Kind::kGameOverRequest:
      return games.SendOutcome(person, message.game_over_request(), id);
    case Kind::kGameOutcomeConfirmationRequest:
      return games.ConfirmOutcome(person, message.game_outcome_confirmation_request().game_id());
    case Kind::kWhatsNewPussycatRequest:
      return games.SendReports(person, message.whats_new_pussycat_request(), id);
    case Kind::kGetClocksRequest:
      return games.SendClocks(person, message.get_clocks_request().game_id(), id);
    case Kind::kMulticastDataRequest:
      return games.PassOnData(person, message.multicast_data_request(), id);
    case Kind::kUpdateUserDataRequest:
      return games.UpdateUserData(person, message.update_user_data_request(), id);
    case Kind::kSwitchedToGameRequest:
      return games.SwitchTo(person, message.switched_to_game_request().game_id());

    case Kind::kMulticastChatRequest:
      return chat.Say(person, message.multicast_chat_request(), id);
    case Kind::kGetChatHistoryRequest:
      return chat.SendHistory(person, message.get_chat_history_request().game_id(), id);

    case Kind::kAsyncBuddyListRequest:
      return people.SendBuddies(person, message.async_buddy_list_request(), id);
    case Kind::kAsyncBuddyManagementRequest:
      return people.ChangeBuddy(person, message.async_buddy_management_request(), id);
    case Kind::kAsyncIgnoreListRequest:
      return people.SendIgnored(person, id);
    case Kind::kAsyncIgnoreManagementRequest:
      return people.ChangeIgnored(person, message.async_ignore_management_request(), id);
    case Kind::kSubscribePresenceRequest:
      return people.WatchPresence(person, true);
    case Kind::kUnsubscribePresenceRequest:
      return people.WatchPresence(person, false);
    case Kind::kRegisterPresenceRequest:
      return people.Register(person, message.register_presence_request());
    case Kind::kUnregisterPresenceRequest:
      return people.Unregister(person, message.unregister_presence_request());

    case Kind::kGameAbortedConfirmationRequest:
    case Kind::kLeaveSyncGameRequest:
    case Kind::kResumeSyncGameRequest:
      return;  // nobody waits for anything
    default:
      throw Refusal{async::BAD_REQUEST};
  }
}

// An account is on one device: the last one that signed in.
void GameServer::State::SignIn(Link& link, const async::AsyncAuthRequest& request, int64_t id) {
  using Failed = async::AsyncConnectionErrorRequest;
  auto refuse = [&](Failed::ConnectionError code) {
    Failed refusal;
    refusal.set_code(code);
    link.Send(refusal, id);
  };
  if (request.game_type() != kGameType) return refuse(Failed::UNKNOWN_GAME_TYPE);
  // Counts down: with 2, the next two sign-ins are refused and the third goes on. The first test
  // keeps the number from falling below zero.
  if (links.faults.signInsToRefuse > 0 && links.faults.signInsToRefuse--) return refuse(Failed::SERVERFULL_ERROR);
  auto account = accountOf(request.partner_token().sessiontoken());
  if (!account) return refuse(Failed::ACCESS_DENIED);
  Person& person = people.Register(*account);
  int64_t session = people.TakeSession(person, links.faults.forgetsSessions ? 0 : request.session().id());
  // This copy keeps the old link alive, since Leave resets person.link.
  auto old = person.link;
  // Separates the two before the old link is ended. OnLinkEnded then finds no person on it and
  // can't sign out the one who has just come back.
  if (old) Leave(person);
  // The same session on another link is the same client returning, so the old link just ends. With
  // a different session the old client is told that it was replaced; then the link ends as soon as
  // that is sent, or after a second, which leaves the client time to close it first.
  if (old && old.get() != &link && person.session == session) {
    old->End();
  } else if (old && old.get() != &link) {
    async::ErrorRequest error;
    error.set_code(async::DUPLICATE_SESSION);
    old->Send(error);
    links.faults.closesFirst ? old->EndWhenSent() : old->EndAfter(kTimeForGoodbye);
  }
  person.session = session;
  person.link = link.shared_from_this();
  link.person = &person;
  async::AsyncConnectedRequest answer;
  answer.mutable_session()->set_id(session);
  *answer.mutable_player() = person.player;
  // Sent before the games hear of the person, so that the client learns of its sign-in before
  // anything they may send.
  person.Send(answer, id);
  games.OnPersonCame(person);
  TellChanges();
}

void GameServer::State::Commit(Person& person, const async::CommitActionRequest& request, int64_t id) {
  // Both faults look alike to the client, a link that breaks without an answer, but here the
  // commit is never applied, while below it is applied and only its answer is held back. Taking
  // the flag with exchange makes each strike once.
  if (std::exchange(links.faults.losesCommit, false)) return person.link->End();
  bool losesAnswer = std::exchange(links.faults.losesCommitAnswer, false);
  games.Commit(person, request, id, !losesAnswer);
  if (losesAnswer && person.link) person.link->End();
}

void GameServer::State::SendStatistics(Person& person, int64_t id) {
  async::ServerStatisticsRequest answer;
  answer.set_hosted_games(games.Count());
  answer.set_players(static_cast<int32_t>(people.All().size()));
  for (auto& [personId, other] : people.All()) {
    // The bool adds 1 for a person who is there: of three accounts with two there, players is 3
    // and connected_players is 2.
    answer.set_connected_players(answer.connected_players() + other.IsThere());
  }
  person.Send(answer, id);
}

void GameServer::State::Leave(Person& person) {
  // Needs a link, so callers check first. Its pointer back is cleared before person.link, which
  // may be the last owner of the link.
  person.link->person = nullptr;
  person.link = nullptr;
  person.place = {};
  games.OnPersonLeft(person);
}

void GameServer::State::OnLinkEnded(Link& link) {
  // Nobody had signed in on it, or SignIn has already moved the person to another link.
  if (!link.person) return;
  Leave(*link.person);
  TellChanges();
}

// Whatever happened: lists and presences go to those who see them, when they aren't what they were.
void GameServer::State::TellChanges() {
  lobby.TellLists();
  games.TellPresences();
  people.TellPresences();
}

void GameServer::State::Tick() {
  tick.expires_after(kTick);
  tick.async_wait([this](asio::error_code error) {
    if (error) return;
    // Time is counted in ticks, not measured: each adds 10 milliseconds times the speed, cut to a
    // whole number, so 2.5 gives 25 and 0.25 gives 2.
    if (games.PassTime(static_cast<int64_t>(static_cast<double>(kTick.count()) * links.faults.clockSpeed))) {
      TellChanges();
    }
    Tick();
  });
}

GameServer::GameServer(AccountOf accountOf, const SelfSigned* identity)
    : _state(std::make_unique<State>(std::move(accountOf), identity)) {}

// Defined here because State is complete only in this file, and the unique_ptr needs that to
// delete it.
GameServer::~GameServer() = default;

// Read on the caller's thread, without Do, so the port must stay the same once the server has been
// constructed.
int GameServer::Port() const { return _state->links.Port(); }

void GameServer::SetFaults(const Faults& faults) {
  _state->Do([&] { _state->links.faults = faults; });
}

void GameServer::CutLinks(int32_t accountId) {
  _state->Do([&] {
    if (accountId == 0) return _state->links.EndAll();
    // The local copy keeps the link alive while it ends, as Leave resets the person's own pointer.
    // An account without a link is passed over.
    if (auto link = _state->people.Get(accountId).link) link->End();
  });
}

size_t GameServer::LinkCount() const {
  return _state->Do([this] { return _state->links.All().size(); });
}

void GameServer::SetBeginning(std::function<std::string(async::GameDetails& game)> stateOf) {
  _state->Do([&] { _state->lobby.stateOf = std::move(stateOf); });
}

void GameServer::Sleep(double seconds) {
  _state->Do([&] {
    // Nothing really sleeps: the games' time jumps, by 1500 milliseconds for 1.5 seconds, whatever
    // clockSpeed says. The changes have been told when the call returns.
    if (_state->games.PassTime(static_cast<int64_t>(seconds * 1000))) _state->TellChanges();
  });
}

void GameServer::ForgetGames() {
  _state->Do([this] { _state->games.Forget(); });
}

std::vector<async::StatusReport> GameServer::Reports() const {
  return _state->Do([this] { return _state->games.Reports(); });
}

std::vector<std::string> GameServer::Received() const {
  // A copy made on the thread, which the caller can read while further requests come in.
  return _state->Do([this] { return _state->received; });
}

void GameServer::Send(const std::string& bytes) {
  _state->Do([&] {
    for (auto& link : _state->links.All()) link->SendBytes(bytes);
  });
}
