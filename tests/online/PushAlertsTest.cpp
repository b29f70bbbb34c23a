// Push messages about the user's games, from the device to the place that their alerts lead to.
#include <gmock/gmock.h>

#include "engine/core/Base64.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "hub/CommunityHubLauncher.h"
#include "online/PushNotifications.h"
#include "screens/table/TableEntrance.h"
#include "screens/table/TableExit.h"
#include "tests/support/HeadlessTable.h"
#include "tests/support/OnlineScreens.h"
#include "tests/support/TableGame.h"

using namespace Tessivar;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
using Event = async::GameNotification;

namespace {

// The answer comes within CheckDependencies itself, so nobody has to wait for it. The tests
// deliver messages and tokens by calling MessageReceived and TokenReceived on this object.
struct Phone : IPushService {
  void CheckDependencies(std::function<void(const std::string&)> onChecked) override { onChecked("available"); }
  void RequestPermission() override {}
};

// There before the application.
struct WithPhone {
  std::shared_ptr<Phone> phone = std::make_shared<Phone>();
  WithPhone() { IPushService::Current() = phone; }
  // Clears the global pointer, so a later test without a phone doesn't find this one.
  ~WithPhone() { IPushService::Current() = nullptr; }
};

// The order of the bases matters: WithPhone is built before OnlineScreens and destroyed after it,
// so the application has its push service from start to end.
struct PushAlertsTest : WithPhone, OnlineScreens {
  using ConnectionState = ServerConnection::ConnectionState;
  // Stays 0 until the server has answered CreateGame, which is how SetUp knows that the game
  // exists.
  int64_t gameId = 0;
  OstrelayManager* bensDevice = nullptr;

  ServerConnection& Link() { return *application.OstrelayManager()->ServerConnection(); }
  SceneTransitionManager& Scenes() { return *application.SceneTransitionManager(); }
  MainScreenCanvas& MainMenu() { return *driver.World().Find<MainScreenCanvas>(); }

  // Anna's game with Ben.
  void SetUp() override {
    ASSERT_TRUE(SignIn() && EnterLobby());
    auto& ben = Connect(kBen);
    bensDevice = &ben;
    ASSERT_TRUE(EnterLobby(ben));
    // One place is open, the Unknown one, beside Ben and two Rabbits. Anna's JoinGame below takes
    // it.
    ben.LobbyWorkflow()->CreateGame(
        [this](auto, auto* game) { gameId = game->game_id(); },
        TableFor({PlayerType::Human, PlayerType::Unknown, PlayerType::Rabbit, PlayerType::Rabbit}), "");
    ASSERT_TRUE(Await([&] { return gameId != 0; }));
    bool isJoined = false;
    application.OstrelayManager()->LobbyWorkflow()->JoinGame([&](auto...) { isJoined = true; }, gameId, "");
    ASSERT_TRUE(Await([&] { return isJoined; }));
    driver.SetStep(0.1f);
  }
  // The main menu, without a link.
  void StartAnew() {
    // A scene change left over from the previous case ends first, so that DisplayScene doesn't
    // come in the middle of it.
    AwaitScene();
    OnlineGameBridge::Current().LeaveTable();
    Scenes().DisplayScene("MainScreen", SceneTransitionManager::TransitionType::None, 0, true);
    Link().Disconnect(false);
    ASSERT_TRUE(Await([&] {
      return Link().State() == ConnectionState::NotConnected && !Scenes().IsTransitioning() &&
             driver.IsThere("Rulebook");
    }));
  }
  void AwaitScene() {
    // A failed ASSERT leaves only this helper: the failure is recorded, but the calling test goes
    // on.
    ASSERT_TRUE(Await([&] { return !Scenes().IsTransitioning(); }));
  }
  // Packs the event as the device gets it: a serialized message to Anna about gameId, in Base64,
  // under the key "data". It steps no frames, so callers have to wait for the effect.
  void Receive(Event::Event event) {
    async::GameNotification message;
    message.set_game_id(gameId);
    message.set_event(event);
    message.set_recipientvmrid(kAnna);
    phone->MessageReceived(IPushService::MessageData{{"data", Engine::Base64::Encode(message.SerializeAsString())}});
  }
  // The button can be there while scenes still change, so the tap waits for the end of that and
  // for five more frames.
  void Answer(const char* button) {
    ASSERT_TRUE(Sees(button)) << button;
    AwaitScene();
    driver.Step(5);
    driver.Tap(button);
  }
  void SitDownAtAnotherTable() {
    TableEntrance::Enter(SoloGame(4), "");
    AwaitScene();
  }
  // Doesn't wait for the scene change that it begins, and the SceneChange case counts on that. A
  // game screen must exist, as the pointer is used unchecked.
  static void LeaveTable() { TableExit::Quit(GameScreen::FindGameScreen()->GameController().get()); }

  // Polled while scenes change, when the screen or its controller may be missing, hence the null
  // checks. The id is compared because another table may be open.
  bool IsAtTable() {
    auto* screen = GameScreen::FindGameScreen();
    return screen && screen->GameController() && screen->GameController()->Game()->GameId() == gameId;
  }
  // Each link of this chain can be null until the popup has its report. A popup about another game
  // doesn't count.
  bool SeesDetails() {
    auto* setup = driver.World().Find<OnlineGameSetupCanvas>();
    auto* popup = setup ? setup->GameDetailsPopup() : nullptr;
    return popup && popup->StatusReport() && popup->StatusReport()->game_id() == gameId;
  }
};

TEST_F(PushAlertsTest, LeadToTheGameOrToItsDetailsFromEverywhere) {
  enum Place { Menu, LocalSetup, Lobby, Table, SceneChange };
  struct Case {
    Event::Event event;
    Place place;
    const char *title, *button;
  };
  // Each of the five places comes twice, once with "Go there", which leads to the table, and once
  // with "Show", which leads to the details. The last row uses the enum's zero value.
  constexpr Case cases[] = {{Event::YOUR_TURN, Place::Menu, "It’s your turn", "Go there"},
                            {Event::GAME_OVER, Place::LocalSetup, "The game is over", "Go there"},
                            {Event::YOUR_TURN_INVITE, Place::Lobby, "It’s your turn", "Go there"},
                            {Event::YOUR_TURN_ROBOT, Place::Table, "It’s your turn", "Go there"},
                            {Event::YOUR_TURN, Place::SceneChange, "It’s your turn", "Go there"},
                            {Event::CONFIRM_INVITATION, Place::Menu, "You are invited", "Show"},
                            {Event::INVITEE_ACCEPTED, Place::LocalSetup, "Invitation accepted", "Show"},
                            {Event::INVITEE_DECLINED, Place::Lobby, "Invitation declined", "Show"},
                            {Event::CONFIRM_INVITATION, Place::Table, "You are invited", "Show"},
                            {Event::Event(), Place::SceneChange, "NoEvent", "Show"}};
  for (auto& [event, place, title, button] : cases) {
    SCOPED_TRACE(std::string(title) + ", from place " + std::to_string(place));
    // All cases share one gameId, so without a new start the table or popup of the case before
    // would satisfy the final check at once.
    StartAnew();
    if (place == LocalSetup) MainMenu().PerformNavigationAction(NavigationAction::LocalGameSetup);
    if (place == Lobby) MainMenu().PerformNavigationAction(NavigationAction::OnlineGameSetup);
    EXPECT_TRUE(place != Lobby || Sees("New game"));
    if (place == Table || place == SceneChange) SitDownAtAnotherTable();
    if (place == SceneChange) LeaveTable();
    Receive(event);
    EXPECT_TRUE(Sees(title));
    Answer(button);
    if (place == Table) {  // it isn't taken from him
      // 30 frames of 0.1 give the application time to switch tables, which it must not do. The
      // answer is kept until he leaves, and only then does the final check find the game.
      driver.Step(30);
      EXPECT_FALSE(IsAtTable());
      LeaveTable();
    }
    EXPECT_TRUE(Await([&] { return std::string(button) == "Show" ? SeesDetails() : IsAtTable(); }));
  }
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(PushAlertsTest, ShowTheGameAsItStandsWhenThePlayerGetsThere) {
  StartAnew();
  SitDownAtAnotherTable();
  Receive(Event::INVITEE_ACCEPTED);
  Answer("Show");
  bool hasGivenUp = false;
  // Ben gives up after Anna's answer but before she leaves her table. The one forfeiter expected
  // at the end shows that the details are as of her arrival, not as of the message.
  bensDevice->GameWorkflow()->GameForfeit([&](auto...) { hasGivenUp = true; }, gameId);
  ASSERT_TRUE(Await([&] { return hasGivenUp; }));
  LeaveTable();
  ASSERT_TRUE(Await([&] { return SeesDetails(); }));
  EXPECT_EQ(driver.World().Find<OnlineGameSetupCanvas>()->GameDetailsPopup()->StatusReport()->forfeiters_size(), 1);
}

TEST_F(PushAlertsTest, WhoGoesToAGameFindsTheTableAgainAtWhichSheWaited) {
  bool isOpen = false;
  // A second table, opened by Anna herself. It has to outlast the disconnection in StartAnew and
  // her visit to Ben's game.
  application.OstrelayManager()->LobbyWorkflow()->CreateGame([&](auto...) { isOpen = true; }, OnlinePlayers::Table(4),
                                                             "");
  ASSERT_TRUE(Await([&] { return isOpen; }));
  StartAnew();
  MainMenu().PerformNavigationAction(NavigationAction::OnlineGameSetup);
  ASSERT_TRUE(Sees("GameDetails/leave"));
  Receive(Event::YOUR_TURN);
  Answer("Go there");
  ASSERT_TRUE(Await([&] { return IsAtTable(); }));
  // IsAtTable looks at the game's id only, so it can be true before the scene change is over.
  AwaitScene();
  LeaveTable();
  EXPECT_TRUE(Sees("GameDetails/leave"));
}

TEST_F(PushAlertsTest, LaterClosesTheLinkUnlessSomebodyElseNeedsIt) {
  StartAnew();
  Receive(Event::YOUR_TURN);
  Answer("Later");
  EXPECT_TRUE(Await([&] { return Link().State() == ConnectionState::NotConnected; }));

  Receive(Event::YOUR_TURN);
  ASSERT_TRUE(Sees("Later"));
  // The online setup now needs the link as well, so "Later" may not close it this time.
  MainMenu().PerformNavigationAction(NavigationAction::OnlineGameSetup);
  ASSERT_TRUE(Sees("New game"));
  Answer("Later");
  // An Await for Connected would succeed at once and prove nothing. The frames give a wrong
  // closing time to begin, and IsClosing catches one that has begun but isn't finished.
  driver.Step(30);
  EXPECT_EQ(Link().State(), ConnectionState::Connected);
  EXPECT_FALSE(Link().IsClosing());
}

TEST_F(PushAlertsTest, MessagesThatComeBeforeThePanelRunsAreToldOnceItDoes) {
  StartAnew();
  auto& launcher = *application.CommunityHubLauncher();
  launcher.StopCommunityHub();
  for (auto event : {Event::YOUR_TURN, Event::GAME_OVER}) {
    Receive(event);
    // Ten frames keep the two messages apart, so they aren't merged as messages in quick
    // succession are.
    driver.Step(10);
  }
  launcher.LaunchCommunityHub();
  EXPECT_TRUE(Sees("The game is over"));  // the last one stays
  Answer("Later");
  // A message that has been answered must not come back when the panel is started again.
  launcher.StopCommunityHub();
  launcher.LaunchCommunityHub();
  driver.Step(60);
  EXPECT_FALSE(driver.IsThere("Later"));
}

// Of messages in quick succession only the last one counts.
TEST(PushMessagesTest, AreToldToTheApplication) {
  // Declared before the app for the same reason as the bases of PushAlertsTest: locals are
  // destroyed in reverse order.
  WithPhone device;
  SignedInApp app;
  std::vector<std::string> told;
  auto& center = app.application.NotificationCenter();
  auto observe = [&](const char* name) {
    return center.AddObserver(
        device.phone.get(), name, NotificationHandler([&told](const Notification& posted) {
          // Messages about games are noted by their id, others by their first value. The cast to a
          // reference throws if something else is posted, so a wrong type can't pass unnoticed.
          auto* game = dynamic_cast<const OstrelayNotification*>(&posted);
          told.push_back(game ? std::to_string(game->GameNotification().game_id())
                              : dynamic_cast<const PushNotification&>(posted).MessageData().begin()->second);
        }));
  };
  auto games = observe(OstrelayNotification::Identifier), others = observe(PushNotification::Identifier);
  auto receive = [&](const std::string& key, const std::string& value) {
    device.phone->MessageReceived(IPushService::MessageData{{key, value}});
    app.driver.Step(6);
  };
  auto game = [](int64_t id) {
    async::GameNotification message;
    message.set_game_id(id);
    return Engine::Base64::Encode(message.SerializeAsString());
  };
  // Game 2 replaces game 1 before that is told. "sale" is of the other kind: it neither waits for
  // game 2 nor replaces it, so it is told first, and the empty message adds nothing.
  receive("data", game(1));
  receive("data", game(2));
  receive("news", "sale");
  device.phone->MessageReceived(std::nullopt);
  app.driver.Step(12);
  EXPECT_THAT(told, testing::ElementsAre("sale", "2"));
  // The tilde is no Base64 character, so this can't be decoded. It must be logged once.
  receive("data", "~");
  app.driver.Step(20);
  EXPECT_EQ(app.log.Count("A push message from Ostrelay can't be read"), 1);
  device.phone->TokenReceived("here");
  EXPECT_EQ(app.application.OstrelayManager()->AuthenticationWorkflow()->PushNotificationToken, "here");
}

}  // namespace
