#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "app/Compose.h"
#include "engine/platform/Files.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/signin/SSOManager.h"
#include "tests/support/AccountService.h"
#include "tests/support/AppDriver.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

struct SignInTest : testing::Test {
  AccountService service;
  AppDriver app{{.scene = "MainScreen", .compose = [this] {
                   Engine::DataAsset::ForgetAll();  // those of an earlier application
                   auto file = Engine::Files::PersistentFolder() / "services.xml";
                   if (Engine::Files::Replace(file, service.Settings())) throw std::runtime_error("no settings");
                   Compose();
                 }}};
  std::vector<std::string> results;  // of those who asked for the player's token

  SignInTest() {
    service.Add({"anna_at_sea", "porthole", "anna@example.com"});
    AskForToken();
  }

  static OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }
  void AskForToken() {
    Gate().GetPrivateAccessToken(false,
                                 [this](const OAuthError* error) { results.push_back(error ? error->error : "ok"); });
  }

  // In real time, which the service takes.
  bool Await(const std::function<bool()>& isDone) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      app.Step();
    }
    return true;
  }
  bool Await(const char* what) {
    return Await([&] { return app.IsThere(what); });
  }
  // The line to write on in an entry, and what is said below it.
  void Fill(const std::string& entry, const std::string& text) {
    app.Get<Engine::InputField>(entry + "/field").SetText(text);
  }
  bool Reads(const std::string& entry, const char* key) {
    return Await([&] {
      return app.IsThere(entry + "/message") && app.TextOf(app.Get(entry + "/message")) == Tessivar::Text(key);
    });
  }
  void Press(const std::string& panel, const std::string& button) {
    ASSERT_TRUE(Await(panel.c_str()));
    app.Step();
    app.Tap(panel + "/" + button);
  }
  void OpenPassword() {
    Press("DoYouHaveAnAccount", "yes");
    Fill("LoginEntry", "anna_at_sea");
    Press("Login", "yes");
    ASSERT_TRUE(Await("Password"));
  }
};

TEST_F(SignInTest, ANewPlayerIsToldThatHisNameIsTakenAndTakesAnother) {
  Press("DoYouHaveAnAccount", "no");
  Fill("EmailEntry", "bea@example.com");
  Press("Welcome", "yes");
  ASSERT_TRUE(Await("ChooseALoginName"));
  Fill("NewPasswordEntry", "lantern");
  Fill("NameEntry", "anna_at_sea");
  EXPECT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameUnAvailable"));
  Fill("NameEntry", "bea_at_sea");
  EXPECT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameAvailable"));
  Press("ChooseALoginName", "yes");
  Press("Result", "Ok");
  ASSERT_TRUE(Await([&] { return !results.empty(); }));
  EXPECT_EQ(results, std::vector<std::string>{"ok"});
  EXPECT_EQ(Gate().UserDetails()->LoginName, "bea_at_sea");
  EXPECT_FALSE(app.IsThere("SignIn"));
}

TEST_F(SignInTest, AWrongPasswordCanBeCorrected) {
  OpenPassword();
  Fill("PasswordEntry", "starboard");
  Press("Password", "yes");
  EXPECT_TRUE(Reads("PasswordEntry", "SSO.Error.BadLoginPasswordCombination"));
  Fill("PasswordEntry", "porthole");
  Press("Password", "yes");
  ASSERT_TRUE(Await([&] { return !results.empty(); }));
  EXPECT_EQ(results, std::vector<std::string>{"ok"});
}

TEST_F(SignInTest, WhoGivesUpIsAskedNoMoreUntilHeWants) {
  OpenPassword();
  Fill("PasswordEntry", "porthole");
  app.Tap("Password/yes");
  app.Get<SSOManager>("SignIn").Abort();
  ASSERT_TRUE(Await([&] { return !results.empty(); }));
  app.Step(60);
  EXPECT_EQ(results, std::vector<std::string>{OAuthError::kAbortError});
  EXPECT_FALSE(app.IsThere("SignIn"));
  EXPECT_FALSE(Gate().HasPrivateToken());
  AskForToken();
  EXPECT_TRUE(Await("DoYouHaveAnAccount"));
}

}  // namespace
