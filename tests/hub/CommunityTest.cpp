/*
 * Plays through whole visits with the real application, a web service and a game server, by
 * tapping, typing and reading the screen. Start composes the app with the addresses of both
 * servers, and Restart carries its saved files over to a new run. Connect adds another person's
 * device that talks to the same game server. Everything on the screen depends on servers, so the
 * helpers wait for a control before they use it.
 */
#include <gtest/gtest.h>

#include "engine/platform/Network.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "screens/menu/MainScreenCanvas.h"
#include "server/ChatWorkflow.h"
#include "tests/support/ComposeWithServices.h"
#include "tests/support/FocusDevice.h"
#include "tests/support/GameClient.h"
#include "tests/support/OpeningLink.h"
#include "webservices/OAuthGate.h"
#include "webservices/User.h"

using namespace Tessivar;

namespace {

constexpr int32_t kBenno = 1002;

// The whole application against both servers, and other people's devices.
struct CommunityTest : testing::Test {
  LogCapture log;
  WebService web;
  GameServer server{[this](auto& token) { return AccountOf(token); }};
  std::filesystem::path kept = std::filesystem::temp_directory_path() / ("tessivar-kept-" + std::to_string(getpid()));
  // Optional, so that a test can end the application and start another one while both servers go
  // on.
  std::optional<AppDriver> app;

  ~CommunityTest() override {
    // The application goes first, while the servers it is linked to still exist.
    app.reset();
    std::filesystem::remove_all(kept);
  }

  std::optional<GameServer::Account> AccountOf(const std::string& token) const {
    // Benno has no account at the web service, so his token is recognized here. Other tokens are
    // looked up there, which gives a player the same id and name on both servers. An unknown token
    // yields nothing.
    if (token == "token of Benno") return GameServer::Account{kBenno, "Benno"};
    auto player = web.AccountOf(token);
    if (!player) return {};
    return GameServer::Account{player->id, player->name};
  }

  void Start(Engine::Vec2 screen = {1280, 720}) {
    app.emplace(AppDriver::Setup{.scene = "MainScreen", .screen = screen, .compose = [this] { Prepare(); }});
    app->Step(90);
  }
  void Restart() {
    // The saved files must be copied out while the old application still has its folder. Start
    // then runs Prepare, which puts them into the new one.
    std::filesystem::copy(app->Folder(), kept, std::filesystem::copy_options::recursive);
    app.reset();
    Start();
  }
  void Prepare() {
    auto folder = Engine::Files::PersistentFolder();
    // On a first start nothing has been kept. Files are put back before the services are composed,
    // so that these find them from the beginning.
    if (std::filesystem::exists(kept)) {
      std::filesystem::copy(kept, folder, std::filesystem::copy_options::recursive);
      // Without this the next Restart would copy onto existing files, which the copy reports as an
      // error.
      std::filesystem::remove_all(kept);
    }
    ComposeWithServices(web.Address(), server.Port());
  }

  bool Await(const std::function<bool()>& isDone) { return AwaitServers(*app, isDone); }
  bool Sees(const std::string& what) {
    return Await([&] { return app->IsThere(what); });
  }
  void Tap(const std::string& what) {
    // A failed assertion leaves this helper but not the test that called it, which goes on with
    // its next step.
    ASSERT_TRUE(Sees(what)) << what;
    app->Step(30);  // what moves comes to rest
    app->Tap(what);
  }
  void Fill(const std::string& entry, const std::string& text) {
    Tap(entry + "/field");
    // Selects what is already there, so that typing replaces it. The name entry is filled twice
    // and relies on this.
    app->Press("Control+A");
    app->Type(text);
  }
  // What is said below a line to write on.
  bool Reads(const std::string& entry, const char* key) {
    return Await(
        [&] { return app->IsThere(entry + "/message") && app->TextOf(app->Get(entry + "/message")) == Text(key); });
  }
  static OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }
  static bool IsSignedIn() { return Gate().UserDetails() != nullptr; }

  // Somebody else's device, in the lobby.
  OstrelayManager& Connect(const std::string& name, int32_t id) {
    // Gives the device a name and id of its own instead of those of the player at the screen.
    auto surroundings = std::make_shared<PretendedSurroundings>();
    surroundings->name = name;
    surroundings->id = id;
    auto& manager = Engine::Object::Create("Device").Add<OstrelayManager>();
    // The application changes scenes while the other player is connected, and the device must not
    // go with the old scene.
    app->World().KeepAcrossScenes(manager.Owner());
    manager.Initialize(*CoreApplication::Instance()->NetworkParameters(), surroundings);
    manager.ServerConnection()->Connect();
    using State = AuthenticationWorkflow::AuthenticationState;
    // The lobby can be entered only after the server has accepted the player. These are
    // expectations and not assertions because a function that returns a reference can't leave
    // early without one.
    EXPECT_TRUE(Await([&] { return manager.AuthenticationWorkflow()->State() == State::Authenticated; }));
    manager.LobbyWorkflow()->EnterLobby({});
    EXPECT_TRUE(Await([&] { return manager.LobbyWorkflow()->State() == LobbyWorkflow::LobbyState::InLobby; }));
    return manager;
  }
};

TEST_F(CommunityTest, ANewPlayerGetsAnAccountIsKnownNextTimeAndComesBackWithKeysAlone) {
  Start();
  Tap("LoginBanner/login");
  Tap("DoYouHaveAnAccount/no");
  Fill("EmailEntry", "bea@example.com");
  Tap("Welcome/yes");
  // This name already belongs to an account, so the panel must say that it is taken.
  Fill("NameEntry", "Annie");
  EXPECT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameUnAvailable"));
  Fill("NameEntry", "bea_at_sea");
  Fill("NewPasswordEntry", "lantern");
  EXPECT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameAvailable"));
  Tap("ChooseALoginName/yes");
  Tap("Result/Ok");
  ASSERT_TRUE(Await([&] { return IsSignedIn() && !app->IsThere("SignIn"); }));

  // No password is typed after this restart: the sign-in has to come from the saved files alone.
  Restart();
  ASSERT_TRUE(Await([&] { return IsSignedIn(); }));
  EXPECT_TRUE(Sees("bea_at_sea"));
  EXPECT_FALSE(app->IsThere("SignIn"));

  // Set before the restart, so that the new application never sees a network while it starts. Once
  // there is one, it has to sign in without being asked.
  Engine::Network::PretendReachability(Engine::Network::Reachability::None);
  Restart();
  EXPECT_FALSE(IsSignedIn());
  Engine::Network::PretendReachability({});
  ASSERT_TRUE(Await([&] { return IsSignedIn(); })) << "as soon as there is a network";
  Tap("LoginBanner/account");
  Tap("UserAccount/SignOut");
  app->Step(60);
  EXPECT_FALSE(IsSignedIn());

  auto& keys = kFocusDevices[0];
  // Waits for the panel to come to rest, then goes to the control by keys. It returns false if the
  // control never appears, so calls can be joined with &&.
  auto press = [&](const std::string& control) {
    app->Step(40);
    return Sees(control) && keys.Press(*app, control);
  };
  for (auto* key : {"Tab", "Right", "Enter"}) app->Press(key);  // Tab stays in the menu
  ASSERT_TRUE(press("DoYouHaveAnAccount/yes") && press("LoginEntry/field"));
  app->Type("bea_at_sea");
  ASSERT_TRUE(press("Login/yes") && press("PasswordEntry/field"));
  // A wrong password first: the message must show, and the entry must still take the right one
  // afterwards.
  app->Type("lamp");
  ASSERT_TRUE(press("Password/yes"));
  EXPECT_TRUE(Reads("PasswordEntry", "SSO.Error.BadLoginPasswordCombination"));
  app->Press("Control+A");
  app->Type("lantern");
  ASSERT_TRUE(press("Password/yes"));
  EXPECT_TRUE(Await([&] { return IsSignedIn() && !app->IsThere("SignIn"); }));
}

TEST_F(CommunityTest, FriendsMeetInTheLobbyAndALostLinkRaisesNoAlert) {
  Start();
  // Answers the request for a sign-in directly, without any panels, since this test is about what
  // comes after.
  Gate().SetSSOHandler([](auto authenticate, auto succeed, auto) {
    authenticate("Annie", "password", [succeed](auto*) { succeed(); });
  });
  Gate().GetPrivateAccessToken(false, [](auto*) {});
  ASSERT_TRUE(Await([&] { return IsSignedIn(); }));
  auto& benno = Connect("Benno", kBenno);
  ChatWorkflow bennos;
  bennos.Init(benno);
  app->Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
  ASSERT_TRUE(Sees("New game"));
  bennos.SendMessage("Ahoy", {}, {}, 0);
  EXPECT_TRUE(Sees("Ahoy"));
  Tap("TabBar/Tab#1");
  Tap("PlayersLists/tab#1");
  Tap("Benno");
  Tap("Ignore");
  // The button's label changes, which shows that the game server has taken Benno onto the list.
  EXPECT_TRUE(Sees("Stop ignoring"));

  // Links that end as soon as they are open.
  server.SetFaults({.connectsToRefuse = 1000});
  server.CutLinks();
  EXPECT_TRUE(Sees("Finding the game server…"));
  // Leaves an alert time to appear before the test says that there is none.
  app->Step(60);
  EXPECT_FALSE(app->IsThere("Alert"));
  EXPECT_TRUE(Sees("No connection. The list will return when it does."));
  server.SetFaults({});
  // With the faults gone the application must find its way back by itself. Nothing is pressed
  // here.
  EXPECT_TRUE(Sees("New game") && Sees("Annie"));
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
