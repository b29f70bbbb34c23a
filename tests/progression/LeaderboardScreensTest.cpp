/*
 * Drives the leaderboard screen as a player would, by taps and keys, and compares the texts on it
 * with what the device or a local web server holds. The base fixture starts the server and the
 * application, signs players in and reads rows as plain text. The solo game fixture adds a game
 * close to its end, and the long board fixture a server with a hundred ranks that can hold back
 * its answers. Since answers come in their own time, tests wait for a state with Await before they
 * check it.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "foundation/CoreApplication.h"
#include "hub/CommunityHub.h"
#include "progression/leaderboards/LeaderboardCanvas.h"
#include "screens/application/ScreenServices.h"
#include "tests/support/ComposeWithServices.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"
#include "webservices/OAuthGate.h"

using namespace Tessivar;

namespace {

struct LeaderboardScreensTest : testing::Test {
  static constexpr int32_t kAnnie = 1001;

  LogCapture log;
  // The service comes before the driver, which is composed with its address, and the leaderboards
  // after it, because they are looked up in the running application.
  WebService service;
  WebServer& web = service.Server();
  AppDriver driver{{.scene = "MainScreen", .compose = [this] { ComposeWithServices(service.Address()); }}};
  ILeaderboards& leaderboards = *ScreenServices::Current().leaderboards;

  bool Await(const std::function<bool()>& isDone) { return driver.Await(isDone); }
  void SignIn(const char* name = "Annie") {
    auto& gate = *CoreApplication::Instance()->OAuthGate();
    gate.SetSSOHandler([name](auto authenticate, auto succeed, auto) {
      authenticate(name, "password", [succeed](auto*) { succeed(); });
    });
    gate.GetPrivateAccessToken(false, [](auto*) {});
    // The token alone isn't enough: the tests need the player's details, which arrive later.
    ASSERT_TRUE(Await([] { return CoreApplication::Instance()->CommunityHub()->UserDetails() != nullptr; }));
  }
  auto TimesPublished(int64_t score) {
    auto requests = web.Requests();
    return std::count_if(requests.begin(), requests.end(), [&](auto& request) {
      // The whole body is compared, so a score of 2 isn't found in one of 20.
      return request.method == "PUT" && request.body == "{\"score\":" + std::to_string(score) + "}";
    });
  }
  bool AwaitPublished(int64_t score) {
    return Await([&] { return TimesPublished(score) > 0; });
  }
  void Open() {
    driver.Step(60);
    driver.Tap("leaderboards");
    driver.Step(60);
  }

  std::string TextsOf(const Engine::Object& object) {
    std::string texts;
    // Each label adds a space after its text, so the expected strings end with one.
    for (auto* label : object.FindAllInChildren<Engine::Label>(true)) texts += label->Text() + " ";
    return texts;
  }
  // All that it says: "2 Benno 47 ".
  std::string TextsOf(const char* what) { return driver.IsThere(what) ? TextsOf(driver.Get(what)) : "none"; }
  std::string Row(int32_t index) {
    auto* cell = Table().GetCellAtIndex(index);
    // A row that has no cell at the moment reads as "none", while a cell without labels reads as
    // empty text. ScrollTo and Held depend on this difference.
    return cell ? TextsOf(cell->Owner()) : "none";
  }
  TableView& Table() { return driver.Get<LeaderboardCanvas>("Leaderboards/modes").TableView(); }
};

TEST_F(LeaderboardScreensTest, ThisDeviceHasABoardForEachWayToPlay) {
  leaderboards.AddLocalEntry(GameMode::Solo, "Anna", 0, 12);
  leaderboards.AddLocalEntry(GameMode::Solo, "<b>Benno</b>", 0, 3);
  Open();
  EXPECT_EQ(TextsOf("best"), "1 <b>Benno</b> 3 ");
  // The best player has a place outside the table, so row 0 holds the second.
  EXPECT_EQ(Row(0), "2 Anna 12 ");
  EXPECT_FALSE(driver.IsThere("user") || driver.IsThere("nobody"));
  driver.Tap("passAndPlay");
  driver.Step(3);
  EXPECT_TRUE(driver.IsThere("nobody") && !driver.IsThere("best"));
  driver.Tap("week");
  driver.Step(3);
  EXPECT_TRUE(driver.IsThere("nobody")) << "the world knows nothing of games around one device";
  driver.Press("Escape");
  driver.Step(60);
  EXPECT_TRUE(driver.IsThere("Menu") && !driver.IsThere("Leaderboards/modes"));
  EXPECT_EQ(log.Errors(), "");
}

TEST_F(LeaderboardScreensTest, ABestGameIsToldToTheWorldBySignedInPlayers) {
  leaderboards.PublishSoloScore(kAnnie, 1);
  driver.Step(60);
  EXPECT_FALSE(driver.IsThere("SignIn"));
  SignIn();
  CoreApplication::Instance()->OAuthGate()->ExpirePrivateToken();  // as it does during a long game
  driver.Step(2);
  // Both calls with a score of 1 must stay unpublished, the one before signing in and this one.
  // The call with 2 has to arrive, and waiting for it gives the others time to show up wrongly.
  leaderboards.PublishSoloScore(kAnnie + 1, 1);  // the game was begun by somebody else
  leaderboards.PublishSoloScore(0, 2);           // by nobody yet
  ASSERT_TRUE(AwaitPublished(2));
  EXPECT_EQ(TimesPublished(1), 0);
  Open();
  driver.Tap("day");
  ASSERT_TRUE(Await([this] { return TextsOf("user") == "1 Annie 2 "; }));
  EXPECT_TRUE(Await([this] { return TextsOf("best") == "1 Annie 2 "; }));
  driver.Tap("week");
  EXPECT_TRUE(Await([this] { return Row(0) == "2 Benno 47 "; }));
}

struct SoloGame {
  using Type = NearlyFinishedGame::PlayerType;
  NearlyFinishedGame game{{Type::Human, Type::Rabbit, Type::Rabbit, Type::Rabbit}, 174};
};
// The order of the bases matters: the game is built before the driver and destroyed after it.
struct WonGameTest : SoloGame, LeaderboardScreensTest {};

TEST_F(WonGameTest, ItIsOnTheBoardOfThisDeviceAndOfTheWorld) {
  SignIn();
  driver.SetStep(0.1f);
  driver.Load("GameScreen");
  auto& table = *GameScreen::FindGameScreen();
  uint32_t score = 0;
  // The first round belongs to a stranger and the second to Annie. Both must reach the board of
  // this device, but only the second the world.
  for (int32_t begunBy : {kAnnie + 1, kAnnie}) {
    auto resumed = game.Resume();
    resumed->PlayerGameDatas()[0].playerDescriptor->SetQuenlorId(begunBy);
    // The table lets go of the game from the round before, so that the resumed one can take its
    // place.
    table.SetGameController(nullptr);
    table.PushNextContext(resumed);
    driver.Step(2);
    ASSERT_TRUE(TableHands{driver}.PlayToTheEnd());
    auto entries = LocalLeaderboardData::GetLocalEntries(GameMode::Solo);
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_EQ(entries[0].quenlorId, begunBy);
    // After the loop this is the score of the last round, which is Annie's and the one awaited
    // below.
    score = entries[0].score;
    // Without this the second round would find two entries and couldn't tell which is its own.
    std::filesystem::remove(LocalLeaderboardData::GetFullPath(GameMode::Solo));
  }
  EXPECT_TRUE(AwaitPublished(score));
  EXPECT_EQ(TimesPublished(score), 1) << "only for whom it was won";
}

TEST_F(LeaderboardScreensTest, FriendsAreRankedAmongEachOther) {
  Open();
  driver.Tap("online");
  ASSERT_TRUE(Await([this] { return driver.IsThere("SignIn") && TextsOf("best") == "1 David 1530 "; }))
      << "who is signed out may sign in while the board is loaded";
  driver.Press("Escape");
  ASSERT_TRUE(Await([this] { return !driver.IsThere("SignIn"); }));
  driver.Tap("switch");
  ASSERT_TRUE(Await([this] { return driver.IsThere("nobody") && !driver.IsThere("spinner"); }));
  SignIn();
  // Away from the friends and back again, so that their board is asked for anew, now for Annie.
  driver.Tap("switch");
  driver.Tap("switch");
  ASSERT_TRUE(Await([this] { return TextsOf("best") == "3 Benno 1510 "; }));
  driver.Step(2);
  // Ranks aren't counted anew among friends: Benno stays third and Annie fourth.
  EXPECT_EQ(Row(0), "4 Annie 1500 ");
  EXPECT_EQ(TextsOf("user"), "4 Annie 1500 ");
  // MaxIndex is one past the last row. Benno is shown as the best outside the table, which leaves
  // Annie's row alone.
  EXPECT_EQ(Table().MaxIndex(), 1);

  CoreApplication::Instance()->OAuthGate()->LogOut();
  SignIn("Benno");
  EXPECT_TRUE(Await([this] { return TextsOf("user") == "3 Benno 1510 "; })) << "others have other friends";
}

TEST_F(LeaderboardScreensTest, ABoardThatStayedAwayComesWithWhoSignsIn) {
  Open();
  web.Cut(true);
  driver.Tap("online");
  ASSERT_TRUE(Await([this] { return driver.IsThere("error"); }));
  driver.Step(2);
  EXPECT_FALSE(driver.IsThere("nobody"));
  driver.Press("Escape");
  ASSERT_TRUE(Await([this] { return !driver.IsThere("SignIn"); }));
  web.Cut(false);
  SignIn();
  // Nothing was tapped since the connection came back; signing in is enough to load the board that
  // had failed.
  EXPECT_TRUE(Await([this] { return TextsOf("best") == "1 David 1530 "; }));
}

// A hundred sailors have as many points as their rank, and Annie is the sixtieth.
struct LongBoardTest : LeaderboardScreensTest {
  // Set by the test and polled by the server's handlers, hence atomic.
  std::atomic<bool> isHeld{false};  // answers wait

  LongBoardTest() {
    web.On("/main/v1/game/QJ/leaderboards/", [this](auto& request) {
      while (isHeld) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      return Page(request.target);
    });
    web.On("/main/v1/user/1001/scores/", {200, R"({"data":{"user":{"rank":60,"score":60}}})"});
    SignIn();
    Open();
  }
  // A failed ASSERT can end a test with answers still held. They are let go here, before the base
  // takes down the server they are waiting in.
  ~LongBoardTest() override { isHeld = false; }

  static WebServer::Response Page(const std::string& target) {
    auto number = [&](const std::string& name) {
      // Reads the digits after "name=" and stops at the next other character. Both offset and
      // limit must be in the query.
      return std::stoi(target.substr(target.find(name + "=") + name.size() + 1));
    };
    auto period = target.substr(0, target.find('?'));
    // The last part of the path, such as "ever", becomes part of each player's name, so a row
    // tells which period it was loaded for.
    auto name = period.substr(period.rfind('/') + 1) + " ";
    auto players = nlohmann::json::array();
    // An offset of 50 and a limit of 25 give the ranks 51 to 75. The last page ends at 100 even if
    // the limit reaches further.
    for (int rank = number("offset") + 1; rank <= std::min(number("offset") + number("limit"), 100); ++rank) {
      players.push_back(
          {{"rank", rank}, {"id", rank == 60 ? kAnnie : 0}, {"score", rank}, {"name", name + std::to_string(rank)}});
    }
    nlohmann::json board = {{"total", 100}, {"_links", nlohmann::json::object()}, {"players", players}};
    return {200, nlohmann::json{{"data", {{"leaderboard", board}}}}.dump(), ""};
  }
  int PagesAskedFor() const {
    auto targets = web.Targets();
    return static_cast<int>(std::count_if(
        targets.begin(), targets.end(), [](auto& target) { return target.find("/QJ/leaderboards/") != target.npos; }));
  }
  // Rows that have just come may first have to find their places.
  void ScrollTo(int32_t index) {
    // Focusing is repeated in each attempt, because one that came before the rows were laid out
    // may have had no effect.
    EXPECT_TRUE(Await([this, index] {
      Table().FocusOnCellAtIndex(index, TableView::CellAnchor::Middle, false);
      driver.Step(2);
      return Row(index) != "none";
    }));
  }
  // From one end of what is held, by a player in a hurry.
  void LoadMore(bool isUp) {
    int asked = PagesAskedFor();
    // Answers are held before the first tap; otherwise the page could arrive before the spinner is
    // looked for.
    isHeld = true;
    ScrollTo(isUp ? 0 : Table().MaxIndex() - 1);
    driver.Tap("more");
    driver.Tap("more");
    EXPECT_TRUE(driver.IsThere("more/spinner"));
    isHeld = false;
    EXPECT_TRUE(Await([this] { return !driver.IsThere("more/spinner"); }));
    // Two taps, but one request: the second tap falls into a load that is still running.
    EXPECT_EQ(PagesAskedFor(), asked + 1);
  }
  // The first and last held, and how many rows there are with those that load more.
  std::string Held() {
    int32_t last = Table().MaxIndex() - 1;
    auto end = [this](int32_t index, int32_t inward) {
      ScrollTo(index);
      auto row = Row(index);
      // A row without text is the one that loads more, so its neighbour towards the middle is the
      // outermost player held.
      return row.empty() ? "more, " + Row(index + inward) : row;
    };
    // Each call scrolls for itself before it reads, so it doesn't matter which of the two is
    // evaluated first.
    return end(0, 1) + "to " + end(last, -1);
  }
};

TEST_F(LongBoardTest, ItIsLoadedPageByPage) {
  driver.Tap("ever");
  ASSERT_TRUE(Await([this] { return Table().MaxIndex() > 0 && driver.IsThere("user"); }));
  // A page has 25 ranks. Rank 1 is shown as the best, which leaves 2 to 25 for the table.
  EXPECT_EQ(Held(), "2 ever 2 2 to more, 25 ever 25 25 ");
  LoadMore(false);
  EXPECT_EQ(Held(), "2 ever 2 2 to more, 50 ever 50 50 ");
  LoadMore(false);
  // At most 50 ranks are held: with 51 to 75 added at the end, 1 to 25 go at the front, and a row
  // to load them again appears there.
  EXPECT_EQ(Held(), "more, 26 ever 26 26 to more, 75 ever 75 75 ");
  LoadMore(false);
  // The board ends at 100, so there is no row for more at this end.
  EXPECT_EQ(Held(), "more, 51 ever 51 51 to 100 ever 100 100 ");
  LoadMore(true);
  EXPECT_EQ(Held(), "more, 26 ever 26 26 to more, 75 ever 75 75 ");

  driver.Tap("user");
  // One's own row loads the page around rank 60, which is 49 to 73. Row 0 loads more and row 1 is
  // rank 49, so row 12 is rank 60.
  ASSERT_TRUE(Await([this] { return Row(12) == "60 ever 60 60 "; }));
  EXPECT_EQ(Held(), "more, 49 ever 49 49 to more, 73 ever 73 73 ");
  LoadMore(true);
  // Another 25 ranks in front, 24 to 48, make 50 with those held, so nothing is dropped at the
  // end.
  EXPECT_EQ(Held(), "more, 24 ever 24 24 to more, 73 ever 73 73 ");
}

TEST_F(LongBoardTest, AfterAFailureOnesOwnRowTriesAgain) {
  driver.Tap("ever");
  ASSERT_TRUE(Await([this] { return Table().MaxIndex() > 0 && driver.IsThere("user"); }));
  driver.Tap("user");
  ASSERT_TRUE(Await([this] { return Row(12) == "60 ever 60 60 "; }));
  ScrollTo(0);
  web.Cut(true);
  driver.Tap("more");
  // The button goes down while the load is failing and comes up only after the board is gone, so
  // press and release lie on either side of its removal.
  driver.Input().Push(Engine::MouseButtonChanged{true});  // by who taps again and again
  ASSERT_TRUE(Await([this] { return driver.IsThere("error") && !driver.IsThere("best"); }));
  web.Cut(false);
  driver.Input().Push(Engine::MouseButtonChanged{false});
  driver.Step();
  driver.Tap("user");
  ASSERT_TRUE(Await([this] { return Table().MaxIndex() > 0; }));
  driver.Step(2);
  EXPECT_EQ(TextsOf("best"), "1 ever 1 1 ");
  EXPECT_FALSE(driver.IsThere("nobody"));
}

TEST_F(LongBoardTest, WhatIsGivenUpIsNeverShown) {
  isHeld = true;
  driver.Tap("week");
  // The answer for the week is still held when the choice changes. It comes later and must neither
  // replace the new board nor count as an error.
  driver.Tap("ever");
  isHeld = false;
  EXPECT_TRUE(Await([this] { return TextsOf("best") == "1 ever 1 1 "; }));
  EXPECT_FALSE(driver.IsThere("error"));

  web.Cut(true);
  driver.Tap("week");
  ASSERT_TRUE(Await([this] { return driver.IsThere("error") && !driver.IsThere("best"); }));
  web.Cut(false);
  // The week is already chosen, yet tapping it again has to load it.
  driver.Tap("week");
  ASSERT_TRUE(Await([this] { return TextsOf("best") == "1 week 1 1 "; })) << "any button tries again";

  isHeld = true;
  driver.Tap("day");
  EXPECT_FALSE(driver.IsThere("best"));
  driver.Press("Escape");
  driver.Step(60);
  // The answer is let go only after the screen was left, and the steps that follow give it time to
  // arrive where nobody waits for it.
  isHeld = false;
  driver.Step(20);
  EXPECT_TRUE(driver.IsThere("Menu") && !driver.IsThere("Leaderboards/modes"));
}

}  // namespace
