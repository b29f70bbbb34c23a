/*
 * Takes a player from the main menu through the online setup to the lobby and its tables, and back
 * again, while the server refuses connects, keeps silent, closes the lobby or cuts links. The
 * tests set such faults before they cut a link, so that the next attempt to connect meets them.
 * They then check the words on the screen and, where it matters, the number of requests that
 * reached the server. The last two tests need no application: they call the functions that sort
 * open games and that turn a slider's value into a time.
 */
#include <gtest/gtest.h>

#include <future>

#include "hub/ChatContentController.h"
#include "tests/support/OnlineScreens.h"

using namespace Tessivar;

namespace {

using OnlineSetupTest = OnlineScreens;

TEST_F(OnlineSetupTest, LeadsFromTheMainMenuToTheLobbyAndBack) {
  Open();
  EXPECT_FALSE(driver.IsThere("Watch games"));
  EXPECT_EQ(application.OstrelayManager()->LobbyWorkflow()->State(), LobbyWorkflow::LobbyState::InLobby);
  driver.Tap("New game");
  EXPECT_EQ(Canvas().OnlineGameSetupController(), OnlineGameSetupCanvas::ControllerType::NewGame);
  // Escape leads back one level only, from the form for a new game to the menu of the setup.
  driver.Press("Escape");
  EXPECT_EQ(Canvas().OnlineGameSetupController(), OnlineGameSetupCanvas::ControllerType::Menu);

  // Nothing is tapped after the cut: the screen has to find its own way back to the menu of the
  // setup.
  server.CutLinks();
  EXPECT_TRUE(Sees("Finding the game server…"));
  EXPECT_TRUE(Sees("New game"));
  driver.Tap("back");
  EXPECT_TRUE(Sees("Rulebook"));
  driver.Step(60);
  EXPECT_FALSE(driver.IsThere("OnlineGameSetup"));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(OnlineSetupTest, SaysSoWhenTheServerStaysAway) {
  Open();
  driver.Tap("New game");
  driver.Tap("Advanced");
  driver.Tap("private");
  // The popup is opened only to see that it does not outlive the screen beneath it when he is sent
  // back to the main menu.
  ASSERT_TRUE(driver.World().Find<PasswordPopup>());
  // More refusals than the application makes attempts before it gives up and shows the message.
  server.SetFaults({.connectsToRefuse = 1000});
  server.CutLinks();
  driver.SetStep(0.1f);
  EXPECT_TRUE(Sees("The service can’t be reached. Check your connection, then try again."));
  driver.Step(10);
  driver.Tap("OK");
  EXPECT_TRUE(Sees("Rulebook"));
  EXPECT_FALSE(driver.World().Find<PasswordPopup>());
}

TEST_F(OnlineSetupTest, AFirstLinkThatIsLostBeforeTheLobbyAnswersIsOpenedAgain) {
  auto& authentication = *application.OstrelayManager()->AuthenticationWorkflow();
  // The server falls silent at the moment the sign-in succeeds, so the request to enter the lobby
  // is the first to stay unanswered.
  auto signsIn = authentication.Authenticated.Subscribe(&authentication, [&] { server.SetFaults({.isSilent = true}); });
  ASSERT_TRUE(SignIn());
  driver.Step(60);
  driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
  ASSERT_TRUE(Await([&] { return CountOf("EnterLobbyRequest") == 1; }));
  // Must end before the faults are cleared, or signing in over the new link would silence the
  // server again.
  signsIn.End();
  server.SetFaults({});
  server.CutLinks();
  EXPECT_TRUE(Sees("New game"));
}

// Else all the lobby would read what he says there.
TEST_F(OnlineSetupTest, WhoGoesOnToATableBeforeTheLobbyAnswersTalksAtThatTable) {
  auto& ben = Connect(kBen);
  ASSERT_TRUE(SignIn() && EnterLobby() && EnterLobby(ben));
  auto& lobby = *application.OstrelayManager()->LobbyWorkflow();
  int64_t id = 0;
  ben.LobbyWorkflow()->CreateGame([&](auto, auto* game) { id = game->game_id(); }, OnlinePlayers::Table(2), "");
  ASSERT_TRUE(Await([&] { return id != 0; }));
  // The second seat of a table for two, so the game begins and the server has a report of it to
  // switch to.
  lobby.JoinGame({}, id, "");
  lobby.ExitLobby({});
  auto isOutside = [&] { return lobby.State() == LobbyWorkflow::LobbyState::NotInLobby; };
  ASSERT_TRUE(Await(isOutside));
  driver.Step(60);
  driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
  // Checked without waiting, to be sure that he goes on to the table while the lobby still owes
  // its answer.
  ASSERT_EQ(lobby.State(), LobbyWorkflow::LobbyState::EnteringLobby);
  OnlineGameBridge::Current().SwitchToGame(server.Reports().back());
  Canvas().PerformNavigationAction("gamescreen", false);
  ChatContentController* chat = nullptr;
  // Assigns and tests at once, so that the pointer is set when the wait ends.
  ASSERT_TRUE(Await([&] { return (chat = driver.World().Find<ChatContentController>()) != nullptr; }));
  driver.Step(30);
  EXPECT_TRUE(Await(isOutside));
  EXPECT_EQ(chat->GameID(), id);

  bool isEntered = false;  // the answer may come as late as this
  // Enters once more while the table is on the screen and leaves as soon as the answer comes. The
  // chat must belong to the table throughout.
  lobby.EnterLobby([&](bool) {
    isEntered = true;
    lobby.ExitLobby({});
  });
  // Being outside is not enough, as the flag proves that the answer has really come.
  ASSERT_TRUE(Await([&] { return isEntered && isOutside(); }));
  EXPECT_EQ(chat->GameID(), id);
}

TEST_F(OnlineSetupTest, WhoSatAtATableWhenTheApplicationEndedFindsItAgain) {
  ASSERT_TRUE(SignIn() && EnterLobby());
  // The table is made past the setup screen, which therefore knows nothing of it, much as after a
  // new start. Opening the screen must then show the table without a tap.
  application.OstrelayManager()->LobbyWorkflow()->CreateGame({}, OnlinePlayers::Table(4), "");
  Open();
  EXPECT_TRUE(Sees("GameDetails/leave"));
}

TEST_F(OnlineSetupTest, WhoClosesTheSignInSheetIsBackInTheMenuWithoutAWord) {
  // Here nobody has signed in beforehand, so going online brings up the sheet.
  driver.Step(60);
  driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
  ASSERT_TRUE(Sees("DoYouHaveAnAccount"));
  driver.Step(60);
  driver.Tap("DoYouHaveAnAccount/close");
  ASSERT_TRUE(Sees("Rulebook"));
  driver.Step(60);
  EXPECT_FALSE(driver.IsThere("Alert"));
}

TEST_F(OnlineSetupTest, WhoeverHasLeftIsNotAskedToSignInAnyMore) {
  auto& gate = *application.OAuthGate();
  HideAccount();  // the leaderboards ask for it
  ASSERT_TRUE(SignIn());
  driver.Step(60);
  int sheets = 0;
  // Takes the place of the sign-in sheet and counts how often one would have been shown.
  gate.SetSSOHandler([&](auto, auto, auto) { ++sheets; });
  auto leave = [&](const char* screen, const char* inside) {
    std::promise<WebServer::Response> answer;
    // The reply waits until the promise is kept, so the test decides when the token's renewal
    // fails. The future is shared because a handler that may be copied cannot hold a plain one.
    web.On("/main/v2/oauth/token", [reply = answer.get_future().share()](auto&) { return reply.get(); });
    gate.ExpirePrivateToken();
    // Without a screen to tap, the way leads through the main menu into the online setup.
    screen ? driver.Tap(screen)
           : driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    ASSERT_TRUE(Sees(inside));
    driver.Step(60);
    if (screen) driver.Tap(inside);
    driver.Tap("back");
    ASSERT_TRUE(Sees("Rulebook"));
    // The failure arrives when he is back in the main menu. There it must not ask him to sign in,
    // so the count stays 0.
    answer.set_value({503, ""});
    EXPECT_TRUE(Await([&] { return !gate.IsRetrievingPrivateToken(); }));
    driver.Step(60);
    EXPECT_EQ(sheets, 0) << inside;
  };
  leave(nullptr, "Finding the game server…");
  leave("leaderboards", "day");
}

TEST_F(OnlineSetupTest, SaysSoWhenAnotherDeviceSignedIn) {
  Open();
  auto& link = *application.OstrelayManager()->ServerConnection();
  // Asks for the lists just as the server's error arrives. This must not end in a "Not Connected"
  // in the log.
  auto goOn = [this] { Canvas().PerformNavigationAction("joinresume", false); };  // while the link closes
  link.Received<async::ErrorRequest>().Subscribe(&link, goOn);
  // A second connection with the same account drives out the first.
  Connect(kAnna);
  EXPECT_TRUE(Sees("Your account has signed in on another device. Only one at a time can play online."));
  driver.Step(30);
  driver.Tap("OK");
  EXPECT_TRUE(Sees("Rulebook"));
  EXPECT_EQ(log.Errors().find("Not Connected"), std::string::npos);
}

TEST_F(OnlineSetupTest, SaysSoWhenTheServerDoesNotLetHimIntoTheLobbyAgain) {
  Open();
  driver.Tap("New game");
  driver.Tap("Play");
  // He sits at a table when the link goes, so the closed lobby meets someone with a game open and
  // not just the menu.
  ASSERT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  server.SetFaults({.isLobbyClosed = true});
  server.CutLinks();
  EXPECT_TRUE(Sees("The lobby can’t be entered right now. Please try again later."));
  driver.Step(30);
  driver.Tap("OK");
  EXPECT_TRUE(Sees("Rulebook"));
  EXPECT_FALSE(log.Has("Unhandled"));
}

TEST_F(OnlineSetupTest, WhoLeavesWithoutALinkIsNotLedBackIntoTheLobby) {
  Open();
  // One refused connect keeps him without a link long enough to see the message and tap back.
  server.SetFaults({.connectsToRefuse = 1});
  server.CutLinks();
  ASSERT_TRUE(Sees("Finding the game server…"));
  driver.Tap("back");
  ASSERT_TRUE(Sees("Rulebook"));
  // Counted after he has left, so that any later entry shows as a difference.
  int entered = CountOf("EnterLobbyRequest");
  bool isSignedIn = false;  // for something else
  // Something else brings the link back. It may sign him in, but must neither enter the lobby nor
  // subscribe to the presence service.
  application.CommunityHub()->RequireOnlineStatus<InternetConnectionWithOstrelayConnectionRequiredStatus>(
      [&] { isSignedIn = true; }, {});
  ASSERT_TRUE(Await([&] { return isSignedIn; }));
  driver.Step(60);
  EXPECT_EQ(CountOf("EnterLobbyRequest"), entered);
  EXPECT_FALSE(application.OstrelayManager()->GeneralWorkflow()->SubscribedToPresenceService());
}

TEST_F(OnlineSetupTest, WhoGoesBackAndForthIsFasterThanTheLobby) {
  auto goOnline = [this] {
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    // Expects the waiting text, so the server is silenced before each call.
    ASSERT_TRUE(Sees("Finding the game server…"));
    driver.Step(60);
  };
  auto goBack = [this] {
    driver.Tap("back");
    ASSERT_TRUE(Sees("Rulebook"));
  };
  Open();
  // His leaving stays unanswered, so he comes back while the lobby has not yet let him go.
  server.SetFaults({.isSilent = true});
  goBack();
  goOnline();
  EXPECT_FALSE(driver.IsThere("Alert"));
  server.SetFaults({});
  // The silent link never answers what was already asked; a new one lets him in.
  server.CutLinks();
  ASSERT_TRUE(Sees("New game"));

  goBack();
  // This time the lobby is really left first, so the silence below meets his entering and not his
  // leaving.
  ASSERT_TRUE(Await([&] {
    return application.OstrelayManager()->LobbyWorkflow()->State() == LobbyWorkflow::LobbyState::NotInLobby;
  }));
  server.SetFaults({.isSilent = true});
  goOnline();
  goBack();
  EXPECT_FALSE(log.Has("Trying to"));
}

TEST_F(OnlineSetupTest, LeaderboardsAndAchievementsLeadBackToIt) {
  Open();
  for (std::string screen : {"leaderboards", "achievements"}) {
    driver.Tap(screen);
    driver.Step(60);
    EXPECT_FALSE(driver.IsThere("OnlineGameSetup")) << screen;
    driver.Tap("back");
    ASSERT_TRUE(Sees("New game")) << screen;
    driver.Step(60);
  }
  // Two trips to other screens and back must not subscribe again.
  EXPECT_EQ(CountOf("SubscribePresenceServiceRequest"), 1);
}

TEST_F(OnlineSetupTest, AQuickGameTakesTheFirstPlaceThatIsGivenOrOpensATable) {
  auto& ben = Connect(kBen);
  ASSERT_TRUE(EnterLobby(ben));
  auto odd = OnlinePlayers::OddTable();
  // The same version as other tables, so that the version is not the reason why this one is passed
  // over.
  odd.set_rules_engine_version(1);
  ben.LobbyWorkflow()->CreateGame({}, odd, "");
  Open();
  auto& tables = application.OstrelayManager()->LobbyWorkflow()->LobbyGames();
  ASSERT_TRUE(Await([&] { return tables.size() == 1; }));
  driver.Tap("New game");
  driver.Tap("Play");
  ASSERT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  // One request is Ben's, the other his own: the odd table was not taken, so the quick game opened
  // a new one.
  EXPECT_EQ(CountOf("LobbyCreateGameRequest"), 2);
  ASSERT_TRUE(Await([&] { return ben.LobbyWorkflow()->LobbyGames().size() == 2; }));
  EXPECT_EQ(ben.LobbyWorkflow()->LobbyGames()[1].configuration().max_players(), 4);

  // Whoever comes back to the menu still sits there.
  ASSERT_TRUE(Await([&] { return tables.size() == 2; }));
  Canvas().PerformNavigationAction("newgame", false);
  auto quick = OnlineGameSetupDataModel::CreateGameSetupDataModel("Online.Quick");
  Canvas().AutoMatchGame(*quick);
  driver.Step(30);
  // Still the two from before: whoever sits at a table neither opens nor joins another.
  EXPECT_EQ(CountOf("LobbyCreateGameRequest") + CountOf("LobbyJoinGameRequest"), 2);
}

TEST_F(OnlineSetupTest, APrivateTableAsksForItsPasswordAndSaysWhyItRefuses) {
  auto& ben = Connect(kBen);
  ASSERT_TRUE(EnterLobby(ben));
  auto configuration = OnlinePlayers::Table(4);
  configuration.set_private_(true);
  std::optional<async::GameDetails> table;
  // An empty optional means no answer yet. A refusal fills it with empty details, so the wait ends
  // either way.
  ben.LobbyWorkflow()->CreateGame([&](auto, auto* game) { table = game ? *game : async::GameDetails(); }, configuration,
                                  "ahoy");
  ASSERT_TRUE(Await([&] { return table.has_value(); }));
  Open();

  auto write = [&](const std::string& password) {
    Canvas().JoinGame(*table);
    driver.Step(30);
    driver.Tap("field");
    driver.Type(password);
  };
  auto answer = [&](const std::string& password) {
    write(password);
    driver.Tap("OK");
    driver.Step(30);
  };
  answer("");
  EXPECT_EQ(CountOf("LobbyJoinGameRequest"), 0);
  answer("avast");
  EXPECT_TRUE(Sees("That isn’t the password."));
  // The message has to be closed before the next attempt can open the password popup again.
  driver.Step(30);
  driver.Tap("OK");
  driver.Step(30);
  write("ahoy");
  driver.Press("Enter");
  EXPECT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
}

TEST_F(OnlineSetupTest, FriendsTakeEmptySeatsThenThoseOfBots) {
  Open();
  driver.Tap("New game");
  driver.Tap("Friends");
  auto& form = *driver.Get("NewGame").FindInChildren<InviteGameSetupController>();
  auto person = [](int32_t id) {
    com::velmarch::Player player;
    player.set_w_w_w_id(id);
    player.set_name("Friend " + std::to_string(id));
    return player;
  };
  EXPECT_FALSE(form.CanSelectPlayer(person(kAnna)));
  EXPECT_FALSE(form.IsDataModelValid());  // three bots
  form.AddPlayerToSelection(person(kBen));
  EXPECT_TRUE(form.IsDataModelValid());
  form.AddPlayerToSelection(person(20));
  form.AddPlayerToSelection(person(21));
  // Ben, 20 and 21 have replaced the three bots, so no seat is left for a fourth friend.
  EXPECT_FALSE(form.CanSelectPlayer(person(22)));
  // Leaves an empty seat, with which the form is not valid, until 22 takes it.
  form.RemovePlayerFromSelection(person(20));
  EXPECT_FALSE(form.IsDataModelValid());
  form.AddPlayerToSelection(person(22));
  driver.Step(2);
  // From left to right the seats now hold 8, 22 and 21: the newcomer sits where 20 was and not at
  // the end.
  EXPECT_LT(driver.PixelsOf(driver.Get("Friend 8")).Center().x, driver.PixelsOf(driver.Get("Friend 22")).Center().x);
  EXPECT_LT(driver.PixelsOf(driver.Get("Friend 22")).Center().x, driver.PixelsOf(driver.Get("Friend 21")).Center().x);
}

TEST_F(OnlineSetupTest, WhoseAccountIsNotKnownYetIsTheHostOfHisTable) {
  HideAccount();
  Open();
  auto& ben = Connect(kBen);
  ASSERT_TRUE(EnterLobby(ben));
  driver.Tap("New game");
  driver.Tap("Play");
  ASSERT_TRUE(Await([&] { return Canvas().GameDetailsPopup() != nullptr; }));
  auto table = *Canvas().GameDetailsPopup()->GameDetails();
  // The name has to come from somewhere other than the hidden account.
  EXPECT_EQ(table.configuration().name(), "Anna’s game");
  ben.LobbyWorkflow()->JoinGame({}, table.game_id(), "");
  // This button shows that he is taken for the host, although the account is not known.
  EXPECT_TRUE(Sees("Start now"));
}

TEST(OnlineMatchingTest, PrefersTablesWithNearScores) {
  OnlineGameSetupCanvas::Games games;
  // The defaults make a table that anyone here may join, so 4, 5 and 6 each differ from 3 in one
  // point: rated, a karma of 60 against the user's 50, and version 2. None of them appears in the
  // results.
  auto add = [&](int64_t id, std::vector<double> scores, bool rated = false, int32_t karma = 0, int32_t version = 1) {
    auto& game = *games.Add();
    game.set_game_id(id);
    for (double score : scores) game.add_players()->set_rank_score(score);
    *game.mutable_configuration() = OnlinePlayers::Table(4);
    game.mutable_configuration()->set_rated(rated);
    game.mutable_configuration()->set_min_karma(karma);
    game.mutable_configuration()->set_rules_engine_version(version);
  };
  add(1, {2500});
  add(2, {-1, 1400});
  add(3, {1500});
  add(4, {1500}, true);
  add(5, {1500}, false, 60);
  add(6, {1500}, false, 0, 2);
  auto order = [&](double score, int32_t gamesPlayed) {
    com::velmarch::Player user;
    user.set_karma(50);
    user.set_rank_score(score);
    user.set_nb_games(gamesPlayed);
    std::vector<int64_t> ids;
    // Comes as a queue with the best match in front, so it is emptied to read the order.
    for (auto sorted = OnlineGameSetupCanvas::FilterAndSortMatchingOpenGames(games, false, user); !sorted.empty();
         sorted.pop()) {
      ids.push_back(sorted.front().game_id());
    }
    return ids;
  };
  // For a user with a score of -1 the games played decide. At 20 the table with 1500 is first and
  // the one with 2500 last; at 21 the latter leads. Table 2, with -1 and 1400, follows table 3
  // both times.
  EXPECT_EQ(order(-1, 20), (std::vector<int64_t>{3, 2, 1}));
  EXPECT_EQ(order(-1, 21), (std::vector<int64_t>{1, 3, 2}));
}

TEST(TimeoutPopupTest, GoesFromHoursToDays) {
  constexpr int32_t kMin = 7200, kMid = 14400, kMax = 1296000;
  // The middle of the slider is 14400, not the mean of both ends. A quarter gives 7200 + 7200 / 2
  // = 10800. Three quarters, halfway through the upper part, give 14400 + 1281600 × 0.5² = 334800,
  // so times there grow slowly at first and then faster.
  constexpr std::pair<float, int32_t> cases[] = {{0, kMin}, {0.25f, 10800}, {0.5f, kMid}, {0.75f, 334800}, {1, kMax}};
  for (auto [value, time] : cases) {
    EXPECT_EQ(TimeoutPopup::AsymmetricTimeFromSliderValue(value, kMin, kMid, kMax), time);
    // The way back must give the same value, so a change to one function needs its inverse in the
    // other.
    EXPECT_FLOAT_EQ(TimeoutPopup::AsymmetricSliderValueFromTime(time, kMin, kMid, kMax), value);
  }
}

}  // namespace
