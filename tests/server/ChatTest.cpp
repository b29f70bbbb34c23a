/*
 * Checks how received lines are shaped for display and how typed whispers find their recipients.
 * Hear hands events straight to ChatWorkflow, whose Chat objects keep the lines, and interpreters
 * placed in the world change the names and texts shown.
 */
#include <gtest/gtest.h>

#include "engine/core/WithoutTags.h"
#include "foundation/CoreApplication.h"
#include "server/ChatInterpreters.h"
#include "tests/support/GameClient.h"

using namespace Tessivar;

namespace {

struct ChatTest : testing::Test {
  GameServer server{[](auto&) { return GameServer::Account{7, "Anna"}; }};
  GameClients clients{server};
  GameClients::Device anna = clients.Add("Anna", 7);
  // Declared after the client it is bound to, so it is destroyed before it.
  ChatWorkflow workflow;

  ChatTest() {
    Engine::Object::Create("Application").Add<CoreApplication>();
    workflow.Init(anna.manager);
  }
  void Hear(const std::string& name, const std::string& text, int32_t id, std::vector<int32_t> to = {}) {
    workflow.ClientChatEvent({name, text, 0, Engine::Clock::Now(), id, to});
  }
};

TEST_F(ChatTest, ShapesLinesOnceHoweverOftenItIsRefreshed) {
  Engine::Object::Create("Whispers").Add<WhisperInterpreter>();
  Chat chat(workflow);
  // Both name and text carry tags, and the recipient list makes the line a whisper to Anna.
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
  // Shaping a line that was already shaped would put the whisper text in twice.
  EXPECT_EQ(shown(0), first);
  for (int i = 0; i < 60; ++i) Hear("Ben", std::to_string(i), 8);
  // 62 lines were heard and 51 are kept. Those are the last of 0 to 59, so the oldest is 60 - 51 =
  // 9. An index outside the range gives the nearest end: -1 the oldest, 99 the newest.
  EXPECT_EQ(chat.MessageCount(), 51u);
  EXPECT_EQ(chat.GetEntry(-1)->Text, "9");
  EXPECT_EQ(chat.GetEntry(99)->Text, "59");
}

TEST_F(ChatTest, WhispersToWhoHasSpoken) {
  auto& whispers = Engine::Object::Create("Whispers").Add<WhisperInterpreter>();
  std::vector<int32_t> recipients;
  EXPECT_EQ(whispers.Interpret("/Ben hello there", 0, 0, recipients), "/Ben hello there");
  ChatEntry line({"Ben", "hi", 0, Engine::Clock::Now(), 8, {}});
  // Seeing a line from Ben teaches the interpreter that his name belongs to player 8.
  whispers.Interpret(line);
  EXPECT_EQ(whispers.Interpret("/Ben hello there", 0, 0, recipients), " hello there");
  EXPECT_EQ(whispers.Interpret("/Ben", 0, 0, recipients), "");
  // The two successful calls each append an 8; the list isn't cleared in between, and the call
  // before Ben was known added nothing.
  EXPECT_EQ(recipients, (std::vector<int32_t>{8, 8}));
}

TEST_F(ChatTest, InterpretersFollowTheNewestChatAndLeaveItWhenTheyGo) {
  auto& view = Engine::Object::Create("View");
  view.Add<PseudoInterpreter>();
  auto old = std::make_unique<Chat>(workflow);
  Chat chat(workflow);
  Hear("Anna", "a", 7);
  EXPECT_EQ(old->GetEntry(0)->PlayerNameInterpreted, "Anna");
  EXPECT_EQ(chat.GetEntry(0)->PlayerNameInterpreted, "Chat.Pseudo.Me");
  old.reset();
  view.Destroy();
  // Gives the destroyed view a step of the world before the next line is heard.
  clients.world.Step(0);
  Hear("Anna", "b", 7);
  EXPECT_EQ(chat.GetEntry(1)->PlayerNameInterpreted, "Anna");
}

}  // namespace
