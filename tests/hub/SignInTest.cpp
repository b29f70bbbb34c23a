/*
 * Leads players through signing up and signing in, and then through the login banner and the
 * account page, against a web service that runs inside the test. A request for the player's token
 * opens the sign-in panels, and its callback leaves "ok" or an error in results. The helpers of
 * the fixture go from panel to panel. Many tests concern timing: what is typed while an answer is
 * awaited, which panel it belongs to, and when it has to be forgotten. For these the service can
 * hold its answers back, be cut off or leave a request unanswered.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <array>

#include "engine/drawing/Canvas.h"
#include "engine/platform/Device.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/signin/LoginBannerContent.h"
#include "hub/signin/LoginBannerContentController.h"
#include "hub/signin/SSOManager.h"
#include "hub/signin/UpdateEmailPopUp.h"
#include "hub/signin/UserAccountContent.h"
#include "hub/signin/UserAccountContentController.h"
#include "tests/support/AppDriver.h"
#include "tests/support/ComposeWithServices.h"
#include "tests/support/LogCapture.h"
#include "ui/ScreenKeyboard.h"
#include "webservices/AccountEndpoints.h"

using namespace Tessivar;

namespace {

// The service stands before the application because composing the application needs its address,
// and members are made in the order of their declaration.
struct AccountTest : testing::Test {
  WebService service;
  AppDriver app{{.scene = "MainScreen", .compose = [this] { ComposeWithServices(service.Address()); }}};
  std::vector<std::string> results;  // of those who asked for the player's token

  static OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }
  // Without a token at hand the gate opens the sign-in, so this is also how a test brings the
  // panels up. A null error means success.
  void AskForToken() {
    Gate().GetPrivateAccessToken(false,
                                 [this](const OAuthError* error) { results.push_back(error ? error->error : "ok"); });
  }

  bool Await(const std::function<bool()>& isDone) { return app.Await(isDone); }
  // A string literal picks this overload, so a test can wait for an object by its name alone.
  bool Await(const char* what) {
    return Await([&] { return app.IsThere(what); });
  }
  // The line to write on in an entry, and what is said below it.
  void Fill(const std::string& entry, const std::string& text) {
    // Sets the text directly, without focus or keys, so nothing that depends on typing is
    // exercised here.
    app.Get<Engine::InputField>(entry + "/field").SetText(text);
  }
  // Waits until the entry's message is the translated text of the key. Waiting for a message as
  // such would accept an earlier one that is still there.
  bool Reads(const std::string& entry, const char* key) {
    return Await([&] {
      return app.IsThere(entry + "/message") && app.TextOf(app.Get(entry + "/message")) == Tessivar::Text(key);
    });
  }
  // Waits for the panel by itself, so a caller can name one button after another.
  void Press(const std::string& panel, const std::string& button) {
    ASSERT_TRUE(Await(panel.c_str()));
    app.Step();
    app.Tap(panel + "/" + button);
  }
  // Needs a sign-in that is already open, by AskForToken or a click. It waits both for the user's
  // details and for the panels to go, because a test that goes on sooner would find them in its
  // way.
  void SignIn() {
    OpenPassword();
    Fill("PasswordEntry", "password");
    Press("Password", "yes");
    ASSERT_TRUE(Await([&] { return Gate().UserDetails() && !app.IsThere("SignIn"); }));
  }
  // Where the panel puts it.
  template <class Content>
  void Show(Content& content) {
    content.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    auto& canvas = Engine::Object::Create("Panel");
    canvas.Add<Engine::Canvas>().SetOrder(100);
    auto& shown = *content.DisplayedContent();
    content.Controller()->Owner().SetParent(&canvas, false);
    // A tab fills the right quarter of the canvas from bottom to top; any other layout hangs at
    // the upper right corner, with both anchors at 1, 1.
    bool isTab = content.DisplayedLayout() == CommunityHubContent::Layout::Tab;
    shown.SetAnchors({isTab ? 0.75f : 1, isTab ? 0 : 1}, {1, 1});
    app.Step();
  }
  void OpenPassword() {
    Press("DoYouHaveAnAccount", "yes");
    Fill("LoginEntry", "Annie ");  // as a keyboard's suggestions leave it
    Press("Login", "yes");
    ASSERT_TRUE(Await("Password"));
  }
};

struct SignInTest : AccountTest {
  // Brings the clipboard.
  static void SetUpTestSuite() {
    // SDL reads the driver's name when video starts, so this has to come first. The 0 keeps a
    // driver that was chosen from outside.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
  }
  static void TearDownTestSuite() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
  // Asking here means that the tests of this fixture begin at the first question.
  SignInTest() { AskForToken(); }
  // Answers a question, and goes on typing before anybody knows whether that was right.
  void Write(const char* panel, const char* text, std::initializer_list<const char*> ahead) {
    ASSERT_TRUE(Await(panel));
    app.Step(2);
    app.Type(text);
    // The hold lasts as long as this variable, to the end of the function, so all the lines ahead
    // are typed before the service can answer.
    auto answers = service.HoldAnswers();
    app.Press("Enter");
    for (auto* line : ahead) {
      if (line != *ahead.begin()) app.Press("Enter");
      app.Type(line);
    }
    EXPECT_TRUE(app.Get<SSOBasePanel>(panel).IsWaiting());
  }
  std::string Written(const std::string& entry) { return app.Get<Engine::InputField>(entry + "/field").Text(); }
};

// Annie exists in the service from the start, which is why her name is refused. The spaces around
// the address and after the name are left out of what is stored.
TEST_F(SignInTest, ANewPlayerIsToldThatHisNameIsTakenAndTakesAnother) {
  Press("DoYouHaveAnAccount", "no");
  Fill("EmailEntry", " bea@example.com ");  // as it was copied
  Press("Welcome", "yes");
  ASSERT_TRUE(Await("ChooseALoginName"));
  // A character that no name may have brings up the Result panel at once, without a press on yes.
  Fill("NameEntry", "Annie?");
  ASSERT_TRUE(Await("Result"));
  EXPECT_TRUE(app.IsThere(Tessivar::Text("SSO.LoginPanel.LoginEmailInvalidMessage")));
  Press("Result", "Ok");
  ASSERT_TRUE(Await("ChooseALoginName"));
  Fill("NewPasswordEntry", "lantern");
  Fill("NameEntry", "Annie");
  EXPECT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameUnAvailable"));
  Fill("NameEntry", "bea_at_sea ");
  EXPECT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameAvailable"));
  Press("ChooseALoginName", "yes");
  Press("Result", "Ok");
  ASSERT_TRUE(Await([&] { return !results.empty(); }));
  EXPECT_EQ(results, std::vector<std::string>{"ok"});
  EXPECT_EQ(Gate().UserDetails()->LoginName, "bea_at_sea");
  EXPECT_EQ(Gate().UserDetails()->Email, "bea@example.com");
  EXPECT_FALSE(app.IsThere("SignIn"));
}

TEST_F(SignInTest, AWrongPasswordCanBeCorrected) {
  OpenPassword();
  app.Step();
  SDL_SetClipboardText("passw0rd");
  // Pasted without a click, so the field has to have the focus by itself.
  app.Press("Control+V");
  Press("Password", "yes");
  EXPECT_TRUE(Reads("PasswordEntry", "SSO.Error.BadLoginPasswordCombination"));
  // The refused password is hidden, so the new one must replace it whole; added to it, the text
  // would be "passw0rdpassword".
  app.Tap("PasswordEntry/field");
  app.Type("password");  // nobody adds to what he can't see
  EXPECT_EQ(Written("PasswordEntry"), "password");
  Press("Password", "yes");
  ASSERT_TRUE(Await([&] { return !results.empty(); }));
  EXPECT_EQ(results, std::vector<std::string>{"ok"});
}

TEST_F(SignInTest, ATapOnTheEyeShowsThePasswordAndOneGoesOnWriting) {
  OpenPassword();
  app.Step(20);
  auto& field = app.Get<Engine::InputField>("PasswordEntry/field");
  app.Tap("PasswordEntry/field");
  app.Type("pass");
  app.Tap("PasswordEntry/passwordEye");
  EXPECT_EQ(field.Content(), Engine::InputField::ContentType::Standard);
  // The tap on the eye must neither take the focus away nor select the text, or "word" would be
  // lost or replace "pass".
  app.Type("word");
  EXPECT_EQ(field.Text(), "password");
}

TEST_F(SignInTest, ADoubleClickIsMeantForOneButton) {
  ASSERT_TRUE(Await("DoYouHaveAnAccount"));
  app.Step(30);
  // The Welcome panel has a button on these same pixels that leads back to the first question, as
  // the last tap of the test shows. Right after a change of panels it must not take a click meant
  // for the one before.
  auto place = app.PixelsOf(app.Get("DoYouHaveAnAccount/no")).Center();
  for (int i = 0; i < 3; ++i) app.Tap(place);
  EXPECT_TRUE(app.IsThere("Welcome"));
  app.Step(20);
  app.Type("bea");  // without a click into the field
  EXPECT_EQ(app.Get<Engine::InputField>("EmailEntry/field").Text(), "bea");
  app.Tap(place);
  EXPECT_TRUE(app.IsThere("DoYouHaveAnAccount"));
}

// The focus comes to each new question by itself; its first letter opens the field.
TEST_F(SignInTest, NeedsNothingButKeys) {
  auto write = [&](const char* panel, const char* text) {
    ASSERT_TRUE(Await(panel)) << panel;
    app.Step(2);
    // Typed without a tap: two frames are enough for the new panel to take the focus.
    app.Type(text);
    app.Press("Enter");
  };
  auto isIn = [&] { return Gate().UserDetails() && !app.IsThere("SignIn"); };
  ASSERT_TRUE(Await("DoYouHaveAnAccount"));
  for (auto* key : {"Tab", "Tab", "Enter"}) app.Press(key);  // not yet
  write("Welcome", "bea@example.com");
  ASSERT_TRUE(Await("ChooseALoginName"));
  app.Step(2);
  // On an empty name, Enter must neither send anything nor lead past the question.
  for (int i = 0; i < 3; ++i) app.Press("Enter");  // in haste
  app.Type("Éa");                                  // no key has this letter
  // Selects the trial letters, so that the name replaces them.
  app.Press("Control+A");
  app.Type("Bea_at_sea");
  app.Press("Enter");  // leads on to the password
  app.Type("Lantern 7");
  ASSERT_TRUE(Reads("NameEntry", "SSO.ChooseALoginPanel.LoginNameAvailable"));
  // The password's field is the last, so Enter now sends both. Sent before the name was known to
  // be available, it might be refused.
  app.Press("Enter");
  ASSERT_TRUE(Await("Result"));
  app.Step(2);
  app.Press("Enter");
  ASSERT_TRUE(Await(isIn));

  Gate().LogOut();
  AskForToken();
  ASSERT_TRUE(Await("DoYouHaveAnAccount"));
  app.Step(2);
  app.Press("Enter");
  write("Login", "Bea_at_sea");
  // Capitals count in a password. The refused one is not cleared by the test: typing the next has
  // to replace it.
  write("Password", "lantern 7");
  EXPECT_TRUE(Reads("PasswordEntry", "SSO.Error.BadLoginPasswordCombination"));
  write("Password", "Lantern 7");
  EXPECT_TRUE(Await(isIn));
}

TEST_F(SignInTest, WhoGoesOnByEnterSeesWhereHeMayWrite) {
  Press("DoYouHaveAnAccount", "yes");
  app.Step(2);
  // The first panel was left by a tap, so no ring is drawn; after Enter the ring shows where the
  // focus went.
  EXPECT_FALSE(app.IsThere("focus-ring"));
  app.Type("Annie");
  app.Press("Enter");
  ASSERT_TRUE(Await("Password"));
  app.Step(2);
  EXPECT_TRUE(app.IsThere("PasswordEntry/focus-ring"));
  app.Type("p");
  EXPECT_FALSE(app.IsThere("focus-ring"));  // there is a caret
}

TEST_F(SignInTest, WhatIsTypedWhileAPanelWaitsIsForTheNextQuestion) {
  Press("DoYouHaveAnAccount", "yes");
  // The p comes after Enter but before the answer, and belongs to the password instead of
  // lengthening the name.
  Write("Login", "Annie", {"p"});
  EXPECT_EQ(Written("LoginEntry"), "Annie");
  // Grows by one letter for each one pushed, so that even the letter of the frame in which the
  // panel appears is counted. One lost or doubled would make the texts differ.
  std::string typed = "p";
  for (; !app.IsThere("Password"); typed += 'a') {  // a letter in every frame, that of the answer, too
    app.Input().Push(Engine::TextTyped{"a"});
    app.Step();
  }
  EXPECT_EQ(Written("PasswordEntry"), typed);
  Write("Password", "wsord", {"", "passx"});  // he saw his mistake
  EXPECT_TRUE(Await([&] { return !app.Get<SSOBasePanel>("Password").IsWaiting(); }));
  // After the refusal the field holds "passx", the second attempt, and not "wsord". Taking off the
  // x and adding "word" makes the right password.
  app.Press("Backspace");
  app.Type("word");
  EXPECT_EQ(Written("PasswordEntry"), "password");
}

TEST_F(SignInTest, ANewPlayerMayTypeAllAtOnce) {
  Press("DoYouHaveAnAccount", "no");
  Write("Welcome", "bea@example.com", {"", "bea_at_sea", "", "lan"});  // each Enter twice
  ASSERT_TRUE(Await("ChooseALoginName"));
  // "lan" was typed while the address was still unanswered. It waits in the password's field, and
  // the rest is added there.
  app.Type("tern");
  EXPECT_EQ(Written("NameEntry"), "bea_at_sea");
  EXPECT_EQ(Written("NewPasswordEntry"), "lantern");
}

// An answer that asks the same again was not what one typed ahead for, and nobody reads a password there.
TEST_F(SignInTest, WhatIsTypedAheadIsForgottenIfTheSameIsAskedAgain) {
  Press("DoYouHaveAnAccount", "yes");
  app.Step(2);
  struct Case {
    const char *name, *answer;
    std::function<void()> end;  // of the typing
  };
  // Three ways to show that the typing is over: Enter, a pause of just over two seconds at 60
  // frames each, or a tap on the field. Until then letters are dropped, both those before the
  // answer and those after it; afterwards an x counts again.
  const Case kCases[] = {
      {"Nobody", "SSO.Error.LoginOrEmailNotFound", [&] { app.Press("Enter"); }},
      {"Nemo", "SSO.Error.LoginOrEmailNotFound", [&] { app.Step(121); }},
      {"Bob", "SSO.LoginPanel.LoginEmailInvalidMessage", [&] { app.Tap("LoginEntry/field"); }},  // refused at once
  };
  for (auto& one : kCases) {
    // The name of the round before is still in the field; selected, it is replaced by the next.
    app.Press("Control+A");
    app.Type(one.name);
    app.Press("Enter");
    app.Type("pass");
    ASSERT_TRUE(Reads("LoginEntry", one.answer)) << one.name;
    app.Type("word");
    EXPECT_EQ(Written("LoginEntry"), one.name);
    one.end();
    EXPECT_TRUE(Await([&] { return !app.Get<SSOBasePanel>("Login").IsWaiting(); }));
    app.Type("x");
    EXPECT_EQ(Written("LoginEntry"), std::string(one.name) + "x");
  }
}

TEST_F(SignInTest, WhatFollowsHalfAnAddressIsNotAddedToIt) {
  Press("DoYouHaveAnAccount", "no");
  app.Step(2);
  // The first line is refused as no address. The two that follow were meant for the name and the
  // password and are dropped.
  for (auto* line : {"bea@exa", "bea_at_sea", "lantern"}) {
    app.Type(line);
    app.Press("Enter");
  }
  EXPECT_EQ(Written("EmailEntry"), "bea@exa");
  // After two quiet seconds writing counts again: "mple" makes it "bea@example", which is still
  // refused. The ".com" that follows at once is accepted as its continuation.
  app.Step(121);
  app.Type("mple");
  app.Press("Enter");
  app.Type(".com");  // he saw what was missing
  EXPECT_EQ(Written("EmailEntry"), "bea@example.com");
}

// He looked at the screen. Anything else may be the password of somebody who looks at his keys.
TEST_F(SignInTest, WhoCorrectsARefusedNameNeedNotWait) {
  SDL_SetClipboardText("password");
  Press("DoYouHaveAnAccount", "yes");
  app.Step(2);
  struct Case {
    const char *typed, *key, *then, *written;
  };
  // Moving the caret, selecting or deleting shows that the name is being corrected, and what
  // follows counts at once: Left and x turn Nobody into Nobodxy. Shift proves nothing, so "pass"
  // and "word" are dropped, and so is a pasted text. Backspace after a single x takes back that
  // letter; after "passt" it only mends what looks like a password, and the name stays as it was.
  const Case kCases[] = {
      {"", "Left", "x", "Nobodxy"},
      {"", "Home", "x", "xNobody"},
      {"", "Control+A", "x", "x"},
      {"", "Backspace", "x", "Nobodx"},
      {"x", "Backspace", "yz", "Nobodyyz"},
      {"pass", "LeftShift", "word", "Nobody"},
      {"", "Control+V", "", "Nobody"},
      {"passt", "Backspace", "word", "Nobody"},
      {"", "End", "@sea.com", "Nobody@sea.com"},
      {"éè", "LeftShift", "", "Nobodyéè"},
  };
  for (auto& one : kCases) {
    app.Press("Control+A");
    app.Type("Nobody");
    app.Press("Enter");
    ASSERT_TRUE(Reads("LoginEntry", "SSO.Error.LoginOrEmailNotFound"));
    app.Type(one.typed);
    app.Press(one.key);
    app.Type(one.then);
    EXPECT_EQ(Written("LoginEntry"), one.written) << one.typed << " " << one.key;
  }
  // The name sent is Nobod. With a y before the answer and a y after it, the field ends as Nobody,
  // with one y. A p followed by "@ssword" adds nothing.
  const std::array<const char*, 3> kAhead[] = {{"y", "y", "Nobody"},  // he saw it while he waited
                                               {"p", "@ssword", "Nobod"}};
  for (auto& [ahead, then, written] : kAhead) {
    app.Press("Control+A");
    Write("Login", "Nobod", {ahead});
    ASSERT_TRUE(Reads("LoginEntry", "SSO.Error.LoginOrEmailNotFound"));
    app.Type(then);
    EXPECT_EQ(Written("LoginEntry"), written) << ahead << then;
  }
}

// He would go on in a field that shows what he writes.
TEST_F(SignInTest, NobodyClosesAnErrorUnreadByTypingOn) {
  // Two seconds without a key count as time to read, so the Enter after them closes the panel. The
  // tests before each call show that one second does not.
  auto isRead = [this] {
    app.Step(121);
    app.Press("Enter");
    return !app.IsThere("Result");
  };
  Press("DoYouHaveAnAccount", "no");
  Write("Welcome", "bea@example.com", {""});
  ASSERT_TRUE(Await("ChooseALoginName"));
  // The question mark alone opens the error in the middle of typing, so the next Enter may well
  // have been meant for the name.
  app.Type("Bea?");  // refused without a key that asks
  ASSERT_TRUE(Await("Result"));
  app.Step(61);
  app.Press("Enter");
  EXPECT_TRUE(app.IsThere("Result"));
  EXPECT_TRUE(isRead());

  // From here the address can't be sent, which brings an error as the answer to an Enter.
  service.Server().Cut(true);
  app.Press("Escape");
  app.Press("Escape");
  ASSERT_TRUE(Await("Welcome"));
  app.Step(2);
  app.Type("bea@example.com");
  app.Press("Enter");
  ASSERT_TRUE(Await("Result"));
  // Goes on as somebody would who does not look up: Enter, a name, a pause of a second, Enter, a
  // password, Enter. None of it may close the error.
  app.Press("Enter");
  app.Type("Bea");
  app.Step(61);
  app.Press("Enter");
  app.Type("lantern");
  app.Press("Enter");
  EXPECT_TRUE(app.IsThere("Result"));
  EXPECT_TRUE(isRead());
  service.Server().Cut(false);
  // Typed right after the error was closed and still not added to the address, which the next
  // Enter then sends unchanged.
  app.Type("lantern");
  EXPECT_EQ(Written("EmailEntry"), "bea@example.com");
  app.Press("Enter");
  EXPECT_TRUE(Await("ChooseALoginName"));
}

TEST_F(SignInTest, WhoGivesUpIsAskedNoMoreUntilHeWants) {
  OpenPassword();
  Fill("PasswordEntry", "password");
  auto& signIn = app.Get<SSOManager>("SignIn");
  // Called directly rather than tapped, because a tap would let frames pass between the two calls.
  signIn.PasswordPanel_Yes();
  signIn.Abort();  // in the same frame: no answer can come before it
  ASSERT_TRUE(Await([&] { return !results.empty(); }));
  // Gives the answer to the password time to arrive. It must neither add a second result nor sign
  // the player in.
  app.Step(60);
  EXPECT_EQ(results, std::vector<std::string>{OAuthError::kAbortError});
  EXPECT_FALSE(app.IsThere("SignIn"));
  EXPECT_FALSE(Gate().HasPrivateToken());
  AskForToken();
  EXPECT_TRUE(Await("DoYouHaveAnAccount"));
}

// The screen's keyboard leaves the upper part; a press beside the field closes it before the press is complete.
TEST_F(SignInTest, AllThatIsAskedIsSeenWithAndWithoutAKeyboard) {
  // The copy kept in device is put back at the end, since the pretended one holds for the whole
  // process.
  auto device = Engine::Device::Current(), phone = device;
  phone.type = Engine::Device::Type::Handheld;
  Engine::Device::Pretend(phone);
  CoreApplication::Instance()->Preferences()->SetInterfaceDisplayMode(Preferences::DisplayMode::Small);
  Press("DoYouHaveAnAccount", "yes");
  const Engine::Vec2 kSizes[] = {{1280, 720}, {720, 1280},  {720, 1440},  {720, 1560},
                                 {1024, 768}, {1290, 1200}, {1280, 1200}, {1200, 1200}};
  // Eight sizes, each without and with the keyboard, and four parts of the panel: 64 checks that a
  // part lies wholly in what can be seen.
  for (auto size : kSizes) {
    for (bool isWriting : {false, true}) {
      app.SetScreen(size);
      app.Step(3);
      auto& field = app.Get<Engine::InputField>("LoginEntry/field");
      isWriting ? field.Select() : field.Deactivate();
      app.Step(3);
      // Height is a share of the screen. Without a keyboard it is 0 and the whole height is seen,
      // which the next check confirms.
      float seen = size.y * (1 - ScreenKeyboard::Height());
      EXPECT_EQ(seen < size.y, isWriting);
      for (auto* part : {"Login/question", "Login/yes", "Login/no", "Login/close"}) {
        auto pixels = app.PixelsOf(app.Get(part));
        EXPECT_TRUE(pixels.x >= 0 && pixels.Right() <= size.x && pixels.y >= 0 && pixels.Top() <= seen)
            << part << " at " << size.x << " x " << seen;
      }
    }
  }
  app.Type("Nobody");
  app.Press("Enter");
  EXPECT_TRUE(Reads("LoginEntry", "SSO.Error.LoginOrEmailNotFound"));
  // Sending the name closes the keyboard; half a second after the refusal it has to be open again
  // for the correction.
  app.Step(31);
  EXPECT_TRUE(ScreenKeyboard::IsShown());  // again
  Fill("LoginEntry", "Annie");
  app.Step();
  // The keyboard is still open at this moment, so the tap has to count although the panel moves
  // when it closes.
  app.Tap("Login/yes");
  EXPECT_TRUE(Await("Password"));
  Engine::Device::Pretend(device);
}

using LoginBannerTest = AccountTest;

TEST_F(LoginBannerTest, ComesOutForNewsAndLeadsToTheAccount) {
  using DisplayState = LoginBannerContentController::DisplayState;
  LoginBannerContent content;
  Engine::Entity me;
  int selections = 0;
  content.LoginBannerDidSelectAccount.Subscribe(&me, [&] { ++selections; });
  Show(content);
  auto& banner = *content.Controller();
  // The banner stays fully out as long as nobody is signed in, and also after a sign-in that was
  // given up.
  EXPECT_EQ(banner.CurrentDisplayState(), DisplayState::Full);

  banner.OnBannerClicked();
  ASSERT_TRUE(Await("SignIn"));
  app.Get<SSOManager>("SignIn").Abort();
  ASSERT_TRUE(Await([&] { return !app.IsThere("SignIn"); }));
  app.Step(2);
  EXPECT_EQ(banner.CurrentDisplayState(), DisplayState::Full);

  banner.OnBannerClicked();
  // The click has opened the sign-in already, so no token is asked for here.
  SignIn();
  app.Step();
  EXPECT_EQ(banner.CurrentDisplayState(), DisplayState::TemporaryFull);
  // 250 frames, a little over four seconds, after which the banner draws back.
  app.Step(4 * 60 + 10);
  EXPECT_EQ(banner.CurrentDisplayState(), DisplayState::Partial);
  // Drawn back, the banner only comes out again on a click; the next click, on the open banner,
  // selects the account.
  banner.OnBannerClicked();
  EXPECT_EQ(banner.CurrentDisplayState(), DisplayState::TemporaryFull);
  EXPECT_EQ(selections, 0);
  banner.OnBannerClicked();
  EXPECT_EQ(selections, 1);

  // A token that has run out does not sign the player out, so the banner must not return to its
  // first state.
  CoreApplication::Instance()->OAuthGate()->ExpirePrivateToken();  // as it does after an hour
  app.Step();
  EXPECT_EQ(banner.CurrentState(), LoginBannerContentController::State::Authenticated);
}

using UserAccountTest = AccountTest;

TEST_F(UserAccountTest, ShowsTheNewAddressOnceItIsChanged) {
  bool isThere = false;
  // Makes the account at the service directly, without the panels. The callback ignores what it is
  // given, so isThere says just that an answer came.
  UserUserSignUpEndpoint("old_bea", "lantern", "bounces@example.com", false).Execute([&](auto, auto*) {
    isThere = true;
  });
  ASSERT_TRUE(Await([&] { return isThere; }));
  AskForToken();
  Press("DoYouHaveAnAccount", "yes");
  Fill("LoginEntry", "bounces@example.com ");
  Press("Login", "yes");
  ASSERT_TRUE(Await("Password"));
  Fill("PasswordEntry", "lantern");
  Press("Password", "yes");
  ASSERT_TRUE(Await("UpdateEmail"));  // without being asked for
  // Putting the question off still signs the player in: a result arrives and the panel closes.
  Press("UpdateEmail", "no");
  ASSERT_TRUE(Await([&] { return !results.empty() && !app.IsThere("UpdateEmail"); }));

  UserAccountContent content;
  Show(content);
  ASSERT_TRUE(Await("UserAccount/NewEmail"));
  // With this address the page offers a new address but no new password; that button appears once
  // the address is replaced.
  EXPECT_FALSE(app.IsThere("UserAccount/NewPassword"));
  Press("UserAccount", "NewEmail");
  ASSERT_TRUE(Await("UpdateEmail"));
  Fill("EmailEntry", "bea@example.com ");
  Press("UpdateEmail", "yes");
  ASSERT_TRUE(Await("UserAccount/NewPassword"));
  EXPECT_EQ(app.TextOf(app.Get("email/value")), "bea@example.com");
}

TEST_F(UserAccountTest, AnAddressThatWasTakenKeepsNobodyWaiting) {
  AskForToken();
  SignIn();
  SSOManager::InstantiateUpdateEmailPopUp({});
  Fill("EmailEntry", "bea@example.com");
  // Leaves requests for the user's data unanswered from here on. The panel has to close on the
  // accepted address without waiting for them.
  service.Server().On("/main/v1/user/me?", [](auto&) { return std::nullopt; });
  Press("UpdateEmail", "yes");
  EXPECT_TRUE(Await([&] { return !app.IsThere("UpdateEmail"); }));
}

TEST_F(UserAccountTest, AnAddressThatCantBeSentIsReportedOnce) {
  AskForToken();
  SignIn();
  std::vector<bool> answers;
  SSOManager::InstantiateUpdateEmailPopUp([&](bool isChanged) { answers.push_back(isChanged); });
  Fill("EmailEntry", "bea@example.com");
  service.Server().Cut(true);
  auto& popUp = app.Get<UpdateEmailPopUp>("UpdateEmail");
  popUp.OnYesButtonClicked();
  // The second call comes before the first can have failed. It must not lead to a second report.
  popUp.OnYesButtonClicked();
  ASSERT_TRUE(Await("Alert"));
  popUp.OnNoButtonClicked();
  ASSERT_TRUE(Await([&] { return !app.IsThere("UpdateEmail"); }));
  app.Step(30);
  // The braces make a list of one false: one report in all, although Yes was called twice and No
  // once.
  EXPECT_EQ(answers, std::vector<bool>{false});
}

}  // namespace
