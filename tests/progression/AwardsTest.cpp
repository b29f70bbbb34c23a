/*
 * Runs the application against a small web server that plays the account, and checks that awards
 * travel both ways. Unlocking marks an achievement on the device; signing in through the gate
 * makes the application fetch both pages of awards and post what the account lacks. The server's
 * list of requests shows what was posted.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "progression/achievements/AchievementManager.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "tests/support/AppDriver.h"
#include "tests/support/ComposeWithServices.h"
#include "webservices/OAuthGate.h"

using namespace Tessivar;

namespace {

// Anna's account, which holds awards on two pages and takes others.
struct Account {
  WebServer web;
  // Read by the request handler while the test changes it, hence atomic. While it is set, posts
  // are answered with 500.
  std::atomic<bool> isFull{false};

  Account() {
    web.On("/main/v2/oauth/token", {200, R"({"access_token": "token", "refresh_token": "again",
                                             "expires_in": 3600, "scope": "public private"})"});
    web.On("/main/v1/user/me",
           {200, R"({"data": {"user": {"user_id": 7, "login_name": "Anna", "email_valid": true}}})"});
    web.On("/main/v1/user/me/awards", [this](const WebServer::Request& request) {
      if (request.method == "POST") return WebServer::Response{isFull ? 500 : 200, "{}"};
      // The link has to be followed: who stops at this page knows of 725 but not of 718, and would
      // post 718 again.
      return Page(725, web.Address() + "/main/v1/user/me/more");
    });
    web.On("/main/v1/user/me/more", [](auto&) { return Page(718, ""); });
  }
  static WebServer::Response Page(int id, const std::string& next) {
    nlohmann::json award = {{"id", id}, {"tag", "a"}, {"awarded_utc", "2026-01-02T03:04:05Z"}};
    nlohmann::json page = {{"total", 2}, {"_links", {{"next", next}}}, {"awards", {award}}};
    return {200, nlohmann::json{{"data", page}}.dump()};
  }
  // What was posted, in its order.
  std::vector<int> Posted() const {
    std::vector<int> ids;
    for (auto& request : web.Requests()) {
      // A post counts whatever its answer was, so one that was refused appears again when it is
      // repeated.
      if (request.method != "POST" || request.target != "/main/v1/user/me/awards") continue;
      auto body = nlohmann::json::parse(request.body);
      for (auto& award : body["achievements"]) ids.push_back(award["achievement"]);
    }
    return ids;
  }
};

struct AwardsTest : testing::Test {
  // Declared before the driver, whose compose function needs the server's address, and so
  // destroyed after it.
  Account account;
  AppDriver driver{{.scene = "MainScreen", .compose = [this] { ComposeWithServices(account.web.Address()); }}};
  OAuthGate& gate = *CoreApplication::Instance()->OAuthGate();

  static AchievementSystem& Get(int id) {
    return *TessivarApplicationDelegate::Instance()->AchievementManager()->AchievementSystemForIdentifier(id);
  }
  static void Unlock(int id) { Get(id).MarkAsUnlocked(false, true); }
  bool Await(const std::function<bool()>& isDone) { return driver.Await(isDone); }
  void SignIn() {
    // Answers the request to sign in at once with a fixed name and password, so no dialog has to
    // be filled in.
    gate.SetSSOHandler([](auto authenticate, auto succeed, auto) {
      authenticate("Anna", "password", [succeed](auto*) { succeed(); });
    });
    gate.GetPrivateAccessToken(false, [](auto*) {});
  }
};

// Device and account tell each other what they have, and nothing twice.
TEST_F(AwardsTest, DeviceAndAccountKeepInStep) {
  // 718 is on both sides, 719 only on the device and 725 only in the account, so signing in leaves
  // a single post to make.
  Unlock(718);
  Unlock(719);
  driver.Step(10);
  EXPECT_THAT(account.Posted(), testing::IsEmpty());
  SignIn();
  EXPECT_TRUE(Await([] { return Get(719).IsSync(); }));
  EXPECT_TRUE(Get(725).IsUnlocked() && Get(718).IsSync());
  EXPECT_EQ(KeyValueStore::GetString("AchievementManager.UnlockedAchievements", ""), "718,719,725");
  EXPECT_THAT(account.Posted(), testing::ElementsAre(719));

  account.isFull = true;
  Unlock(720);
  // The second post is 720, refused with 500, so it is still unsynced when the player logs out.
  EXPECT_TRUE(Await([this] { return account.Posted().size() == 2; }));
  gate.LogOut();
  Unlock(721);
  driver.Step(10);
  account.isFull = false;
  SignIn();
  EXPECT_TRUE(Await([] { return Get(720).IsSync() && Get(721).IsSync(); }));
  // 720 is there twice, refused and then accepted. 721 was unlocked while signed out and had to
  // wait for the second sign-in.
  EXPECT_THAT(account.Posted(), testing::ElementsAre(719, 720, 720, 721));
}

}  // namespace
