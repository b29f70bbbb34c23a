/*
 * Tests the bar of action buttons, the dispatcher that turns game events into notifications, the
 * message slip and the table's menu. The fixture takes the screen's game away and starts one of
 * its own, which the tests drive with RunAll and PlayOnce and hand to the bar or the dispatcher
 * themselves. The order matters: the pending game actions have to run before the bar offers a
 * move. Selection and allowed combinations belong to the controller, so a test can change them
 * behind the bar's back and see how it reacts.
 */
#include <gtest/gtest.h>

#include "tests/support/TablePlayer.h"

using namespace Tessivar;
using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
using RulesEngine::Hand;
using RulesEngine::PlayType;
using Tessivar::CoreApplication;
using Tessivar::Notification;

namespace {

constexpr std::array kPeople{PlayerType::Human, PlayerType::Human, PlayerType::Human, PlayerType::Human};

// The buttons alone, with a game that nobody else shows. All its players hold the device in turn.
struct ActionsTest : testing::Test {
  TablePlayer table;
  std::shared_ptr<GameController> controller = std::make_shared<GameController>();

  ActionsTest() {
    table.driver.Step(2);
    table.Screen().SetGameController(nullptr);
    // EXPECT, because the ASSERT macros return from the function and do not compile in a
    // constructor.
    EXPECT_TRUE(controller->StartGame(GameBetween(kPeople, 5)));
  }

  LocalGameActionsController& Bar() { return table.driver.Get<LocalGameActionsController>("actions"); }
  // The live selection of whoever is current at the time of the call; after a move it has to be
  // fetched again, as the turn may have passed on.
  Hand& Selection() { return controller->CurrentPlayer()->HandToPlay(); }
  const std::vector<Hand>& Allowed() { return controller->AllowedCombinations(); }
  // Plays the first thing allowed until something is true for the current player.
  bool PlayUntil(const std::function<bool()>& condition) {
    // Pending actions run before the condition is asked, so it sees a settled game. The limit
    // makes a condition that never comes true end in false instead of a hang.
    for (int move = 0; move < 2000; ++move) {
      RunAll(*controller);
      if (condition()) return true;
      PlayOnce(*controller);
    }
    return false;
  }
  // A single card that may not be played, though it looks like one that may.
  std::optional<Hand> TwinOfAllowedCard() {
    // Looks for the first allowed hand that compares as equal to the card, then for the card
    // itself from there on. If only one of two equal cards is listed as allowed, the other one is
    // the twin. The result is empty if the current player holds no such card.
    for (auto* card : controller->CurrentPlayer()->Hand().Cards()) {
      Hand twin{RulesEngine::CardSet(card)};
      auto looksLikeIt = [&](auto& hand) { return hand.CompareTo(twin, false) == 0; };
      auto found = std::find_if(Allowed().begin(), Allowed().end(), looksLikeIt);
      if (found != Allowed().end() && std::find(found, Allowed().end(), twin) == Allowed().end()) return twin;
    }
    return {};
  }
};

TEST_F(ActionsTest, NothingCanBePressedBeforeTheTurnIsAnnounced) {
  ASSERT_TRUE(controller->HasGameActions());
  Bar().SetGameController(controller);
  EXPECT_FALSE(table.driver.IsThere("playButton"));
  RunAll(*controller);
  // Bound again after the actions have run, so that the bar is set up from the announced turn.
  Bar().SetGameController(controller);
  EXPECT_TRUE(table.driver.IsThere("playButton"));
  EXPECT_FALSE(table.driver.IsThere("giveButton"));
}

TEST_F(ActionsTest, TheArrowsGoRoundAllThatMayBePlayed) {
  RunAll(*controller);
  Bar().SetGameController(controller);
  // With three or more entries the last, the first and the second are different hands, so each
  // arrow press below has a result of its own.
  ASSERT_GT(Allowed().size(), 2u);
  auto expect = [&](const Hand& hand) {
    EXPECT_EQ(Selection(), hand);
    EXPECT_TRUE(table.CanPress("playButton"));
    EXPECT_FALSE(table.CanPress("whyButton"));
  };
  Selection().Clear();
  EXPECT_TRUE(table.CanPress("whyButton"));
  // From an empty selection, back leads to the last entry; forward from there wraps round to the
  // first, and then goes on to the second.
  Bar().OnSelectPreviousActionButtonClicked();
  expect(Allowed().back());
  Bar().OnSelectNextActionButtonClicked();
  expect(Allowed().front());
  Bar().OnSelectNextActionButtonClicked();
  expect(Allowed()[1]);
}

TEST_F(ActionsTest, WhyKnowsTheMultiColouredOneIsDueThoughNobodyAnnouncedIt) {
  RunAll(*controller);
  Bar().SetGameController(controller);
  ASSERT_TRUE(HasFlag(*controller->CurrentPlayer()->MustPlay(), PlayType::PlayM1));
  const RulesEngine::Card* highest = nullptr;
  // Keeps the last card of the iteration. The test needs it to be a card other than the one that
  // is due.
  for (auto* card : controller->CurrentPlayer()->Hand().Cards()) highest = card;
  Selection() = Hand(RulesEngine::CardSet(highest));
  std::string message;
  auto& center = CoreApplication::Instance()->NotificationCenter();
  center.AddObserver(&Bar(), LocalPlayerMessageNotification::identifier, [&message](const Notification& notification) {
    message = dynamic_cast<const LocalPlayerMessageNotification&>(notification).Message();
  });
  Bar().OnWhyButtonClicked();
  EXPECT_EQ(message, CoreApplication::Instance()->LocalizationManager()->GetLocalizedText("Why.MustPlayM1"));
}

TEST_F(ActionsTest, OfTwoEqualCardsEitherIsPlayed) {
  controller = std::make_shared<GameController>();
  ASSERT_TRUE(controller->StartGame(GameBetween(kPeople, 29)));
  ASSERT_TRUE(PlayUntil([this] { return TwinOfAllowedCard().has_value(); }));
  Bar().SetGameController(controller);
  Hand twin = *TwinOfAllowedCard();
  Selection() = twin;
  EXPECT_TRUE(table.CanPress("playButton"));
  EXPECT_FALSE(table.CanPress("whyButton"));
  // The bar accepts the twin without swapping it for the equal card in the list.
  EXPECT_EQ(Selection(), twin) << "the other one may be picked, too";
  // The player and the count are taken before the move, since another player may be current after
  // it.
  auto* player = controller->CurrentPlayer();
  auto count = player->Hand().Count();
  Bar().OnPlayActionButtonClicked();
  RunAll(*controller);
  EXPECT_EQ(player->Hand().Count(), count - 1);
}

TEST_F(ActionsTest, ExactlyOneCardIsAlwaysReadyToBeGiven) {
  ASSERT_TRUE(PlayUntil([this] { return controller->CurrentPlayer()->MustPlay() == PlayType::GiveCard; }));
  // Emptied before the bar is bound, so the card found afterwards was put there by the binding.
  Selection().Clear();
  Bar().SetGameController(controller);
  EXPECT_EQ(Selection(), Allowed().front());
  EXPECT_TRUE(table.CanPress("giveButton"));
  EXPECT_FALSE(table.driver.IsThere("playButton"));

  ASSERT_GT(Allowed().size(), 1u);
  // The first allowed card is still selected here. Adding a second one replaces it instead of
  // making two, and clearing brings the first one back.
  Selection().AddCard(*Allowed().back().Cards().begin());
  EXPECT_EQ(Selection(), Allowed().back());
  Selection().Clear();
  EXPECT_EQ(Selection(), Allowed().front());
  EXPECT_TRUE(table.CanPress("giveButton"));
}

TEST_F(ActionsTest, EveryEventOfTheBoundGameIsAnnouncedOnce) {
  int told = 0, announced = 0;
  controller->playerIsExpectedToPlayListener.Subscribe(controller.get(), [&told](auto&&...) { ++told; });
  auto& center = CoreApplication::Instance()->NotificationCenter();
  auto observe = [&](Engine::Entity* subject) {
    auto count = [&](const Notification& notification) {
      auto& expected = dynamic_cast<const PlayerIsExpectedToPlayNotification&>(notification);
      EXPECT_EQ(expected.Context().GameController(), controller.get());
      EXPECT_EQ(expected.TableCards(), nullptr);
      ++announced;
    };
    center.AddObserver(&Bar(), PlayerIsExpectedToPlayNotification::identifier, count, subject);
  };
  // Never bound to the dispatcher. A notification sent in its name would fail the check of the
  // context and raise the count.
  GameController another;
  observe(controller.get());
  observe(&another);
  GameControllerNotificationDispatcher dispatcher;
  dispatcher.SetGameController(controller);
  // Binding the same game twice must not subscribe twice, or one event would be announced two
  // times.
  dispatcher.SetGameController(controller);
  RunAll(*controller);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(announced, 1);

  // Once unbound, the dispatcher is silent: the direct subscriber hears of the next turn and gets
  // to 2, while the announcements stay at 1.
  dispatcher.SetGameController(nullptr);
  Selection() = Allowed().front();
  controller->PlaySelectedHand();
  RunAll(*controller);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(announced, 1);
}

TEST_F(ActionsTest, AnAnswerStaysAsLongAsItIsTrueAndANoticeUntilItIsDismissed) {
  RunAll(*controller);
  Bar().SetGameController(controller);
  auto& slip = table.driver.Get<LocalPlayerMessageController>("message");
  auto shown = [&] {
    // Looked up on each call, as the slip comes and goes; an empty string means that there is
    // none.
    auto* words = table.driver.Find("message/Slip/words");
    return words ? AppDriver::TextOf(*words) : "";
  };
  auto shownAfter = [&](int frames) {
    table.driver.Step(frames);
    return shown();
  };
  auto text = [](const char* key) { return CoreApplication::Instance()->LocalizationManager()->GetLocalizedText(key); };
  Selection().Clear();
  Bar().OnWhyButtonClicked();
  EXPECT_EQ(shownAfter(5), text("Why.NothingSelected"));
  auto english = shown();
  auto& texts = *CoreApplication::Instance()->LocalizationManager();
  // The slip is open while the language changes and has to translate its words again. The
  // comparison with the English text proves that the two differ at all.
  texts.SetCurrentLanguage(LocalizationManager::Language::fr_FR);
  EXPECT_EQ(shownAfter(12), text("Why.NothingSelected"));
  EXPECT_NE(shown(), english);
  texts.SetCurrentLanguage(LocalizationManager::Language::en_US);
  Selection().AddCard(*controller->CurrentPlayer()->Hand().Cards().begin());
  EXPECT_EQ(shownAfter(5), "");

  Selection().Clear();
  Bar().OnWhyButtonClicked();
  table.driver.Step();
  const RulesEngine::Card* highest = nullptr;
  for (auto* card : controller->CurrentPlayer()->Hand().Cards()) highest = card;
  Selection().AddCard(highest);  // untrue before it has risen, and another one is asked for
  Bar().OnWhyButtonClicked();
  EXPECT_EQ(shownAfter(12), text("Why.MustPlayM1"));

  // A message is handed over as a function that yields its text. Captured pointers are fine here
  // because they point to string literals.
  auto says = [](const char* words) { return [words] { return std::string(words); }; };
  slip.DisplayMessage(says("a notice"));
  EXPECT_EQ(shownAfter(12), "a notice");
  // The same change took the answer away earlier; a notice does not depend on the selection.
  Selection().Clear();
  EXPECT_EQ(shownAfter(5), "a notice");
  table.driver.Tap("Slip");
  EXPECT_EQ(shownAfter(5), "");

  slip.DisplayMessage(says("cut short"));
  table.driver.Step();
  using Tessivar::AnimationManager;
  // Drops the slip's animation halfway. The next message must still appear, so nothing may wait
  // for the end of the dropped one.
  table.driver.Get<AnimationManager>("Table").Clear(AnimationManager::AllAnimations);
  slip.DisplayMessage(says("another"));
  EXPECT_EQ(shownAfter(12), "another");
}

TEST_F(ActionsTest, TheMenusEntriesReactOnlyWhileItIsOpen) {
  EXPECT_FALSE(table.CanPress("panel/quit"));
  for (int click = 0; click < 2; ++click) table.driver.Tap("toggle");  // a double click opens it once
  table.driver.Step(6);
  EXPECT_TRUE(table.CanPress("panel/quit"));
  // A tap beside the menu closes it as well. The six frames after each tap let it finish moving
  // before its entries are tested.
  table.driver.Tap(Engine::Vec2(900, 300));  // the cloth
  table.driver.Step(6);
  EXPECT_FALSE(table.CanPress("panel/quit"));
  table.driver.Tap("toggle");
  table.driver.Step(6);
  table.driver.Tap("panel/scores");  // asks for the scores, and closes the menu
  table.driver.Step(6);
  EXPECT_FALSE(table.CanPress("panel/quit"));
}

}  // namespace
