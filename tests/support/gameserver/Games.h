#pragma once

#include "tests/support/gameserver/People.h"

// How many people a game's settings have seats for; the other seats are bots'.
int PeopleSeats(const com::velmarch::async::GameConfiguration& configuration);
int SeatCount(const com::velmarch::async::GameConfiguration& configuration);

// One game. Its report is all that is known of it; players are told by their local ids.
struct Game {
  com::velmarch::async::StatusReport report;
  int32_t substitute = 0;  // the account that was asked to play for somebody else
  int64_t substituteSince = 0;
  std::optional<com::velmarch::async::GameOutcomeRequest> outcome;

  bool IsRunning() const { return report.status() == com::velmarch::async::IN_PROGRESS; }
  int32_t Due() const { return report.next_player_ids_size() > 0 ? report.next_player_ids(0) : 0; }
  int32_t LocalId(const Person& person) const;  // 0 for who isn't in it
  int32_t AccountOf(int32_t localId) const;     // 0 for a bot
  // Gave up or ran out of time.
  bool IsOut(int32_t localId) const;
};

// Games that have begun, and invitations to some: whose turn it is, who plays for those who can't, and all clocks.
class Games {
 public:
  Games(People& people, int64_t now) : _people(people), _now(now) {}

  int64_t Now() const { return _now; }  // milliseconds since 1970, by clocks that may run faster
  int64_t NewId() { return ++_lastId; }
  int32_t Count() const { return static_cast<int32_t>(_all.size()); }
  std::vector<com::velmarch::async::StatusReport> Reports() const;
  void Forget();
  // One that he plays in.
  Game& Get(const Person& person, int64_t gameId);

  // A game waits until it is begun; then the first turn follows at once.
  Game& Add(const com::velmarch::async::GameDetails& details, com::velmarch::async::StatusReport start);
  void Begin(Game& game);
  void Invite(Person& person, const com::velmarch::async::EngageGameWithFriendsRequest& request, int64_t id);
  void AnswerInvitation(Person& person, const com::velmarch::async::AnswerInvitationRequest& request, int64_t id);

  // The move counts, whether its answer is sent or not.
  void Commit(Person& person, const com::velmarch::async::CommitActionRequest& request, int64_t id, bool answers);
  void Forfeit(Person& person, int64_t gameId, int64_t id);
  void SendOutcome(Person& person, const com::velmarch::async::GameOverRequest& request, int64_t id);
  void ConfirmOutcome(Person& person, int64_t gameId);

  void SendReports(Person& person, const com::velmarch::async::WhatsNewPussycatRequest& request, int64_t id);
  void SendClocks(Person& person, int64_t gameId, int64_t id);
  void PassOnData(Person& person, const com::velmarch::async::MulticastDataRequest& request, int64_t id);
  void UpdateUserData(Person& person, const com::velmarch::async::UpdateUserDataRequest& request, int64_t id);
  com::velmarch::async::GameList Observable() const;
  void Observe(Person& person, int64_t gameId, int64_t id);

  void SwitchTo(Person& person, int64_t gameId);
  // Tells everybody who looks at a game who else does.
  void TellPresences();

  void OnPersonCame(Person& person);
  void OnPersonLeft(Person& person);
  // Whether anything happened.
  bool PassTime(int64_t milliseconds);

 private:
  using PlayerStatus = com::velmarch::async::PlayerTimeoutRequest::PlayerStatus;
  static constexpr auto kRobot = com::velmarch::async::PlayerTimeoutRequest::ROBOT;

  void AskNext(Game& game, PlayerStatus reason = kRobot);
  bool CanPlay(const Game& game, int32_t localId) const;
  Person* FindSubstitute(const Game& game, int32_t last);
  void Replace(Game& game, const Person& person, PlayerStatus status, bool becomesRobot);
  bool IsAnybodyLeft(const Game& game) const;
  void Abort(Game& game, const Person& person);
  void End(Game& game);
  void RunClock(Game& game, int32_t localId);  // 0 for nobody's
  com::velmarch::async::StatusReport Report(const Game& game) const;
  template <class F>
  void ForOthers(const Game& game, const Person* person, F tell);

  People& _people;
  std::map<int64_t, Game> _all;
  int64_t _lastId = 0, _now;
};
