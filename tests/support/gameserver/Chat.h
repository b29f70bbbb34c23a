#pragma once

#include <deque>

#include "tests/support/gameserver/Games.h"

// What is said in the lobby and at each table, with its history. A line is heard where it was said; a private one by
// its recipients and its sender.
class Chat {
 public:
  Chat(People& people, Games& games) : _people(people), _games(games) {}

  void Say(Person& person, const com::velmarch::async::MulticastChatRequest& request, int64_t id);
  void SendHistory(Person& person, int64_t gameId, int64_t id);

 private:
  struct Line {
    com::velmarch::async::ChatHistoryEntry entry;
    std::set<int32_t> readers;  // empty for everybody
    bool IsFor(const Person& person) const { return readers.empty() || readers.count(person.Id()); }
  };

  People& _people;
  Games& _games;
  std::map<int64_t, std::deque<Line>> _lines;  // by game; 0 is the lobby
};
