/*
 * Plays through the lists of games that may be joined, resumed or watched, on the screens of one
 * application, while a second player, Ben, opens tables on the same test server. Ben must be let
 * in before a table is opened or the server is kept busy, since both go through his connection.
 * What the lists show is read back from their cells by name and compared in order. The tests of
 * late answers hold the server inside its callback for the beginning of a game, with two atomic
 * flags that its thread shares with the test's.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "tests/support/OnlineScreens.h"

using namespace Tessivar;
using testing::ElementsAre;

namespace {

struct GameListsTest : OnlineScreens {
  OstrelayManager* ben = nullptr;
  std::atomic<bool> isServerBusy, mayServerGoOn;

  void TearDown() override { mayServerGoOn = true; }  // a test that fails meanwhile must still end

  // A table of Ben's.
  int64_t OpenTable(const std::string& name, const std::function<void(async::GameConfiguration&)>& change = {}) {
    auto table = OnlinePlayers::Table(4);
    table.set_name(name);
    table.set_rules_engine_version(1);
    // Runs after the defaults, so a test can replace the version or the data and keep the rest.
    if (change) change(table);
    // 0 means that no answer has come yet. An answer without a game gives -1, which ends the wait
    // too and goes to the caller.
    int64_t id = 0;
    ben->LobbyWorkflow()->CreateGame([&](auto, auto* game) { id = game ? game->game_id() : -1; }, table, "");
    EXPECT_TRUE(Await([&] { return id != 0; }));
    return id;
  }
  void LetBenIn() {
    ben = &Connect(kBen);
    ASSERT_TRUE(EnterLobby(*ben));
  }
  // It answers nobody until it may go on.
  void KeepServerBusy() {
    // Both flags go back before the callback is set, because a test may keep the server busy
    // twice.
    isServerBusy = mayServerGoOn = false;
    server.SetBeginning([this](auto&) {
      for (isServerBusy = true; !mayServerGoOn;) std::this_thread::yield();
      return std::string();
    });
    // Creating this table takes the server into the callback. The test goes on only once it spins
    // there, or the next request might still be answered at once.
    ben->LobbyWorkflow()->CreateGame({}, OnlinePlayers::Table(1), "");
    ASSERT_TRUE(Await([&] { return isServerBusy.load(); }));
  }
  void OpenLists(const std::string& action = "joinresume") {
    Open();
    Canvas().PerformNavigationAction(action, false);
  }
  void LeaveTable() {
    driver.Step(60);
    driver.Tap("GameDetails/leave");
    ASSERT_TRUE(Await([&] { return !Canvas().GameDetailsPopup(); }));
  }
  void ComeAgain() {
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    ASSERT_TRUE(Sees("New game"));
    driver.Step(60);
  }
  // The names of the games that are shown.
  std::vector<std::string> Names() {
    std::vector<std::string> names;
    driver.Step(2);
    for (auto* cell : Canvas().Owner().FindAllInChildren<OnlineGameSetupJoinTableViewCell>()) {
      names.push_back(AppDriver::TextOf(*cell->Owner().FindChild("middle/words/name")));
    }
    return names;
  }
  bool Lists(const std::vector<std::string>& names) {
    // Reads the cells anew until the whole list matches, so a missing name, one too many or a
    // wrong order all keep it waiting.
    return Await([&] { return Names() == names; });
  }
};

TEST_F(GameListsTest, OpenTablesAreNarrowedDownAndJoined) {
  LetBenIn();
  OpenTable("From the future", [](auto& table) { table.set_rules_engine_version(2); });
  OpenTable("Evening");
  OpenTable("Proud", [](auto& table) { table.set_rated(true); });
  OpenTable("Odd", [](auto& table) { table.set_data(OnlinePlayers::OddTable().data()); });
  OpenLists();
  ASSERT_TRUE(Await([&] { return Names().size() == 4; }));
  OpenTable("Too good", [](auto& table) { table.set_min_karma(99); });
  // "From the future" was opened first but stands third: the two tables that offer no join button
  // come after the others. The one that asks for a karma of 99 is not expected at all.
  EXPECT_TRUE(Lists({"Evening", "Proud", "From the future", "Odd"}));

  for (auto* name : {"From the future", "Odd"}) {
    driver.Tap(name);
    EXPECT_FALSE(driver.IsThere("join")) << name;
  }
  driver.Tap("ranking");
  EXPECT_THAT(Names(), ElementsAre("Proud"));
  // One tap left only the rated table. After three in all the unrated "Evening" can show again,
  // which the search below needs.
  driver.Tap("ranking");
  driver.Tap("ranking");
  driver.Tap("search");
  // The text may stand in the middle of a name. With "ue" it becomes "venue", which no name
  // contains, and two Backspaces bring back "ven", so that "Evening" is there to be tapped.
  driver.Type("ven");
  EXPECT_THAT(Names(), ElementsAre("Evening"));
  driver.Type("ue");
  EXPECT_TRUE(driver.IsThere("No open game matches."));
  driver.Press("Backspace");
  driver.Press("Backspace");

  driver.Tap("Evening");
  EXPECT_TRUE(driver.IsThere("join"));
  auto& join = *driver.Get("join").Find<Engine::Button>();
  // Two clicks without a frame between them: the second must not send another request, hence the
  // count of 1 below.
  join.clicked();
  join.clicked();
  EXPECT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  EXPECT_EQ(CountOf("LobbyJoinGameRequest"), 1);
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(GameListsTest, AreThereAgainAfterTheLinkWasCutWhileTheyWereAskedFor) {
  LetBenIn();
  OpenTable("Evening");
  OpenLists();
  ASSERT_TRUE(Lists({"Evening"}));
  // Nothing is awaited between this reset and the cut, so the lists have no time to fill again
  // first.
  driver.Get<OnlineGameSetupJoinResumeController>("JoinResume").ResetController();
  server.SetFaults({.connectsToRefuse = 1});  // or it is back before anybody sees that it was gone
  server.CutLinks();
  ASSERT_TRUE(Sees("Finding the game server…"));
  ASSERT_TRUE(Sees("New game"));
  Canvas().PerformNavigationAction("joinresume", false);
  EXPECT_TRUE(Lists({"Evening"}));
}

TEST_F(GameListsTest, WhoAskedForASeatLeavesTheLobbyOnceHeIsAnswered) {
  LetBenIn();
  async::GameDetails table, gone;
  table.set_game_id(OpenTable("Evening"));
  gone.set_game_id(77);
  Open();
  // Of two seats that she asks for she has the first one.
  auto quick = OnlineGameSetupDataModel::CreateGameSetupDataModel("Online.Quick");
  for (int32_t seat : {1, 2, 3}) quick->SetUnknown(seat);
  // Both requests and the step back are made without waiting, so the answers find her already on
  // her way out.
  Canvas().JoinGame(table);
  Canvas().CreateGame(*quick);
  Canvas().PerformBackAction(false);
  // One request to leave gives back the second seat only; the first keeps her here, with its
  // details open.
  ASSERT_TRUE(Await([&] { return CountOf("LobbyLeaveGameRequest") == 1; }));
  EXPECT_EQ(Canvas().GameDetailsPopup()->GameDetails()->game_id(), table.game_id());
  LeaveTable();

  Canvas().JoinGame(gone);
  Canvas().PerformBackAction(false);
  // No table has the id 77, so there is no seat to hold her: she reaches the main menu, and no
  // alert follows her there.
  ASSERT_TRUE(Sees("Rulebook"));
  EXPECT_FALSE(driver.IsThere("Alert"));

  // A lost link takes the answer with it.
  ComeAgain();
  server.SetFaults({.isSilent = true});
  int joins = CountOf("LobbyJoinGameRequest");
  Canvas().JoinGame(table);
  driver.Tap("leaderboards");
  driver.Step(30);
  // The leaderboards wait behind their spinner while the join is unanswered. The cut below ends
  // that wait.
  EXPECT_TRUE(driver.IsThere("leaderboards/leaderboardsSpinner"));
  // The request must have reached the server before the link is cut, or there would be no answer
  // to lose.
  ASSERT_TRUE(Await([&] { return CountOf("LobbyJoinGameRequest") > joins; }));
  server.CutLinks(kAnna);
  ASSERT_TRUE(Sees("Leaderboards"));
  server.SetFaults({});
  driver.Step(60);
  driver.Tap("back");
  ASSERT_TRUE(Sees("GameDetails/leave"));
  EXPECT_EQ(Canvas().GameDetailsPopup()->GameDetails()->game_id(), table.game_id());
}

TEST_F(GameListsTest, ASeatThatComesTooLateIsGivenBackUnlessTheGameHasBegunWithIt) {
  LetBenIn();
  Open();
  auto joinAndGiveUp = [&](int people) {
    async::GameDetails table;
    // Opened before the server is kept busy, since opening a table waits for an answer.
    table.set_game_id(OpenTable("Evening", [&](auto& it) { it.set_data(OnlinePlayers::Table(people).data()); }));
    int requests = CountOf("LobbyLeaveGameRequest");
    KeepServerBusy();
    Canvas().JoinGame(table);
    driver.Press("Escape");
    // She is held back for 590 frames after Escape and let go within the next 60, answer or not.
    driver.Step(590);
    EXPECT_TRUE(driver.IsThere("New game"));
    driver.Step(60);
    EXPECT_TRUE(driver.IsThere("Rulebook"));
    mayServerGoOn = true;
    // Compared with the count from before, because this runs twice in one test.
    EXPECT_TRUE(Await([&] { return CountOf("LobbyLeaveGameRequest") > requests; }));
  };
  joinAndGiveUp(4);
  ComeAgain();
  // With Ben she fills a table for two, so the game begins despite her leaving. It is kept as the
  // unseen table, and going online again leads straight to its board.
  joinAndGiveUp(2);
  ASSERT_TRUE(Await([&] { return application.OstrelayManager()->LobbyWorkflow()->UnseenTable.has_value(); }));
  driver.Step(60);
  driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
  EXPECT_TRUE(Await([&] { return GameScreen::FindGameScreen() && GameScreen::FindGameScreen()->GameController(); }));
}

// Else all the lobby would read what she says at the table.
TEST_F(GameListsTest, WhoseGameBeginsBeforeHerSeatIsConfirmedLeavesTheLobby) {
  LetBenIn();
  OpenTable("Evening", [](auto& table) { table.set_data(OnlinePlayers::Table(2).data()); });
  Open();
  auto& lobby = *application.OstrelayManager()->LobbyWorkflow();
  ASSERT_TRUE(Await([&] { return !lobby.LobbyGames().empty(); }));
  async::GameCreatedRequest news;
  *news.mutable_details() = lobby.LobbyGames()[0];
  news.mutable_details()->add_players()->set_w_w_w_id(kAnna);
  KeepServerBusy();
  Canvas().JoinGame(lobby.LobbyGames()[0]);
  // The news is made up and handed over directly while the server is held, so it surely comes
  // before the answer to her join.
  application.OstrelayManager()->GameWorkflow()->gameCreatedListener(news);
  ASSERT_TRUE(Await([&] { return GameScreen::FindGameScreen() != nullptr; }));
  mayServerGoOn = true;
  EXPECT_TRUE(Await([&] { return lobby.State() == LobbyWorkflow::LobbyState::NotInLobby; }));
  // She leaves the lobby but keeps her seat, so no request to leave the game may go out.
  EXPECT_EQ(CountOf("LobbyLeaveGameRequest"), 0);
}

TEST_F(GameListsTest, OwnGamesComeFirstAndOpenTheirDetails) {
  ASSERT_TRUE(SignIn() && EnterLobby());
  LetBenIn();
  // Ben opens these tables and so is player 1; Anna, who joins, is player 2. Both are for two, so
  // her joining fills them.
  auto playFirst = [](int32_t firstPlayer) {
    return [firstPlayer](auto& table) {
      table.set_data(OnlinePlayers::Table(2).data());
      table.set_first_player(firstPlayer);
    };
  };
  auto join = [this](int64_t gameId) {
    bool isJoined = false;
    application.OstrelayManager()->LobbyWorkflow()->JoinGame([&](auto...) { isJoined = true; }, gameId, "");
    EXPECT_TRUE(Await([&] { return isJoined; }));
  };
  join(OpenTable("His turn", playFirst(1)));
  join(OpenTable("My turn", playFirst(2)));
  OpenTable("Open");
  OpenLists();
  // "My turn" was opened second but comes first, as the game that waits for her.
  EXPECT_TRUE(Lists({"My turn", "His turn", "Open"}));

  auto invitation = OnlinePlayers::Table(2, {kBen, kAnna});
  invitation.set_name("Come!");
  invitation.set_rules_engine_version(1);
  ben->GeneralWorkflow()->EngageGameWithFriends({}, invitation, {kAnna, 0, 0});
  EXPECT_TRUE(Lists({"My turn", "His turn", "Come!", "Open"}));
  EXPECT_TRUE(driver.IsThere("Invitation"));

  // What was chosen stays so while the lists change.
  driver.Tap("His turn");
  EXPECT_TRUE(driver.IsThere("Resume"));
  driver.Tap("Come!");
  EXPECT_TRUE(driver.IsThere("Details"));
  OpenTable("Another one");
  EXPECT_TRUE(Lists({"My turn", "His turn", "Come!", "Open", "Another one"}));
  // The button still acts on "Come!", which was chosen before the list grew.
  driver.Tap("resume");
  EXPECT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  Canvas().GameDetailsPopup()->Dismiss();
  ASSERT_TRUE(Await([&] { return !Canvas().GameDetailsPopup(); }));
  // The last report is that of the invitation, so its name is the one that disappears.
  ben->GameWorkflow()->GameForfeit({}, server.Reports().back().game_id());
  EXPECT_TRUE(Lists({"My turn", "His turn", "Open", "Another one"}));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(GameListsTest, GamesThatMayBeWatchedOpenTheirDetails) {
  Add({.id = 9, .name = "Cleo"});
  LetBenIn();
  auto& cleo = Connect(9);
  ASSERT_TRUE(EnterLobby(cleo));
  auto id = OpenTable("To be seen", [](auto& table) {
    table.set_data(OnlinePlayers::Table(2).data());
    table.set_lurkable(true);
    table.set_observable_by(async::GameConfiguration::ALL);
  });
  // Cleo takes the second of two seats, so the game can begin without Anna, who only watches. The
  // wait for the list below covers this answer too.
  cleo.LobbyWorkflow()->JoinGame({}, id, "");
  OpenLists("observe");
  ASSERT_TRUE(Lists({"To be seen"}));
  driver.Tap("To be seen");
  driver.Tap("join");
  EXPECT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  Canvas().PerformNavigationAction("menu", false);
  EXPECT_TRUE(Await([&] { return CountOf("SubscribeToObservableGameListRequest") == 2; }));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
