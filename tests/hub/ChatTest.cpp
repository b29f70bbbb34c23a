/*
 * Checks how chat lines are shaped, kept and delivered. In the first fixture one client raises the
 * workflow's event by hand, so a Chat built on that workflow has its entry as soon as Hear
 * returns. The second fixture sends messages between players in a lobby and has to wait for them
 * to arrive. Interpreters are added as components and change what a Chat shows or sends. Both
 * fixtures empty the application's factories before they create a CoreApplication.
 */
#include <gmock/gmock.h>

#include "engine/core/WithoutTags.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/ChatInterpreters.h"
#include "tests/support/OnlinePlayers.h"
#include "tests/support/ReportCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;
using testing::ElementsAre;

namespace {

// An application without services: whoever tells of lines is the test's own.
struct BareApplication {
  ReportCapture reports;
  // Takes the registered factories out and leaves an empty set while this object lives. The
  // destructor puts them back, so a later test in the same process finds them as they were.
  ServiceFactories others = std::exchange(CoreApplication::Factories(), {});
  ~BareApplication() { CoreApplication::Factories() = std::move(others); }
};

struct ChatTest : testing::Test {
  BareApplication application;
  TestFolder folder;
  // Whatever token comes is taken for account 7, the same id that the device below signs in with.
  // Lines heard with id 7 therefore count as the player's own.
  GameServer server{[](auto&) { return GameServer::Account{7, "Anna"}; }};
  GameClients clients{server};
  GameClients::Device anna = clients.Add("Anna", 7);
  ChatWorkflow workflow;

  ChatTest() {
    // Members are built before this body runs, so the factories are already empty when the
    // CoreApplication is added.
    Engine::Object::Create("Application").Add<CoreApplication>();
    workflow.Init(anna.manager);
  }
  // Raises the event with the present time, as if the line had just come in. An empty list of
  // recipients makes it a line for everybody.
  void Hear(const std::string& name, const std::string& text, int32_t id, std::vector<int32_t> to = {}) {
    workflow.ClientChatEvent({name, text, 0, Engine::Clock::Now(), id, to});
  }
};

TEST_F(ChatTest, ShapesLinesOnceHoweverOftenItIsRefreshed) {
  Engine::Object::Create("Whispers").Add<WhisperInterpreter>();
  Chat chat(workflow);
  // The sender is 8 and the list names 7, which makes it a whisper to this player. The tags in
  // name and text must be neutralized before the whisper's own prefix is put between them.
  Hear("<b>Ben", "<size=900%>hi", 8, {7});
  Hear("Anna", "hello", 7);
  auto shown = [&](int32_t index) {
    auto& entry = *chat.GetEntry(index);
    return entry.PlayerNameInterpreted + ": " + entry.TextInterpreted;
  };
  std::string first = shown(0);
  EXPECT_EQ(first, Engine::WithoutTags("<b>Ben") + ": Chat.Whisper.Main" + Engine::WithoutTags("<size=900%>hi"));
  EXPECT_TRUE(chat.GetEntry(1)->IsFromMe);
  chat.Refresh();  // signed out: it completes at once
  // Shaping the shaped text a second time would put the whisper prefix in twice, so a refresh has
  // to give the very same string.
  EXPECT_EQ(shown(0), first);
  for (int i = 0; i < 60; ++i) Hear("Ben", std::to_string(i), 8);
  // 62 lines were heard and 51 are kept, so the oldest 11 are gone: the first two and "0" to "8".
  // That leaves "9" in front and "59" at the end, and an index outside the range gives the nearest
  // end.
  EXPECT_EQ(chat.MessageCount(), 51u);
  EXPECT_EQ(chat.GetEntry(-1)->Text, "9");
  EXPECT_EQ(chat.GetEntry(99)->Text, "59");
}

TEST_F(ChatTest, ShowsNoMoreThanMayBeSentAndInOneLine) {
  Chat chat(workflow);
  // About a million characters, for the name as well as the text. Both must come out cut to the
  // length that a player may send.
  std::string longText(1 << 20, 'x'), longest(Chat::MessageLengthMaximum, 'x');
  Hear(longText, longText, 8);
  EXPECT_EQ(chat.GetEntry(0)->PlayerNameInterpreted, longest);
  EXPECT_EQ(chat.GetEntry(0)->TextInterpreted, longest);
  Hear("Ben\r\nCleo", "one\n\ntwo", 8);
  // Every break character turns into a space of its own, so "\r\n" leaves two spaces and not one.
  EXPECT_EQ(chat.GetEntry(1)->PlayerNameInterpreted, "Ben  Cleo");
  EXPECT_EQ(chat.GetEntry(1)->TextInterpreted, "one  two");
}

TEST_F(ChatTest, TakesLinesOfAnyTime) {
  Chat chat(workflow);
  async::ClientChatHistoryRequest history;
  // Zero is the epoch, which equals a default UtcTime. The two extremes must not wrap round: the
  // smallest has to stay before it and the largest after it.
  for (int64_t time : {INT64_MIN, int64_t{0}, INT64_MAX}) history.add_entry()->set_timestamp(time);
  anna.Connection().Received<async::ClientChatHistoryRequest>()(history, 0);
  ASSERT_EQ(chat.MessageCount(), 3u);
  EXPECT_EQ(chat.GetEntry(1)->DateTime, Engine::UtcTime());
  EXPECT_LT(chat.GetEntry(0)->DateTime, chat.GetEntry(1)->DateTime);
  EXPECT_GT(chat.GetEntry(2)->DateTime, chat.GetEntry(1)->DateTime);
}

TEST_F(ChatTest, OnlyTheEndOfALongHistoryIsLookedAt) {
  std::vector<int32_t> heard;
  workflow.ClientChatEvent.Subscribe(&workflow, [&](auto& line) { heard.push_back(line.GlobalPlayerID); });
  async::ClientChatHistoryRequest history;
  for (int i = 1; i <= 100'000; ++i) history.add_entry()->set_player_id(i);
  anna.Connection().Received<async::ClientChatHistoryRequest>()(history, 0);
  // The event is raised for fewer than a thousand of the 100,000 entries, and the last of them is
  // still the newest. What is skipped is the beginning.
  EXPECT_LT(heard.size(), 1000u);
  EXPECT_EQ(heard.back(), 100'000);
}

TEST_F(ChatTest, WhispersToWhoHasSpoken) {
  auto& whispers = Engine::Object::Create("Whispers").Add<WhisperInterpreter>();
  std::vector<int32_t> recipients;
  // Nobody has spoken yet, so "Ben" is no known name and the text comes back whole.
  EXPECT_EQ(whispers.Interpret("/Ben hello there", 0, 0, recipients), "/Ben hello there");
  for (auto [name, id] : {std::pair("Ben", 8), {"Ben Otto", 9}}) {
    // Interpreting a received line is what teaches the interpreter the speaker's name and id.
    ChatEntry line({name, "hi", 0, Engine::Clock::Now(), id, {}});
    whispers.Interpret(line);
  }
  // The longest known name wins, so "/Ben Otto hello" goes to 9 and not to 8. A name must end
  // where a word ends: in "/Ben Ottoline" only "Ben" fits, and "/Benno" fits nobody. Blanks around
  // the whole text are dropped, but the one after the name stays.
  const struct {
    const char *written, *sent;
    std::vector<int32_t> to;
  } cases[] = {{"/Ben hello there", " hello there", {8}},
               {"/Ben Otto hello there", " hello there", {9}},
               {"/Ben Ottoline is here", " Ottoline is here", {8}},
               {"/Ben Otto", "", {9}},
               {" /Ben hello ", " hello", {8}},
               {"/Benno hello", "/Benno hello", {}},
               {"/", "/", {}}};
  for (auto& [written, sent, to] : cases) {
    // The list is shared by the cases, and a recipient left in it would count for the next one.
    recipients.clear();
    EXPECT_EQ(whispers.Interpret(written, 0, 0, recipients), sent);
    EXPECT_EQ(recipients, to) << written;
  }
}

TEST_F(ChatTest, InterpretersFollowTheNewestChatAndLeaveItWhenTheyGo) {
  auto& view = Engine::Object::Create("View");
  view.Add<PseudoInterpreter>();
  auto old = std::make_unique<Chat>(workflow);
  Chat chat(workflow);
  Hear("Anna", "a", 7);
  // Both chats hear the same event, but the interpreter serves the one built last, so the older
  // chat shows the bare name.
  EXPECT_EQ(old->GetEntry(0)->PlayerNameInterpreted, "Anna");
  EXPECT_EQ(chat.GetEntry(0)->PlayerNameInterpreted, "Chat.Pseudo.Me");
  old.reset();
  view.Destroy();
  clients.world.Step(0);
  Hear("Anna", "b", 7);
  EXPECT_EQ(chat.GetEntry(1)->PlayerNameInterpreted, "Anna");
}

struct OnlineChatTest : OnlinePlayers {
  BareApplication application;
  TestFolder folder;

  // A player's chat, as a view would have it.
  struct Talk {
    Device device;
    ChatWorkflow workflow;
    // Held by pointer because the workflow must be initialized with the device's manager before a
    // Chat is built on it.
    std::unique_ptr<Chat> chat;

    explicit Talk(const Device& player) : device(player) {
      workflow.Init(device.manager);
      chat = std::make_unique<Chat>(workflow);
    }
    std::vector<std::string> Lines() const {
      std::vector<std::string> lines;
      for (int32_t i = 0; i < static_cast<int32_t>(chat->MessageCount()); ++i) {
        auto& entry = *chat->GetEntry(i);
        lines.push_back(entry.PlayerNameInterpreted + ": " + entry.TextInterpreted);
      }
      return lines;
    }
  };

  OnlineChatTest() {
    Engine::Object::Create("Application").Add<CoreApplication>();
    Engine::Object::Create("Codes").Add<CodeInterpreter>();
  }
};

TEST_F(OnlineChatTest, LinesGoToThoseTheyAreFor) {
  Talk anna(EnterLobby(kAnna)), ben(EnterLobby(kBen)), cleo(EnterLobby(kCleo));
  anna.chat->SendMessage("hello", {}, 0, 0);
  // Goes past the Chat straight to the workflow, to name the recipient and, in the next call, a
  // code. Cleo must miss this line, which is why she ends with three lines and the others with
  // four.
  anna.workflow.SendMessage("only for Ben", {}, {kBen}, 0);
  anna.workflow.SendMessage("in words of hers", {}, {}, 5);
  anna.chat->SendMessage(std::string(600, 'x'), {}, 0, 0);
  Await([&] { return anna.Lines().size() == 4 && ben.Lines().size() == 4 && cleo.Lines().size() == 3; });
  std::string longest = "Anna: " + std::string(Chat::MessageLengthMaximum, 'x');
  EXPECT_THAT(anna.Lines(), ElementsAre("Anna: hello", "Anna: only for Ben", "Anna: in words of hers", longest));
  std::string code = "Anna: " + Text("Chat.AdministrativeMessage.Report.coolDown");  // in the reader's language
  EXPECT_THAT(cleo.Lines(), ElementsAre("Anna: hello", code, longest));

  cleo.chat->Clear();
  int histories = 0;
  CoreApplication::Instance()->NotificationCenter().AddObserver(&cleo.device.manager, HistoryChatSent::identifier,
                                                                [&](auto&) { ++histories; });
  // Clear has emptied her list, so the three lines counted below can only come from the history.
  // The one for Ben must be missing there too.
  cleo.workflow.RefreshHistory({});
  Await([&] { return histories == 1; });
  EXPECT_EQ(cleo.Lines().size(), 3u);
}

TEST_F(OnlineChatTest, FriendsAreKnownAfterARefresh) {
  Talk anna(EnterLobby(kAnna)), ben(EnterLobby(kBen));
  ben.chat->SendMessage("hello", {}, 0, 0);
  bool isAdded = false;
  General(anna.device).AddBuddy([&](auto error) { isAdded = !error; }, kBen);
  Await([&] { return isAdded && anna.Lines().size() == 1; });
  // Ben is a buddy by now, yet the entry keeps the flag it was made with until a refresh. Here
  // somebody is signed in, so the refresh takes a while and has to be awaited.
  EXPECT_FALSE(anna.chat->GetEntry(0)->Isbuddy);
  anna.chat->Refresh();
  Await([&] { return anna.chat->GetEntry(0)->Isbuddy; });
}

}  // namespace
