#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "server/IOstrelayModule.h"

namespace Tessivar {

// What the game server does for an account, in and out of the lobby: friends, ignored players, who is online,
// invitations, and how his games stand. All of it is for signed-in users.
class GeneralWorkflow : public Engine::Entity, public IOstrelayModule {
 public:
  using Player = com::velmarch::Player;
  using Players = std::vector<Player>;
  using PlayerIds = std::vector<int32_t>;  // of web accounts
  using OptionalBytes = std::optional<std::string>;
  using OnDone = std::function<void(OptionalErrorCode)>;
  using OnPlayers = std::function<void(OptionalErrorCode, const Players*)>;

  void Init(OstrelayManager& manager) override;

  // --- Friends and ignored players; each call brings the whole list
  void GetBuddyList(OnPlayers completion, const std::vector<std::string>& webCardFilter = {});
  void AddBuddy(OnDone completion, int32_t playerId);
  void RemoveBuddy(OnDone completion, int32_t playerId);
  void GetIgnoreList(OnPlayers completion);
  void AddIgnore(OnDone completion, int32_t playerId);
  void RemoveIgnore(OnDone completion, int32_t playerId);

  // The web account of the player whom the server has told of by this name, as a friend, in the lobby or at a table. He
  // keeps it when he has left. 0 for nobody.
  int32_t AccountOf(std::string_view name) const;

  // --- Who is online
  enum class Presence : int32_t { unknown, absent, present };
  using Presences = std::map<int32_t, Presence>;
  // The service has to be subscribed to first.
  bool SubscribedToPresenceService() const { return _subscribedToPresenceService; }
  void SubscribePresenceService();
  void UnsubscribePresenceService();
  void ForgetPresenceService();  // for who has no link to unsubscribe on: the next one begins without it
  void RegisterPresence(const PlayerIds& playerIds);
  void UnregisterPresence(const PlayerIds& playerIds);
  Presence PlayerPresence(int32_t playerId) const;
  Engine::Event<const Presences&> PresenceDidChange;  // with what changed

  // --- The server itself
  struct ServerStatistics {
    int32_t hostedGames = 0, players = 0, connectedPlayers = 0;
  };
  // Each answer comes as a change.
  void AskServerStatistics(bool subscribe);
  const std::optional<ServerStatistics>& LatestServerStatistics() const { return _latestServerStatistics; }
  Engine::Event<const std::optional<ServerStatistics>&> ServerStatisticsDidChange;

  // --- Invitations, and how games stand
  using OnGame = std::function<void(OptionalErrorCode, const async::GameDetails*)>;
  using OnReport = std::function<void(OptionalErrorCode, const async::StatusReport*)>;
  using Reports = std::vector<async::StatusReport>;
  using OnReports = std::function<void(OptionalErrorCode, const Reports*)>;
  void EngageGameWithFriends(OnGame completion, const async::GameConfiguration& gameConfiguration,
                             const PlayerIds& friends, const OptionalBytes& userData = {},
                             const OptionalBytes& initialState = {}, const OptionalBytes& initialStateSummary = {});
  void AnswerInvitation(OnDone completion, int64_t gameId, bool accept, const OptionalBytes& userData = {});
  Engine::Event<int64_t, const Player&, bool>
      invitationAnsweredListener;  // the game, who answered, and whether he comes
  void GetGameInformation(OnReport completion, int64_t gameId, bool summaryDataOnly = false);
  void GetCurrentGamesInformation(OnReports completion, bool summaryDataOnly = false);

 private:
  void Listen();
  void LearnNames(OstrelayManager& manager);
  void AskForPresences();
  bool IsAuthenticated(const char* what, int32_t code) const;
  // Adds or removes one account, and checks that the answer is about it.
  template <class Answer, class Request, class IdOf>
  void Change(OnDone completion, Request request, int32_t playerId, const char* what, int32_t code, IdOf idOf);
  void OnPresenceUpdate(const async::AsyncBuddyPresencePartialUpdateRequest& update);
  void ForgetPresences();
  void RaisePresenceDidChange(const Presences& changes);

  ServerConnection* _serverConnection = nullptr;
  AuthenticationWorkflow* _authenticationWorkflow = nullptr;
  Engine::Subscriptions _whileAuthenticated;
  std::optional<ServerStatistics> _latestServerStatistics;
  bool _subscribedToPresenceService = false;
  Presences _presences;
  std::map<std::string, int32_t, std::less<>> _accounts;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::GeneralWorkflow::Presence> {
  using Presence = Tessivar::GeneralWorkflow::Presence;
  static constexpr std::pair<std::string_view, Presence> kNames[] = {
      {"unknown", Presence::unknown}, {"absent", Presence::absent}, {"present", Presence::present}};
};
