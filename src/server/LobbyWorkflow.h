#pragma once

#include <deque>
#include <functional>

#include "server/AuthenticationWorkflow.h"

namespace Tessivar {

// The lobby: who is there, which tables are open, and what one can do with them. Its lists are empty outside.
class LobbyWorkflow : public Engine::Entity {
 public:
  enum class LobbyState : int32_t { NotInLobby, EnteringLobby, ExitingLobby, InLobby };
  template <class T>
  using List = google::protobuf::RepeatedPtrField<T>;
  using Player = com::velmarch::Player;
  using GameIds = std::vector<int64_t>;
  using OptionalBytes = std::optional<std::string>;
  using OnDone = std::function<void(bool isSuccess)>;

  LobbyWorkflow(ServerConnection& serverConnection, AuthenticationWorkflow& authenticationWorkflow);

  LobbyState State() const { return _state; }
  bool AutomaticallyEnterLobbyAgainAfterReAuthentication = true;
  Engine::Event<> EnteredLobby, ExitedLobby;
  // A forced call sends its request whatever the state.
  void EnterLobby(OnDone completion, bool forceSendingRequest = false);
  void ExitLobby(OnDone completion, bool forceSendingRequest = false);
  // A table at which the user may sit though no screen shows it: he lost his link there, or before he was told whether
  // he has a seat. 0 for any: a new one, whose id he doesn't know, or one from before the application's start. Whoever
  // shows the lobby next looks for it.
  std::optional<int64_t> UnseenTable = 0;

  // Only for use in the lobby.
  const List<Player>& LobbyPlayers() const;
  const List<async::GameDetails>& LobbyGames() const;
  const GameIds& LobbyJoinedGameIds() const;
  const List<async::GameDetails>& ObservableGames() const;
  // Lists come whole, each in place of the last one.
  Engine::Event<const List<Player>&> LobbyPlayersUpdated;
  Engine::Event<const List<async::GameDetails>&> LobbyGamesUpdated, ObservableGamesUpdated;
  Engine::Event<const GameIds&> LobbyJoinedGameIdsUpdated;  // not when the user himself joins or leaves
  Engine::Event<const async::GameDetails&, int32_t> NewPlayer;
  Engine::Event<const async::GameDetails&, const Player&> PlayerLeftGame;

  // Results are none when there is an error; a refusal has its own cause.
  using OnPlayer = std::function<void(OptionalErrorCode, const Player*)>;
  using OnGame = std::function<void(OptionalErrorCode, const async::GameDetails*)>;
  using JoinError = std::optional<async::LobbyJoinDeniedRequest::JoinError>;
  using OnJoined = std::function<void(OptionalErrorCode, JoinError, const async::GameDetails*)>;
  using StartError = std::optional<async::LobbyStartGameDeniedRequest::StartError>;
  using OnStarted = std::function<void(OptionalErrorCode, StartError, const async::GameDetails*)>;
  using OnSubscribed = std::function<void(OptionalErrorCode, bool)>;
  using ObservedStatus = std::optional<async::GameObservedRequest::Status>;
  using OnObserved = std::function<void(OptionalErrorCode, ObservedStatus, const async::StatusReport*)>;

  void GetPlayerInformation(OnPlayer completion, int32_t playerId);
  void CreateGame(OnGame completion, const async::GameConfiguration& gameConfiguration, const std::string& password,
                  const OptionalBytes& userData = {}, const OptionalBytes& initialState = {},
                  const OptionalBytes& initialStateSummary = {});
  void JoinGame(OnJoined completion, int64_t gameId, const std::string& password, const OptionalBytes& userData = {});
  void LeaveGame(OnGame completion, int64_t gameId);
  void StartGame(OnStarted completion, int64_t gameId, bool fillWithRobots, const OptionalBytes& data = {});
  void SubscribeToObservableGames(OnSubscribed completion, bool subscribe);
  void UnSubscribeToObservableGames(OnSubscribed completion) { SubscribeToObservableGames(completion, false); }
  void StartObserveGame(OnObserved completion, int64_t gameId, bool observe = true);
  void StopObserveGame(std::function<void(OptionalErrorCode, ObservedStatus)> completion, int64_t gameId);

 private:
  using Completions = std::deque<OnDone>;

  void SetState(LobbyState state);
  void ClearLists();
  static void Deliver(Completions& completions, bool isSuccess, const char* name);
  void OnDeAuthenticated();
  void OnAuthenticated();
  void OnError(const async::ErrorRequest& error, int64_t packetId);
  bool IsInLobby(const char* what, int32_t code) const;
  bool IsAvailable(const char* what, int32_t code) const;
  void ForgetJoinedGame(int64_t gameId);
  template <class Inside, class T>
  void Read(const std::string& deflated, List<T>& list, Engine::Event<const List<T>&>& updated, int32_t& number);

  ServerConnection& _serverConnection;
  AuthenticationWorkflow& _authenticationWorkflow;
  LobbyState _state = LobbyState::NotInLobby;
  Completions _enterLobbyCompletionHandlers, _exitLobbyCompletionHandlers;
  int64_t _wayPacketId = 0;  // of the last request to enter or to leave
  bool _deAuthenticatedWhileInLobby = false, _subscribedToObservableGames = false;
  List<Player> _lobbyPlayers;
  List<async::GameDetails> _lobbyGames, _observableGames;
  GameIds _lobbyJoinedGameIds;
  int32_t _playersNumber = 0, _gamesNumber = 0, _observableNumber = 0;  // of the last lists that came
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::LobbyWorkflow::LobbyState> {
  using State = Tessivar::LobbyWorkflow::LobbyState;
  static constexpr std::pair<std::string_view, State> kNames[] = {{"NotInLobby", State::NotInLobby},
                                                                  {"EnteringLobby", State::EnteringLobby},
                                                                  {"ExitingLobby", State::ExitingLobby},
                                                                  {"InLobby", State::InLobby}};
};
