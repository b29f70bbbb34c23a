#pragma once

#include <array>
#include <atomic>
#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "controller/IOnlineGames.h"
#include "online/BridgedTable.h"
#include "online/OnlineGameRecord.h"
#include "online/TemporaryMessages.h"
#include "screens/application/ScreenServices.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

// Joins the games of the game server to the table. The server keeps a record of each game and sends it after every
// move; each record becomes a GameController that has repeated the whole game, and the table shows one after the other.
// The other way round, the server is told of every move that is made here.
//
// The main thread decides; games are rebuilt on the pool.
class OnlineGameBridge : public Engine::Entity,
                         public IOnlineGameBridge,
                         public IOnlineTable,
                         public RulesEngine::IOnlineGames {
 public:
  // One state of a game, on its way to the table.
  struct GameContext;
  using GameDetails = async::GameDetails;
  using StatusReport = async::StatusReport;
  using OnlinePlayers = google::protobuf::RepeatedPtrField<com::velmarch::Player>;
  using PlayerClocks = google::protobuf::RepeatedPtrField<StatusReport::PlayerClock>;
  using PlayerDescriptors = std::vector<std::shared_ptr<RulesEngine::PlayerDescriptor>>;

  explicit OnlineGameBridge(std::unique_ptr<BridgedTable> table = std::make_unique<BridgedTable>());
  ~OnlineGameBridge() override;
  // The one of the application.
  static OnlineGameBridge& Current();

  void StartListeningToOstrelay() override;
  void StopListeningToOstrelay() override;
  void ListenTo(OstrelayManager& manager);

  // --- The game of the table. A game that begins has no report yet.
  void SwitchToGame(const GameDetails& details);
  void SwitchToGame(const StatusReport& report);
  // Brings the same game as the server knows it now, unless the table has another one when the answer comes.
  void ReloadCurrentGame();
  // Hands over what is ready; to be called when the table has been loaded.
  void PushNextGameContextOnScreen();
  void LeaveGame(int64_t gameId) override;
  void LeaveTable() override;
  int64_t CurrentGameId() const { return _currentGameId; }                                              // 0 for none
  const std::array<int32_t, 4>& LastConsistentPlayerClocksRemainingSeconds() const { return _clocks; }  // by seat
  Engine::Event<const GameContext&> OnSwitchToGame;
  Engine::Event<> OnSwitchToLobby;

  // --- For the seats and the podium
  Presence PlayerInGamePresence(int32_t localPlayerId) override;
  void GameOutcomeConfirmation(int64_t gameId, int32_t localPlayerId) override;

  // The web account that is, or was last, signed in on the game server.
  std::optional<int32_t> AuthenticatedPlayerGlobalId() const override;

  // --- Who plays. All settings must be usable: see OnlineGameSettings.
  // With those who came in their places. None, after reporting it, when there are more or fewer than places.
  static std::optional<TessivarProto::Settings> FinalizeSettings(const TessivarProto::Settings& initial,
                                                                 const OnlinePlayers& players);
  // By seat, also for a table that isn't full yet: places that nobody took are of an unknown type.
  static PlayerDescriptors GeneratePlayerDescriptors(const TessivarProto::Settings& settings,
                                                     const OnlinePlayers& players);

  // For developers: also shows what happens as alerts.
  bool isPromptingTemporaryMessage = false;

 private:
  static constexpr auto kModuleName = "OnlineGameBridge";
  using SharedContext = std::shared_ptr<GameContext>;
  using GameController = RulesEngine::GameController;
  using Player = RulesEngine::Player;
  using Severity = QlorTester::Severity;

  // --- The link
  bool IsAuthenticated() const;
  void AuthenticationWorkflowDidAuthenticate();
  void AuthenticationWorkflowDidDeAuthenticate();  // and when there is no hope left
  void HeartbeatStateDidChange(HeartbeatState state);
  void OnPresences(const GameWorkflow::Presences& changes);
  void ConfirmOutcome(int64_t gameId);
  bool IsEndShown() const;
  using OnReport = std::function<void(const StatusReport&)>;
  void AskForGame(int64_t gameId, OnReport onReport, std::function<void()> onError = {});

  // --- What covers the table; whatever changes a reason for it calls UpdateNotice
  void UpdateNotice();
  BridgedTable::Notice DueNotice() const;
  void OnServerSpoke();

  // --- Contexts
  void Clear();
  void Bind(int64_t gameId, const async::GameConfiguration& configuration);
  void CachePreferedPlayerColor();
  enum class Purpose { Table, AheadOfTable, ForOthers };
  SharedContext MakeContext(int64_t gameId, bool currentPlayerMustPlay, bool replayLastAction,
                            Purpose purpose = Purpose::Table);
  void RegisterOnScreenGameContext(const SharedContext& context);
  void Push(const SharedContext& context);
  void UpdatePlayerClocks(const GameContext& context);

  // --- States
  OnlineGameRecord RecordOf(const StatusReport& report) const;
  bool HasLostMove(const StatusReport& report) const;
  // On the pool. A context that can't be shown lets those behind it pass.
  static bool Rebuild(const GameContext& context, const OnlineGameRecord& record);
  void Reload(const SharedContext& context, OnlineGameRecord record);
  // False when the table has another game now.
  bool OnReloaded(const SharedContext& context, bool isPlayable);
  bool IsKnownAsUnplayable(const OnlineGameRecord& record) const;
  void ReloadOnScreenGameContextFromState(const SharedContext& context, const std::string& state);
  // What the user has just played, or must give without being asked, doesn't wait until his table has shown it.
  void SendAhead(const SharedContext& context, OnlineGameRecord record, bool isMoveInRecord);
  void OnMoveSubmitted(const SharedContext& context);
  // Makes the move of a player who can't, and tells nobody but the server.
  void ReloadStateInBackgroundAndPlay(OnlineGameRecord record);
  void PlayForAnotherPlayerInBackground(OnlineGameRecord record);
  void PlayInBackground(const SharedContext& context, OnlineGameRecord record);
  void ActionRequired(const async::ActionRequiredRequest& request);
  void GameStateUpdated(const async::GameStateUpdatedRequest& request);
  void PlayerTimeout(const async::PlayerTimeoutRequest& request);
  void PlayerReplaced(const async::PlayerReplacedRequest& request);
  void GameAborted(int64_t gameId);

  // How far a game has come: its moves, and whether the next one has been asked for. Told by all that the server sends.
  struct Stage {
    int32_t turnIndex = -1;
    bool isAsked = false;
    auto operator<=>(const Stage&) const = default;
  };
  // False for what comes late, or again.
  bool Advance(Stage stage);

  // --- Moves
  struct Move;
  static void SendLastEventToServer(Engine::Ref<OnlineGameBridge> self, const SharedContext& context,
                                    GameController& controller, RulesEngine::Replay& replay, const Player& player);
  static void InvalidSendLastEventToServer(const GameController& controller, const Player& player);
  void Commit(const Move& move);

  template <class Describe>
  void Diagnose(const char* name, const char* title, Describe describe) {
    QlorLogger::Info(kModuleName, [&] { return name + (" " + describe()); });
    if (isPromptingTemporaryMessage) _temporaryMessages.PromptTemporaryMessage(title, describe());
  }

  std::unique_ptr<BridgedTable> _table;
  Engine::Ref<OstrelayManager> _manager;
  Engine::Subscriptions _subscriptions;
  std::atomic<int32_t> _authenticatedPlayerGlobalId{0};

  int64_t _currentGameId = 0;
  int32_t _onScreenGameContextCount = 0;
  SharedContext _currentContext;
  std::deque<SharedContext> _onScreenGameContexts;
  std::array<int32_t, 4> _clocks{};
  std::array<const PlayerColor*, 4> _seatColors{};
  GameWorkflow::Presences _presences;  // by the server's number of the player
  Stage _stage;                        // of the table
  bool _isMoveUnconfirmed = false;     // the last one that was made at the table
  struct SeenOutcome {
    int64_t gameId = 0;
    int32_t localPlayerId = 0;
  } _seenOutcome;  // the last one

  // What may cover the table.
  HeartbeatState _heartbeat = HeartbeatState::Stable;
  bool _isOutdated = false;        // the link was lost: others may have moved, and nobody plays on with this state
  bool _hasNothingToShow = false;  // of this game, since its state can't be used
  bool _isAborted = false;

  // What this device played for others since it signed in: the games and their turns.
  std::set<std::pair<int64_t, int32_t>> _playedInBackground;
  std::string _unplayableState;  // the last one: it comes again and again, and is logged once
  TemporaryMessages _temporaryMessages;
};

struct OnlineGameBridge::GameContext {
  int32_t index = 0;  // in the order in which they came, from 1
  int64_t gameId = 0;
  std::shared_ptr<RulesEngine::GameController> gameController;
  bool currentPlayerMustPlay = false;
  bool replayLastAction = false;  // at once; otherwise the table shows it
  bool isAtOnce = false;          // what the table shows before it doesn't count
  bool ready = false;
  PlayerClocks clocks;  // those that came with it
  double cameAt = 0;
  Purpose purpose = Purpose::Table;
  SharedContext table;      // ahead of which this one is
  bool isMoveSent = false;  // nobody makes more than one before the next state comes
};

}  // namespace Tessivar
