/*
 * Asks the community hub for various degrees of being online and writes down each answer, so that
 * order and number of answers can be compared as one string. The tests refuse, close and delay
 * links, let tokens run out and hold back replies of the web service, to see that a waiting caller
 * gets one answer and the right one. Others follow the hub's own events and its list of contents.
 * Answers may come many steps later, so most tests wait for the story to fill.
 */
#include "hub/CommunityHub.h"

#include <atomic>
#include <future>

#include "engine/platform/Network.h"
#include "hub/CommunityHubLauncher.h"
#include "tests/support/SignedInApp.h"

using namespace Tessivar;
using Engine::Network::PretendReachability;
using Engine::Network::Reachability;

namespace {

struct CommunityHubTest : testing::Test, SignedInApp {
  CommunityHub& hub = *application.CommunityHub();
  std::string story;

  // The pretended network state outlives the fixture, and the next test would start with it.
  ~CommunityHubTest() override { PretendReachability({}); }

  // The name is captured by value, because the answer can come long after the caller's string is
  // gone.
  template <class Status>
  void Require(const std::string& name = "") {
    hub.RequireOnlineStatus<Status>([this, name] { story += name + "ok "; },
                                    [this, name](bool) { story += name + "failed "; });
  }
  // Reading empties the story, so the next comparison sees just what came after it.
  std::string Story() { return std::exchange(story, ""); }
};

using Ostrelay = InternetConnectionWithOstrelayConnectionRequiredStatus;

TEST_F(CommunityHubTest, GoesOnlineAsFarAsAsked) {
  using None = NoOnlineConnectionStatus;
  using Internet = InternetConnectionStatus;
  using Silent = InternetConnectionWithPrivateScopeTokenOptionalStatus;
  using SilentOstrelay = InternetConnectionWithOstrelayConnectionOptionalStatus;
  Require<None>();
  Require<Internet>();
  Require<Silent>();
  Require<SilentOstrelay>();
  // The two optional statuses are asked for silently: without an account they fail at once and
  // start no sign-in.
  EXPECT_EQ(Story(), "ok ok failed failed ");  // nobody is signed in
  ASSERT_TRUE(SignIn());
  Require<Silent>();
  EXPECT_EQ(Story(), "ok ");

  PretendReachability(Reachability::None);
  // The hub needs a step to notice that the network is gone. From then on even a player with a
  // token gets no further than None.
  driver.Step();
  Require<None>();
  Require<Internet>();
  Require<Silent>();
  Require<Ostrelay>();
  EXPECT_EQ(Story(), "ok failed failed failed ");
}

TEST_F(CommunityHubTest, EverybodyWhoWaitsForTheGameServerIsAnsweredOnce) {
  ASSERT_TRUE(SignIn());
  auto& connection = *application.OstrelayManager()->ServerConnection();
  // Waits for the exact text and then clears it. An answer given twice would stay behind and spoil
  // the next comparison.
  auto answers = [this](const char* expected) {
    return Await([&] { return story == expected; }) && Story() == expected;
  };

  // One refusal fails both requests, which shows that they wait for the same attempt. If each
  // opened a link of its own, the second would succeed.
  server.SetFaults({.connectsToRefuse = 1});
  Require<Ostrelay>("first ");
  Require<Ostrelay>("second ");
  EXPECT_TRUE(answers("first failed second failed ")) << story;
  Require<Ostrelay>("on the open link ");
  EXPECT_TRUE(answers("on the open link ok ")) << story;
  driver.Step(2);
  EXPECT_TRUE(hub.IsConnectedToOstrelay());

  connection.Disconnect(false);  // which takes a moment
  Require<Ostrelay>("while it closes ");
  // A request made while the link closes is neither refused nor granted at once. It waits for the
  // end and then has the link opened anew.
  EXPECT_EQ(story, "");
  EXPECT_TRUE(answers("while it closes ok ")) << story;
  connection.Disconnect(false);
  Require<Ostrelay>("while it closes for good ");
  // Disconnecting again while a request waits takes back the opening that was to follow, so the
  // request fails.
  connection.Disconnect(false);
  EXPECT_TRUE(answers("while it closes for good failed ")) << story;
  ASSERT_TRUE(Await([&] { return connection.State() == ServerConnection::ConnectionState::NotConnected; }));
  // With the link closed at last, none of the earlier requests may be answered again.
  EXPECT_EQ(story, "");
}

// Back to the menu and online again, while the first visit's link is still on its way.
TEST_F(CommunityHubTest, WhoComesBackSoonKeepsTheLink) {
  ASSERT_TRUE(SignIn());
  auto& connection = *application.OstrelayManager()->ServerConnection();
  Require<Ostrelay>("first ");
  connection.DisconnectAfterDelay();
  // The second request has to call off the disconnect that is already under way.
  Require<Ostrelay>("second ");
  ASSERT_TRUE(Await([&] { return story == "first ok second ok "; })) << story;
  driver.SetStep(0.1f);
  // 150 steps of 0.1 give the clock 15 seconds, time for a forgotten disconnect to strike.
  driver.Step(150);
  EXPECT_EQ(connection.State(), ServerConnection::ConnectionState::Connected);
}

// As after a lost link in a long game, whose client opens it again by itself.
TEST_F(CommunityHubTest, AGameServerThatAnswersBeforeTheWebServiceIsEnough) {
  auto token = [this](const char* lifetime) {
    web.On("/main/v2/oauth/token", {200, R"({"access_token": "token", "refresh_token": "again",
                                             "scope": "public private", "expires_in": )" +
                                             std::string(lifetime) + "}"});
  };
  auto& gate = *application.OAuthGate();
  auto& server = *application.OstrelayManager();
  token("1");
  // The token lasts one second, and the test waits until it has run out. The next request must
  // therefore fetch a new one.
  ASSERT_TRUE(SignIn() && Await([&] { return !gate.HasPrivateToken(); }));
  token("3600");
  std::promise<WebServer::Response> account;
  // The handler blocks until the promise is kept, so the account stays on its way for as long as
  // the test likes. The future is shared because the handler may be copied and called more than
  // once.
  web.On("/main/v1/user/me", [reply = account.get_future().share()](auto&) { return reply.get(); });
  Require<Ostrelay>();
  ASSERT_TRUE(Await([&] { return gate.HasPrivateToken(); }));
  server.ServerConnection()->Connect();
  ASSERT_TRUE(Await([&] { return server.AuthenticationWorkflow()->AuthenticatedPlayer().has_value(); }));
  // The game server knows the player, but the request still waits for the account. When that fails
  // with 500, the game server's word is enough and the answer is "ok".
  EXPECT_EQ(story, "");
  account.set_value({500, ""});
  EXPECT_TRUE(Await([&] { return story == "ok "; }));
}

// While he is asked for another address, or because the web service doesn't take it.
TEST_F(CommunityHubTest, ATokenThatEndsBeforeTheAccountIsThereIsReplaced) {
  auto& gate = *application.OAuthGate();
  // Set by the test and read by the web service's handlers while the test goes on.
  std::atomic<int> lifetime, refusals;
  web.On("/main/v2/oauth/token", [&](auto&) {
    return WebServer::Response{200, R"({"access_token": "token", "refresh_token": "again", "scope": "public private",
                                        "expires_in": )" +
                                        std::to_string(lifetime) + "}"};
  });
  web.On("/main/v1/user/me", [&](auto&) {
    // Counts down to zero and stops there, so one refusal gives a single 401 and then the account.
    if (refusals > 0 && refusals--) return WebServer::Response{401, "{}"};
    return WebServer::Response{200,
                               R"({"data": {"user": {"user_id": 7, "login_name": "Anna", "email_valid": false}}})"};
  });
  gate.SetSSOHandler(
      [](auto authenticate, auto succeed, auto) { authenticate("Anna", "password", [succeed](auto*) { succeed(); }); });
  std::function<void(bool)> answerAddress;
  gate.SetUpdateEmailHandler([&](auto answer) { answerAddress = answer; });

  struct Case {
    const char* what;
    int lifetime, refusals;
    const char* story;
  };
  // A thousand refusals are more than the gate will try to get past, so that case has to end in
  // "failed" instead of going on forever. The last case shows that this failure leaves nothing
  // behind.
  const Case cases[] = {{"it runs out", 1, 0, "ok "},
                        {"it is refused once", 3600, 1, "ok "},
                        {"each one is refused", 3600, 1000, "failed "},
                        {"the next try", 3600, 0, "ok "}};
  for (auto& one : cases) {
    SCOPED_TRACE(one.what);
    lifetime = one.lifetime;
    refusals = one.refusals;
    Require<Ostrelay>();
    if (one.lifetime == 1) {
      // The question for an address is left open until the token has run out. The lifetime is
      // raised before the answer, so that the replacement lasts.
      ASSERT_TRUE(Await([&] { return answerAddress && !gate.HasPrivateToken(); }));
      lifetime = 3600;
      answerAddress(false);
    }
    EXPECT_TRUE(Await([&] { return !story.empty(); }));
    EXPECT_EQ(Story(), one.story);
    gate.LogOut();
    driver.Step(30);
  }
}

TEST_F(CommunityHubTest, TellsOfEachChangeOnce) {
  hub.networkReachabilityDidChange.Subscribe(&hub, [&](bool isReachable) { story += isReachable ? "on " : "off "; });
  hub.UserDetailsDidChange.Subscribe(&hub, [&](auto& user) { story += user ? "somebody " : "nobody "; });
  // Each state is held for three steps, yet it may be told of just once: "off" for None and "on"
  // for LocalNetwork.
  for (auto reachability : {Reachability::None, Reachability::LocalNetwork}) {
    PretendReachability(reachability);
    driver.Step(3);
  }
  ASSERT_TRUE(SignIn());
  driver.Step();
  application.OAuthGate()->LogOut();
  driver.Step(3);
  EXPECT_EQ(Story(), "off on somebody nobody ");
}

TEST_F(CommunityHubTest, AsksForAMissingAccountRecordAgain) {
  web.On("/main/v1/user/me", {500, "{}"});
  application.OAuthGate()->SetSSOHandler(
      [](auto authenticate, auto succeed, auto) { authenticate("Anna", "password", [succeed](auto*) { succeed(); }); });
  application.OAuthGate()->GetPrivateAccessToken(false, [](auto*) {});
  // The token is there but the account failed with 500. Nothing in the test asks again after this,
  // so the details can only come from the hub's own repeated request.
  ASSERT_TRUE(Await([&] { return hub.HasPrivateScopeToken(); }));
  web.On("/main/v1/user/me", {200, R"({"data": {"user": {"user_id": 7, "login_name": "Anna"}}})"});
  driver.SetStep(0.1f);
  EXPECT_TRUE(Await([&] { return hub.UserDetails() != nullptr; }));
}

// A content is started and stopped as often as it comes and goes.
TEST_F(CommunityHubTest, ContentsComeAndGo) {
  struct Content : CommunityHubContent {
    std::string story;
    Layout DisplayedLayout() const override { return Layout::Tab; }
    void Start() override { story += "start "; }
    void Stop() override { story += "stop "; }
  } content;
  hub.RemoveAllContent();
  // Neither removing a content that isn't there nor adding one twice may reach Start or Stop. Both
  // only leave a line in the log.
  hub.RemoveContent(content);
  hub.AddContent(content);
  hub.AddContent(content);
  EXPECT_EQ(hub.CommunityHubContents().size(), 1u);
  EXPECT_TRUE(log.Has("Content already displayed: ") && log.Has("Can't remove displayed content: "));
  application.CommunityHubLauncher()->StopCommunityHub();
  application.CommunityHubLauncher()->LaunchCommunityHub();
  driver.Step();
  // Stopping the hub stops its content, and launching it again doesn't bring the content back, so
  // no second "start" follows.
  EXPECT_EQ(content.story, "start stop ");
}

}  // namespace
