#pragma once

#include <map>

#include "tests/support/gameserver/Links.h"

// Thrown by whatever can't be done; the request is answered with it.
struct Refusal {
  com::velmarch::async::ErrorCode code;
  int64_t gameId = 0;
};

// An account, and what the server keeps of it.
struct Person {
  com::velmarch::Player player;
  std::set<int32_t> buddies, ignored;
  std::shared_ptr<Link> link;  // none while he is away
  int64_t session = 0;

  // Where he is; ends with the link.
  struct Place {
    bool isInLobby = false, seesObservableGames = false;
    int64_t game = 0;  // on his screen
    // What he was told last: he hears of changes only.
    std::string players, tables, observableGames, presences;
  } place;

  int32_t Id() const { return player.w_w_w_id(); }
  bool IsThere() const { return link != nullptr; }
  void Send(const google::protobuf::Message& request, int64_t packetId = 0) const {
    if (link) link->Send(request, packetId);
  }
  // Unless he was told that already.
  void Tell(std::string& known, const google::protobuf::Message& news) const {
    std::string bytes = news.SerializeAsString();
    if (bytes != std::exchange(known, bytes)) Send(news);
  }
};

// Accounts and their sessions, friends, and who is online.
class People {
 public:
  std::map<int32_t, Person>& All() { return _all; }
  Person& Get(int32_t id);
  Person& Register(const GameServer::Account& account);

  // A session that the client brings back goes on, with the people it watches. A link is a session's, or it is its
  // person's last one.
  int64_t TakeSession(const Person& person, int64_t wanted);

  void SendBuddies(Person& person, const com::velmarch::async::AsyncBuddyListRequest& request, int64_t id);
  void ChangeBuddy(Person& person, const com::velmarch::async::AsyncBuddyManagementRequest& request, int64_t id);
  void SendIgnored(Person& person, int64_t id);
  void ChangeIgnored(Person& person, const com::velmarch::async::AsyncIgnoreManagementRequest& request, int64_t id);

  void WatchPresence(Person& person, bool isOn);
  void Register(Person& person, const com::velmarch::async::RegisterPresenceRequest& request);
  void Unregister(Person& person, const com::velmarch::async::UnregisterPresenceRequest& request);
  // Tells everybody what changed for those he watches.
  void TellPresences();

 private:
  struct Session {
    int32_t person = 0;
    bool isWatching = false;
    std::map<int32_t, std::optional<bool>> watched;  // who was said to be there
  };

  std::map<int32_t, Person> _all;
  std::map<int64_t, Session> _sessions;
};
