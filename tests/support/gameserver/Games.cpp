/*
 * Keeps games as status reports and leads them from an invitation or a start through their turns
 * to an outcome. AskNext is the centre: it asks the person who is due or, when that seat can't
 * play, a substitute, and moves, departures, returns and lost time lead back to it. Local ids
 * count from 1 within a game, account ids name people, and 0 means nobody for both. Clocks follow
 * _now, which PassTime moves on, and not the real time.
 */
#include "tests/support/gameserver/Games.h"

#include "Tessivar.pb.h"

using namespace Tessivar;

namespace {

// In milliseconds, like _now.
constexpr int64_t kSubstituteTime = 30'000;
// A game ends with the move after which somebody has at least this score.
constexpr uint32_t kLastScore = 100;
constexpr int32_t kHuman = 0, kUnknown = -1;

template <class List, class T>
bool Contains(const List& list, const T& value) {
  return std::find(list.begin(), list.end(), value) != list.end();
}

TessivarProto::Settings SettingsOf(const async::GameConfiguration& configuration) {
  TessivarProto::Settings settings;
  // Data that can't be read counts as settings without seats; Clear drops what was read before the
  // failure.
  if (!settings.ParseFromString(configuration.data())) settings.Clear();
  return settings;
}

bool IsForPeople(const TessivarProto::Settings::Player& player) {
  return player.public_type() == kHuman || player.resolved_type() == kUnknown;
}

bool IsLast(const std::string& summaryData) {
  TessivarProto::StateSummary summary;
  // A summary that can't be read doesn't end the game.
  if (!summary.ParseFromString(summaryData)) return false;
  return std::any_of(summary.scores().begin(), summary.scores().end(), [](auto score) { return score >= kLastScore; });
}

}  // namespace

int PeopleSeats(const async::GameConfiguration& configuration) {
  auto settings = SettingsOf(configuration);
  return static_cast<int>(std::count_if(settings.players().begin(), settings.players().end(), IsForPeople));
}

int SeatCount(const async::GameConfiguration& configuration) { return SettingsOf(configuration).players_size(); }

// The 0 for somebody who isn't in the game also serves as the test for membership, as in Get.
int32_t Game::LocalId(const Person& person) const {
  for (auto& player : report.players()) {
    if (player.w_w_w_id() == person.Id()) return player.id();
  }
  return 0;
}

// Players are people only and stand in the order of their local ids. With two people at a table
// for four, ids 3 and 4 give 0, which marks bots.
int32_t Game::AccountOf(int32_t localId) const {
  return localId >= 1 && localId <= report.players_size() ? report.players(localId - 1).w_w_w_id() : 0;
}

// Out for good. Who merely left is not counted here, because he may come back.
bool Game::IsOut(int32_t localId) const {
  return Contains(report.forfeiters(), localId) || Contains(report.timed_out_players(), localId);
}

Game& Games::Get(const Person& person, int64_t gameId) {
  auto found = _all.find(gameId);
  // Strangers get the same answer as for a game that doesn't exist.
  if (found == _all.end() || !found->second.LocalId(person)) throw Refusal{async::UNKNOWN_GAME, gameId};
  return found->second;
}

std::vector<async::StatusReport> Games::Reports() const {
  std::vector<async::StatusReport> reports;
  for (auto& [id, game] : _all) reports.push_back(Report(game));
  return reports;
}

void Games::Forget() {
  _all.clear();
  // Someone who still looked at a forgotten game would make TellPresences fail in Get.
  for (auto& [id, person] : _people.All()) person.place = {};
}

template <class F>
void Games::ForOthers(const Game& game, const Person* person, F tell) {
  // Without a person nobody is left out.
  for (auto& player : game.report.players()) {
    if (!person || player.w_w_w_id() != person->Id()) tell(_people.Get(player.w_w_w_id()));
  }
}

// --- Beginnings

Game& Games::Add(const async::GameDetails& details, async::StatusReport start) {
  Game& game = _all[details.game_id()];
  game.report = std::move(start);
  game.report.set_game_id(details.game_id());
  game.report.set_game_created_at(_now);
  *game.report.mutable_players() = details.players();
  *game.report.mutable_user_data() = details.user_data();
  *game.report.mutable_configuration() = details.configuration();
  game.report.add_next_player_ids(details.configuration().first_player());
  // Bots get clocks too, because AskNext finds a clock by its seat, at due - 1.
  for (int i = 1; i <= SeatCount(details.configuration()); ++i) {
    auto& clock = *game.report.add_clock();
    clock.set_player_id(i);
    // From seconds to milliseconds: 60 becomes 60000. The 64 bits keep long timeouts from
    // overflowing. A timeout of 0 gives a clock that RunClock doesn't start.
    clock.mutable_clock()->set_duration(details.configuration().timeout() * int64_t{1000});
    clock.mutable_clock()->set_remaining(clock.clock().duration());
  }
  return game;
}

void Games::Begin(Game& game) {
  game.report.set_status(async::IN_PROGRESS);
  // Such a game doesn't wait, so whoever is away at the start counts as left before the first turn
  // is given out.
  if (game.report.configuration().game_mode() == async::GameConfiguration::SYNCHRONOUS) {
    ForOthers(game, nullptr, [&](Person& member) {
      if (!member.IsThere()) game.report.add_left_players(game.LocalId(member));
    });
  }
  AskNext(game);
}

void Games::Invite(Person& person, const async::EngageGameWithFriendsRequest& request, int64_t id) {
  async::GameDetails details;
  details.set_game_id(NewId());
  *details.mutable_configuration() = request.configuration();
  // Two lists of the same people, one from the friends and one from the seats. They have to agree
  // before a game is made.
  std::set<int32_t> wanted{person.Id()}, seated;
  for (int32_t friendId : request.friends()) {
    if (friendId) wanted.insert(friendId);
  }
  auto settings = SettingsOf(request.configuration());
  for (auto& seat : settings.players()) {
    if (!IsForPeople(seat)) continue;
    auto& member = _people.Get(seat.global_id());
    // One person who ignores the inviter stops the whole invitation. No game exists yet, so
    // nothing has to be undone.
    if (member.ignored.count(person.Id())) throw Refusal{async::INVITATION_DENIED};
    seated.insert(member.Id());
    *details.add_players() = member.player;
    // The id is the place in the list, counted from 1; AccountOf relies on it.
    details.mutable_players()->rbegin()->set_id(details.players_size());
  }
  if (wanted != seated || details.players_size() < 2) throw Refusal{async::BAD_REQUEST};

  async::StatusReport start;
  start.set_data(request.initial_state());
  start.set_summary_data(request.initial_summary_data());
  Game& game = Add(details, std::move(start));
  game.report.set_status(async::WAITING_INVITATION);
  auto& invitation = *game.report.mutable_invitation();
  invitation.set_invited_by(game.LocalId(person));
  for (int32_t localId = 1; localId <= SeatCount(request.configuration()); ++localId) {
    // The inviter and the bots agree from the start. At a table for four with two people that
    // makes three confirmations, and the friend's is the fourth, with which AnswerInvitation
    // begins the game.
    if (game.AccountOf(localId) && localId != invitation.invited_by()) continue;
    auto& confirmation = *invitation.add_confirmation();
    confirmation.set_player_id(localId);
    confirmation.set_accepted(true);
  }
  ForOthers(game, nullptr, [&](Person& member) {
    async::GameCreatedRequest news;
    news.set_local_player_id(game.LocalId(member));
    news.set_invited_by(person.Id());
    *news.mutable_details() = details;
    // Only the inviter's copy answers a request, the others come unasked.
    member.Send(news, &member == &person ? id : 0);
  });
}

void Games::AnswerInvitation(Person& person, const async::AnswerInvitationRequest& request, int64_t id) {
  Game& game = Get(person, request.game_id());
  int32_t localId = game.LocalId(person);
  auto& confirmations = *game.report.mutable_invitation()->mutable_confirmation();
  // True for the inviter as well, whose confirmation was added by Invite.
  bool hasAnswered = std::any_of(confirmations.begin(), confirmations.end(),
                                 [&](auto& confirmation) { return confirmation.player_id() == localId; });
  if (game.report.status() != async::WAITING_INVITATION || hasAnswered) {
    throw Refusal{async::WRONG_STATE, request.game_id()};
  }
  auto& confirmation = *confirmations.Add();
  confirmation.set_player_id(localId);
  confirmation.set_accepted(request.accept());
  async::InvitationAnsweredRequest news;
  news.set_game_id(request.game_id());
  news.set_accept(request.accept());
  *news.mutable_invitee() = person.player;
  person.Send(news, id);
  ForOthers(game, &person, [&](Person& member) { member.Send(news); });
  // One refusal ends the game for everybody.
  if (!request.accept()) return Abort(game, person);
  // Refusals have returned above, so a full list means that all seats agreed.
  if (confirmations.size() == SeatCount(game.report.configuration())) Begin(game);
}

// --- Turns

// Bots, and people who gave up, ran out of time or left a game that can't wait, need somebody who plays for them.
bool Games::CanPlay(const Game& game, int32_t localId) const {
  return game.AccountOf(localId) && !game.IsOut(localId) && !Contains(game.report.left_players(), localId);
}

void Games::AskNext(Game& game, PlayerStatus reason) {
  auto& report = game.report;
  // Takes the last substitute out, so that the search goes on after him and nobody stays entered
  // if the person due can play himself.
  int32_t due = game.Due(), last = std::exchange(game.substitute, 0);
  report.set_turn_id(due);
  if (CanPlay(game, due)) {
    // Must come before the request is filled, which carries the running clock.
    RunClock(game, due);
    report.set_active_player(due);
    async::ActionRequiredRequest request;
    request.set_game_id(report.game_id());
    request.set_state(report.data());
    *request.mutable_players() = report.players();
    *request.mutable_next_player_ids() = report.next_player_ids();
    request.set_turn_index(report.turn_index());
    if (report.has_invitation()) request.set_invited_by(game.AccountOf(report.invitation().invited_by()));
    *request.mutable_player_clock() = Report(game).clock(due - 1).clock();
    *request.mutable_user_data() = report.user_data();
    return _people.Get(game.AccountOf(due)).Send(request);
  }
  // Stops all clocks: the time of a substitute is nobody's loss.
  RunClock(game, 0);
  Person* substitute = FindSubstitute(game, last);
  report.set_active_player(substitute ? game.LocalId(*substitute) : 0);
  // With nobody there the game rests, until OnPersonCame finds it without a substitute.
  if (!substitute) return;
  game.substitute = substitute->Id();
  // PassTime measures from here when it is somebody else's turn to help.
  game.substituteSince = _now;
  async::PlayerTimeoutRequest request;
  request.set_game_id(report.game_id());
  request.set_state(report.data());
  request.set_offender_id(due);
  *request.mutable_players() = report.players();
  *request.mutable_next_player_ids() = report.next_player_ids();
  request.set_status(reason);
  request.set_turn_index(report.turn_index());
  request.set_game_status(report.status());
  *request.mutable_user_data() = report.user_data();
  substitute->Send(request);
}

// The next one who is there, after the last who was asked.
Person* Games::FindSubstitute(const Game& game, int32_t last) {
  auto& players = game.report.players();
  auto isLast = [&](auto& player) { return player.w_w_w_id() == last; };
  // Begins behind the last one and goes round: of A, B and C with B asked last, it tries C, A and
  // then B. So the same person is asked again only if no other can.
  auto start = std::find_if(players.begin(), players.end(), isLast) - players.begin() + 1;
  for (int i = 0; i < players.size(); ++i) {
    auto& player = players[static_cast<int>(start + i) % players.size()];
    auto& person = _people.Get(player.w_w_w_id());
    if (person.IsThere() && !game.IsOut(player.id())) return &person;
  }
  return nullptr;
}

void Games::Commit(Person& person, const async::CommitActionRequest& request, int64_t id, bool answers) {
  Game& game = Get(person, request.game_id());
  auto& report = game.report;
  int32_t mover = request.player_id(), own = game.LocalId(person);
  auto refuse = [&](async::ErrorCode code) { throw Refusal{code, request.game_id()}; };
  // Checked before the rest, so a move sent twice gets this answer even after the game has ended.
  // At index 5 another 5 is refused, a 6 is accepted.
  if (request.turn_index() <= report.turn_index()) refuse(async::INDEX_CONFLICT);
  if (!game.IsRunning()) refuse(async::WRONG_STATE);
  if (Contains(report.forfeiters(), own)) refuse(async::YOU_FORFEITED);
  if (Contains(report.timed_out_players(), own)) refuse(async::YOU_RAN_OUT_OF_TIME);
  // A seat that can play moves for itself. For another seat only the substitute asked last may
  // move, so one who was too slow is refused.
  bool isDue = mover == game.Due() && (CanPlay(game, mover) ? mover == own : game.substitute == person.Id());
  if (!isDue) refuse(async::NOT_YOUR_TURN);

  bool isOver = IsLast(request.next_summary_data());
  // Without a next player nobody would be due. Up to here nothing has changed, so a refused move
  // leaves the game as it was.
  if (!isOver && request.next_player_ids().empty()) refuse(async::BAD_REQUEST);
  // Books the time used for this move and stops the clock.
  RunClock(game, 0);
  report.set_data(request.next_state());
  report.set_summary_data(request.next_summary_data());
  report.set_turn_index(request.turn_index());
  *report.mutable_next_player_ids() = request.next_player_ids();
  // After the next players were set, because End clears them.
  if (isOver) End(game);

  async::GameStateUpdatedRequest news;
  news.set_game_id(request.game_id());
  news.set_player_id(mover);
  news.set_turn_index(request.turn_index());
  news.set_state(request.next_state());
  *news.mutable_clock() = Report(game).clock();
  async::ActionCommitedRequest answer;
  answer.set_game_id(request.game_id());
  // The index that the next move should have.
  answer.set_turn_index(request.turn_index() + 1);
  // Who moved for himself gets a confirmation. A substitute gets the news like the others, but as
  // the answer to his request.
  if (answers) mover == own ? person.Send(answer, id) : person.Send(news, id);
  ForOthers(game, &person, [&](Person& member) { member.Send(news); });
  // Last, so that the next player hears of this move before he is asked for his own.
  if (!isOver) AskNext(game);
}

// --- Those who can't play

void Games::Replace(Game& game, const Person& person, PlayerStatus status, bool becomesRobot) {
  async::PlayerReplacedRequest news;
  news.set_game_id(game.report.game_id());
  news.set_player_id(game.LocalId(person));
  news.set_become_robot(becomesRobot);
  news.set_status(status);
  ForOthers(game, &person, [&](Person& member) { member.Send(news); });
  // If he was neither due nor a substitute, the game goes on as it is, and his seat is looked at
  // when its turn comes.
  bool wasAsked = game.Due() == game.LocalId(person) || game.substitute == person.Id();
  if (wasAsked) AskNext(game, status == async::PlayerTimeoutRequest::TIMEOUT ? status : kRobot);
}

// Counts those who left as still in, since they can return. Bots are not among the players, so
// they can't keep a game alive.
bool Games::IsAnybodyLeft(const Game& game) const {
  auto& players = game.report.players();
  return std::any_of(players.begin(), players.end(), [&](auto& player) { return !game.IsOut(player.id()); });
}

// Before the start this withdraws the invitation, which only the inviter may do; in a running game
// it gives up the seat.
void Games::Forfeit(Person& person, int64_t gameId, int64_t id) {
  Game& game = Get(person, gameId);
  int32_t localId = game.LocalId(person);
  bool cancels = game.report.status() == async::WAITING_INVITATION;
  if (cancels && game.report.invitation().invited_by() != localId) throw Refusal{async::NOT_YOUR_INVITATION, gameId};
  if (!cancels && (!game.IsRunning() || game.IsOut(localId))) throw Refusal{async::WRONG_STATE, gameId};
  // Entered first, because both IsAnybodyLeft and the search for a substitute have to see it.
  game.report.add_forfeiters(localId);
  bool aborts = cancels || !IsAnybodyLeft(game);
  async::GameForfeitedRequest answer;
  answer.set_game_id(gameId);
  answer.set_player_id(localId);
  answer.set_aborted(aborts);
  person.Send(answer, id);
  aborts ? Abort(game, person) : Replace(game, person, async::PlayerTimeoutRequest::FORFEIT, true);
}

// The person himself gets no news here. Where he ended the game by his own request,
// AnswerInvitation or Forfeit has already answered him.
void Games::Abort(Game& game, const Person& person) {
  RunClock(game, 0);
  game.substitute = 0;
  game.report.set_status(async::ABORTED);
  async::GameAbortedRequest news;
  news.set_game_id(game.report.game_id());
  news.add_aborting_player_ids(game.LocalId(person));
  ForOthers(game, &person, [&](Person& member) { member.Send(news); });
}

// In games that don't wait, who has no link is replaced until he is back.
void Games::OnPersonLeft(Person& person) {
  for (auto& [id, game] : _all) {
    int32_t localId = game.LocalId(person);
    if (!localId || !game.IsRunning()) continue;
    bool waits = game.report.configuration().game_mode() != async::GameConfiguration::SYNCHRONOUS;
    // A game that waits keeps the turn for him. There he matters only if he was playing for
    // somebody else, and then another is asked.
    if (!waits && !game.IsOut(localId)) {
      // Entered before Replace, so that AskNext no longer takes him for able to play.
      game.report.add_left_players(localId);
      Replace(game, person, async::PlayerTimeoutRequest::LEFT, true);
    } else if (game.substitute == person.Id()) {
      AskNext(game);
    }
  }
}

void Games::OnPersonCame(Person& person) {
  for (auto& [id, game] : _all) {
    int32_t localId = game.LocalId(person);
    if (!localId || !game.IsRunning()) continue;
    auto& left = *game.report.mutable_left_players();
    auto found = std::find(left.begin(), left.end(), localId);
    if (found != left.end()) {
      // Removed before Replace, so that AskNext gives him his turn back if he is due.
      left.erase(found);
      Replace(game, person, async::PlayerTimeoutRequest::LEFT, false);
    }
    // For games that rested because nobody was there: the newcomer may be the substitute they
    // need.
    if (!game.substitute && !CanPlay(game, game.Due())) AskNext(game);
  }
}

// --- Time

void Games::RunClock(Game& game, int32_t localId) {
  // Books the time used so far before any clock is switched, or it would be lost. With 60000 left,
  // started at 1000 and now 5000, it leaves 56000.
  game.report = Report(game);
  for (auto& clock : *game.report.mutable_clock()) {
    // A duration of 0 means no limit, so that clock doesn't run.
    bool isRunning = clock.player_id() == localId && clock.clock().duration() > 0;
    clock.mutable_clock()->set_armed(isRunning);
    if (isRunning) clock.mutable_clock()->set_last_started_at(_now);
    // Set at the first start alone, while last_started_at moves with each one.
    if (isRunning && !clock.clock().started_at()) clock.mutable_clock()->set_started_at(_now);
  }
}

// As of now.
async::StatusReport Games::Report(const Game& game) const {
  auto report = game.report;
  for (auto& player : *report.mutable_clock()) {
    auto& clock = *player.mutable_clock();
    if (clock.armed()) {
      // Stops at 0, which is what PassTime looks for.
      clock.set_remaining(std::max<int64_t>(clock.remaining() - (_now - clock.last_started_at()), 0));
      // Moved along with the remaining time. RunClock stores this copy, and the same span would
      // otherwise be taken off twice.
      clock.set_last_started_at(_now);
    }
    clock.set_timestamp(_now);
  }
  return report;
}

// Tells whether a game changed by it, which a clock that merely runs on does not count as.
bool Games::PassTime(int64_t milliseconds) {
  _now += milliseconds;
  bool hasChanged = false;
  for (auto& [id, game] : _all) {
    if (!game.IsRunning()) continue;
    int32_t due = game.Due();
    auto current = Report(game);
    auto& clocks = current.clock();
    // RunClock arms one clock at most, that of the person due, so an empty one is his.
    bool isOver = std::any_of(clocks.begin(), clocks.end(),
                              [](auto& clock) { return clock.clock().armed() && clock.clock().remaining() == 0; });
    if (isOver) {
      // Entered first, since IsAnybodyLeft decides by it whether the game can go on.
      game.report.add_timed_out_players(due);
      auto& person = _people.Get(game.AccountOf(due));
      IsAnybodyLeft(game) ? Replace(game, person, async::PlayerTimeoutRequest::TIMEOUT, true) : Abort(game, person);
    } else if (game.substitute && _now - game.substituteSince >= kSubstituteTime) {
      AskNext(game);
    } else {
      continue;
    }
    hasChanged = true;
  }
  return hasChanged;
}

// --- Ends

void Games::End(Game& game) {
  auto& report = game.report;
  report.set_status(async::OUTCOME);
  // Nobody is due any more.
  report.clear_next_player_ids();
  report.clear_turn_id();
  report.clear_active_player();
  // Keeps the game in each person's reports until ConfirmOutcome takes him off the list.
  for (auto& player : report.players()) report.add_outcome_not_seen(player.id());
}

// Who plays to the end gains karma, who gave up loses some; in rated games the ranks are worth points. It counts once,
// whoever asks.
void Games::SendOutcome(Person& person, const async::GameOverRequest& request, int64_t id) {
  // By rank, from first to fourth.
  constexpr float kPoints[] = {12, 4, -4, -12};
  Game& game = Get(person, request.game_id());
  if (!Contains(std::array{async::OUTCOME, async::OVER}, game.report.status())) {
    throw Refusal{async::WRONG_STATE, request.game_id()};
  }
  // The first request settles the result with its scores. Later ones get the same outcome, and
  // their own scores are not read.
  if (!game.outcome) {
    auto& outcome = game.outcome.emplace();
    outcome.set_game_id(request.game_id());
    for (auto& score : request.finalscores()) {
      int32_t account = game.AccountOf(score.player_id());
      // Bots have no account to change, and a rank outside 1 to 4 would reach beyond the points.
      if (!account || score.game_rank() < 1 || score.game_rank() > 4) continue;
      auto& player = _people.Get(account).player;
      auto& karma = *outcome.add_karma_update();
      karma.set_player_id(score.player_id());
      karma.set_old_karma(player.karma());
      // Kept between 0 and 100: a player with 100 gains nothing, and one with 5 who gave up falls
      // to 0.
      player.set_karma(std::clamp(player.karma() + (game.IsOut(score.player_id()) ? -10 : 1), 0, 100));
      karma.set_new_karma(player.karma());
      if (!game.report.configuration().rated()) continue;
      auto& ranking = *outcome.add_ranking_update();
      ranking.set_player_id(score.player_id());
      ranking.set_delta(kPoints[score.game_rank() - 1]);
      ranking.set_old_rank_score(player.rank_score());
      ranking.set_old_nb_games(player.nb_games());
      player.set_rank_score(player.rank_score() + ranking.delta());
      // Changes the person and not just this game, so the next game starts from these values.
      player.set_nb_games(player.nb_games() + 1);
      ranking.set_new_rank_score(player.rank_score());
      ranking.set_new_nb_games(player.nb_games());
    }
    *game.report.mutable_ranking_update() = outcome.ranking_update();
    *game.report.mutable_karma_update() = outcome.karma_update();
  }
  person.Send(*game.outcome, id);
}

void Games::ConfirmOutcome(Person& person, int64_t gameId) {
  Game& game = Get(person, gameId);
  if (game.IsRunning()) throw Refusal{async::WRONG_STATE, gameId};
  auto& waiting = *game.report.mutable_outcome_not_seen();
  // Confirming twice does no harm, the second time there is nothing to remove.
  waiting.erase(std::remove(waiting.begin(), waiting.end(), game.LocalId(person)), waiting.end());
  // An aborted game has nobody on the list either; the check of the status lets it stay aborted.
  if (waiting.empty() && game.report.status() == async::OUTCOME) game.report.set_status(async::OVER);
}

// --- What is asked about games

void Games::SendReports(Person& person, const async::WhatsNewPussycatRequest& request, int64_t id) {
  async::GameStatusReportRequest answer;
  // One game is reported whatever its status, as long as the person is in it. Without an id come
  // the games that still want something from him.
  if (request.game_id()) {
    *answer.add_reports() = Report(Get(person, request.game_id()));
  } else {
    for (auto& [gameId, game] : _all) {
      int32_t localId = game.LocalId(person);
      // A finished game counts until he has confirmed its outcome.
      bool isCurrent = game.IsRunning() || game.report.status() == async::WAITING_INVITATION ||
                       Contains(game.report.outcome_not_seen(), localId);
      if (localId && isCurrent) *answer.add_reports() = Report(game);
    }
  }
  if (request.summary_data_only()) {
    // Takes out the whole state and leaves the summary.
    for (auto& report : *answer.mutable_reports()) report.clear_data();
  }
  person.Send(answer, id);
}

void Games::SendClocks(Person& person, int64_t gameId, int64_t id) {
  async::ClocksStatusRequest answer;
  answer.set_game_id(gameId);
  *answer.mutable_clock() = Report(Get(person, gameId)).clock();
  person.Send(answer, id);
}

void Games::PassOnData(Person& person, const async::MulticastDataRequest& request, int64_t id) {
  Game& game = Get(person, request.game_id());
  async::ClientDataRequest news;
  news.set_game_id(request.game_id());
  news.set_data(request.data());
  *news.mutable_sender() = game.report.players(game.LocalId(person) - 1);
  // Sent back to the sender as the answer, whether or not he is a recipient.
  person.Send(news, id);
  ForOthers(game, &person, [&](Person& member) {
    // Recipients are named by local ids, not by accounts.
    if (Contains(request.recipient_ids(), game.LocalId(member))) member.Send(news);
  });
}

void Games::UpdateUserData(Person& person, const async::UpdateUserDataRequest& request, int64_t id) {
  Game& game = Get(person, request.game_id());
  int32_t localId = game.LocalId(person);
  if (request.player_id() != localId) throw Refusal{async::NOT_YOUR_TURN, request.game_id()};
  // Needs an entry of user data for each person, in the order of the local ids.
  game.report.mutable_user_data(localId - 1)->set_data(request.user_data());
  async::UserDataUpdatedRequest answer;
  answer.set_game_id(request.game_id());
  answer.set_user_data(request.user_data());
  answer.set_player_id(localId);
  person.Send(answer, id);
}

async::GameList Games::Observable() const {
  async::GameList list;
  for (auto& [id, game] : _all) {
    // The configuration has to allow it. Games for friends are listed too, and Observe decides
    // about them.
    if (!game.IsRunning() || !game.report.configuration().lurkable()) continue;
    auto& details = *list.add_games();
    details.set_game_id(id);
    *details.mutable_players() = game.report.players();
    *details.mutable_configuration() = game.report.configuration();
  }
  return list;
}

void Games::Observe(Person& person, int64_t gameId, int64_t id) {
  using Observed = async::GameObservedRequest;
  // Not by Get, which refuses those who aren't in the game, and they are the ones who observe.
  auto found = _all.find(gameId);
  // The order matters: the game must exist before its report is read, and the later checks take a
  // running game for granted.
  auto status = [&] {
    if (found == _all.end()) return Observed::NO_SUCH_GAME_ERROR;
    auto& report = found->second.report;
    if (found->second.LocalId(person)) return Observed::IN_GAME_ERROR;
    if (report.status() == async::WAITING_INVITATION) return Observed::GAME_NOT_STARTED;
    if (report.status() != async::IN_PROGRESS) return Observed::GAME_OVER;
    // What counts is whom the observer has as a buddy, and one player is enough.
    bool isFriend = std::any_of(report.players().begin(), report.players().end(),
                                [&](auto& player) { return person.buddies.count(player.w_w_w_id()); });
    bool isForFriends = report.configuration().observable_by() == async::GameConfiguration::BUDDIES;
    return report.configuration().lurkable() && (isFriend || !isForFriends) ? Observed::OK : Observed::FORBIDDEN_ERROR;
  }();
  Observed answer;
  answer.set_game_id(gameId);
  answer.set_status(status);
  if (status == Observed::OK) *answer.mutable_game_status() = Report(found->second);
  person.Send(answer, id);
}

// --- Who looks at which game

void Games::SwitchTo(Person& person, int64_t gameId) {
  // Checked before the place changes, so a refusal leaves him where he was; 0 leaves the game
  // without a check.
  if (gameId) Get(person, gameId);
  person.place.game = gameId;
  // These belong to the game he looked at before.
  person.place.presences.clear();
}

void Games::TellPresences() {
  for (auto& [id, viewer] : _people.All()) {
    if (!viewer.IsThere() || !viewer.place.game) continue;
    // Relies on SwitchTo, which lets people look only at games they are in.
    auto& game = Get(viewer, viewer.place.game);
    async::PlayerPresenceUpdateRequest news;
    news.set_game_id(viewer.place.game);
    // The viewer is in the list himself, among those in the game.
    ForOthers(game, nullptr, [&](Person& member) {
      int32_t localId = game.LocalId(member);
      if (member.place.game == viewer.place.game) {
        news.add_in_game(localId);
      } else {
        // Who looks at something else is present, who has no link is absent.
        member.IsThere() ? news.add_present(localId) : news.add_absent(localId);
      }
    });
    viewer.Tell(viewer.place.presences, news);
  }
}
