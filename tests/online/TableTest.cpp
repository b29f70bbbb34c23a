// The whole application at a table of the game server, with other people's devices.
#include <gmock/gmock.h>

#include "engine/core/Base64.h"
#include "online/OnlineGameBridge.h"
#include "online/OnlineTableEntrance.h"
#include "online/setup/OnlineGameSetupCanvas.h"
#include "screens/table/BackMenu.h"
#include "tests/support/HeadlessTable.h"
#include "tests/support/SignedInApp.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

namespace {

constexpr int32_t kBen = 8;
constexpr auto kHuman = PlayerType::Human, kOpen = PlayerType::Unknown, kBot = PlayerType::Rabbit;

struct OnlineTableTest : testing::Test, SignedInApp {
  // The base SignedInApp is built before this member, so its driver already exists here.
  TableHands anna{driver};
  // Belongs to bens, which got the table by move, so it is valid only as long as bens lives.
  HeadlessTable* bensTable = nullptr;
  std::unique_ptr<OnlineGameBridge> bens;
  OstrelayManager* bensDevice = nullptr;
  int64_t gameId = 0;

  OnlineTableTest() { Add({.id = kBen, .name = "Ben"}); }

  // Ben's device, at a table without a screen.
  void LetBenIn() {
    TessivarApplicationDelegate::Settings()->SetFastAnimation(true);
    ASSERT_TRUE(SignIn() && EnterLobby());
    bensDevice = &Connect(kBen);
    auto table = std::make_unique<HeadlessTable>(kBen);
    // The plain pointer is taken before the move, which leaves the unique_ptr empty.
    bensTable = table.get();
    bens = std::make_unique<OnlineGameBridge>(std::move(table));
    bens->ListenTo(*bensDevice);
    // Subscribed before Ben enters the lobby, so the news of a game can't come too early for him.
    bensDevice->GameWorkflow()->gameCreatedListener.Subscribe(
        bens.get(), [this](const async::GameCreatedRequest& news) { bens->SwitchToGame(news.details()); });
    ASSERT_TRUE(EnterLobby(*bensDevice));
  }
  // Anna opens a table, and Ben joins her.
  void Sit(const async::GameConfiguration& configuration, const std::string& state = {}) {
    // Has to come first, as bens serves as the key of the subscription below.
    LetBenIn();
    auto& manager = *application.OstrelayManager();
    manager.GameWorkflow()->gameCreatedListener.Subscribe(bens.get(), [&](const async::GameCreatedRequest& news) {
      // Enter is given no game, so the bridge must have switched to it before.
      OnlineGameBridge::Current().SwitchToGame(news.details());
      OnlineTableEntrance::Enter();
      manager.LobbyWorkflow()->ExitLobby({});
    });
    auto onCreated = [this](auto, auto* game) { gameId = game->game_id(); };
    // An empty state starts a new game; SitAt passes the state of one that has already been played
    // for a while.
    manager.LobbyWorkflow()->CreateGame(onCreated, configuration, "", {}, state);
    // JoinGame needs the id. Ben takes the last open place, and the controller exists only once
    // the news of the game has brought Anna to the table.
    ASSERT_TRUE(Await([&] { return gameId != 0; }));
    bensDevice->LobbyWorkflow()->JoinGame({}, gameId, "");
    ASSERT_TRUE(Await([&] { return GameScreen::FindGameScreen() && GameScreen::FindGameScreen()->GameController(); }));
    driver.SetStep(0.1f);
  }
  // They begin at a moment of a game; which one, depends on the seed.
  bool SitAt(GameUpTo::Moment moment, uint32_t seed) {
    auto configuration = TableFor({kHuman, kOpen, kBot, kBot}, seed);
    OnlineGameBridge::OnlinePlayers players;
    for (auto& [name, id] : {std::pair("Anna", kAnna), {"Ben", kBen}}) {
      auto& player = *players.Add();
      player.set_name(name);
      player.set_w_w_w_id(id);
    }
    GameUpTo game(configuration, players, moment);
    // An empty state means that this seed gave no such moment. The tests assert the result,
    // because no table has been opened then.
    if (game.state.empty()) return false;
    // The state was reached with a certain player beginning, so the configuration has to name the
    // same one.
    configuration.set_first_player(game.firstPlayer);
    Sit(configuration, game.state);
    return true;
  }
  // Both people act before each check, so the game moves on while it waits. The wait gives up
  // after the given number of frames.
  bool PlayUntil(const std::function<bool()>& isDone, int frames = 20000) {
    return Await(
        [&] {
          anna.Act();
          bensTable->Play();
          return isDone();
        },
        frames);
  }
  // Looks the controller up each time, because a link that comes back brings a new one. Don't keep
  // the reference across a lost connection.
  RulesEngine::GameController& Game() { return *GameScreen::FindGameScreen()->GameController(); }
};

TEST_F(OnlineTableTest, IsPlayedToThePodiumAndLeft) {
  ASSERT_TRUE(SitAt(GameUpTo::IsNearlyLost, 8));  // it is over soon
  auto& general = *application.OstrelayManager()->GeneralWorkflow();
  EXPECT_EQ(general.AccountOf("Ben"), kBen);  // for whispers
  EXPECT_EQ(general.AccountOf("Rabbit"), 0);
  EXPECT_TRUE(PlayUntil([&] { return bensTable->IsOver(); }));
  // The refusals are set before the cut, so no attempt to reconnect can slip through in between.
  // With 1000 of them, the client gives up first.
  server.SetFaults({.connectsToRefuse = 1000});
  server.CutLinks();  // her table has yet to show the last cards, and needs no server for that
  EXPECT_TRUE(Await([&] { return driver.IsThere("Podium") && anna.CanPress("Podium/quit"); }));
  EXPECT_TRUE(Await([&] { return !application.OstrelayManager()->ServerConnection()->IsComingBack(); }));
  EXPECT_FALSE(driver.IsThere("Connection lost"));
  EXPECT_FALSE(driver.IsThere("rematch"));
  driver.Tap("Podium/quit");
  EXPECT_TRUE(Await([&] { return driver.World().FindScene("MainScreen") != nullptr; }));
  EXPECT_EQ(OnlineGameBridge::Current().CurrentGameId(), 0);
}

TEST_F(OnlineTableTest, TheChatBesideAnOpenMenuCanBeWrittenIn) {
  Sit(TableFor({kHuman, kOpen, kBot, kBot}));
  driver.Step(20);
  driver.Tap(Engine::Vec2(1097, 48));  // the chat's tab
  driver.Step(5);
  for (bool isOpenedByKeys : {false, true}) {
    SCOPED_TRACE(isOpenedByKeys);
    driver.Tap(Engine::Vec2(480, 300));  // the cloth
    if (isOpenedByKeys) {
      // Whatever the keys do on the way, the menu has to be open after the last one, as the check
      // below demands.
      for (auto* key : {"Tab", "Escape", "Escape", "Tab"}) driver.Press(key);
    } else {
      driver.Tap("toggle");
    }
    driver.Step(6);
    EXPECT_TRUE(anna.CanPress("panel/quit"));
    // The text differs in each round, so the second one can't be satisfied by the message of the
    // first.
    std::string text = isOpenedByKeys ? "Ahoy" : "Hello";
    driver.Tap("Chat/field");
    driver.Type(text);
    driver.Press("Enter");
    EXPECT_TRUE(Await([&] { return driver.IsThere(text); }));
    EXPECT_FALSE(anna.CanPress("panel/quit"));
  }
}

TEST_F(OnlineTableTest, WaitsForTheServerAndKeepsWhatThePlayerHasPicked) {
  Sit(TableFor({kHuman, kOpen, kBot, kBot}));
  // The callback keeps its own share of the counter, as it stays in the fixture after this test's
  // locals are gone. It is atomic, and face is set under the mutex, since the server may call it
  // from another thread.
  auto questions = std::make_shared<std::atomic<int>>(0);
  EXPECT_TRUE(PlayUntil([&] { return Game().Replay().ActionsCount() > 0; }));
  driver.Step(5);
  {
    std::lock_guard lock(mutex);
    face = [questions](int32_t) { return ++*questions, ""; };
  }
  EXPECT_TRUE(PlayUntil([&] { return Game().Replay().ActionsCount() > 4; }));
  EXPECT_EQ(*questions, 0) << "whose picture is there need not be asked for with each move";
  EXPECT_TRUE(Await([&] {
    bensTable->Play();
    return anna.CanPress("nextButton");
  }));
  driver.Tap("nextButton");
  auto picked = Game().LocalHumanPlayer()->HandToPlay().Set();
  // Kept only to compare addresses: a different one shows that the table has been built anew. It
  // must not be dereferenced after that.
  auto* before = &Game();
  EXPECT_FALSE(picked.Empty());
  auto countOf = [this](const char* request) {
    auto all = server.Received();
    return std::count(all.begin(), all.end(), request);
  };
  // Counted before the cut, so the checks at the end can ask for exactly one more of each: the
  // return fetches them again, but not twice.
  auto histories = countOf("GetChatHistoryRequest"), friends = countOf("AsyncBuddyListRequest");
  server.SetFaults({.connectsToRefuse = 1});
  server.CutLinks();
  EXPECT_TRUE(Await([&] { return driver.IsThere("Connection lost"); }));
  EXPECT_TRUE(Await([&] { return !driver.IsThere("Connection lost") && &Game() != before; }));
  EXPECT_TRUE(Await([&] { return anna.CanPress("playButton"); }));
  EXPECT_EQ(Game().LocalHumanPlayer()->HandToPlay().Set(), picked);
  EXPECT_EQ(countOf("GetChatHistoryRequest"), histories + 1);
  EXPECT_EQ(countOf("AsyncBuddyListRequest"), friends + 1);
}

TEST_F(OnlineTableTest, WhoseAccountIsNotKnownYetPlaysOnAfterALostLink) {
  // Comes before Sit, which signs her in.
  HideAccount();
  Sit(TableFor({kHuman, kOpen, kBot, kBot}));
  EXPECT_TRUE(Await([&] {
    bensTable->Play();
    return anna.CanPress("nextButton");
  }));
  auto* before = &Game();
  server.CutLinks();
  // Ben doesn't play meanwhile, so it is still her turn, and the rebuilt table must let her go on.
  EXPECT_TRUE(Await([&] { return &Game() != before && anna.CanPress("nextButton"); }));
}

// It would have ended the set, whose board is seen to its end only if the server has got the card.
TEST_F(OnlineTableTest, ACardThatIsLostWithTheLinkIsBackWithIt) {
  ASSERT_TRUE(SitAt(GameUpTo::IsSetNearlyWon, 2));
  // Has to follow SitAt, since LetBenIn turns the fast animation on.
  TessivarApplicationDelegate::Settings()->SetFastAnimation(false);
  // The lost card comes first, because it can be played again: the server never got it, so the
  // board of the set disappears. In the second round only the answer is lost, the server has the
  // card, and the board stays. The other way round, the set would be over before the second round.
  for (bool isLost : {true, false}) {
    EXPECT_TRUE(Await([&] { return anna.CanPress("nextButton"); }));
    driver.Step(70);  // a link that is lost soon takes longer to come back
    server.SetFaults({.connectsToRefuse = 1, .losesCommit = isLost, .losesCommitAnswer = !isLost});
    anna.Act();
    EXPECT_TRUE(Await([&] { return driver.IsThere("EndOfSet") && driver.IsThere("Connection lost"); }));
    EXPECT_TRUE(Await([&] { return !driver.IsThere("Connection lost"); }));
    EXPECT_EQ(driver.IsThere("EndOfSet"), !isLost);
  }
}

// How a game ends for somebody who is in the middle of it, and where Back leads him.
struct Parting {
  // Becomes part of the test's name, so it has to be unique and made of letters, digits and
  // underscores.
  const char* name;
  // A plain function pointer, so the lambdas below can't capture anything and get all they need
  // from the test.
  void (*happen)(OnlineTableTest& test);
  const char* message;
  bool leadsToOnlineGames;
};

struct InterruptedTableTest : OnlineTableTest, testing::WithParamInterface<Parting> {};

TEST_P(InterruptedTableTest, SaysWhyAndCanBeLeft) {
  Sit(TableFor({kHuman, kOpen, kBot, kBot}));
  // At least one move has been made, so the game is really interrupted and not just about to
  // begin.
  EXPECT_TRUE(PlayUntil([&] { return Game().Replay().ActionsCount() > 0; }));
  GetParam().happen(*this);
  EXPECT_TRUE(Await([&] { return driver.IsThere(GetParam().message); }));
  driver.Step(10);
  driver.Tap("Back");
  EXPECT_TRUE(Await([&] { return driver.World().FindScene("MainScreen") != nullptr; }));
  EXPECT_EQ(OnlineGameBridge::Current().CurrentGameId(), 0);
  driver.Step(20);
  // The setup needs some frames to open, so looking at once would miss it where it is expected,
  // and would prove nothing where it isn't.
  EXPECT_EQ(driver.World().Find<OnlineGameSetupCanvas>() != nullptr, GetParam().leadsToOnlineGames);
}

INSTANTIATE_TEST_SUITE_P(
    , InterruptedTableTest,
    testing::Values(Parting{"ServerIsGone",
                            [](auto& test) {
                              test.server.SetFaults({.connectsToRefuse = 1000});
                              test.server.CutLinks();
                            },
                            "The game server can’t be reached. Your game waits there: go back, and resume it later.",
                            true},
                    Parting{"ServerHasForgotten",
                            [](auto& test) {
                              // The server forgets the games before the cut, so the link does come
                              // back, but to a server that doesn't know this one.
                              test.server.ForgetGames();
                              test.server.CutLinks();
                            },
                            "It can’t be continued.", true},
                    // Play online would sign in again, and throw the other device out.
                    Parting{"SignedInElsewhere", [](auto& test) { test.Connect(SignedInApp::kAnna); },
                            "Your account has signed in on another device. Only one at a time can play online.",
                            false}),
    [](auto& info) { return info.param.name; });

}  // namespace
