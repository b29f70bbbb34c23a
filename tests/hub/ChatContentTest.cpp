#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include "app/Compose.h"
#include "engine/drawing/Canvas.h"
#include "engine/platform/Files.h"
#include "foundation/CoreApplication.h"
#include "foundation/WebChecker.h"
#include "hub/ChatContent.h"
#include "hub/ChatContentController.h"
#include "hub/CommunityHub.h"
#include "hub/ShownOnlineGame.h"
#include "tests/support/AppDriver.h"
#include "tests/support/GameClient.h"
#include "tests/support/WebServer.h"
#include "webservices/OAuthGate.h"
#include "webservices/User.h"

using namespace Tessivar;

namespace {

constexpr int32_t kAnna = 7, kBen = 8;

// The program reads their addresses once.
struct Servers {
  WebServer web;
  GameServer game{[](auto& token) {
    return token == "token of Ben" ? GameServer::Account{kBen, "Ben"} : GameServer::Account{kAnna, "Anna"};
  }};
  static Servers& Get() {
    static Servers servers;
    return servers;
  }
};

// The game with Anna signed in, and a friend's device beside it.
struct ChatContentTest : testing::Test {
  LogCapture log;
  WebServer& web = Servers::Get().web;
  GameServer& server = Servers::Get().game;
  AppDriver driver{{.scene = "MainScreen", .compose = [this] { Prepare(); }}};
  CoreApplication& application = *CoreApplication::Instance();

  void Prepare() {
    web.On("/main/v2/oauth/token", {200, R"({"access_token": "token", "refresh_token": "again",
                                             "expires_in": 3600, "scope": "public private"})"});
    std::ofstream(Engine::Files::PersistentFolder() / "services.xml")
        << "<OutsideServices><web address=\"" << web.Address()
        << R"(" clientId="game" clientSecret="s"/><game address="127.0.0.1" UseSSL="false" port=")" << server.Port()
        << "\"/></OutsideServices>";
    Compose();
  }
  bool Await(const std::function<bool()>& isDone) {
    for (int i = 0; i < 3000 && !isDone(); ++i) {
      driver.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return isDone();
  }
  void SignIn(const std::string& record) {
    web.On("/main/v1/user/me", {200, R"({"data": {"user": {"user_id": 7, "login_name": "Anna")" + record + "}}}"});
    auto& gate = *application.OAuthGate();
    gate.SetSSOHandler([](auto authenticate, auto succeed, auto) {
      authenticate("Anna", "password", [succeed](auto*) { succeed(); });
    });
    gate.GetPrivateAccessToken(false, [](auto*) {});
    ASSERT_TRUE(Await([&] { return gate.UserDetails() != nullptr; }));
  }

  // The panel, where the layout puts it.
  void Show(ChatContent& content) {
    content.Start();
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    auto& canvas = Engine::Object::Create("Panel");
    canvas.Add<Engine::Canvas>().SetOrder(100);
    content.DisplayedContent()->SetAnchors({0.75f, 0}, {1, 0.875f});
    content.Controller()->Owner().SetParent(&canvas, false);
    driver.Step();
  }
  void EnterLobby(OstrelayManager& manager) {
    manager.ServerConnection()->Connect();
    auto isAuthenticated = [&] {
      return manager.AuthenticationWorkflow()->State() == AuthenticationWorkflow::AuthenticationState::Authenticated;
    };
    ASSERT_TRUE(Await(isAuthenticated));
    manager.LobbyWorkflow()->EnterLobby({});
    ASSERT_TRUE(Await([&] { return manager.LobbyWorkflow()->State() == LobbyWorkflow::LobbyState::InLobby; }));
  }
  // A device of Ben's, and what he hears.
  struct Friend {
    OstrelayManager& manager;
    ChatWorkflow chat;
    std::vector<std::string> heard;
    explicit Friend(int port) : manager(Engine::Object::Create("Ben").Add<OstrelayManager>()) {
      NetworkParameters parameters;
      parameters.HostName = "127.0.0.1";
      parameters.HostPort = port;
      parameters.UseSSL = false;
      parameters.GameType = "QJ";
      auto surroundings = std::make_shared<PretendedSurroundings>();
      surroundings->name = "Ben";
      surroundings->id = kBen;
      manager.Initialize(parameters, surroundings);
      chat.Init(manager);
      chat.ClientChatEvent.Subscribe(&chat, [this](const ChatEntryRaw& line) { heard.push_back(line.Text); });
    }
    void Say(const std::string& text) { chat.SendMessage(text, {}, {}, 0); }
  };
};

TEST_F(ChatContentTest, ListensAndTalksInTheLobby) {
  SignIn("");
  ChatContent chat;
  Show(chat);
  EXPECT_TRUE(driver.IsThere("outside"));
  driver.Get<Engine::InputField>("field").SetText("too early");
  driver.Tap("send");
  EXPECT_EQ(driver.Get<Engine::InputField>("field").Text(), "too early");

  Friend ben(server.Port());
  EnterLobby(*application.OstrelayManager());
  EnterLobby(ben.manager);
  EXPECT_TRUE(driver.IsThere("lobby") && !driver.IsThere("outside"));
  EXPECT_TRUE(Await([&] { return driver.IsThere("2 players"); }));
  ben.Say("<b>hi");
  EXPECT_TRUE(Await([&] { return driver.IsThere("ChatOther"); }));

  driver.Tap("send");
  driver.Type("/Ben psst");
  driver.Press("Enter");
  driver.Tap("smile");
  driver.Tap("sentence");
  driver.Type("   ");
  driver.Press("Enter");
  EXPECT_TRUE(Await([&] { return ben.heard.size() >= 5; }));
  EXPECT_EQ(ben.heard, (std::vector<std::string>{"<b>hi", "too early", " psst", ":)", "Well played!"}));
  EXPECT_EQ(driver.Get<Engine::InputField>("field").Text(), "   ");
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(ChatContentTest, ChildrenGetNoChat) {
  ChatContent chat;
  Show(chat);
  EXPECT_FALSE(driver.IsThere("junior"));
  SignIn(R"(, "coppa": true)");
  driver.Step();
  EXPECT_TRUE(driver.IsThere("junior"));
  EXPECT_EQ(chat.GetEntry(0), nullptr);
}

}  // namespace
