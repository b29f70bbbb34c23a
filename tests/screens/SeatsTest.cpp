/*
 * Checks the seats around a table: who is shown, the portrait, the clock, the presence of online
 * players, and whether everything fits on the screen. The fixture takes the game away from the
 * table, so that a test can place players itself without a game changing them. A fake online
 * service answers questions about presence and counts them. Time passes only when the driver
 * steps, which keeps the clock exact.
 */
#include <gtest/gtest.h>

#include "screens/application/ScreenServices.h"
#include "tests/support/PendingUserSearch.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;
using ColorType = Tessivar::PlayerColor::ColorType;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

namespace {

constexpr std::array kSolo{PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};

struct OnlineTable : IOnlineTable {
  Presence presence = Presence::inGame;
  // The last player asked about, and how often anybody asked; a test sets the count to zero before
  // what it wants to measure.
  int32_t askedFor = 0, questions = 0;
  Presence PlayerInGamePresence(int32_t localPlayerId) override {
    askedFor = localPlayerId;
    ++questions;
    return presence;
  }
  void GameOutcomeConfirmation(int64_t, int32_t) override {}
};

// A table without a game, whose seats are free for anybody.
struct SeatsTest : testing::Test {
  TablePlayer table;
  std::shared_ptr<RulesEngine::GameSettings> settings = GameBetween(kSolo, 1);
  std::shared_ptr<OnlineTable> online = std::make_shared<OnlineTable>();

  SeatsTest() {
    // The service is shared by the whole program, so the destructor takes it out again. Otherwise
    // this fake would still be there for the next test.
    ScreenServices::Current().onlineTable = online;
    table.driver.Step(2);
    table.Screen().SetGameController(nullptr);
  }
  ~SeatsTest() override { ScreenServices::Current().onlineTable = nullptr; }

  PlayerController& Seat(const char* name = "seat1") { return table.driver.Get<PlayerController>(name); }
  std::string Text(const char* name) { return AppDriver::TextOf(table.driver.Get(std::string("seat1/") + name)); }
  RulesEngine::PlayerGameData Sitting(size_t index, int32_t accountId = -1) {
    auto data = settings->playerGameData[index];
    // A new player is made on each call, so two calls give two different people even for the same
    // index. To show the same player again, a test has to reuse the data.
    data.player = std::make_shared<RulesEngine::Player>(nullptr, "P" + std::to_string(index));
    // Only a positive account replaces the descriptor from the settings, by a human with that id.
    if (accountId > 0) {
      data.playerDescriptor = std::make_shared<RulesEngine::PlayerDescriptor>(PlayerType::Human, "Anna", accountId);
    }
    return data;
  }
};

TEST_F(SeatsTest, TheSamePlayerIsOnlyCountedAgainAndNobodyLeavesAnEmptySeat) {
  auto data = Sitting(1);
  Seat().SetPlayerGameData(data);
  // Name "P1", score "0" and count "0", read one after the other.
  EXPECT_EQ(Text("name") + Text("score") + Text("count"), "P100");

  data.player->SetScore(12);
  auto other = data;
  // The copy shares the player but has another descriptor. The seat goes by the player: it takes
  // over the new score and keeps the descriptor that it had.
  other.playerDescriptor = settings->playerGameData[2].playerDescriptor;
  Seat().SetPlayerGameData(other);
  EXPECT_EQ(Text("score"), "12");
  EXPECT_EQ(Seat().PlayerGameData().playerDescriptor, data.playerDescriptor);

  // Data without a player empties the seat, and its parts disappear with it.
  Seat().SetPlayerGameData({});
  for (auto* part : {"seat1/infos", "seat1/portrait", "seat1/ring", "seat1/clock"}) {
    EXPECT_FALSE(table.driver.IsThere(part)) << part;
  }
}

TEST_F(SeatsTest, APictureThatComesLateDoesNotReplaceTheNextPlayer) {
  PendingUserSearch search;
  Seat().SetPlayerGameData(Sitting(0, 77));
  ASSERT_TRUE(search.IsAsked());
  auto& portrait = table.driver.Get<Engine::Image>("seat1/portrait");
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  // While the search is open, the seat shows the general portrait for humans.
  EXPECT_EQ(portrait.Sprite(), binder.PlayerPortraitSprite(PlayerType::Human));  // until it comes

  Seat().SetPlayerGameData(Sitting(3));
  auto tiger = portrait.Sprite();
  // The answer belongs to the player who has left, so it must not touch the portrait of the one
  // who sits there now.
  search.FindNobody();
  EXPECT_EQ(portrait.Sprite(), tiger);
}

TEST_F(SeatsTest, AnOnlineSeatFollowsItsPlayersPresenceWhileItIsShown) {
  using Presence = IOnlineTable::Presence;
  using Style = PlayerClockController::ClockStyle;
  Seat().SetPlayerGameData(Sitting(0));
  Seat().SetPlayerIndex(2);
  Seat().SetIsOnline(true);
  // Turned on twice on purpose: a seat that subscribed twice would ask two questions for each
  // change below.
  Seat().SetIsOnline(true);
  // Index 2 is asked for as player 3, since the ids given to the service start at 1.
  EXPECT_EQ(online->askedFor, 3);
  for (auto [presence, style] : {std::pair{Presence::inGame, Style::HumanPresent},
                                 {Presence::present, Style::HumanAway},
                                 {Presence::absent, Style::HumanAbsent},
                                 {Presence::unknown, Style::HumanAbsent}}) {
    online->presence = presence;
    // Cleared in each round, so the 1 below stands for this change alone. An unknown presence is
    // displayed like an absent one.
    online->questions = 0;
    online->PresenceDidChange();
    EXPECT_EQ(online->questions, 1);
    EXPECT_EQ(Seat().Clock()->Style(), style);
  }

  auto& seat = Seat();
  online->questions = 0;
  // A hidden seat stops listening and asks nothing. Shown again, it must listen exactly once, not
  // once more for every time it was hidden.
  seat.Owner().SetActive(false);
  online->PresenceDidChange();
  EXPECT_EQ(online->questions, 0);
  seat.Owner().SetActive(true);
  online->PresenceDidChange();
  EXPECT_EQ(online->questions, 1);

  seat.SetPlayerGameData(Sitting(1));
  // A bot has no presence, so its style wins even though the seat is still online.
  EXPECT_EQ(seat.Clock()->Style(), Style::Bot);
}

TEST_F(SeatsTest, AClockCountsWholeSecondsFromItsFirstFrameOn) {
  Seat().SetPlayerGameData(Sitting(1));
  Seat().SetIsOnline(true);
  table.driver.Step();
  auto& clock = *Seat().Clock();
  clock.SetRemainingSeconds(10);
  Seat().SetIsCurrentPlayer(true);
  // The first frame already counts: 10 less 0.1 leaves 9.9, which is told as 9. Twenty more frames
  // make it 7.9, told as 7.
  table.driver.Step();
  EXPECT_EQ(clock.RemainingSeconds(), 9);
  table.driver.Step(20);  // two seconds
  EXPECT_EQ(clock.RemainingSeconds(), 7);
  clock.SetRemainingSeconds(0);
  // Eleven frames are 1.1 seconds, enough to bring the clock below zero; the ribbon is gone by
  // then.
  table.driver.Step(11);
  EXPECT_LT(clock.RemainingSeconds(), 0);
  EXPECT_FALSE(table.driver.IsThere("ribbon"));
  Seat().SetIsCurrentPlayer(false);
  table.driver.Step(20);
  // The clock has to rest once it is another player's turn. Had it run on for these two seconds,
  // it would stand beyond -3.
  EXPECT_GE(clock.RemainingSeconds(), -2);
}

TEST_F(SeatsTest, SeatsAndHandAreOnTheScreenWhateverItsShape) {
  const char* seats[] = {"seat0", "seat1", "seat2", "seat3"};
  for (size_t i = 0; i < 4; ++i) {
    Seat(seats[i]).SetPlayerGameData(Sitting(i));
    Seat(seats[i]).SetIsOnline(true);
  }
  // From wide to very tall, because the arrangement of the seats depends on the shape of the
  // screen.
  for (Engine::Vec2 screen : {Engine::Vec2(1280, 720), Engine::Vec2(1024, 768), Engine::Vec2(768, 1024),
                              Engine::Vec2(720, 1280), Engine::Vec2(720, 1560)}) {
    table.driver.SetScreen(screen);
    table.driver.Step(3);
    auto hand = table.driver.PixelsOf(table.driver.Get("hand")), rail = table.driver.PixelsOf(table.driver.Get("rail"));
    EXPECT_LT(hand.Center().y, rail.y) << screen.x << " x " << screen.y;
    EXPECT_GT(hand.Top(), rail.y) << screen.x << " x " << screen.y;  // its cards stand behind the rail
    for (std::string seat : seats) {
      auto plate = table.driver.PixelsOf(table.driver.Get(seat + "/infos"));
      auto ribbon = table.driver.PixelsOf(table.driver.Get(seat + "/ribbon"));
      for (auto& part : {plate, ribbon}) {
        EXPECT_TRUE(part.x >= 0 && part.y >= 0 && part.Right() <= screen.x && part.Top() <= screen.y)
            << seat << " at " << screen.x;
      }
      // Two rectangles overlap only if they do so in both directions. The comparisons are strict,
      // so a ribbon that starts at 300 where its plate ends at 300 does not cover it.
      bool isCovered =
          ribbon.x < plate.Right() && plate.x < ribbon.Right() && ribbon.y < plate.Top() && plate.y < ribbon.Top();
      EXPECT_FALSE(isCovered) << seat << " at " << screen.x;
    }
  }
}

TEST_F(SeatsTest, TheTurnIndicatorIsMirroredForClockwiseSets) {
  auto controller = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(controller->StartGame(settings));
  auto& indicator = table.driver.Get<GameTurnIndicatorController>("turn");
  for (bool counterClockwise : {true, false}) {
    controller->Game()->GameSet()->SetCounterClockwise(counterClockwise);
    // The controller is handed over again after each change of direction, as this is when the
    // indicator is expected to read it.
    indicator.SetGameController(controller);
    for (auto* part : {"turn/arrows", "marker0", "marker3"}) {
      // A scale of -1 in x mirrors the part, so one drawing serves both directions.
      EXPECT_EQ(table.driver.Get(part).Transform().LocalScale().x, counterClockwise ? 1 : -1) << part;
    }
  }
  // Without a controller there is no turn to point at, and the markers have to go.
  indicator.SetGameController(nullptr);
  EXPECT_FALSE(table.driver.IsThere("marker0"));
}

}  // namespace
