/*
 * Tests the chat panel as Anna, the signed-in user, sees and uses it, with Ben and others on
 * connections of their own. Lines go two ways: Hear hands a request directly to the connection's
 * handler, while whatever is typed, tapped or sent travels through the server and is awaited in
 * heardByBen. Show builds the panel and may be called again after DisposeDisplayedContent for a
 * second visit. The tests cover whispers, scrolling, languages, signing out and the on-screen
 * keyboard.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Canvas.h"
#include "engine/platform/Device.h"
#include "hub/ChatContent.h"
#include "hub/ChatContentController.h"
#include "hub/ShownOnlineGame.h"
#include "tests/support/SignedInApp.h"
#include "webservices/User.h"

using namespace Tessivar;

namespace {

constexpr int32_t kBen = 8, kCleo = 9, kDora = 10;

struct ChatContentTest : testing::Test, SignedInApp {
  ChatContent chat;
  ChatWorkflow bens;
  std::vector<std::string> heardByBen;

  ChatContentTest() { Add({.id = kBen, .name = "Ben"}); }
  ~ChatContentTest() override {
    chat.DisposeDisplayedContent();
    // The shown game is shared by the process, and a later test would otherwise open its chat at
    // that table.
    ShownOnlineGame::Current().CurrentGameId = 0;
  }

  // Where the panel has it.
  void Show() {
    chat.Start();
    chat.LoadDisplayedContent(Preferences::DisplayMode::Regular);
    auto& canvas = Engine::Object::Create("Panel");
    canvas.Add<Engine::Canvas>().SetOrder(100);
    // The right quarter of the canvas, seven eighths of its height.
    chat.DisplayedContent()->SetAnchors({0.75f, 0}, {1, 0.875f});
    chat.Controller()->Owner().SetParent(&canvas, false);
    driver.Step(2);
  }
  void LetBenIn() {
    auto& manager = Connect(kBen);
    // A failed ASSERT leaves only this method, not the test that called it.
    ASSERT_TRUE(EnterLobby(manager));
    bens.Init(manager);
    bens.ClientChatEvent.Subscribe(&bens, [this](const ChatEntryRaw& line) { heardByBen.push_back(line.Text); });
  }
  // As the game server would send it.
  void Hear(const std::string& text, int32_t from = kBen, int32_t code = 0) {
    // Skips the network, so the line has arrived when the method returns. The sender is called
    // "Ben" whatever number is given; a code other than 0 marks a ready sentence.
    async::ClientChatRequest line;
    line.set_code(code);
    line.set_text(text);
    line.mutable_sender()->set_name("Ben");
    line.mutable_sender()->set_w_w_w_id(from);
    application.OstrelayManager()->ServerConnection()->Received<async::ClientChatRequest>()(line, 0);
  }
  Engine::InputField& Field() { return driver.Get<Engine::InputField>("Panel/field"); }
  TableView& Lines() { return driver.Get<TableView>("Panel/lines"); }
};

TEST_F(ChatContentTest, ListensAndTalksInTheLobby) {
  ASSERT_TRUE(SignIn());
  Show();
  EXPECT_TRUE(driver.IsThere("outside") && driver.IsThere("offline"));
  Field().SetText("too early");
  driver.Tap("send");
  // Outside the lobby nothing is sent, and the text stays in the field. It is sent further down by
  // the first tap on "send" in the lobby.
  EXPECT_EQ(Field().Text(), "too early");

  ASSERT_TRUE(EnterLobby());
  LetBenIn();
  EXPECT_TRUE(driver.IsThere("lobby") && !driver.IsThere("outside") && !driver.IsThere("offline"));
  EXPECT_TRUE(Await([&] { return driver.IsThere("2 players"); }));

  // To somebody who hasn't said anything yet.
  Add({.id = kCleo, .name = "Ben Cleo"});
  auto& cleosDevice = Connect(kCleo);
  ASSERT_TRUE(EnterLobby(cleosDevice));
  ChatWorkflow cleos;
  std::vector<std::string> heardByCleo;
  cleos.Init(cleosDevice);
  cleos.ClientChatEvent.Subscribe(&cleos, [&](const ChatEntryRaw& line) { heardByCleo.push_back(line.Text); });
  EXPECT_TRUE(Await([&] { return driver.IsThere("3 players"); }));
  chat.SendNewMessage("/Ben secret", {}, 0);
  // "Ben" fits the start of this line too, but the longer name has to win: Cleo hears " hello",
  // and Ben doesn't hear " Cleo hello".
  chat.SendNewMessage("/Ben Cleo hello", {}, 0);
  // Nobody has this name, so the line is no whisper and goes to everybody as it was written.
  chat.SendNewMessage("/Nobody hello", {}, 0);
  EXPECT_TRUE(Await([&] { return heardByCleo.size() >= 2 && heardByBen.size() >= 2; }));
  EXPECT_EQ(heardByCleo, (std::vector<std::string>{" hello", "/Nobody hello"}));
  // Emptied here, so that the second half of the test counts from 0.
  EXPECT_EQ(std::exchange(heardByBen, {}), (std::vector<std::string>{" secret", "/Nobody hello"}));
  EXPECT_TRUE(Await([&] { return driver.IsThere("secret"); }));  // as Anna reads it

  bens.SendMessage("<b>hi", {}, {}, 0);
  EXPECT_TRUE(Await([&] { return driver.IsThere("ChatOther"); }));

  driver.Tap("send");
  driver.Type("/Ben");
  // A name without a text isn't sent and stays in the field, so the typing that follows completes
  // it to "/Ben psst".
  driver.Press("Enter");  // there is nothing to send yet
  driver.Type(" psst");
  driver.Press("Enter");
  driver.Tap("smile");
  driver.Tap("sentence");
  // A space and an ideographic space: a line of nothing but blanks isn't sent and remains in the
  // field.
  driver.Type(" \u3000");
  driver.Press("Enter");
  EXPECT_TRUE(Await([&] { return heardByBen.size() >= 5; }));
  // Five lines: Ben's own, the one left over from before the lobby, the whisper, and the two
  // buttons, which send at once.
  EXPECT_EQ(heardByBen, (std::vector<std::string>{"<b>hi", "too early", " psst", ":)", "Well played!"}));
  EXPECT_EQ(Field().Text(), " \u3000");
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(ChatContentTest, AWhisperStaysOneWhereverItsReaderHasGone) {
  ASSERT_TRUE(SignIn() && EnterLobby());
  LetBenIn();
  Add({.id = kCleo, .name = "Ben Cleo"});
  Add({.id = kDora, .name = "Dora"});
  auto& cleo = Connect(kCleo);
  Connect(kDora);
  ASSERT_TRUE(EnterLobby(cleo));
  Show();
  ASSERT_TRUE(Await([&] { return driver.IsThere("3 players"); }));
  driver.Tap("Panel/field");
  // Cleo is still in the lobby while her name is typed, and gone by the time Enter is pressed. The
  // whisper must not turn into a line for all.
  driver.Type("/Ben Cleo while one writes");
  cleo.LobbyWorkflow()->ExitLobby({});
  ASSERT_TRUE(Await([&] { return driver.IsThere("2 players"); }));
  driver.Press("Enter");

  bool isFriend = false;
  // Dora never enters the lobby, so her name can be known only from the list of buddies.
  application.OstrelayManager()->GeneralWorkflow()->AddBuddy([&](auto error) { isFriend = !error; }, kDora);
  ASSERT_TRUE(Await([&] { return isFriend; }));
  // The names from the first visit have to survive this, as Cleo is addressed once more below.
  chat.DisposeDisplayedContent();  // on a second visit
  Show();
  int lists = 0;
  // Waits until the list has come in, since Dora's name is needed for the whisper.
  application.OstrelayManager()->GeneralWorkflow()->GetBuddyList([&](auto...) { ++lists; });
  ASSERT_TRUE(Await([&] { return lists == 1; }));
  for (auto* line : {"/Ben Cleo since the last visit", "/Dora who was never here", "/Nobody hello"}) {
    Field().SetText(line);
    driver.Tap("send");
  }
  // This line was sent last, so the earlier ones would have reached Ben before it. That he has
  // heard exactly one shows that no whisper leaked.
  EXPECT_TRUE(Await([&] { return !heardByBen.empty() && heardByBen.back() == "/Nobody hello"; }));
  EXPECT_EQ(heardByBen.size(), 1u);
}

TEST_F(ChatContentTest, OneMayLeaveWhileItScrolls) {
  ASSERT_TRUE(SignIn());
  Show();
  for (int i = 0; i < 50; ++i) Hear(std::to_string(i));
  driver.Step(60);
  // Scrolls with an animation, which is still under way three steps later when the content is
  // disposed. The steps after that would bring out anything that still reaches for it.
  Lines().FocusOnCellAtIndex(2, TableView::CellAnchor::Top, true);
  driver.Step(3);
  chat.DisposeDisplayedContent();
  driver.Step(2);
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(ChatContentTest, OneWritesLineAfterLineWithoutAClick) {
  ASSERT_TRUE(SignIn() && EnterLobby());
  LetBenIn();
  Show();
  driver.Tap("Panel/field");
  for (auto* line : {"one", "two", "three"}) {
    driver.Type(line);
    driver.Press("Enter");
  }
  // All within a frame, as after a long one.
  driver.Input().Push(Engine::TextTyped{"b"});
  driver.Input().Push(Engine::KeyChanged{Engine::Key::Enter, true});
  // Typed after Enter went down but before it came up, in the same frame. It must land in the
  // emptied field: "b" is sent alone, and "bravo" is neither lost nor joined to it.
  driver.Input().Push(Engine::TextTyped{"bravo"});
  driver.Input().Push(Engine::KeyChanged{Engine::Key::Enter, false});
  driver.Step(5);
  EXPECT_EQ(Field().Text(), "bravo");
  driver.Press("Enter");
  EXPECT_TRUE(Await([&] { return heardByBen.size() >= 5; }));
  EXPECT_EQ(heardByBen, (std::vector<std::string>{"one", "two", "three", "b", "bravo"}));
}

TEST_F(ChatContentTest, ReadySentencesAreReadInOnesOwnLanguage) {
  ASSERT_TRUE(SignIn());
  Show();
  constexpr int32_t kWellPlayed = 301;
  // The text comes in the sender's language, and the code lets it be read in one's own.
  Hear("Bien joué !", kBen, kWellPlayed);
  application.LocalizationManager()->SetCurrentLanguage(LocalizationManager::Language::fr_FR);
  Hear("Well played!", kBen, kWellPlayed);
  driver.Step(40);
  // Each line keeps the language that was current when it came: the first stays English after the
  // change to French.
  EXPECT_EQ(driver.TextOf(driver.Get("ChatOther/text")), "Well played!");
  EXPECT_EQ(driver.TextOf(driver.Get("ChatOther/text#1")), "Bien joué !");
}

TEST_F(ChatContentTest, WhoeverSignsOutTakesHisLinesWithHim) {
  ASSERT_TRUE(SignIn());
  Show();
  for (int i = 0; i < 20; ++i) Hear(std::to_string(i));
  driver.Step(60);
  ASSERT_TRUE(driver.IsThere("ChatOther"));
  application.OAuthGate()->LogOut();
  driver.Step(2);
  EXPECT_FALSE(driver.IsThere("ChatOther"));
  // The rows must go together with the lines, not just be hidden.
  EXPECT_EQ(Lines().MaxIndex(), 0);
}

TEST_F(ChatContentTest, ChildrenGetNoChat) {
  Show();
  // Before signing in nobody is known to be a child, so the notice isn't there yet.
  EXPECT_FALSE(driver.IsThere("junior"));
  // Replaces the answer about the user before the sign-in asks for it; "coppa" is what makes Anna
  // a child here.
  web.On("/main/v1/user/me",
         {200, R"({"data": {"user": {"user_id": 7, "login_name": "Anna", "coppa": true, "email_valid": true}}})"});
  ASSERT_TRUE(SignIn());
  driver.Step();
  EXPECT_TRUE(driver.IsThere("junior") && !driver.IsThere("field"));
  Hear("hello");
  // A line that arrives all the same isn't even kept.
  EXPECT_EQ(chat.GetItemCount(), 0);
}

TEST_F(ChatContentTest, FollowsTheNewestLineUnlessOneReadsEarlierOnes) {
  ASSERT_TRUE(SignIn());
  Show();
  auto sees = [&](int32_t index) { return Lines().IsCellVisibleAtIndex(index); };
  for (int i = 0; i < 20; ++i) Hear(std::to_string(i));
  driver.Step(60);
  EXPECT_TRUE(sees(19) && !sees(0));
  Lines().FocusOnCellAtIndex(2, TableView::CellAnchor::Top, false);
  driver.Step(2);
  for (int i = 0; i < 3; ++i) Hear("later");
  driver.Step(60);
  EXPECT_TRUE(sees(2) && !sees(22));
  // The oldest ones go, which moves nothing; and all are told again. There are never more rows than lines.
  Lines().FocusOnCellAtIndex(10, TableView::CellAnchor::Top, false);
  driver.Step(2);
  // Measured before and after: when the oldest lines above it drop out, line "11" may move by a
  // pixel at most.
  float place = driver.PixelsOf(driver.Get("11")).y;
  for (int i = 0; i < 32; ++i) Hear("more");
  driver.Step(2);
  EXPECT_NEAR(driver.PixelsOf(driver.Get("11")).y, place, 1);
  // Tells all the lines again, which must replace the rows and not add to them.
  chat.Refresh();
  driver.Step(60);
  EXPECT_EQ(Lines().MaxIndex(), 51);
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(ChatContentTest, GoesWhereTheUserIs) {
  // Set before the panel is shown, which therefore starts at this table and not with the notice
  // for those outside.
  ShownOnlineGame::Current().CurrentGameId = 5;
  ASSERT_TRUE(SignIn());
  Show();
  auto& controller = *chat.Controller();
  EXPECT_EQ(controller.GameID(), 5);
  EXPECT_FALSE(driver.IsThere("outside"));
  ShownOnlineGame::Current().OnSwitchToGame(6);
  EXPECT_EQ(controller.GameID(), 6);
  Hear("at the table");
  ASSERT_TRUE(EnterLobby());
  // Entering the lobby takes the chat away from the table: it has no game any more, and the line
  // heard there is gone.
  EXPECT_FALSE(controller.GameID());
  EXPECT_EQ(chat.GetItemCount(), 0);
}

TEST_F(ChatContentTest, WhatOneWritesStaysAboveTheKeyboardOnTheScreen) {
  ASSERT_TRUE(SignIn() && EnterLobby());
  Show();
  for (int i = 0; i < 20; ++i) Hear(std::to_string(i));
  driver.Step(60);
  auto device = Engine::Device::Current(), handheld = device;
  // On a handheld, tapping the field brings up the on-screen keyboard.
  handheld.type = Engine::Device::Type::Handheld;
  Engine::Device::Pretend(handheld);
  driver.Tap("Panel/field");
  driver.Step(5);
  auto place = driver.PixelsOf(driver.Get("Panel/field"));
  // 720 * 0.45 is 324: the lower edge of the field must lie above that height, counted from the
  // top.
  EXPECT_LT(place.y + place.height, 720 * 0.45f);
  // The newest line has to stay in view although the keyboard leaves the list less room.
  EXPECT_TRUE(Lines().IsCellVisibleAtIndex(19));
  driver.Type("hello");
  driver.Tap("Panel/send");  // which closes the keyboard first
  // An empty field shows that the one tap both closed the keyboard and sent the line.
  EXPECT_EQ(Field().Text(), "");
  Engine::Device::Pretend(device);
}

}  // namespace
