/*
 * Plays online games between Anna in seat 1 and Ben in seat 2 against a test server and checks
 * what each of them is told. Follow turns the workflow's events into short sentences in heard, and
 * TakeHeard empties a player's list, so an expectation covers only what came since the last look.
 * Start, Commit and Forfeit wait for the server's answer and then call Settle, so that the
 * messages caused by a step have arrived before they are compared.
 */
#include <gmock/gmock.h>

#include <thread>

#include "tests/support/OnlinePlayers.h"

using namespace Tessivar;
using testing::ElementsAre;
using Presence = GameWorkflow::Presence;

namespace {

// Seats 3 and 4 are bots'.
struct GameWorkflowTest : OnlinePlayers {
  Device anna = EnterLobby(kAnna), ben = EnterLobby(kBen);
  std::map<std::string, std::vector<std::string>> heard;  // by player

  GameWorkflowTest() {
    for (auto& device : {anna, ben}) Follow(device);
  }

  static GameWorkflow& Games(const Device& device) { return *device.manager.GameWorkflow(); }

  void Follow(const Device& device) {
    auto& games = Games(device);
    // Copies the name, because the subscriptions outlive both this function and the device it was
    // given.
    auto note = [this, name = device.surroundings->name](std::string what) { heard[name].push_back(std::move(what)); };
    auto add = [&](auto& event, auto describe) {
      event.Subscribe(&games, [note, describe](auto& news) { note(describe(news)); });
    };
    add(games.gameCreatedListener, [](auto&) { return "created"; });
    add(games.actionRequiredListener, [](auto& news) { return "play after '" + news.state() + "'"; });
    add(games.gameStateUpdatedListener,
        [](auto& news) { return std::to_string(news.player_id()) + " played '" + news.state() + "'"; });
    add(games.playerTimeoutListener, [](auto& news) { return "play for " + std::to_string(news.offender_id()); });
    add(games.playerReplacedListener, [](auto& news) {
      return std::to_string(news.player_id()) + (news.become_robot() ? " is replaced" : " is back");
    });
    add(games.gameAbortedListener, [](auto&) { return "aborted"; });
    add(games.clientDataListener, [](auto& news) { return "data " + news.data(); });
  }
  std::vector<std::string> TakeHeard(const Device& device) {
    // Leaves an empty list behind, so a sentence is checked once and leftovers show up in the next
    // check.
    return std::exchange(heard[device.surroundings->name], {});
  }

  // What the server had told before has come when it answers.
  void Settle() {
    for (auto& device : {anna, ben}) Report(device, 1);
  }

  // Ben's joining fills the second seat and starts the game. Anna is asked to play at once, with
  // an empty state since nobody has moved. Both lists are empty on return.
  int64_t Start(const async::GameConfiguration& configuration = Table(2)) {
    int64_t game = Open(anna, configuration);
    EXPECT_EQ(Join(ben, game), 0);
    Settle();
    EXPECT_THAT(TakeHeard(anna), ElementsAre("created", "play after ''"));
    EXPECT_THAT(TakeHeard(ben), ElementsAre("created"));
    return game;
  }
  // 0, or the server's error.
  int Commit(const Device& device, int64_t game, int32_t turn, int32_t mover, const std::string& state,
             const std::string& summary = {}) {
    // -1 means that no answer has come yet; success and errors are both 0 or more.
    int result = -1;
    GameWorkflow::Commit commit{game, mover, state};
    // The order of play from the next seat on, with the mover last: 2, 3, 4, 1 after seat 1, and
    // 1, 2, 3, 4 after seat 4.
    for (int32_t i = 0; i < 4; ++i) commit.nextPlayerIds.push_back((mover + i) % 4 + 1);
    commit.nextSummaryData = summary;
    commit.turnIndex = turn;
    Games(device).CommitAction([&](auto error) { result = error.value_or(async::ErrorCode()); }, commit);
    Await([&] { return result >= 0; });
    Settle();
    return result;
  }
  // 0 when the game goes on, 1 when it was aborted, 100 plus the error when the request was
  // refused.
  int Forfeit(const Device& device, int64_t game) {
    int result = -1;
    Games(device).GameForfeit([&](auto error, auto isAborted) { result = error ? 100 + *error : *isAborted; }, game);
    Await([&] { return result >= 0; });
    Settle();
    return result;
  }
};

TEST_F(GameWorkflowTest, TurnsGoRoundUntilSomebodyHasLost) {
  int64_t game = Start();
  // The first move has turn index 1; the game stands at 0 until then.
  EXPECT_EQ(Commit(anna, game, 1, 1, "a"), 0);
  EXPECT_THAT(TakeHeard(anna), ElementsAre()) << "her own move isn't played twice";
  EXPECT_THAT(TakeHeard(ben), ElementsAre("1 played 'a'", "play after 'a'"));
  EXPECT_EQ(Commit(ben, game, 2, 2, "ab"), 0);
  EXPECT_THAT(TakeHeard(anna), ElementsAre("2 played 'ab'"));
  EXPECT_THAT(TakeHeard(ben), ElementsAre("play for 3")) << "a computer's player";
  EXPECT_EQ(Commit(ben, game, 3, 3, "abc"), 0);
  EXPECT_THAT(TakeHeard(anna), ElementsAre("3 played 'abc'", "play for 4"));
  // Ben sent this move himself but hears of it, since it is seat 3's; only a player's own move is
  // left out.
  EXPECT_THAT(TakeHeard(ben), ElementsAre("3 played 'abc'"));

  TessivarProto::StateSummary summary;
  // One score per seat: 100 for Anna, 20 for Ben, then the two bots.
  for (uint32_t score : {100, 20, 40, 60}) summary.add_scores(score);
  EXPECT_EQ(Commit(anna, game, 4, 4, "abcd", summary.SerializeAsString()), 0);
  EXPECT_THAT(TakeHeard(ben), ElementsAre("4 played 'abcd'"));
  std::vector<com::velmarch::FinalScore> scores(2);
  for (int32_t i = 0; i < 2; ++i) {
    scores[static_cast<size_t>(i)].set_player_id(i + 1);
    // Gives rank 4 - 0 = 4 to player 1 and 4 - 3 = 1 to player 2, which fits the scores: the most
    // points come last.
    scores[static_cast<size_t>(i)].set_game_rank(4 - 3 * i);
  }
  std::vector<int32_t> karma;
  auto onOutcome = [&](auto error, auto*, auto* changes) {
    // A failure here leaves only the lambda, so karma stays empty.
    ASSERT_FALSE(error);
    for (auto& change : *changes) karma.push_back(change.new_karma());
  };
  std::thread([&] { Games(anna).GameOver(onOutcome, game, scores); }).join();  // as a job does
  Await([&] { return !karma.empty(); });
  EXPECT_THAT(karma, ElementsAre(51, 51));
  EXPECT_EQ(Report(ben, game).status(), async::OUTCOME);
  Games(anna).GameOutcomeConfirmation(game, 1);
  Games(ben).GameOutcomeConfirmation(game, 2);
  // The game stays in OUTCOME until both players have confirmed. The report is fetched anew at
  // each try.
  Await([&] { return Report(anna, game).status() == async::OVER; });
}

TEST_F(GameWorkflowTest, AMoveThatDoesntFitIsRefused) {
  int64_t game = Start();
  EXPECT_EQ(Commit(ben, game, 1, 2, "x"), async::NOT_YOUR_TURN);
  EXPECT_EQ(Commit(ben, game, 1, 1, "x"), async::NOT_YOUR_TURN) << "for somebody else";
  // The next index is 1, so 0 is one that has already passed.
  EXPECT_EQ(Commit(anna, game, 0, 1, "x"), async::INDEX_CONFLICT);
  EXPECT_EQ(Commit(anna, game + 1, 1, 1, "x"), async::UNKNOWN_GAME);
  // None of the refused moves has advanced the game.
  EXPECT_EQ(Report(anna, game).turn_index(), 0);
  anna.Connection().Disconnect(false);
  Await([&] { return !anna.IsSignedIn(); });
  // Without a session the commit still completes, with an error, so its caller isn't left waiting.
  EXPECT_EQ(Commit(anna, game, 1, 1, "x"), async::WRONG_STATE);
}

TEST_F(GameWorkflowTest, AMoveWhoseAnswerIsLostCountsOnce) {
  int64_t game = Start();
  server.SetFaults({.losesCommitAnswer = true});
  bool isCompleted = false;
  GameWorkflow::Commit commit{game, 1, "a", {2, 3, 4, 1}, {}, 1};
  // Sent directly, because the Commit helper would wait for the answer that is lost here.
  Games(anna).CommitAction([&](auto) { isCompleted = true; }, commit);
  ASSERT_TRUE(clients.AwaitSignIns({anna}));
  EXPECT_FALSE(isCompleted);
  auto report = Report(anna, game);
  EXPECT_EQ(report.data(), "a") << "she sees that it arrived";
  // The first move took index 1, so sending that index again can't make a second move, even with
  // another state.
  EXPECT_EQ(Commit(anna, game, 1, 1, "b"), async::INDEX_CONFLICT);
  Settle();
  EXPECT_THAT(TakeHeard(ben), ElementsAre("1 played 'a'", "play after 'a'"));
}

TEST_F(GameWorkflowTest, WhoRunsOutOfTimeIsPlayedFor) {
  int64_t game = Start();
  server.Sleep(60);
  std::vector<int64_t> minutes;
  auto onClocks = [&](auto, auto* clocks) {
    // Rounds milliseconds up to whole minutes, so that the short time the test itself takes
    // doesn't matter: 7,139,500 left gives 7,199,499 / 60,000 = 119. Only the player on turn has
    // lost a minute.
    for (auto& clock : *clocks) minutes.push_back((clock.clock().remaining() + 59'999) / 60'000);
  };
  Games(ben).PlayerClocksStatus(onClocks, game);
  Await([&] { return !minutes.empty(); });
  EXPECT_THAT(minutes, ElementsAre(119, 120, 120, 120));
  server.Sleep(7200);
  Await([&] { return heard["Ben"].size() == 2; });
  EXPECT_THAT(TakeHeard(ben), ElementsAre("1 is replaced", "play for 1"));
  EXPECT_EQ(Commit(anna, game, 1, 1, "a"), async::YOU_RAN_OUT_OF_TIME);
  // Ben now moves for seat 1. The index is still 1, as running out of time is not a move.
  EXPECT_EQ(Commit(ben, game, 1, 1, "a"), 0);
}

TEST_F(GameWorkflowTest, OneMayGiveUp) {
  int64_t game = Start();
  // Ben is still there, so the game goes on without Anna.
  EXPECT_EQ(Forfeit(anna, game), false);
  EXPECT_THAT(TakeHeard(ben), ElementsAre("1 is replaced", "play for 1"));
  EXPECT_EQ(Forfeit(anna, game), 100 + async::WRONG_STATE);
  // He is the last person at the table, and his leaving aborts the game. Anna, though replaced, is
  // still told.
  EXPECT_EQ(Forfeit(ben, game), true);
  EXPECT_THAT(TakeHeard(anna), ElementsAre("aborted"));
}

TEST_F(GameWorkflowTest, AGameThatCannotWaitGoesOnWithoutWhoLostHisLink) {
  auto configuration = Table(2);
  configuration.set_game_mode(async::GameConfiguration::SYNCHRONOUS);
  Start(configuration);
  anna.Connection().HandlePause(true);
  Await([&] { return heard["Ben"].size() == 2; });
  EXPECT_THAT(TakeHeard(ben), ElementsAre("1 is replaced", "play for 1"));
  // The server may notice the lost link before the client does, and resuming is only of interest
  // once she is signed out.
  Await([&] { return !anna.IsSignedIn(); });
  anna.Connection().HandlePause(false);
  Await([&] { return anna.IsSignedIn(); });
  Settle();
  // On her return she is asked again for the move that is still hers, and hears nothing of having
  // been replaced.
  EXPECT_THAT(TakeHeard(anna), ElementsAre("play after ''"));
  EXPECT_THAT(TakeHeard(ben), ElementsAre("1 is back"));
}

TEST_F(GameWorkflowTest, TellsWhoLooksAtTheGame) {
  int64_t game = Start();
  GameWorkflow::Presences changes;
  // Subscribed before the game is entered, so that the first news can't be missed.
  Games(anna).PresenceDidChange.Subscribe(&anna.manager, [&](auto& news) { changes = news; });
  Games(anna).SwitchToGame(game);
  Await([&] { return !changes.empty(); });
  // Ben is online but has not switched to the game, which is present and not inGame.
  EXPECT_THAT(changes, ElementsAre(std::pair(1, Presence::inGame), std::pair(2, Presence::present)));
  Games(ben).SwitchToGame(game);
  Await([&] { return Games(anna).PlayerInGamePresence(2) == Presence::inGame; });
  ben.Connection().Disconnect(false);
  Await([&] { return Games(anna).PlayerInGamePresence(2) == Presence::absent; });
  Games(anna).LeaveGame(game + 1);  // another one: nothing happens
  EXPECT_EQ(Games(anna).PlayerInGamePresence(1), Presence::inGame);
  Games(anna).LeaveGame(game);
  // After leaving nothing is known any more, not even about oneself.
  EXPECT_EQ(Games(anna).PlayerInGamePresence(1), Presence::unknown);
}

TEST_F(GameWorkflowTest, PlayersPassDataToEachOther) {
  int64_t game = Start();
  int done = 0;
  // Counts successes only, so an error in either call keeps the wait below from being met.
  auto onDone = [&](auto error) { done += !error; };
  Games(anna).MulticastData(onDone, game, "hello", {2}, false);
  Games(anna).UpdateUserData(onDone, game, "mine", 1, false, false);
  Await([&] { return done == 2; });
  Settle();
  // The message reaches Ben by itself, while Anna's user data appears only in the report he asks
  // for.
  EXPECT_THAT(TakeHeard(ben), ElementsAre("data hello"));
  EXPECT_EQ(Report(ben, game).user_data(0).data(), "mine");
}

}  // namespace
