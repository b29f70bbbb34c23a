/*
 * Plays online games through OnlineGameBridge, with a test server, several signed-in devices and
 * tables that need no screen. Each player gets a seat, where the device's news goes to the bridge
 * and the bridge passes the game on to the table; Meet brings the players together, and PlayUntil
 * lets their tables move until a condition holds. The tests then disturb this with cut links,
 * server faults, idle players or senseless records, and look at notices, moves, scores and the
 * log.
 */
#include "online/OnlineGameBridge.h"

#include <gmock/gmock.h>

#include <future>

#include "foundation/KeyValueStore.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "tests/support/HeadlessTable.h"
#include "tests/support/OnlinePlayers.h"

using namespace Tessivar;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

namespace {

// The bridge owns the table, so the reference is good as long as the bridge lives.
struct Seat {
  GameClients::Device device;
  HeadlessTable& table;
  std::unique_ptr<OnlineGameBridge> bridge;
};

struct BridgeTest : OnlinePlayers {
  std::vector<Seat> seats;

  // The store is shared by the whole process, so each test brings its own in memory and takes it
  // away at the end.
  BridgeTest() { KeyValueStore::SetInstance(std::make_shared<NonPersistentKeyValueStore>()); }
  ~BridgeTest() override { KeyValueStore::ResetInstance(); }

  // The bridge listens before the device connects, so that no news can slip by. The two waits keep
  // the order of sign-in, then lobby.
  Seat& Sit(int32_t id) {
    auto device = clients.Add(NameOf(id), id);
    auto table = std::make_unique<HeadlessTable>(id);
    auto& shown = *table;
    auto& seat = seats.emplace_back(Seat{device, shown, std::make_unique<OnlineGameBridge>(std::move(table))});
    auto* bridge = seat.bridge.get();
    bridge->ListenTo(device.manager);
    device.manager.GameWorkflow()->gameCreatedListener.Subscribe(
        bridge, [bridge](const async::GameCreatedRequest& news) { bridge->SwitchToGame(news.details()); });
    device.Connection().Connect();
    Await([&] { return device.IsSignedIn(); });
    Lobby(device).EnterLobby({});
    Await([&] { return IsInLobby(device); });
    return seat;
  }

  // In each round all tables play first and then isDone is asked. If time runs out, each seat adds
  // a failure that tells how it stands, but the test isn't stopped: the code after the call still
  // runs.
  void PlayUntil(const std::function<bool()>& isDone, double seconds = 600) {
    auto step = [&] {
      for (auto& seat : seats) seat.table.Play();
      return isDone();
    };
    if (clients.Await(step, seconds)) return;
    for (auto& seat : seats) {
      auto* game = seat.table.game ? seat.table.game->Game() : nullptr;
      ADD_FAILURE() << seat.table.account << (seat.device.IsSignedIn() ? " is" : " isn't")
                    << " signed in, his game has " << (game ? seat.table.game->Replay().ActionsCount() : 0)
                    << " moves, and " << (game && game->CurrentPlayer() ? game->CurrentPlayer()->Name() : "nobody")
                    << " must play";
    }
  }
  // Those that are lost soon don't come back at once.
  void MakeLinksLast() { clients.clock.Advance(10); }
  // Gives 0 while the table has no game yet, so a condition like Moves(0) > 4 may be asked from
  // the start.
  uint32_t Moves(size_t seat) const {
    auto& game = seats[seat].table.game;
    return game ? game->Replay().ActionsCount() : 0;
  }
  bool IsOver() const {
    return std::all_of(seats.begin(), seats.end(), [](auto& seat) { return seat.table.IsOver(); });
  }
};

constexpr auto kHuman = PlayerType::Human, kOpen = PlayerType::Unknown, kBot = PlayerType::Rabbit;

// They meet at one table; the first one opens it.
int64_t Meet(BridgeTest& test, const async::GameConfiguration& configuration, const std::vector<int32_t>& ids) {
  // Without room for all, a later Sit could move the earlier seats and leave references to them
  // dangling.
  test.seats.reserve(ids.size());
  for (int32_t id : ids) test.Sit(id);
  // Callers pass one id for each seat that isn't a bot's, so the last Join fills the table.
  int64_t game = test.Open(test.seats[0].device, configuration);
  for (size_t i = 1; i < ids.size(); ++i) EXPECT_EQ(test.Join(test.seats[i].device, game), 0);
  return game;
}

TEST_F(BridgeTest, FourPeoplePlayAWholeGameThoughTheirLinksAreCut) {
  int64_t id = Meet(*this, TableFor({kHuman, kOpen, kOpen, kOpen}), {kAnna, kBen, kCleo, kDora});
  // Five cuts, seven moves apart. Waiting for the notice makes sure that the first table has
  // noticed the cut before play goes on.
  for (uint32_t moves : {20, 27, 34, 41, 48}) {
    PlayUntil([&] { return Moves(1) > moves; });
    MakeLinksLast();
    server.CutLinks();
    Await([&] { return seats[0].table.notice == BridgedTable::Notice::WaitingOrBack; });
  }
  PlayUntil([&] { return Moves(1) > 60; });
  MakeLinksLast();
  server.SetFaults({.losesCommitAnswer = true});
  PlayUntil([&] { return IsOver(); });
  auto report = Report(seats[0].device, id);
  EXPECT_EQ(report.status(), async::OUTCOME);
  TessivarProto::StateSummary summary;
  ASSERT_TRUE(summary.ParseFromString(report.summary_data()));
  for (auto& seat : seats) {
    EXPECT_EQ(seat.table.Scores(), std::vector(summary.scores().begin(), summary.scores().end()));
    EXPECT_EQ(seat.table.notice, BridgedTable::Notice::None);
  }
  EXPECT_FALSE(clients.log.Has("IndexConflict")) << "nobody plays on with what he saw before his link was lost";
  // Both counts are taken before the cut, since only the growth matters: one new sign-in for each
  // of the four devices, and one question for each of the four reports fetched below. A bridge
  // that asked as well would make it more than four.
  int asked = CountOf("WhatsNewPussycatRequest"), signIns = CountOf("AsyncAuthRequest");
  MakeLinksLast();
  server.CutLinks();  // at the podium nothing is to come
  Await([&] { return CountOf("AsyncAuthRequest") >= signIns + 4; });
  Await([&] { return std::all_of(seats.begin(), seats.end(), [](auto& seat) { return seat.device.IsSignedIn(); }); });
  for (auto& seat : seats) Report(seat.device, id);
  EXPECT_EQ(CountOf("WhatsNewPussycatRequest"), asked + 4) << "these are the test's own";
}

TEST_F(BridgeTest, WhoeverIsThereMovesForBotsAndForThoseWhoseTimeIsOver) {
  int64_t id = Meet(*this, TableFor({kHuman, kBot, kOpen, kBot}), {kAnna, kBen});
  PlayUntil([&] { return Moves(0) > 12; });
  // Ben's table stops playing, and the wait ends when nothing is left waiting there and he is
  // asked to move. So it is his time that the sleep uses up.
  seats[1].table.isPlaying = false;
  PlayUntil([&] {
    auto* player = seats[1].table.waiting.empty() ? seats[1].table.game->CurrentPlayer() : nullptr;
    return player && player->Name() == "Ben" && seats[1].table.game->IsCurrentPlayerAsked();
  });
  server.Sleep(14400);  // Anna goes on alone
  PlayUntil([&] { return seats[0].table.IsOver(); });
  auto report = Report(seats[0].device, id);
  EXPECT_EQ(report.status(), async::OUTCOME);
  QuenlorNetProto::GameOnDisk record;
  TessivarProto::Settings settings;
  // The order counts: the settings lie inside the record and can be read only after it.
  ASSERT_TRUE(record.ParseFromString(report.data()) && settings.ParseFromString(record.opaque_settings()));
  // Name and type are joined to be compared at once: the seat still bears Ben's name, and its
  // public type is 0.
  EXPECT_EQ(settings.players(1).name() + std::to_string(settings.players(1).public_type()), "Ben0");
}

TEST_F(BridgeTest, NewsThatComesLateOrWithoutClocksChangesNothing) {
  Meet(*this, TableFor({kHuman, kOpen, kBot, kOpen}), {kAnna, kBen, kCleo});
  PlayUntil([&] { return Moves(0) > 4; });
  server.SetFaults({.tellsMovesLate = true, .hasOddClocks = true});
  PlayUntil([&] { return Moves(0) > 60 && Moves(1) > 60; });
  for (auto& seat : seats) {
    for (int32_t seconds : seat.table.clocks.remainingSeconds) EXPECT_GT(seconds, 7000);
  }
  EXPECT_EQ(clients.log.Count("IndexConflict"), 0);
  EXPECT_EQ(clients.log.Count("out of bounds"), 0);
}

// Nobody tells him whose time ran out last: he hears of it with his next move.
TEST_F(BridgeTest, AGameThatNobodyCanGoOnWithIsCoveredByItsEnd) {
  Meet(*this, TableFor({kHuman, kBot, kOpen, kBot}), {kAnna, kBen});
  auto &anna = seats[0], &ben = seats[1];
  // A seat is due when its table has nothing waiting and the player who is asked has the account
  // of that seat. The order of the checks keeps a table without a game from being touched.
  auto isDue = [](Seat& seat) {
    auto* game = seat.table.game.get();
    auto* player = game && seat.table.waiting.empty() && game->IsCurrentPlayerAsked() ? game->CurrentPlayer() : nullptr;
    return player && game->PlayerGameDataForPlayer(player)->playerDescriptor->QuenlorId() == seat.table.account;
  };
  // Ben goes first and Anna plays on without him until she is due too; then her time runs out as
  // well.
  for (auto* seat : {&ben, &anna}) {
    seat->table.isPlaying = false;
    PlayUntil([&] { return isDue(*seat); });
    server.Sleep(14400);
  }
  Await([&] { return ben.table.notice == BridgedTable::Notice::Aborted; });
  EXPECT_EQ(anna.table.notice, BridgedTable::Notice::None);
  anna.table.isPlaying = true;
  PlayUntil([&] { return anna.table.notice == BridgedTable::Notice::Aborted; });
}

TEST_F(BridgeTest, AMoveInAGameThatTheServerHasLostIsAnsweredByItsEnd) {
  Meet(*this, TableFor({kHuman, kOpen, kBot, kBot}), {kAnna, kBen});
  PlayUntil([&] { return Moves(0) > 4; });
  // Either table will do below, as it depends on the turn who moves next and gets the answer.
  server.ForgetGames();
  PlayUntil([&] {
    return std::any_of(seats.begin(), seats.end(),
                       [](auto& seat) { return seat.table.notice == BridgedTable::Notice::Aborted; });
  });
}

TEST_F(BridgeTest, WhoeverSignsInOnAnotherDeviceReadsThatAtHisTable) {
  Meet(*this, TableFor({kHuman, kOpen, kBot, kBot}), {kAnna, kBen});
  PlayUntil([&] { return Moves(0) > 0; });
  SignIn(kAnna);
  Await([&] { return seats[0].table.notice == BridgedTable::Notice::SignedInElsewhere; });
}

// A long game takes longer than a frame.
TEST_F(BridgeTest, GamesAreRebuiltWhileTheFramesGoOn) {
  int64_t id = Meet(*this, TableFor({kHuman, kOpen, kBot, kBot}), {kAnna, kBen});
  PlayUntil([&] { return Moves(0) > 4; });
  auto& anna = seats[0];
  anna.table.isPlaying = false;
  auto report = Report(anna.device, id);
  // A hundred jobs wait for one promise and keep the workers busy, so the rebuilding can't begin
  // before set_value. The report is fetched earlier, while jobs still run.
  std::promise<void> end;
  auto busy = end.get_future().share();
  for (int i = 0; i < 100; ++i) Engine::Jobs::Run([busy] { busy.wait(); });  // nobody else gets a turn
  // Emptied first, so that whatever is found here later comes from the switch.
  anna.table.waiting.clear();
  anna.bridge->SwitchToGame(report);
  for (int i = 0; i < 20; ++i) clients.world.Step(0.01f);
  EXPECT_TRUE(anna.table.waiting.empty());
  end.set_value();
  Await([&] { return !anna.table.waiting.empty(); });
}

// Other players may send anything.
TEST_F(BridgeTest, AStateThatNoRulesAllowStaysOutsideTheTable) {
  int64_t id = Meet(*this, TableFor({kHuman, kOpen, kBot, kBot}), {kAnna, kBen});
  auto &anna = seats[0], &ben = seats[1];
  ben.table.isPlaying = false;
  auto isBenDue = [&] { return ben.table.game && ben.table.waiting.empty() && ben.table.game->IsCurrentPlayerAsked(); };
  PlayUntil(isBenDue);
  auto good = ben.table.game->Replay().Save();
  // Raised before each use: with 10 moves made, the first commit is number 11 and the second 12.
  int32_t turn = static_cast<int32_t>(Moves(1));
  auto commit = [&](const std::string& state) {
    GameWorkflow::Commit commit{id, 2, state, {2}, "", ++turn};
    bool isDone = false;
    ben.device.manager.GameWorkflow()->CommitAction([&](auto error) { isDone = !error; }, commit);
    Await([&] { return isDone; });
  };
  // A copy, not a reference, as the checks below compare with the game shown before the bad
  // commit.
  auto shown = anna.table.game;
  commit("no record of any game");
  Await([&] { return clients.log.Count("can't be read") == 2; });  // on each device
  EXPECT_EQ(anna.table.game, shown);
  EXPECT_EQ(anna.table.notice, BridgedTable::Notice::None);

  // The same unreadable state is met once more, now by choice: the table says that there is
  // nothing to show, and the log gets no third line.
  anna.bridge->SwitchToGame(Report(anna.device, id));
  Await([&] { return anna.table.notice == BridgedTable::Notice::NothingToShow; });
  EXPECT_EQ(clients.log.Count("can't be read"), 2);
  good.set_game_id(id + 1);  // another of Anna's games: it stays out of it
  commit(good.SerializeAsString());
  PlayUntil([&] { return anna.table.notice == BridgedTable::Notice::None && anna.table.game != shown; });
  // The record said id + 1, but the table keeps the id under which the server sent it.
  EXPECT_EQ(anna.table.game->Game()->GameId(), id);
}

}  // namespace
