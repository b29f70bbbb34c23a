#include "webservices/OAuthGate.h"

#include <gtest/gtest.h>

#include <atomic>

#include "engine/platform/Device.h"
#include "tests/support/WebClient.h"
#include "tests/support/WebServer.h"
#include "webservices/AccountEndpoints.h"

using namespace Tessivar;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr auto kTokenPath = "/main/v2/oauth/token";
constexpr auto kAccountPath = "/main/v1/user/me?extras=partners,boardgames,onlinegames,features";

struct OAuthGateTest : testing::Test {
  Engine::FixedClock clock;
  WebServer server;
  WebClient client{server.Address()};
  std::atomic<int> granted{0};  // numbers the tokens
  int screens = 0;              // sign-in screens opened
  OAuthGate::SSOAuthenticate authenticate;
  OAuthGate::OnSSOSucceeded succeed;
  OAuthGate::AbortSSO giveUp;
  std::vector<std::string> results;

  OAuthGateTest() {
    server.On(kTokenPath, [this](auto& request) { return Grant(request.body); });
    server.On(kAccountPath, {200, R"({"data": {"user": {"user_id": 7, "login_name": "anna", "email_valid": false}}})"});
    Restart();
  }

  WebServer::Response Grant(const std::string& form) {
    bool isPublic = form.find("client_credentials") != form.npos;
    if (form.find("password=wrong") != form.npos) return {401, R"({"error": "invalid_grant"})"};
    std::string number = std::to_string(++granted);
    return {200, R"({"access_token": "t)" + number + R"(", "refresh_token": ")" + (isPublic ? "" : "r" + number) +
                     R"(", "expires_in": 3600, "scope": ")" + (isPublic ? "public" : "public private") + "\"}"};
  }

  void Restart() {
    client.Restart();
    client.gate->SetSSOHandler([this](auto tryPassword, auto onSucceeded, auto onAborted) {
      ++screens;
      authenticate = tryPassword;
      succeed = onSucceeded;
      giveUp = onAborted;
    });
  }

  OAuthGate::OAuthCallback Note(const std::string& name = "") {
    return [this, name](const OAuthError* error) { results.push_back(name + (error ? error->error : "ok")); };
  }
  std::vector<std::string> Results(size_t count) {
    EXPECT_TRUE(client.Await([&] { return results.size() >= count; }));
    return std::exchange(results, {});
  }
  std::string Ask(bool isPrivate, bool isSilent = false) {
    isPrivate ? client.gate->GetPrivateAccessToken(isSilent, Note()) : client.gate->GetPublicAccessToken(Note());
    return Results(1)[0];
  }
  void SignIn() {
    client.gate->GetPrivateAccessToken(false, Note());
    authenticate("anna", "right", Note());
    EXPECT_THAT(Results(1), ElementsAre("ok"));
    succeed();
    EXPECT_THAT(Results(1), ElementsAre("ok"));
  }
  int TokenRequests() {
    auto targets = server.Targets();
    return static_cast<int>(std::count(targets.begin(), targets.end(), kTokenPath));
  }
};

TEST_F(OAuthGateTest, APlayerStaysSignedInUntilHeSignsOut) {
  EXPECT_EQ(Ask(false), "ok");
  EXPECT_EQ(client.gate->AccessToken(), "t1");
  EXPECT_EQ(Ask(true, true), "no_private_token");
  EXPECT_EQ(screens, 0);

  client.gate->GetPrivateAccessToken(false, Note());
  authenticate("anna", "wrong", [this](const OAuthError* error) { results.push_back(error->ToString()); });
  EXPECT_THAT(Results(1), ElementsAre("[401] invalid_grant"));
  authenticate("anna", "right", Note("password "));
  EXPECT_THAT(Results(1), ElementsAre("password ok"));
  EXPECT_EQ(client.gate->UserDetails(), nullptr);
  succeed();
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  EXPECT_EQ(client.gate->UserDetails()->LoginName, "anna");

  Restart();
  EXPECT_EQ(Ask(true, true), "ok");
  EXPECT_THAT(server.Requests()[server.Requests().size() - 2].body, HasSubstr("refresh_token=r2"));
  EXPECT_EQ(client.gate->AccessToken(), "t3");

  client.gate->LogOut();
  EXPECT_EQ(client.gate->UserDetails(), nullptr);
  EXPECT_EQ(Ask(true, true), "no_private_token");
  Restart();
  EXPECT_EQ(Ask(true, true), "no_private_token");
  EXPECT_EQ(screens, 1);
  for (auto secret : {"right", "wrong", "secret", "r2", "r3", "t3"}) EXPECT_FALSE(client.log.Has(secret)) << secret;
}

TEST_F(OAuthGateTest, ManyCallsAfterExpiryCauseOneRefresh) {
  SignIn();
  clock.Advance(3601);
  int before = TokenRequests();
  for (int i = 0; i < 20; ++i) {
    UserUserGetUserDetailsEndpoint(Extras::None, client.gate.get()).Execute([this](auto user, auto* error) {
      results.push_back(user && !error ? "user" : "none");
    });
  }
  server.On("/main/v1/user/me", {200, R"({"data": {"user": {"user_id": 7}}})"});
  EXPECT_EQ(Results(20), std::vector<std::string>(20, "user"));
  EXPECT_EQ(TokenRequests(), before + 1);
}

TEST_F(OAuthGateTest, ATokenThatIsRefusedIsNotUsedAgain) {
  std::string refused;
  server.On("/main/v1/user", [&](auto& request) {
    bool isRefused = request.headers.find("bearer " + refused + "\r\n") != std::string::npos;
    return isRefused ? WebServer::Response{401, ""} : WebServer::Response{200, R"({"data": {"user": {"user_id": 7}}})"};
  });
  auto expectNewToken = [&](auto endpoint) {
    refused = client.gate->AccessToken();
    int before = TokenRequests();
    EXPECT_EQ(client.ResultOf(endpoint), "[401] request_failure");
    EXPECT_EQ(TokenRequests(), before);
    EXPECT_EQ(client.ResultOf(endpoint), "ok");
    client.gate->ExpireToken(refused);  // as a late answer does
    EXPECT_EQ(client.ResultOf(endpoint), "ok");
    EXPECT_EQ(TokenRequests(), before + 1);
  };
  EXPECT_EQ(Ask(false), "ok");
  expectNewToken(UserUserGetUserDetailsEndpoint(42, Extras::None, client.gate.get()));
  SignIn();
  expectNewToken(UserUserGetUserDetailsEndpoint(Extras::None, client.gate.get()));
  EXPECT_EQ(screens, 1);
}

TEST_F(OAuthGateTest, AGameWithoutAClientIdStaysSilent) {
  client.parameters.ClientId = "";
  Restart();
  client.gate->GetPublicAccessToken(Note());
  EXPECT_TRUE(results.empty());
  EXPECT_THAT(Results(1), ElementsAre("no_response"));
  EXPECT_EQ(Ask(true, true), "no_private_token");
  EXPECT_TRUE(server.Targets().empty());
  for (auto& line : client.log.lines) EXPECT_THAT(line.text, HasSubstr("[Info]"));
}

TEST_F(OAuthGateTest, OnlyARejectedRefreshTokenIsForgotten) {
  struct {
    WebServer::Response reply;
    bool isKept;
  } cases[] = {
      {{503, R"({"error": "busy", "status": 503})"}, true},
      {{429, R"({"error": "slow_down"})"}, true},
      {{502, "{}"}, true},
      {{200, "{}"}, true},
      {{200, R"({"access_token": "new"})"}, true},
      {{200, "<html>Log in to this network</html>"}, true},
      {{400, R"({"error": "invalid_grant"})"}, false},
  };
  SignIn();
  for (auto& [reply, isKept] : cases) {
    server.On(kTokenPath, reply);
    clock.Advance(3601);
    EXPECT_EQ(Ask(true, true), "no_private_token") << reply.body;
    EXPECT_EQ(client.gate->AccessToken(), "t1") << reply.body;
    EXPECT_EQ(!client.gate->RefreshToken().empty(), isKept) << reply.body;
  }
  int before = TokenRequests();
  EXPECT_EQ(Ask(true, true), "no_private_token");
  EXPECT_EQ(TokenRequests(), before);
  EXPECT_EQ(Ask(false), "invalid_grant");
}

TEST_F(OAuthGateTest, AfterAPlayersTokenExpiredThePublicOneIsUsed) {
  SignIn();
  clock.Advance(3601);
  EXPECT_EQ(Ask(false), "ok");
  EXPECT_EQ(client.gate->AccessToken(), "t2");
  EXPECT_EQ(Ask(false), "ok");
  EXPECT_EQ(TokenRequests(), 2);
}

TEST_F(OAuthGateTest, OnlyWhoMayAskThePlayerGetsTheSignInScreens) {
  SignIn();
  clock.Advance(3601);
  server.On(kTokenPath, {400, R"({"error": "invalid_grant"})"});
  client.gate->GetPrivateAccessToken(true, Note("silent "));
  client.gate->GetPrivateAccessToken(false, Note("loud "));
  EXPECT_THAT(Results(1), ElementsAre("silent no_private_token"));
  EXPECT_EQ(screens, 2);
  giveUp();
  EXPECT_THAT(Results(1), ElementsAre("loud aborted_by_user"));

  client.gate->SetSSOHandler({});
  EXPECT_THROW(client.gate->GetPrivateAccessToken(false, Note()), std::invalid_argument);
  EXPECT_THAT(Results(1), ElementsAre("no_private_token"));
}

TEST_F(OAuthGateTest, SigningOutDropsWhatIsUnderWay) {
  SignIn();
  clock.Advance(3601);
  client.gate->GetPrivateAccessToken(true, Note("refresh "));
  client.gate->LogOut();
  EXPECT_THAT(Results(1), ElementsAre("refresh no_private_token"));

  client.gate->GetPrivateAccessToken(false, Note("sign-in "));
  client.gate->LogOut();
  authenticate("anna", "right", Note());
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  succeed();  // the account is fetched
  client.gate->LogOut();
  EXPECT_THAT(Results(1), ElementsAre("sign-in no_private_token"));
  client.Await([] { return false; }, 0.05);
  EXPECT_EQ(client.gate->UserDetails(), nullptr);
  EXPECT_TRUE(client.gate->RefreshToken().empty());
  EXPECT_TRUE(results.empty());
}

TEST_F(OAuthGateTest, EveryWaiterIsCalledOnceWhateverTheOthersDo) {
  auto& gate = *client.gate;
  std::optional<int32_t> cancelled, last;
  gate.GetPublicAccessToken([&](const OAuthError*) {
    results.push_back("first");
    EXPECT_TRUE(gate.CancelAccessTokenRequest(*cancelled));
    gate.GetPrivateAccessToken(true, Note("nested "));
    gate.GetPublicAccessToken(Note("again "));
    throw std::runtime_error("oops");
  });
  cancelled = gate.GetPublicAccessToken(Note("cancelled "));
  last = gate.GetPublicAccessToken(Note("last "));
  EXPECT_NE(cancelled, last);
  EXPECT_THAT(Results(4), ElementsAre("first", "nested no_private_token", "again ok", "last ok"));
  EXPECT_FALSE(gate.CancelAccessTokenRequest(*last));
  EXPECT_TRUE(client.log.Has("something bad happened"));
}

TEST_F(OAuthGateTest, CancellingTheLastWaiterEndsAPasswordsWait) {
  auto id = client.gate->GetPrivateAccessToken(false, Note("waiter "));
  server.On(kTokenPath, [](auto&) { return std::nullopt; });
  authenticate("anna", "right", Note("password "));
  EXPECT_TRUE(client.gate->CancelAccessTokenRequest(*id));
  EXPECT_THAT(Results(1), ElementsAre("password no_response"));
}

// The service takes each refresh token once: its answer has the next one.
TEST_F(OAuthGateTest, WhoeverGivesUpARefreshStaysSignedIn) {
  SignIn();
  clock.Advance(3601);
  auto id = client.gate->GetPrivateAccessToken(false, Note());
  ASSERT_TRUE(client.gate->CancelAccessTokenRequest(*id));
  EXPECT_TRUE(client.Await([&] { return client.gate->HasPrivateToken(); }));
  EXPECT_EQ(client.gate->RefreshToken(), "r2");
  EXPECT_TRUE(results.empty());
}

TEST_F(OAuthGateTest, ABadEmailAddressIsAskedForOnceAWeek) {
  int asked = 0;
  client.gate->SetUpdateEmailHandler([&](auto onResult) {
    ++asked;
    onResult(true);
  });
  SignIn();
  auto update = [&](bool isChecked) {
    client.gate->UpdateUserDetails([this] { results.push_back("done"); }, isChecked);
    EXPECT_THAT(Results(1), ElementsAre("done"));
    return std::exchange(asked, 0);
  };
  EXPECT_EQ(std::exchange(asked, 0), 1);
  EXPECT_EQ(update(true), 0);
  clock.Advance(7 * 24 * 3600);
  EXPECT_EQ(Ask(true, true), "ok");
  EXPECT_EQ(update(false), 0);
  EXPECT_EQ(update(true), 1);
  KeyValueStore::SetString("UpdateEmailPopUpDisplayDate", "soon");
  EXPECT_EQ(update(true), 1);
}

TEST_F(OAuthGateTest, SigningOutEndsTheQuestionForAnAddress) {
  std::function<void(bool)> answer;
  client.gate->SetUpdateEmailHandler([&](auto onResult) { answer = onResult; });
  client.gate->GetPrivateAccessToken(false, Note());
  authenticate("anna", "right", Note());
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  succeed();
  ASSERT_TRUE(client.Await([&] { return answer != nullptr; }));
  client.gate->LogOut();
  EXPECT_THAT(Results(1), ElementsAre("no_private_token"));
  answer(true);
  EXPECT_EQ(screens, 1);  // nobody is asked to sign in again
}

TEST_F(OAuthGateTest, TheLastPlayerDoesNotComeBackInPlaceOfANewOne) {
  SignIn();
  clock.Advance(3601);
  server.On(kTokenPath, {503, ""});
  client.gate->GetPrivateAccessToken(false, Note());
  ASSERT_TRUE(client.Await([&] { return screens == 2; }));
  EXPECT_EQ(client.gate->RefreshToken(), "r1");
  server.On(kTokenPath, {200, R"({"access_token": "b", "expires_in": 3600, "scope": "private"})"});
  authenticate("bert", "right", Note());
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  succeed();
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  EXPECT_EQ(client.gate->RefreshToken(), "");
}

TEST_F(OAuthGateTest, ANewPlayerMayReadForLongThatHisAccountExists) {
  client.gate->GetPrivateAccessToken(false, Note());
  authenticate("anna", "right", Note());
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  clock.Advance(3601);
  succeed();
  EXPECT_THAT(Results(1), ElementsAre("ok"));
  EXPECT_EQ(client.gate->AccessToken(), "t2");
  EXPECT_EQ(client.gate->UserDetails()->LoginName, "anna");
}

TEST_F(OAuthGateTest, AnAccountThatCantBeFetchedIsNobodyElses) {
  SignIn();
  const WebServer::Response replies[] = {
      {200, "{}"}, {200, R"({"data": null})"}, {200, R"({"data": {"user": {"login_name": "bert"}}})"}, {500, ""}};
  for (auto& reply : replies) {
    server.On(kAccountPath, reply);
    client.gate->UpdateUserDetails([this] { results.push_back("done"); }, false);
    EXPECT_THAT(Results(1), ElementsAre("done"));
    EXPECT_EQ(client.gate->UserDetails()->UserId, 7) << reply.body;
  }
  auto signInAgain = [this](const char* name) {
    server.On(kTokenPath, {400, R"({"error": "invalid_grant"})"});
    clock.Advance(3601);
    client.gate->GetPrivateAccessToken(false, Note());
    client.Await([&, before = screens] { return screens > before; });
    server.On(kTokenPath, [this](auto& request) { return Grant(request.body); });
    authenticate(name, "right", Note());
    EXPECT_THAT(Results(1), ElementsAre("ok"));
    succeed();
    bool isKnown = client.gate->UserDetails() != nullptr;  // while it is fetched
    EXPECT_THAT(Results(1), ElementsAre("ok"));
    EXPECT_EQ(client.gate->UserDetails() != nullptr, isKnown);
    return isKnown;
  };
  EXPECT_TRUE(signInAgain("anna"));
  EXPECT_FALSE(signInAgain("bert"));
}

}  // namespace
