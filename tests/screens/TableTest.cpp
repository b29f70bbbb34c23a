/*
 * Drives the table screen through stretches of play and checks what a user sees and can press: the
 * deal, gifts of cards, handing on the device, popups and the back key, the end of a game and the
 * ways out. A test takes the game that the table starts with, or puts a controller of its own
 * there, and then runs frames until a condition holds. Records of games that come back are made
 * before the TablePlayer, and so before there is an application. Where frames are counted by hand,
 * the loop has a limit, so that a stuck game fails instead of hanging.
 */
#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"
#include "ui/AnimationManager.h"

using namespace Tessivar;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
using RulesEngine::Hand;
using Tessivar::CoreApplication;

namespace {

constexpr std::array kSolo{PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};
// Differs from the one above in the second seat only. That second person is what brings up the
// requests to hand over the device.
constexpr std::array kPassAndPlay{PlayerType::Human, PlayerType::Human, PlayerType::Rabbit, PlayerType::Tiger};

int CountObjects(const Engine::Object& object) {
  // Counts the object itself, so an object without children gives 1.
  int count = 1;
  for (size_t i = 0; i < object.ChildCount(); ++i) count += CountObjects(object.Child(i));
  return count;
}

TEST(TableTest, AResumedGameGoesToItsEndThenToARematchAndBack) {
  NearlyFinishedGame game(kSolo, 21);
  LogCapture log;
  TablePlayer table;
  table.SetFast(true);
  table.Show(game.Resume());
  ASSERT_TRUE(table.PlayToTheEnd());
  for (auto* part : {"seat0", "seat2", "actions"}) {
    EXPECT_FALSE(table.driver.IsThere(part)) << part << " belongs to the game that is over";
  }
  // A tablet held upright, a tall phone and a wide screen: the button has to fit into each without
  // a new game being shown.
  for (Engine::Vec2 screen : {Engine::Vec2(768, 1024), Engine::Vec2(720, 1560), Engine::Vec2(1280, 720)}) {
    table.driver.SetScreen(screen);
    table.driver.Step(3);
    auto button = table.driver.PixelsOf(table.driver.Get("rematch"));
    EXPECT_TRUE(button.Right() < screen.x && button.Top() < screen.y) << screen.x << " x " << screen.y;
  }
  // Kept across the rematch, which changes this same object: the launch method and the new seed
  // are read through it below. The old seed has to be copied for that reason.
  auto settings = table.Screen().GameController()->GameSettings();
  uint32_t seed = settings->seed;
  table.driver.Tap("Podium/table");  // the other side of the board
  table.driver.Step(6);
  EXPECT_TRUE(table.CanPress("ScoreDetails/close"));
  table.driver.Tap("ScoreDetails/close");
  table.driver.Step(6);

  table.driver.Tap("rematch");
  auto isPlaying = [&] {
    // The order matters: while scenes change there may be no screen, and then no controller, and
    // each check guards the next.
    return GameScreen::FindGameScreen() && table.Screen().GameController() && table.CanPress("nextButton");
  };
  ASSERT_TRUE(table.PlayUntil(isPlaying));
  EXPECT_EQ(settings->launchMethod, "rematch");
  EXPECT_NE(settings->seed, seed);

  table.driver.Press("Escape");  // the first one opens the menu, the second leaves the table
  table.driver.Step(6);
  table.driver.Press("Escape");
  ASSERT_TRUE(table.driver.WaitUntil([] { return GameScreen::FindGameScreen() == nullptr; }));
  EXPECT_TRUE(table.driver.IsThere("LocalGameSetup"));
  EXPECT_EQ(log.Errors(), "");
}

TEST(TableTest, AGameLeavesNothingBehind) {
  NearlyFinishedGame game(kSolo, 21);
  TablePlayer table;
  table.SetFast(true);
  auto play = [&] {
    table.Show(game.Resume());
    EXPECT_TRUE(table.PlayToTheEnd());
    table.driver.Tap("rematch");
    EXPECT_TRUE(table.PlayUntil([&] { return GameScreen::FindGameScreen() && table.CanPress("nextButton"); }));
    // Takes the rematch off the table, and the steps that follow let its objects go before they
    // are counted.
    table.Screen().SetGameController(nullptr);
    table.driver.Step(20);
    int count = 0;
    table.driver.World().EachRoot([&](Engine::Object& root) { count += CountObjects(root); });
    return count;
  };
  int afterTheFirst = play();
  // The first round may leave things that are made once and kept. Only growth from one round to
  // the next means that something was left behind, so the two counts are compared with each other
  // and not with a fixed number.
  EXPECT_EQ(play(), afterTheFirst);
  EXPECT_NE(Engine::EventSystem::Current(), nullptr);
}

// A game may open on the user's own last move: it is shown, not asked for again, and the cards that fly are his,
// whatever game was on the table before.
TEST(TableTest, TheUsersLastMoveIsRepeatedWhenHisGameComesBack) {
  TestFolder folder;  // the game saves itself
  auto played = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(played->StartGame(GameBetween(kSolo, 4)));
  RunAll(*played);
  // He may have nothing that beats the trick. Passing and letting the others go on brings up a
  // turn in which he can play.
  while (played->AllowedCombinations().empty()) {
    played->Pass();
    RunAll(*played);
  }
  auto* player = played->LocalHumanPlayer();
  player->HandToPlay() = played->AllowedCombinations().back();
  // Copied before it is played, since it is compared with the trick long after the move.
  Hand last = player->HandToPlay();
  played->PlaySelectedHand();
  RulesEngine::Replay record;
  // Goes through the saved form, so that the record is independent of the game that was played.
  record.Load(played->Replay().Save());

  LogCapture log;
  TablePlayer table;
  // The table first reaches a turn of the user in another game, so that a button and a hand are
  // there which could wrongly be carried over to the resumed one.
  ASSERT_TRUE(table.PlayUntil([&] { return table.CanPress("nextButton"); }));
  auto resumed = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(resumed->StartWithState(GameBetween(kSolo, 4), record, false, true));
  table.Screen().PushNextContext(resumed);
  auto* trick = table.driver.Find("trick")->Find<HandDisplay>();
  auto isShown = [&] { return trick->Hand() && *trick->Hand() == last; };
  for (int frame = 0; frame < 50 && !isShown(); ++frame) {
    table.driver.Step();
    // Until the context has changed, the old game may still show its button, so the checks apply
    // only from then on.
    bool isResumed = table.Screen().GameController() == resumed;
    EXPECT_FALSE(isResumed && table.driver.IsThere("nextButton"));
    EXPECT_FALSE(isResumed && table.Screen().IsLocalPlayerToAct());
  }
  EXPECT_TRUE(isShown());
  EXPECT_EQ(log.Errors(), "");
}

TEST(TableTest, TheFirstDeckIsSeenBeforeItIsDealt) {
  TablePlayer table;
  ASSERT_TRUE(table.driver.WaitUntil([&] { return table.driver.IsThere("DealtCard"); }));
  table.driver.Step(4);
  auto deck = table.driver.PixelsOf(table.driver.Get("deck"));
  auto card = table.driver.PixelsOf(table.driver.Get("DealtCard"));
  // Guards the comparison below, which two cards of no height would pass as well.
  EXPECT_GT(deck.height, 100);
  EXPECT_NEAR(card.height, deck.height, 1);
}

TEST(TableTest, TheApplicationMayBeClosedDuringASecondDeal) {
  TablePlayer table;
  table.SetFast(true);
  ASSERT_TRUE(table.PlayUntil([&] { return table.driver.IsThere("EndOfSet"); }));
  // Nothing follows on purpose: the table is destroyed in the middle of the deal, and the test
  // passes if that goes well.
  ASSERT_TRUE(table.PlayUntil([&] { return table.driver.IsThere("DealtCard"); }));
}

TEST(TableTest, AGiftIsExplainedUntilTheCardHasGone) {
  TablePlayer table;
  table.SetFast(true);
  auto game = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(game->StartGame(GameBetween(kSolo, 4)));
  table.Show(game);
  bool isGiven = false;
  auto& center = CoreApplication::Instance()->NotificationCenter();
  auto seeGift = [&](const PlayerDidGiveCardNotification& gift) {
    // Gifts between two computers are skipped. Once set, the flag stays, so a later gift cannot
    // clear it before the loop looks.
    isGiven |= gift.Player() == game->LocalHumanPlayer() || gift.Recipient() == game->LocalHumanPlayer();
  };
  auto subscription = center.AddObserver(&table.Screen(), PlayerDidGiveCardNotification::identifier,
                                         [&](const Tessivar::Notification& notification) {
                                           seeGift(dynamic_cast<const PlayerDidGiveCardNotification&>(notification));
                                         });
  ASSERT_TRUE(table.PlayUntil([&] { return isGiven; }));
  subscription.End();
  table.driver.Step(3);
  auto text = AppDriver::TextOf(table.driver.Get("Slip/words"));
  // The user may be giver or recipient, and which gift comes first depends on the game, so any of
  // the three wordings will do.
  EXPECT_TRUE(text.find("highest card") != text.npos || text.find("any card") != text.npos ||
              text.find("in return") != text.npos)
      << text;
  // Either button means that it is his turn, so the gift is over and the slip has no more reason
  // to stay.
  EXPECT_TRUE(table.PlayUntil([&] { return table.CanPress("nextButton") || table.CanPress("passButton"); }));
  table.driver.Step(4);
  EXPECT_FALSE(table.driver.IsThere("Slip"));
}

// A game that was left while somebody owed a card. To be made before there is an application: computer players then
// answer at once.
struct GameWithOwedCard {
  using GameController = RulesEngine::GameController;
  std::array<PlayerType, 4> types;
  RulesEngine::Replay record;

  // Plays until the given kind of gift is due between a person and a computer, and keeps the
  // record of that moment. With isFromPerson false the giver has to be a computer and the
  // recipient a person; with true it is the other way round. If the game ends first, the record is
  // that of a finished game.
  GameWithOwedCard(std::array<PlayerType, 4> players, RulesEngine::PlayType gift, bool isFromPerson) : types(players) {
    TestFolder folder;  // the game saves itself
    auto played = std::make_shared<GameController>();
    played->StartGame(GameBetween(types, 4));
    auto isDue = [&] {
      auto* giver = played->CurrentPlayer();
      return giver && giver->MustPlay() == gift && played->IsBot(giver) != isFromPerson &&
             played->IsBot(played->Recipient()) == isFromPerson;
    };
    while (!isDue() && !played->Game()->IsOver()) {
      // One action or one move at a time, so that the loop stops exactly where the card is owed
      // and not after it was given.
      played->HasGameActions() ? played->ExecuteNextGameAction() : PlayOnce(*played);
    }
    record.Load(played->Replay().Save());
  }
  std::shared_ptr<GameController> Resume() const {
    auto resumed = std::make_shared<GameController>();
    // Gives null when the record is refused. The callers dereference the result, so a refusal
    // shows up there.
    return resumed->StartWithState(GameBetween(types, 4), record, true, true) ? resumed : nullptr;
  }
};

TEST(TableTest, ACardThatIsDueWhenAGameComesBackIsSeenComing) {
  GameWithOwedCard game(kSolo, RulesEngine::PlayType::GiveCard, false);
  TablePlayer table;
  auto resumed = game.Resume();
  auto* person = resumed->LocalHumanPlayer();
  size_t held = 15;  // his best one has gone
  EXPECT_EQ(person->Hand().Count(), held);
  table.Show(resumed);
  auto& hand = table.driver.Get("hand");
  EXPECT_EQ(hand.ChildCount(), held);
  // The card is still to come: 15 are in the hand when the table opens, and the sixteenth arrives
  // while frames run.
  EXPECT_TRUE(table.driver.WaitUntil([&] { return hand.ChildCount() == held + 1; }));
}

TEST(TableTest, ABestCardThatIsDueWhenAGameComesBackLeavesWithoutTheDevice) {
  GameWithOwedCard game(kPassAndPlay, RulesEngine::PlayType::GiveBestCard, true);
  TablePlayer table;
  auto resumed = game.Resume();
  ASSERT_TRUE(resumed->IsBestCardDue());
  table.Show(resumed);
  bool isHandedOver = false;
  EXPECT_TRUE(table.driver.WaitUntil([&] {
    // Looked at in each frame and remembered, because a request that came and went would not be
    // seen at the end.
    isHandedOver |= table.driver.IsThere("HandOver");
    return resumed->IsBot(resumed->CurrentPlayer());
  }));
  EXPECT_FALSE(isHandedOver);
}

// Two people and two computers. Whoever holds the device is told "you"; of the others he reads both names.
TEST(TableTest, GiftsAreToldToWhoeverHoldsTheDevice) {
  TablePlayer table;
  table.SetFast(true);
  auto settings = GameBetween(kPassAndPlay, 4);
  for (size_t i = 0; auto* name : {"Anna", "Benno", "Carla", "Dora"}) {
    settings->playerGameData[i++].playerDescriptor->SetNickname(name);
  }
  auto game = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(game->StartGame(settings));
  table.Show(game);
  // The holder is whoever last confirmed a request. Giver and recipient are those of the latest
  // gift, and a giver of null means that there is none to look at.
  const RulesEngine::Player *holder = nullptr, *giver = nullptr, *recipient = nullptr;
  auto seeGift = [&](const Tessivar::Notification& notification) {
    auto& gift = dynamic_cast<const PlayerDidGiveCardNotification&>(notification);
    giver = gift.Player();
    recipient = gift.Recipient();
  };
  auto subscription = CoreApplication::Instance()->NotificationCenter().AddObserver(
      &table.Screen(), PlayerDidGiveCardNotification::identifier, NotificationHandler(seeGift));
  int toHolder = 0, ofOthers = 0;
  // Goes on until both kinds of gift were seen often enough. The limit and the end of the game
  // stop it otherwise, and the counts below then fail.
  for (int frame = 0; frame < 20000 && (toHolder < 3 || ofOthers < 1) && !game->Game()->IsOver(); ++frame) {
    if (table.CanPress("HandOver/ok")) {
      EXPECT_NE(game->LocalHumanPlayer(), holder) << "has it already";
      // Taken before the tap, as this is the person whom the request is for.
      holder = game->LocalHumanPlayer();
      table.driver.Step(4);
      table.driver.Tap("HandOver/ok");
      table.driver.Step(8);
    }
    table.Act();
    table.driver.Step();
    if (!giver) continue;
    std::string text;
    for (int i = 0; i < 8; ++i) {  // the slip may have to go down with another text first
      table.driver.Step();
      // The last text that was seen stays, even if the slip has gone down again by the eighth
      // frame.
      if (table.driver.IsThere("Slip/words")) text = AppDriver::TextOf(table.driver.Get("Slip/words"));
    }
    auto names = [&](const RulesEngine::Player* player) { return text.find(player->Name()) != text.npos; };
    // When Anna holds the device and gives to Carla, only Carla is named. When Benno gives to
    // Carla meanwhile, both are. From Carla to Dora, two computers, neither name may appear, and
    // the gift counts for neither total.
    bool isToHolder = giver == holder || recipient == holder,
         isBetweenBots = game->IsBot(giver) && game->IsBot(recipient);
    EXPECT_EQ(names(giver), giver != holder && !isBetweenBots) << text;
    EXPECT_EQ(names(recipient), recipient != holder && !isBetweenBots) << text;
    toHolder += isToHolder;
    ofOthers += !isToHolder && !isBetweenBots;
    // Marks the gift as dealt with, or the next frame would check it again.
    giver = nullptr;
  }
  EXPECT_GE(toHolder, 3);
  EXPECT_GE(ofOthers, 1);
}

TEST(TableTest, CardsAreTouchedWhereTheyAreSeen) {
  TablePlayer table;
  ASSERT_TRUE(table.PlayUntil([&] { return table.CanPress("nextButton"); }));
  auto* hand = table.driver.Find("hand");
  auto* player = table.Screen().GameController()->LocalHumanPlayer();
  player->HandToPlay().Clear();
  table.driver.Step(10);
  // The first card, one from the middle and the last one, since cards in a hand overlap and the
  // ends are the likeliest to be off.
  for (size_t i : {size_t{0}, size_t{7}, hand->ChildCount() - 1}) {
    auto& card = *hand->Child(i).Find<CardController>();
    auto place = table.driver.PixelsOf(hand->Child(i));
    auto size = card.CardSize() * card.Transform().Scale();
    // Far to the left of the middle: 0.44 of the width leaves 0.06 to the edge, so a card 100 wide
    // is touched 6 from its side. The middle may be covered by the next card.
    table.driver.Tap(place.Center() + Engine::Vec2(-size.x * 0.44f, -size.y * 0.1f));  // its visible edge
    EXPECT_TRUE(player->HandToPlay().Contains(card.Card())) << card.LocalizedName();
    EXPECT_EQ(player->HandToPlay().Count(), 1u);
    table.driver.Step(10);
    table.driver.Tap(Engine::Vec2(120, 480));  // the cloth
    // Touching the cloth puts the card back, which also leaves the hand empty for the next round.
    EXPECT_TRUE(player->HandToPlay().Empty());
    table.driver.Step(10);
  }
}

TEST(TableTest, ADeviceThatIsPassedOnShowsNoCardsBeforeTheNextPlayerIsReady) {
  LogCapture log;
  TablePlayer table;
  table.SetFast(true);
  auto& hand = table.driver.Get<HandDisplay>("hand");
  auto controller = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(controller->StartGame(GameBetween(kPassAndPlay, 4)));
  table.Show(controller);
  int handOvers = 0;
  for (int frame = 0; frame < 4000 && handOvers < 6; ++frame) {
    if (table.driver.IsThere("HandOver") && table.CanPress("ok")) {
      ++handOvers;
      // Until the next player confirms, the display has no hand at all, so the cards of neither
      // person can be read.
      EXPECT_EQ(hand.Hand(), nullptr);
      EXPECT_FALSE(table.CanPress("playButton"));
      table.driver.Step(4);
      table.driver.Tap("ok");
      table.driver.Step(8);
      if (controller->LocalHumanPlayer()) {
        // Has to stop the test when it fails, as the hand is dereferenced right after.
        ASSERT_TRUE(hand.Hand());
        EXPECT_EQ(hand.Hand()->Set(), controller->LocalHumanPlayer()->Hand().Set());
      }
    }
    table.Act();
    table.driver.Step();
  }
  EXPECT_EQ(handOvers, 6);
  EXPECT_EQ(log.Errors(), "");
}

// What is open on the table, and what the back key makes of it. Nobody loses his game behind a popup.
TEST(TableTest, BackBelongsToThePopupOnTop) {
  NearlyFinishedGame game(kSolo, 21);
  TablePlayer table;
  table.SetFast(true);
  // Presses the back key and lets the table react. Fewer frames make the next press come while a
  // popup may still be moving.
  auto goBack = [&](int frames = 6) {
    table.driver.Press("Escape");
    table.driver.Step(frames);
  };
  auto isThere = [&](const char* name) { return table.driver.IsThere(name); };
  auto isMenuOpen = [&] { return table.CanPress("panel/quit"); };

  auto shared = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(shared->StartGame(GameBetween(kPassAndPlay, 4)));
  table.Show(shared);
  ASSERT_TRUE(table.driver.WaitUntil([&] { return isThere("HandOver"); }, 60));
  for (int i = 0; i < 3; ++i) goBack();
  // This request cannot be dismissed with the back key, and the key must not reach the menu behind
  // it either.
  EXPECT_TRUE(isThere("HandOver") && !isMenuOpen());

  table.Show(game.Resume());
  ASSERT_TRUE(table.PlayUntil([&] { return table.CanPress("nextButton"); }));
  table.driver.Tap("scoresShortcut");
  table.driver.Step(6);
  ASSERT_TRUE(isThere("ScoringTable"));
  goBack();
  EXPECT_FALSE(isThere("ScoringTable") || isMenuOpen());

  ASSERT_TRUE(table.PlayUntil([&] { return isThere("EndOfSet"); }));
  // One frame between presses, as from an impatient user: the board of the set has to hold all the
  // same.
  for (int i = 0; i < 3; ++i) goBack(1);
  EXPECT_TRUE(isThere("EndOfSet") && !isMenuOpen());

  ASSERT_TRUE(table.PlayToTheEnd());
  table.driver.Tap("Podium/table");
  table.driver.Step(6);
  goBack();
  // The first step back only returns from the points to the podium; the next one leaves for the
  // main screen.
  EXPECT_TRUE(table.CanPress("Podium/rematch") && !isMenuOpen());
  goBack();
  EXPECT_TRUE(table.driver.WaitUntil([] { return Engine::World::Current().FindScene("MainScreen") != nullptr; }));
}

TEST(TableTest, PointsThatAreReadWhileASetEndsGoWithItsBoard) {
  TablePlayer table;
  table.SetFast(true);
  auto isThere = [&](const char* name) { return table.driver.IsThere(name); };
  auto hasWinner = [&] {
    auto& seats = table.Screen().GameController()->PlayerGameDatas();
    // An empty hand tells of a winner only after the deal, which is why the tests below wait for a
    // turn of the user first.
    return std::any_of(seats.begin(), seats.end(), [](auto& seat) { return seat.player->Hand().Count() == 0; });
  };
  ASSERT_TRUE(table.PlayUntil([&] { return table.CanPress("nextButton"); }));
  ASSERT_TRUE(table.PlayUntil(hasWinner));
  table.driver.Tap("scoresShortcut");  // the last card is still on its way
  ASSERT_TRUE(table.driver.WaitUntil([&] { return isThere("EndOfSet"); }));
  // The board of the set comes up while the points are open and must not close them; they go when
  // it goes.
  EXPECT_TRUE(isThere("ScoringTable"));
  ASSERT_TRUE(table.driver.WaitUntil([&] { return !isThere("EndOfSet"); }, 60));
  EXPECT_FALSE(isThere("ScoringTable"));
}

TEST(TableTest, AnotherGameEndsAHandOver) {
  TablePlayer table;
  auto shared = std::make_shared<RulesEngine::GameController>(), solo = std::make_shared<RulesEngine::GameController>();
  ASSERT_TRUE(shared->StartGame(GameBetween(kPassAndPlay, 4)));
  table.Show(shared);
  ASSERT_TRUE(table.driver.WaitUntil([&] { return table.driver.IsThere("HandOver"); }, 60));
  ASSERT_TRUE(solo->StartGame(GameBetween(kSolo, 4)));
  // Pushed while the request is open and nobody confirms it. The new game has to get to the user's
  // turn without that tap.
  table.Screen().PushNextContext(solo);
  EXPECT_TRUE(table.driver.WaitUntil([&] { return table.CanPress("nextButton") || table.CanPress("passButton"); }, 60));
  EXPECT_FALSE(table.driver.IsThere("HandOver"));
}

TEST(TableTest, ATableWithoutAGameCanBeLeft) {
  TablePlayer table;
  // With no controller there is neither a turn nor a hand, and the menu still has to open and to
  // quit.
  table.Show(nullptr);
  table.driver.Tap("toggle");
  table.driver.Step(12);
  table.driver.Tap("panel/quit");
  EXPECT_TRUE(table.driver.WaitUntil([] { return Engine::World::Current().FindScene("MainScreen") != nullptr; }));
}

TEST(TableTest, AnErrorOffersToLeaveTheTable) {
  TablePlayer table;
  table.driver.Step(5);
  Tessivar::QlorTester::ReportWarning("Test", "a warning shows nothing");
  // Checked right after the report, and again a warning would not stop the game.
  EXPECT_FALSE(table.driver.IsThere("Alert"));
  Tessivar::QlorTester::ReportError("Test", "something is wrong", 7);
  table.driver.Step(6);
  // The source and the number of the error, "Test" and 7, are joined into the code that the user
  // can read.
  EXPECT_TRUE(table.driver.IsThere("Test-7"));
  table.driver.Tap("Quit");
  EXPECT_TRUE(table.driver.WaitUntil([] { return Engine::World::Current().FindScene("MainScreen") != nullptr; }));
}

}  // namespace
