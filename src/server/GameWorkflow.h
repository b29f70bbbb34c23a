#pragma once

#include <functional>
#include <map>
#include <vector>

#include "server/IOstrelayModule.h"

namespace Tessivar {

// Plays games that go on without their players: moves and what else happens to a game, in both directions. Players are
// told by their local ids, which count from 1 in each game.
class GameWorkflow : public Engine::Entity, public IOstrelayModule {
 public:
  using LocalIds = std::vector<int32_t>;
  using OptionalBytes = std::optional<std::string>;
  using OnDone = std::function<void(OptionalErrorCode)>;

  void Init(OstrelayManager& manager) override;

  // --- What happens to the user's games, while he is signed in. His own moves are heard of, too.
  Engine::Event<const async::GameCreatedRequest&> gameCreatedListener;
  Engine::Event<const async::ActionRequiredRequest&> actionRequiredListener;
  Engine::Event<const async::GameStateUpdatedRequest&> gameStateUpdatedListener;
  Engine::Event<const async::PlayerTimeoutRequest&> playerTimeoutListener;
  Engine::Event<const async::PlayerReplacedRequest&> playerReplacedListener;
  Engine::Event<const async::UserDataUpdateRequiredRequest&> userDataUpdateRequiredListener;
  Engine::Event<const async::GameUserDataUpdatedRequest&> gameUserDataUpdatedListener;
  Engine::Event<const async::ClientDataRequest&> clientDataListener;
  Engine::Event<const async::GameAbortedRequest&> gameAbortedListener;

  // --- What he does. Each is completed once, unless the link ends first; a completion may be none.
  struct Commit {
    int64_t gameId = 0;
    int32_t localPlayerId = 0;
    std::string nextState;
    LocalIds nextPlayerIds;
    OptionalBytes nextSummaryData;
    int32_t turnIndex = 0;
    bool nextSimultaneous = false;
    LocalIds simultaneousPlayers;
    bool broadcast = true;
  };
  // From any thread, like GameOver: they are sent in the order of the calls.
  void CommitAction(OnDone completion, Commit commit);

  using RankingUpdates = google::protobuf::RepeatedPtrField<com::velmarch::PlayerRankingUpdate>;
  using KarmaUpdates = google::protobuf::RepeatedPtrField<async::KarmaUpdate>;
  using OnGameOver = std::function<void(OptionalErrorCode, const RankingUpdates*, const KarmaUpdates*)>;
  void GameOver(OnGameOver completion, int64_t gameId, std::vector<com::velmarch::FinalScore> finalScore,
                std::vector<com::velmarch::PlayerAchievementUpdate> achievementsAwarded = {}, OptionalBytes data = {});

  void UpdateUserData(OnDone completion, int64_t gameId, const std::string& userData, int32_t localPlayerId,
                      bool expectMoreData, bool broadcast);
  void MulticastData(OnDone completion, int64_t gameId, const std::string& data, const LocalIds& recipientIds,
                     bool presentPlayersOnly, const async::NotificationData* notificationData = nullptr);
  void GameForfeit(std::function<void(OptionalErrorCode, std::optional<bool> isAborted)> completion, int64_t gameId);
  using Clocks = google::protobuf::RepeatedPtrField<async::StatusReport::PlayerClock>;
  void PlayerClocksStatus(std::function<void(OptionalErrorCode, const Clocks*)> completion, int64_t gameId);
  void GameOutcomeConfirmation(int64_t gameId, int32_t localPlayerId);
  void GameAbortedConfirmation(int64_t gameId, int32_t localPlayerId);

  // --- The game on the screen, and who of its players is there
  enum class Presence : int32_t { unknown, absent, present, inGame };
  using Presences = std::map<int32_t, Presence>;
  void SwitchToGame(int64_t gameId);
  void LeaveGame(int64_t gameId);
  Presence PlayerInGamePresence(int32_t playerId) const;
  Engine::Event<const Presences&> PresenceDidChange;  // with what was heard

 private:
  void Listen();
  template <class Message>
  void PassOn(Engine::Event<const Message&>& listener);
  bool IsAuthenticated(const char* what, int32_t code) const;
  void OnPresenceUpdate(const async::PlayerPresenceUpdateRequest& update);

  ServerConnection* _serverConnection = nullptr;
  AuthenticationWorkflow* _authenticationWorkflow = nullptr;
  Engine::Subscriptions _whileAuthenticated;
  Engine::Subscription _whileInGame;
  Presences _presences;
  std::optional<int64_t> _currentGameId;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::GameWorkflow::Presence> {
  using Presence = Tessivar::GameWorkflow::Presence;
  static constexpr std::pair<std::string_view, Presence> kNames[] = {{"unknown", Presence::unknown},
                                                                     {"absent", Presence::absent},
                                                                     {"present", Presence::present},
                                                                     {"inGame", Presence::inGame}};
};
