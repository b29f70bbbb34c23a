/*
 * Works the screens for online games as a player would, by tapping on labels and reading what is
 * shown, while other players act through connections of their own to the same test server. Anna
 * sits at the screen; reports are either fetched from the server or made up by hand and given to
 * the canvas, which opens the details popup. The tests check which buttons and texts it offers,
 * and what becomes of it when links break, guests come at an awkward moment, or an invitation
 * ends. The last one tries the popup for observers by itself.
 */
#include <gmock/gmock.h>

#include "foundation/screen/SceneTransitionManager.h"
#include "screens/table/TableExit.h"
#include "tests/support/HeadlessTable.h"
#include "tests/support/OnlineScreens.h"

using namespace Tessivar;
using Invitation = async::InvitationDetails;

namespace {

struct GameDetailsTest : OnlineScreens {
  void SetUp() override { Open(); }
  // Lets 30 steps pass before it taps, while driver.Tap strikes the screen as it stands.
  void Tap(const std::string& what) {
    driver.Step(30);
    driver.Tap(what);
  }
  // The names come in the order of this list, whatever their place on the screen, each followed by
  // a space. So a popup with two buttons gives "close resume ", and one without any gives an empty
  // string.
  std::string Buttons() {
    std::string shown;
    for (auto* button :
         {"close", "leave", "withdraw", "cancel", "decline", "earlyStart", "resume", "observe", "accept"}) {
      if (driver.IsThere(std::string("GameDetails/") + button)) shown += button + std::string(" ");
    }
    return shown;
  }
  // What the marks, the score and the clock of a seat say.
  std::string RowOf(const std::string& name) {
    // Goes from the label with the name up to the cell around it and collects the labels in there,
    // as in "[Ben][10]". The name must be on the screen, since the row is used unchecked.
    auto* row = driver.Get(name).FindInParents<OnlineGameDetailsPlayerTableViewCell>();
    std::string texts;
    for (auto* label : row->Owner().FindAllInChildren<Engine::Label>()) texts += "[" + label->Text() + "]";
    return texts;
  }
  // As it stands before the guest has answered.
  async::StatusReport Invitation(OstrelayManager& host, int32_t hostId, int32_t guestId) {
    // Two requests in a chain: the answer to the first brings the game's id, with which the second
    // asks for the report. The callbacks refer to locals, so the wait has to come before the
    // return. If no report arrives, the test fails but goes on with an empty one.
    std::optional<async::StatusReport> report;
    auto onReport = [&](auto, auto* answer) { report = *answer; };
    auto onEngaged = [&](auto, auto* game) { host.GeneralWorkflow()->GetGameInformation(onReport, game->game_id()); };
    host.GeneralWorkflow()->EngageGameWithFriends(onEngaged, OnlinePlayers::Table(2, {hostId, guestId}),
                                                  {guestId, 0, 0});
    EXPECT_TRUE(Await([&] { return report.has_value(); }));
    return report.value_or(async::StatusReport());
  }
  // Ben's game with Anna, by the server's numbers.
  static async::StatusReport Report(async::GameStatus status) {
    async::StatusReport report;
    report.set_game_id(255);
    report.set_status(status);
    *report.mutable_configuration() = OnlinePlayers::Table(2);
    for (auto& [id, name] : {std::pair(kBen, "Ben"), {kAnna, "Anna"}}) {
      auto& player = *report.add_players();
      // The list has already grown when its size is read, so numbers start at 1: Ben is 1 and Anna
      // is 2. The tests use these numbers for turns, clocks and confirmations.
      player.set_id(report.players_size());
      player.set_w_w_w_id(id);
      player.set_name(name);
    }
    return report;
  }
};

TEST_F(GameDetailsTest, OffersWhatCanBeDoneWithTheGameNow) {
  // Has to agree with the order in which Report adds the players.
  constexpr int32_t kAnnasNumber = 2;
  struct Case {
    async::GameStatus status;
    std::function<void(async::StatusReport&)> change;
    const char* buttons;
  };
  auto answer = [](async::StatusReport& report) {
    report.mutable_invitation()->add_confirmation()->set_player_id(kAnnasNumber);
  };
  // All cases are seen with Anna's eyes. A finished game can be resumed as long as she hasn't seen
  // its outcome, and a running one until she gives up. An invitation can be answered until her
  // confirmation is there; after that it can be cancelled if it came from her.
  const Case cases[] = {
      {async::IN_PROGRESS, {}, "close withdraw resume "},
      {async::IN_PROGRESS, [](auto& report) { report.add_forfeiters(kAnnasNumber); }, "close "},
      {async::NOT_STARTED, {}, "close resume "},
      {async::OUTCOME, [](auto& report) { report.add_outcome_not_seen(kAnnasNumber); }, "close resume "},
      {async::OUTCOME, {}, "close "},
      {async::WAITING_INVITATION, [](auto& report) { report.mutable_invitation()->set_invited_by(1); },
       "close decline accept "},
      {async::WAITING_INVITATION, answer, "close "},
      {async::WAITING_INVITATION,
       [&](auto& report) {
         // Anna has confirmed here as in the case before, so invited_by alone makes the
         // difference.
         answer(report);
         report.mutable_invitation()->set_invited_by(kAnnasNumber);
       },
       "close cancel "}};
  for (auto& [status, change, buttons] : cases) {
    auto report = Report(status);
    // An empty pair of braces in the table makes an empty function, and calling that would throw.
    if (change) change(report);
    Canvas().ResumeGame(report);
    EXPECT_EQ(Buttons(), buttons) << async::GameStatus_Name(status);
    Canvas().GameDetailsPopup()->Dismiss();
    // The old popup must be gone before the next report is shown, or Buttons could read the wrong
    // one.
    ASSERT_TRUE(Await([&] { return !Canvas().GameDetailsPopup(); }));
  }
}

TEST_F(GameDetailsTest, TellsOfEachSeatWhatBelongsToItsPlayer) {
  auto report = Report(async::IN_PROGRESS);
  auto settings = *OnlineGameSettings::Read(report.configuration().data());
  settings.set_seed(1234567);
  settings.mutable_players(2)->set_name("<u>Bot</u>");
  settings.mutable_players(3)->set_name("Rabbit");
  settings.clear_seat_to_player_index();
  // Maps seats to players: seat 1 belongs to player 3, the Rabbit, and seat 2 to player 1, Anna.
  // Scores go by seats, so 10, 20, 30 and 40 give Ben 10, the Rabbit 20 and Anna 30. Had they gone
  // by players, Anna would show 20.
  for (uint32_t index : {0, 3, 1, 2}) settings.add_seat_to_player_index(index);
  report.mutable_configuration()->set_data(settings.SerializeAsString());
  report.set_active_player(2);
  auto& clock = *report.add_clock();
  clock.set_player_id(2);
  // In milliseconds: 5,400,500 are 5400.5 seconds, shown as 1h 30m. Ben has no clock in the
  // report, so his row ends with the score.
  clock.mutable_clock()->set_remaining(5'400'500);
  TessivarProto::StateSummary summary;
  for (uint32_t score : {10, 20, 30, 40}) summary.add_scores(score);
  report.set_summary_data(summary.SerializeAsString());

  Canvas().ResumeGame(report);
  driver.Step();
  EXPECT_EQ(RowOf("Ben"), "[Ben][10]");
  EXPECT_EQ(RowOf("Anna"), "[Anna][Your turn][30][1h 30m]");
  EXPECT_EQ(RowOf("Rabbit"), "[Rabbit][20]");

  Tap("Evening");
  // The game's id 255 in hexadecimal. Tapping on it leads back to the seats.
  EXPECT_TRUE(driver.IsThere("#FF"));
  auto infos = driver.Get("GameDetails/infos").Find<Engine::Label>()->Text();
  EXPECT_THAT(infos, testing::HasSubstr("[InProgress]"));
  EXPECT_THAT(infos, testing::HasSubstr("active_player: 2"));
  // The name with markup in it must not reach the label as it is, or it would be taken for
  // formatting.
  EXPECT_THAT(infos, testing::Not(testing::HasSubstr("<u>Bot")));
  EXPECT_EQ(infos.find("1234567") != infos.npos, QlorLogger::IsDebugBuild());  // the seed gives all cards away
  Tap("#FF");
  EXPECT_TRUE(driver.IsThere("Anna"));
}

TEST_F(GameDetailsTest, ATableWaitsUntilItsHostBeginsWithoutTheOthers) {
  auto& ben = Connect(kBen);
  ASSERT_TRUE(EnterLobby(ben));
  driver.Tap("New game");
  driver.Tap("Play");
  ASSERT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  EXPECT_EQ(Buttons(), "leave ");
  EXPECT_TRUE(driver.IsThere("Free"));

  auto shown = Canvas().GameDetailsPopup()->GameDetails()->game_id();
  ben.LobbyWorkflow()->JoinGame({}, shown, "");
  ASSERT_TRUE(Sees("Start now"));
  EXPECT_TRUE(driver.IsThere("Ben"));
  // News of another table, with the next id, must leave the one on the screen alone.
  async::GameDetails other;
  other.set_game_id(shown + 1);
  application.OstrelayManager()->LobbyWorkflow()->NewPlayer(other, 1);
  EXPECT_EQ(Canvas().GameDetailsPopup()->GameDetails()->game_id(), shown);

  Tap("Start now");
  // The screen can be there before its controller, so both are waited for.
  EXPECT_TRUE(Await([&] { return GameScreen::FindGameScreen() && GameScreen::FindGameScreen()->GameController(); }));
}

// Ben's table has room for three people.
TEST_F(GameDetailsTest, WhoLosesHisLinkAtATableFindsItAgain) {
  Add({.id = 9, .name = "Cleo"});
  auto& ben = Connect(kBen);
  auto& cleo = Connect(9);
  ASSERT_TRUE(EnterLobby(ben) && EnterLobby(cleo));
  auto& anna = *application.OstrelayManager();
  auto isInLobby = [&] {
    return anna.LobbyWorkflow()->State() == LobbyWorkflow::LobbyState::InLobby &&
           !anna.LobbyWorkflow()->LobbyGames().empty();
  };
  int64_t table = 0;
  // Ben opens a table for three and Anna joins him, which leaves one seat free, so no game begins
  // while the cases below run. The id is kept to recognise the table later.
  auto sit = [&] {
    std::optional<async::GameDetails> game;
    ben.LobbyWorkflow()->CreateGame([&](auto, auto* created) { game = *created; }, OnlinePlayers::Table(3), "");
    ASSERT_TRUE(Await([&] { return game.has_value(); }));
    table = game->game_id();
    Canvas().JoinGame(*game);
    ASSERT_TRUE(Sees("GameDetails/leave"));
    driver.Step(60);
  };
  // The refusal is set before the cut, so that it already meets the first attempt to come back and
  // the message can be seen.
  auto loseLink = [&] {
    server.SetFaults({.connectsToRefuse = 1});
    server.CutLinks(kAnna);
    ASSERT_TRUE(Sees("Finding the game server…"));
    driver.Step(30);
  };

  // The popup has to close during the pause; without this wait, the check for its return could be
  // met by the old one.
  auto lockPhone = [&] {
    anna.ServerConnection()->HandlePause(true);
    ASSERT_TRUE(Await([&] { return !Canvas().GameDetailsPopup(); }));
    anna.ServerConnection()->HandlePause(false);
  };
  auto seeLeaderboards = [&] {
    loseLink();
    driver.Tap("leaderboards");
    ASSERT_TRUE(Await(isInLobby));
    driver.Step(60);
    driver.Tap("back");
  };
  // Anna leaves the screen while the link is down. The faults are cleared before she comes back
  // through the menu.
  auto comeAgain = [&] {
    loseLink();
    driver.Tap("back");
    server.SetFaults({});
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
  };
  // A table for two is full as soon as Anna joins, so this game begins at once. Quitting waits for
  // the end of the transition and has to bring her back to the first table.
  auto playAnother = [&] {
    auto join = [&](auto, auto* game) { anna.LobbyWorkflow()->JoinGame({}, game->game_id(), ""); };
    ben.LobbyWorkflow()->CreateGame(join, OnlinePlayers::Table(2), "");
    ASSERT_TRUE(Await([&] {
      return GameScreen::FindGameScreen() && GameScreen::FindGameScreen()->GameController() &&
             !application.SceneTransitionManager()->IsTransitioning();
    }));
    TableExit::Quit(GameScreen::FindGameScreen()->GameController().get());
  };
  const std::pair<const char*, std::function<void()>> cases[] = {{"she waits", loseLink},
                                                                 {"her phone is locked", lockPhone},
                                                                 {"she looks at the leaderboards", seeLeaderboards},
                                                                 {"she comes again", comeAgain},
                                                                 {"another game begins", playAnother}};
  // However the link was lost, the popup must come back by itself with the same table. Leaving it
  // at the end gives the next case a fresh start.
  for (auto& [what, loseAndReturn] : cases) {
    SCOPED_TRACE(what);
    sit();
    loseAndReturn();
    ASSERT_TRUE(Sees("GameDetails/leave"));
    EXPECT_EQ(Canvas().GameDetailsPopup()->GameDetails()->game_id(), table);
    driver.Step(60);
    driver.Tap("GameDetails/leave");
    ASSERT_TRUE(Await([&] { return !Canvas().GameDetailsPopup(); }));
  }

  sit();
  // With no answer from the server, the request to leave stays open while Escape is pressed again.
  // The 30 steps give a second request time to turn up before they are counted.
  server.SetFaults({.isSilent = true});
  int requests = CountOf("LobbyLeaveGameRequest");
  for (int i = 0; i < 3; ++i) driver.Press("Escape");  // once is enough
  ASSERT_TRUE(Await([&] { return CountOf("LobbyLeaveGameRequest") > requests; }));
  driver.Step(30);
  EXPECT_EQ(CountOf("LobbyLeaveGameRequest"), requests + 1);
  loseLink();
  ASSERT_TRUE(Await(isInLobby));
  driver.Step(60);
  // She had asked to leave before the link broke, so the table mustn't come back as it did above.
  EXPECT_FALSE(driver.IsThere("GameDetails"));

  // Cleo takes the third seat while Anna is away, and Anna must still get into the game that
  // begins.
  sit();
  loseLink();
  cleo.LobbyWorkflow()->JoinGame({}, table, "");
  EXPECT_TRUE(Await([&] { return GameScreen::FindGameScreen() && GameScreen::FindGameScreen()->GameController(); }));
}

// Each time the server has heard of it, but not yet her device.
TEST_F(GameDetailsTest, SomebodySitsDownAtTheMomentInWhichTheHostStartsOrLeaves) {
  Add({.id = 9, .name = "Cleo"});
  Add({.id = 10, .name = "Dora"});
  driver.Tap("New game");
  driver.Tap("Play");
  ASSERT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  auto id = Canvas().GameDetailsPopup()->GameDetails()->game_id();
  std::vector<OstrelayManager*> guests;
  for (int32_t guest : {kBen, 9, 10}) {
    guests.push_back(&Connect(guest));
    ASSERT_TRUE(EnterLobby(*guests.back()));
  }
  // Spins until the server has counted the request, without running a frame, so Anna's screen
  // can't learn of the guest. The count is guest + 1, so the guests have to sit down in order: 0,
  // 1, 2.
  auto sitDown = [&](size_t guest) {
    guests[guest]->LobbyWorkflow()->JoinGame({}, id, "");
    while (CountOf("LobbyJoinGameRequest") < static_cast<int>(guest) + 1) std::this_thread::yield();
  };
  // Calls the button's handler directly, as the steps in Tap would let the news arrive first.
  auto press = [&](const char* button) { driver.Get<Engine::Button>(button).clicked(); };
  sitDown(0);
  ASSERT_TRUE(Sees("Start now"));
  sitDown(1);
  // Anna still sees one guest when she starts, but the server knows of two. Nothing begins; she is
  // told, and then finds Cleo at the table with both buttons still there.
  press("Start now");
  EXPECT_TRUE(Sees("Somebody has just come or left. Look who sits here now."));
  Tap("OK");
  driver.Step(30);
  EXPECT_EQ(Buttons(), "leave earlyStart ");
  EXPECT_TRUE(driver.IsThere("Cleo"));
  sitDown(2);
  // The third guest has set the game going, so leaving comes too late: the game opens, and no
  // alert troubles her.
  press("leave");
  EXPECT_TRUE(Await([&] { return GameScreen::FindGameScreen() != nullptr; }));
  EXPECT_FALSE(driver.IsThere("Alert"));
}

TEST_F(GameDetailsTest, AnInvitationIsAcceptedAndWhatFailsIsSaid) {
  Canvas().ResumeGame(Invitation(Connect(kBen), kBen, kAnna));
  driver.Step();
  EXPECT_EQ(RowOf("Anna"), "[Anna][Invitation][2h]");
  Tap("Accept");
  EXPECT_TRUE(Sees("GameDetails/resume"));
  Canvas().ResumeGame(Report(async::WAITING_INVITATION));  // one that the server doesn't know
  driver.Step(60);
  Tap("Accept");
  EXPECT_TRUE(Sees("This table isn’t open any more."));
  Tap("OK");
  driver.Step(60);
  Canvas().ResumeGame(Report(async::IN_PROGRESS));  // nor this one
  driver.Step(60);
  Tap("Give up");
  EXPECT_TRUE(Sees("UnknownGame"));
  Tap("OK");

  // Has no id that the server knows. Two of four seats are taken and Anna is first, so the popup
  // offers a start that must then fail.
  async::GameDetails gone;
  *gone.mutable_configuration() = OnlinePlayers::Table(4);
  for (int32_t account : {kAnna, kBen}) gone.add_players()->set_w_w_w_id(account);
  driver.Step(30);
  Canvas().JoinGame(gone);
  Tap("Start now");
  EXPECT_TRUE(Sees("This table isn’t open any more."));
}

TEST_F(GameDetailsTest, WhoeverWaitsForAnInvitationHearsThatItIsOver) {
  auto& ben = Connect(kBen);
  auto& anna = *application.OstrelayManager();
  struct Case {
    const char* what;
    bool isAnnaHost;
    std::function<void(int64_t gameId)> end;
    const char* title;  // none for whoever ended it himself
  };
  auto benAnswers = [&](int64_t id) { ben.GeneralWorkflow()->AnswerInvitation({}, id, false); };
  auto benCallsOff = [&](int64_t id) { ben.GameWorkflow()->GameForfeit({}, id); };
  // The button is copied into the inner function, which is called long after tap has returned.
  auto tap = [&](const char* button) { return [this, button](int64_t) { Tap(button); }; };
  const Case cases[] = {{"a friend declines", true, benAnswers, "Invitation declined"},
                        {"the host calls it off", false, benCallsOff, "No seat here"},
                        {"she calls it off", true, tap("Call off"), nullptr},
                        {"she declines", false, tap("Decline"), nullptr}};
  for (auto& [what, isAnnaHost, end, title] : cases) {
    SCOPED_TRACE(what);
    auto report = isAnnaHost ? Invitation(anna, kAnna, kBen) : Invitation(ben, kBen, kAnna);
    Canvas().ResumeGame(report);
    driver.Step(60);
    end(report.game_id());
    ASSERT_TRUE(Await([&] { return !Canvas().GameDetailsPopup(); }));
    driver.Step(60);
    // An alert is for the one who didn't end it; whoever did so sees the popup close and nothing
    // more.
    EXPECT_EQ(driver.IsThere("Alert"), title != nullptr);
    if (!title) continue;
    EXPECT_TRUE(driver.IsThere(title));
    Tap("OK");
    driver.Step(60);
    // The old report is opened again though the invitation is over. The refusal must bear the same
    // title as the news did.
    Canvas().ResumeGame(report);  // she presses before the news is there
    driver.Step(60);
    Tap(isAnnaHost ? "Call off" : "Decline");
    EXPECT_TRUE(Sees(title));
    driver.Step(60);
    Tap("OK");
    driver.Step(60);
  }
}

TEST_F(GameDetailsTest, WhoMayWatchIsAskedOnlyForShortGames) {
  using Type = ObserversPopup::ObserversType;
  using Content = ObserversPopup::ObservedContentType;
  Engine::Template<ObserversPopup> popups;
  ASSERT_TRUE(ParseField("online/observers", popups));
  std::optional<std::pair<Type, Content>> chosen;
  auto open = [&](int32_t timeout) {
    // Forgets the last answer, or the wait after the second opening would end at once with the
    // first one.
    chosen.reset();
    popups.Instantiate().Init(Type::All, Content::PublicData, timeout, 3600, [&](auto type, auto content) {
      chosen = {type, content};
    });
    driver.Step(40);
  };
  open(3600);
  driver.Tap("Friends");
  driver.Tap("They see the players’ cards.");
  driver.Tap("OK");
  ASSERT_TRUE(Await([&] { return chosen.has_value(); }));
  EXPECT_EQ(*chosen, std::pair(Type::Buddies, Content::PrivateData));
  // The limit given to Init is 3600 and still counts as short; one second more and the choice of
  // friends is gone.
  open(3601);
  EXPECT_FALSE(driver.IsThere("Friends"));
  driver.Tap("Nobody");
  // Escape drops the tap on "Nobody" and hands back the values that Init was given.
  driver.Press("Escape");
  ASSERT_TRUE(Await([&] { return chosen.has_value(); }));
  EXPECT_EQ(*chosen, std::pair(Type::All, Content::PublicData));
}

}  // namespace
