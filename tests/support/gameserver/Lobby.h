#pragma once

#include "tests/support/gameserver/Games.h"

// The lobby, its open tables, and the list of games to watch.
class Lobby {
 public:
  Lobby(People& people, Games& games) : _people(people), _games(games) {}

  void Enter(Person& person, int64_t id);
  void Exit(Person& person, int64_t id);
  void SendPlayer(Person& person, const com::velmarch::async::AskPlayerInfoRequest& request, int64_t id);

  void Create(Person& person, const com::velmarch::async::LobbyCreateGameRequest& request, int64_t id);
  void Join(Person& person, const com::velmarch::async::LobbyJoinGameRequest& request, int64_t id);
  void Leave(Person& person, const com::velmarch::async::LobbyLeaveGameRequest& request, int64_t id);
  // For the one who sits there longest; a full table starts by itself.
  void Start(Person& person, const com::velmarch::async::LobbyStartGameRequest& request, int64_t id);

  void SubscribeToObservableGames(Person& person, bool subscribe, int64_t id);
  // Tells everybody who is there the lists that changed.
  void TellLists();

  // The first state of a game that begins, if it isn't the table's own.
  std::function<std::string(com::velmarch::async::GameDetails& game)> stateOf;

 private:
  struct Table {
    com::velmarch::async::GameDetails details;
    std::string password;
    com::velmarch::async::StatusReport start;  // the first state, if the table came with one
  };

  using JoinError = com::velmarch::async::LobbyJoinDeniedRequest::JoinError;
  std::optional<JoinError> ReasonToDeny(const Person& person, const std::string& password, int64_t gameId) const;
  void Sit(Table& table, const Person& person, const std::string& userData);
  void TellOthers(const Table& table, const Person& person, const google::protobuf::Message& news) const;
  void StartWhenFull(int64_t gameId);
  void Open(int64_t gameId, const Person* starter, int64_t id);

  People& _people;
  Games& _games;
  std::map<int64_t, Table> _tables;
};
