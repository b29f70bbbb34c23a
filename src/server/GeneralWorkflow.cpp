/*
 * Handles what concerns the user beyond a single game: friends and ignored players, who is online,
 * the server's statistics, invitations and reports on games. Requests with a completion check the
 * sign-in first and then Ask, and the completion gets either the answer or an error code. The
 * watched players are the keys of _presences; the end of a sign-in leaves them there, and Listen
 * asks for them again at the next one. From Init on, names and their accounts are also gathered
 * from messages that pass by, for AccountOf.
 */
#include "server/GeneralWorkflow.h"

#include "server/Answers.h"
#include "server/OstrelayManager.h"
#include "server/Overloaded.h"

namespace Tessivar {

using Severity = QlorTester::Severity;
using async::ErrorRequest;

namespace {

constexpr auto kModuleName = "GeneralWorkflow";

}  // namespace

void GeneralWorkflow::Init(OstrelayManager& manager) {
  _serverConnection = manager.ServerConnection();
  _authenticationWorkflow = manager.AuthenticationWorkflow();
  _authenticationWorkflow->Authenticated.Subscribe(this, &GeneralWorkflow::Listen);
  _authenticationWorkflow->DeAuthenticated.Subscribe(this, [this] { _whileAuthenticated.End(); });
  // Has to come after _serverConnection is set, which it uses. The manager must have its lobby
  // workflow by now, too.
  LearnNames(manager);
}

// These subscriptions aren't part of _whileAuthenticated, so the end of a sign-in doesn't end them
// and what was learnt stays.
void GeneralWorkflow::LearnNames(OstrelayManager& manager) {
  auto learn = [this](auto& players) {
    for (auto& player : players) {
      // A player without a name or with an id of 0 or less is left out, so that 0 stays free for
      // "not known" in AccountOf. When a name comes again, the latest id replaces the one before.
      if (player.w_w_w_id() > 0 && !player.name().empty()) _accounts[player.name()] = player.w_w_w_id();
    }
  };
  auto& connection = *_serverConnection;
  manager.LobbyWorkflow()->LobbyPlayersUpdated.Subscribe(this, learn);
  connection.Received<async::AsyncBuddyListContentRequest>().Subscribe(
      this, [learn](auto& answer) { learn(answer.buddies().player()); });
  connection.Received<async::AsyncIgnoreListContentRequest>().Subscribe(
      this, [learn](auto& answer) { learn(answer.ignores().player()); });
  connection.Received<async::GameCreatedRequest>().Subscribe(this,
                                                             [learn](auto& news) { learn(news.details().players()); });
  connection.Received<async::GameStatusReportRequest>().Subscribe(this, [learn](auto& answer) {
    // A status answer may hold several games, each with its own players.
    for (auto& report : answer.reports()) learn(report.players());
  });
}

// Gives 0 for a name that hasn't been heard yet. That can't be mistaken for an account, as learn
// stores only ids above 0.
int32_t GeneralWorkflow::AccountOf(std::string_view name) const {
  auto found = _accounts.find(name);
  return found == _accounts.end() ? 0 : found->second;
}

// Runs at a sign-in. What is subscribed here is ended by DeAuthenticated, so that the next sign-in
// doesn't add a second set of handlers.
void GeneralWorkflow::Listen() {
  _whileAuthenticated += _serverConnection->Received<async::AsyncBuddyPresencePartialUpdateRequest>().Subscribe(
      this, &GeneralWorkflow::OnPresenceUpdate);
  auto onStatistics = [this](const async::ServerStatisticsRequest& message) {
    // Stored before the event is raised, so a handler that reads the stored figures finds the new
    // ones.
    _latestServerStatistics = {message.hosted_games(), message.players(), message.connected_players()};
    ServerStatisticsDidChange(_latestServerStatistics);
  };
  _whileAuthenticated += _serverConnection->Received<async::ServerStatisticsRequest>().Subscribe(this, onStatistics);
  auto onAnswered = [this](const async::InvitationAnsweredRequest& message) {
    invitationAnsweredListener(message.game_id(), message.invitee(), message.accept());
  };
  _whileAuthenticated += _serverConnection->Received<async::InvitationAnsweredRequest>().Subscribe(this, onAnswered);
  // The wish to know who is online outlives the link: someone who subscribed before it was lost
  // need not do so again. This comes after the handler for presence updates is in place, so that
  // the answers find it.
  if (_subscribedToPresenceService) AskForPresences();
}

// The server may have forgotten who was watched over the last link.
void GeneralWorkflow::AskForPresences() {
  // The service is subscribed to first, then the watched ids follow in one request. With nobody
  // watched, no second request is sent.
  _serverConnection->Send(async::SubscribePresenceServiceRequest());
  async::RegisterPresenceRequest request;
  for (auto& [id, presence] : _presences) request.add_player_ids(id);
  if (request.player_ids_size() > 0) _serverConnection->Send(std::move(request));
}

// The code tells which method was called too early, such as 2 for AddBuddy and 7 for AddIgnore. A
// sign-in that is still under way doesn't count.
bool GeneralWorkflow::IsAuthenticated(const char* what, int32_t code) const {
  return QlorTester::Test(
      _authenticationWorkflow->State() == AuthenticationWorkflow::AuthenticationState::Authenticated, Severity::Error,
      kModuleName, [&] { return fmt::format("Trying to {} without being authenticated", what); }, code);
}

// --- Friends and ignored players

void GeneralWorkflow::GetBuddyList(OnPlayers completion, const std::vector<std::string>& webCardFilter) {
  if (!IsAuthenticated("GetBuddyList", 1)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::AsyncBuddyListRequest request;
  request.mutable_webcard_filter()->Add(webCardFilter.begin(), webCardFilter.end());
  auto onList = [=](const async::AsyncBuddyListContentRequest& answer) {
    auto& players = answer.buddies().player();
    // The completion gets a pointer to this local copy and has to copy what it keeps. A user
    // without friends gives an empty list, while null stands for an error.
    Players list(players.begin(), players.end());
    Complete(completion, std::nullopt, &list);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection->Ask<async::AsyncBuddyListContentRequest>(std::move(request), Overloaded{onList, onError});
}

// Goes the way of GetBuddyList, without a filter: the list holds only during the completion, and
// null means an error.
void GeneralWorkflow::GetIgnoreList(OnPlayers completion) {
  if (!IsAuthenticated("GetIgnoreList", 6)) return Complete(completion, async::WRONG_STATE, nullptr);
  auto onList = [=](const async::AsyncIgnoreListContentRequest& answer) {
    auto& players = answer.ignores().player();
    Players list(players.begin(), players.end());
    Complete(completion, std::nullopt, &list);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection->Ask<async::AsyncIgnoreListContentRequest>(async::AsyncIgnoreListRequest(),
                                                               Overloaded{onList, onError});
}

// The common end of the four changes to the lists below. The caller has tested the sign-in and
// filled the request; Answer is named by him, the other types follow from the arguments. idOf
// fetches the player's id from the answer, since the answers keep it in different fields.
template <class Answer, class Request, class IdOf>
void GeneralWorkflow::Change(OnDone completion, Request request, int32_t playerId, const char* what, int32_t code,
                             IdOf idOf) {
  auto onChanged = [=](const Answer& answer) {
    std::string format = std::string(what) + " {} mismatch with request {}";
    // A mismatch is reported with the caller's code and text, such as "Added buddy {} mismatch
    // with request {}", but the completion still gets no error code.
    Compare(kModuleName, idOf(answer), playerId, format, code);
    Complete(completion, std::nullopt);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code()); };
  _serverConnection->Ask<Answer>(std::move(request), Overloaded{onChanged, onError});
}

void GeneralWorkflow::AddBuddy(OnDone completion, int32_t playerId) {
  if (!IsAuthenticated("AddBuddy", 2)) return Complete(completion, async::WRONG_STATE);
  async::AsyncBuddyManagementRequest request;
  request.set_operation(async::AsyncBuddyManagementRequest::ADD);
  request.mutable_buddy()->set_player_id(playerId);
  // The answer to an addition gives the id as w_w_w_id, though the request sends it as player_id.
  Change<async::AsyncBuddyAddedRequest>(completion, std::move(request), playerId, "Added buddy", 3,
                                        [](auto& answer) { return answer.added_buddy().w_w_w_id(); });
}

void GeneralWorkflow::RemoveBuddy(OnDone completion, int32_t playerId) {
  if (!IsAuthenticated("RemoveBuddy", 4)) return Complete(completion, async::WRONG_STATE);
  async::AsyncBuddyManagementRequest request;
  request.set_operation(async::AsyncBuddyManagementRequest::REMOVE);
  request.mutable_buddy()->set_player_id(playerId);
  // The answer to a removal gives the id as player_id, unlike that to an addition, so the two
  // can't share one idOf.
  Change<async::AsyncBuddyRemovedRequest>(completion, std::move(request), playerId, "Removed buddy", 5,
                                          [](auto& answer) { return answer.removed_buddy().player_id(); });
}

// Sends the change to the ignored players alone; the friends aren't looked at or changed here.
void GeneralWorkflow::AddIgnore(OnDone completion, int32_t playerId) {
  if (!IsAuthenticated("AddIgnore", 7)) return Complete(completion, async::WRONG_STATE);
  async::AsyncIgnoreManagementRequest request;
  request.set_operation(async::AsyncIgnoreManagementRequest::ADD);
  request.mutable_ignore()->set_player_id(playerId);
  Change<async::AsyncIgnoreAddedRequest>(completion, std::move(request), playerId, "Added ignore", 8,
                                         [](auto& answer) { return answer.added_ignore().w_w_w_id(); });
}

void GeneralWorkflow::RemoveIgnore(OnDone completion, int32_t playerId) {
  if (!IsAuthenticated("RemoveIgnore", 9)) return Complete(completion, async::WRONG_STATE);
  async::AsyncIgnoreManagementRequest request;
  request.set_operation(async::AsyncIgnoreManagementRequest::REMOVE);
  request.mutable_ignore()->set_player_id(playerId);
  // As with friends, the id is read from player_id after a removal.
  Change<async::AsyncIgnoreRemovedRequest>(completion, std::move(request), playerId, "Removed ignore", 10,
                                           [](auto& answer) { return answer.removed_ignore().player_id(); });
}

// --- Who is online

GeneralWorkflow::Presence GeneralWorkflow::PlayerPresence(int32_t playerId) const {
  // Asking without the service is reported as an error. A player who isn't watched gives unknown
  // without a report, just like one who is watched but hasn't been heard of.
  if (!QlorTester::Test(_subscribedToPresenceService, Severity::Error, kModuleName,
                        "Presence is available after having called SubscribePresenceService", 15)) {
    return Presence::unknown;
  }
  auto found = _presences.find(playerId);
  return found == _presences.end() ? Presence::unknown : found->second;
}

void GeneralWorkflow::RegisterPresence(const PlayerIds& playerIds) {
  if (!IsAuthenticated("RegisterPresence", 16)) return;
  async::RegisterPresenceRequest request;
  for (int32_t id : playerIds) {
    // emplace leaves an id that is already there alone, so its presence stays and it isn't asked
    // for again. With 4 and 7 watched, a call with 7, 9, 9 sends 9 once. Ids may be registered
    // before the service is subscribed to; AskForPresences then sends them again with the others.
    if (_presences.emplace(id, Presence::unknown).second) request.add_player_ids(id);
  }
  if (request.player_ids_size() > 0) _serverConnection->Send(std::move(request));
}

void GeneralWorkflow::UnregisterPresence(const PlayerIds& playerIds) {
  if (!IsAuthenticated("UnregisterPresence", 17)) return;
  async::UnregisterPresenceRequest request;
  for (int32_t id : playerIds) {
    // erase gives 0 for an id that wasn't watched, so with 4 and 7 watched, a call with 7 and 9
    // sends only 7.
    if (_presences.erase(id)) request.add_player_ids(id);
  }
  if (request.player_ids_size() > 0) _serverConnection->Send(std::move(request));
}

void GeneralWorkflow::SubscribePresenceService() {
  if (!IsAuthenticated("SubscribePresenceService", 18)) return;
  // A second call is warned about but carried out: the requests go out again and the presences
  // start from unknown.
  QlorTester::Test(!_subscribedToPresenceService, Severity::Warning, kModuleName,
                   "Trying to SubscribePresenceService twice", 19);
  AskForPresences();
  // Set before the presences are reset, because that raises PresenceDidChange, and a handler that
  // calls PlayerPresence would otherwise fail its test.
  _subscribedToPresenceService = true;
  ForgetPresences();
  ForgetPresences();  // subscribers are told twice
}

void GeneralWorkflow::UnsubscribePresenceService() {
  if (!IsAuthenticated("UnsubscribePresenceService", 20)) return;
  QlorTester::Test(_subscribedToPresenceService, Severity::Warning, kModuleName,
                   "Trying to UnsubscribePresenceService without being subscribed", 21);
  // Sent even when the test above failed, as its result isn't used.
  _serverConnection->Send(async::UnsubscribePresenceServiceRequest());
  ForgetPresenceService();
}

void GeneralWorkflow::ForgetPresenceService() {
  // Comes while the service still counts as subscribed, so that handlers can call PlayerPresence
  // and get unknown without an error. Nothing is sent from here.
  ForgetPresences();
  _subscribedToPresenceService = false;
}

void GeneralWorkflow::ForgetPresences() {
  // With nobody watched there is nothing to tell, so no event is raised.
  if (_presences.empty()) return;
  // The ids stay, only their states go. That is how AskForPresences can ask for the same players
  // at the next subscription.
  for (auto& [id, presence] : _presences) presence = Presence::unknown;
  RaisePresenceDidChange(Presences(_presences));  // a copy: handlers may register others
}

void GeneralWorkflow::OnPresenceUpdate(const async::AsyncBuddyPresencePartialUpdateRequest& update) {
  // Holds just what this update says, while _presences keeps the whole picture.
  Presences changes;
  // An id that wasn't registered gets its place in _presences here, too, and is then asked for
  // with the others after the next sign-in.
  for (int32_t id : update.present()) _presences[id] = changes[id] = Presence::present;
  // Absent comes last and wins: an id in both lists ends as Absent in both maps.
  for (int32_t id : update.absent()) _presences[id] = changes[id] = Presence::absent;
  RaisePresenceDidChange(changes);
}

void GeneralWorkflow::RaisePresenceDidChange(const Presences& changes) {
  QlorLogger::Debug(kModuleName, [&] {
    std::string text = "PresenceDidChange ";
    // The log lists all players in _presences and marks those of this change: with 4 and 7 watched
    // and a change for 7, only the line of 7 ends in "(updated)".
    for (auto& [id, presence] : _presences) {
      text += fmt::format("\n{} -> {}{}", id, Engine::NameOf(presence), changes.contains(id) ? " (updated)" : "");
    }
    return text;
  });
  PresenceDidChange(changes);
}

// There is no completion: the figures arrive through onStatistics in Listen, which raises
// ServerStatisticsDidChange.
void GeneralWorkflow::AskServerStatistics(bool subscribe) {
  if (!IsAuthenticated("AskServerStatistics", 14)) return;
  async::AskServerStatisticsRequest request;
  request.set_subscribe(subscribe);
  _serverConnection->Send(std::move(request));
}

// --- Invitations, and how games stand

void GeneralWorkflow::EngageGameWithFriends(OnGame completion, const async::GameConfiguration& gameConfiguration,
                                            const PlayerIds& friends, const OptionalBytes& userData,
                                            const OptionalBytes& initialState,
                                            const OptionalBytes& initialStateSummary) {
  if (!IsAuthenticated("EngageGameWithFriends", 22)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::EngageGameWithFriendsRequest request;
  request.mutable_friends()->Add(friends.begin(), friends.end());
  *request.mutable_configuration() = gameConfiguration;
  // The three optional parts are set only when given, so that a part left out isn't sent as an
  // empty one.
  if (userData) request.set_user_data(*userData);
  if (initialState) request.set_initial_state(*initialState);
  if (initialStateSummary) request.set_initial_summary_data(*initialStateSummary);
  auto onCreated = [=](const async::GameCreatedRequest& answer) {
    // The details lie inside the answer; the pointer holds only during the completion.
    Complete(completion, std::nullopt, &answer.details());
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection->Ask<async::GameCreatedRequest>(std::move(request), Overloaded{onCreated, onError});
}

void GeneralWorkflow::AnswerInvitation(OnDone completion, int64_t gameId, bool accept, const OptionalBytes& userData) {
  if (!IsAuthenticated("AnswerInvitation", 23)) return Complete(completion, async::WRONG_STATE);
  async::AnswerInvitationRequest request;
  request.set_game_id(gameId);
  request.set_accept(accept);
  if (userData) request.set_user_data(*userData);
  // Listen hears the same type of message and raises invitationAnsweredListener for it. The game
  // and the choice are compared with the request, but a mismatch is only reported and the
  // completion gets no error code.
  auto onAnswered = [=](const async::InvitationAnsweredRequest& answer) {
    Compare(kModuleName, answer.game_id(), gameId, "Answered invitation game {} mismatch with requested game {})", 24);
    Compare(kModuleName, answer.accept(), accept, "Answered invitation \"{}\" mismatch with request \"{}\")", 25);
    Complete(completion, std::nullopt);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code()); };
  _serverConnection->Ask<async::InvitationAnsweredRequest>(std::move(request), Overloaded{onAnswered, onError});
}

void GeneralWorkflow::GetGameInformation(OnReport completion, int64_t gameId, bool summaryDataOnly) {
  if (!IsAuthenticated("GetGameInformation", 11)) return Complete(completion, async::WRONG_STATE, nullptr);
  async::WhatsNewPussycatRequest request;
  request.set_game_id(gameId);
  request.set_summary_data_only(summaryDataOnly);
  auto onReport = [=](const async::GameStatusReportRequest& answer) {
    // The size is tested first, so reports(0) isn't read from an empty answer. Two reports fail as
    // well, even if the first is of the right game.
    bool isThatGame = answer.reports_size() == 1 && answer.reports(0).game_id() == gameId;
    // Here, unlike in the other answers, the test decides: a report of another game would mislead
    // the caller, so he gets WRONG_STATE and null instead.
    if (QlorTester::Test(
            isThatGame, Severity::Error, kModuleName,
            [&] { return fmt::format("Game information mismatch with request \"{}\")", gameId); }, 12)) {
      // Leads into the answer, so the completion has to copy what it keeps.
      Complete(completion, std::nullopt, &answer.reports(0));
    } else {
      Complete(completion, async::WRONG_STATE, nullptr);
    }
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection->Ask<async::GameStatusReportRequest>(std::move(request), Overloaded{onReport, onError});
}

void GeneralWorkflow::GetCurrentGamesInformation(OnReports completion, bool summaryDataOnly) {
  if (!IsAuthenticated("GetCurrentGamesInformation", 13)) return Complete(completion, async::WRONG_STATE, nullptr);
  // The same request as in GetGameInformation, but with no game id set, which makes it ask for all
  // current games.
  async::WhatsNewPussycatRequest request;
  request.set_summary_data_only(summaryDataOnly);
  auto onReports = [=](const async::GameStatusReportRequest& answer) {
    // A local copy that lasts for the completion. Having no games gives an empty list, not null.
    Reports reports(answer.reports().begin(), answer.reports().end());
    Complete(completion, std::nullopt, &reports);
  };
  auto onError = [=](const ErrorRequest& error) { Complete(completion, error.code(), nullptr); };
  _serverConnection->Ask<async::GameStatusReportRequest>(std::move(request), Overloaded{onReports, onError});
}

}  // namespace Tessivar
