/*
 * Runs whole games through GameController without a screen and checks what survives stopping,
 * saving and resuming. A game advances by queued actions: ExecuteNextGameAction does one, RunAll
 * goes on until none is left or a person has to move. A resumed game is first rebuilt from its
 * record by StartWithState, and nobody makes a new move until ReplayRemainingActions is called.
 * Many tests compare the scores or the number of recorded moves with those of an uninterrupted
 * game, which works because the same settings give the same game.
 */
#include <gtest/gtest.h>

#include "controller/GameLog.h"
#include "foundation/SavedGamesManager.h"
#include "tests/support/GameSetup.h"
#include "tests/support/ReportCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar::RulesEngine;
using PlayerType = PlayerDescriptor::PlayerType;
using QuenlorNetProto::GameOnDisk;
using Tessivar::GameMode;
using Tessivar::SavedGamesManager;

namespace {

// With bots at all four seats RunAll reaches the end by itself. With a person at seat 0, as in
// kSolo, it stops whenever that seat has to move.
constexpr std::array kBots = {PlayerType::Rabbit, PlayerType::Tiger, PlayerType::Rabbit, PlayerType::Rabbit};
constexpr std::array kSolo = {PlayerType::Human, PlayerType::Rabbit, PlayerType::Tiger, PlayerType::Rabbit};

std::vector<uint32_t> Scores(const GameController& controller) {
  std::vector<uint32_t> scores;
  for (auto* player : controller.Game()->Players()) scores.push_back(player->Score());
  return scores;
}

void PlayToTheEnd(GameController& controller) {
  // Runs the queue dry before each look at the game, since the end may come from actions still
  // waiting there. Only then is a move made for whoever is to play.
  for (RunAll(controller); !controller.Game()->IsOver(); RunAll(controller)) PlayOnce(controller);
}

Replay RecordOf(GameController& controller) {
  Replay record;
  // Goes through the saved form, so the tests resume from what a file would hold and not from the
  // live record.
  record.Load(controller.Replay().Save());
  return record;
}

class GameControllerTest : public testing::Test {
 protected:
  // The folder and the capture are made before the controller and go after it, so they also cover
  // what it does while it is destroyed.
  TestFolder folder;
  ReportCapture capture;
  std::shared_ptr<GameController> controller = std::make_shared<GameController>();
};

TEST_F(GameControllerTest, AGameBroughtBackAtAnyMoveEndsTheSame) {
  auto whole = std::make_shared<GameController>();
  ASSERT_TRUE(whole->StartGame(GameBetween(kBots, 5)));
  RunAll(*whole);
  ASSERT_TRUE(whole->Game()->IsOver());

  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 5)));
  uint32_t moves = 0;
  while (controller->HasGameActions()) {
    controller->ExecuteNextGameAction();
    uint32_t now = controller->Replay().ActionsCount();
    // One move can take several actions, during which the count stays the same, so the first half
    // keeps a move from being tried twice. The second half resumes only at moves 97, 194 and so
    // on. A count of 0 is skipped too, as it equals the starting value.
    if (now == moves || now % 97 != 0) continue;
    moves = now;
    auto resumed = std::make_shared<GameController>();
    ASSERT_TRUE(resumed->StartWithState(GameBetween(kBots, 5), RecordOf(*controller), true, true));
    EXPECT_EQ(resumed->Replay().ActionsCount(), now) << "nobody moves before there is a table";
    resumed->ReplayRemainingActions();
    RunAll(*resumed);
    EXPECT_EQ(Scores(*resumed), Scores(*whole)) << "resumed at move " << now;
  }
  EXPECT_EQ(Scores(*controller), Scores(*whole));
  EXPECT_EQ(capture.reports, std::vector<std::string>());
}

TEST_F(GameControllerTest, TheBestCardIsGivenWhateverThePersonHasPickedUp) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kSolo, 3)));
  auto* person = controller->LocalHumanPlayer();
  auto mustGive = [&] { return controller->CurrentPlayer() == person && person->MustPlay() == PlayType::GiveBestCard; };
  while (!mustGive()) {
    if (controller->HasGameActions()) {
      controller->ExecuteNextGameAction();
    } else {
      ASSERT_FALSE(controller->Game()->IsOver());
      PlayOnce(*controller);
    }
  }
  // Picks up the first card of the hand, whichever it is. The gift must still go through without a
  // report.
  person->HandToPlay() = Hand(CardSet(person->Hand().Cards().front()));
  RunAll(*controller);
  EXPECT_TRUE(capture.reports.empty()) << capture.reports.front();
}

TEST_F(GameControllerTest, ASoloGameIsSavedUntilItIsOver) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kSolo, 3)));
  EXPECT_EQ(controller->GameMode(), GameMode::Solo);
  RunAll(*controller);
  EXPECT_EQ(controller->LocalHumanPlayer()->Name(), "Anna");
  // There is nothing to load until the person has made a first move. The save appears with that
  // move and goes when the game is over.
  EXPECT_FALSE(SavedGamesManager::CanLoadGame(GameMode::Solo));
  auto* player = controller->CurrentPlayer();
  player->HandToPlay() = controller->AllowedCombinations().front();
  controller->PlaySelectedHand();
  EXPECT_TRUE(SavedGamesManager::CanLoadGame(GameMode::Solo));

  // Touching the cards, or the button again, changes nothing about the move that was made.
  uint32_t moves = controller->Replay().ActionsCount();
  player->HandToPlay().Clear();
  controller->PlaySelectedHand();
  controller->Pass();
  EXPECT_EQ(controller->Replay().ActionsCount(), moves);

  PlayToTheEnd(*controller);
  EXPECT_FALSE(SavedGamesManager::CanLoadGame(GameMode::Solo));
  EXPECT_EQ(capture.reports, std::vector<std::string>());
}

TEST_F(GameControllerTest, TheLastMoveOfAnOnlineGameIsHeldBackAndNotSentAgain) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 8)));
  while (controller->Replay().ActionsCount() < 30) controller->ExecuteNextGameAction();
  Replay record = RecordOf(*controller);

  auto online = std::make_shared<GameController>();
  int sent = 0;
  online->sendLastEventToServerHandler.Subscribe(online.get(), [&](auto&&...) { ++sent; });
  ASSERT_TRUE(online->StartWithState(GameBetween(kBots, 8), record, false, true));
  EXPECT_EQ(online->GameMode(), GameMode::Online);
  // The record has 30 moves. Without replaying the last one, 29 are on the table and one waits. It
  // brings the count to 30 and the new move of the current player to 31. Only the new one is sent.
  EXPECT_EQ(online->RemainingActionsToReplayCount(), 1);
  EXPECT_EQ(online->Replay().ActionsCount(), 29u);
  online->ReplayRemainingActions();
  RunAll(*online);
  EXPECT_EQ(online->Replay().ActionsCount(), 31u) << "the held-back move, then the current player's";
  EXPECT_EQ(sent, 1);
  online->ReplayRemainingActions();
  RunAll(*online);
  EXPECT_EQ(online->Replay().ActionsCount(), 31u) << "nobody is asked twice";
}

TEST_F(GameControllerTest, WhoTakesAGameOverAsSoonAsItIsThereIsAskedForTheNextMove) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 8)));
  while (controller->Replay().ActionsCount() < 30) controller->ExecuteNextGameAction();
  auto resumed = std::make_shared<GameController>();
  // The call comes from inside the notification, not after StartWithState has returned as in the
  // other tests.
  resumed->finishedReplayingListener.Subscribe(resumed.get(), [&](auto&) { resumed->ReplayRemainingActions(); });
  ASSERT_TRUE(resumed->StartWithState(GameBetween(kBots, 8), RecordOf(*controller), true, true));
  RunAll(*resumed);
  EXPECT_TRUE(resumed->Game()->IsOver());
}

TEST_F(GameControllerTest, WhatCannotBePlayedLeavesNoGame) {
  EXPECT_FALSE(controller->StartGame(nullptr));
  auto settings = GameBetween(kBots, 1);
  // There are four players, so index 9 points to nobody.
  settings->seatToPlayerIndex[2] = 9;
  EXPECT_FALSE(controller->StartGame(settings));

  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 1)));
  while (controller->Replay().ActionsCount() < 5) controller->ExecuteNextGameAction();
  Replay otherDeal = RecordOf(*controller);
  auto resumed = std::make_shared<GameController>();
  // The moves belong to another deal than the settings, so they cannot be replayed. After a
  // refusal there is no game and no action is queued.
  EXPECT_FALSE(resumed->StartWithState(GameBetween(kBots, 2), otherDeal, true, true));
  EXPECT_EQ(resumed->Game(), nullptr);
  EXPECT_FALSE(resumed->HasGameActions());
  // At least one report for each of the three refusals.
  EXPECT_GE(capture.reports.size(), 3u);
}

// A record comes from a file or from another player's device.
TEST_F(GameControllerTest, ARecordWithAMoveThatTheRulesForbidIsRefused) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 5)));
  RunAll(*controller);
  // The saved game wraps the moves as a serialized message. Each forgery changes a copy of the
  // moves and packs it into a copy of the wrapper, so the rest of the file stays valid.
  auto whole = controller->Replay().Save();
  TessivarProto::Commit moves;
  ASSERT_TRUE(moves.ParseFromString(whole.opaque_state()));
  using Event = TessivarProto::Event;
  // Keeps the first moves only: with a count of 11 the last one left has index 10.
  auto begin = [](TessivarProto::Commit& record, int count) {
    record.mutable_actions()->DeleteSubrange(count, record.actions_size() - count);
  };
  // The remainder wraps around the table, so player 3 becomes player 0.
  auto anotherPlayer = [](Event& event) { event.set_player_index((event.player_index() + 1) % 4); };
  auto pass = [](Event& event, uint32_t player) {
    event.Clear();
    event.set_type(Event::pass);
    event.set_player_index(player);
  };
  // The index of the first gift in the game. The search relies on there being one.
  int gift = 0;
  while (moves.actions(gift).type() != Event::give_card) ++gift;
  const std::pair<const char*, std::function<void(TessivarProto::Commit&)>> kForgeries[] = {
      {"out of turn", [&](auto& record) { begin(record, 11), anotherPlayer(*record.mutable_actions(10)); }},
      {"who must play passes",
       [&](auto& record) { begin(record, 1), pass(*record.mutable_actions(0), record.actions(0).player_index()); }},
      {"nothing is played", [&](auto& record) { begin(record, 1), record.mutable_actions(0)->clear_hand(); }},
      {"a gift to another player",
       [&](auto& record) {
         begin(record, gift + 1);
         record.mutable_actions(gift)->set_recipient_index((record.actions(gift).recipient_index() + 1) % 4);
       }},
      {"after the end", [&](auto& record) { pass(*record.add_actions(), 0); }},
  };
  for (auto& [what, forge] : kForgeries) {
    // In each forgery the forbidden move is the last of the record. When the last move is held
    // back it is not replayed at the start, and it has to be refused all the same.
    for (bool replayLastAction : {true, false}) {
      auto forged = moves;
      forge(forged);
      auto file = whole;
      file.set_opaque_state(forged.SerializeAsString());
      Replay record;
      record.Load(file);
      auto resumed = std::make_shared<GameController>();
      EXPECT_FALSE(resumed->StartWithState(GameBetween(kBots, 5), record, replayLastAction, true)) << what;
      EXPECT_EQ(resumed->Game(), nullptr);
    }
  }
}

TEST_F(GameControllerTest, AGameWhoseEndNobodySawEndsWhenItComesBack) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 5)));
  while (!controller->Game()->IsOver()) controller->ExecuteNextGameAction();
  // Stops as soon as the rules call the game over, while the actions that follow are still
  // waiting.
  controller->StopGame();  // the winning cards still lie on the table
  Replay record;
  // The callback gets null if there is no save, and the record is then loaded from an empty one.
  SavedGamesManager::LoadGame(controller->GameMode(), [&](auto* saved) { record.Load(saved ? *saved : GameOnDisk()); });

  auto resumed = std::make_shared<GameController>();
  int ends = 0;
  // Adds 1 only for an end outside the replay, so an end that is merely repeated from the record
  // does not count.
  resumed->gameDidCompleteListener.Subscribe(resumed.get(), [&](auto&&...) { ends += !resumed->IsReplaying(); });
  ASSERT_TRUE(resumed->StartWithState(GameBetween(kBots, 5), record, true, true));
  EXPECT_FALSE(resumed->Game()->IsOver());
  resumed->ReplayRemainingActions();
  RunAll(*resumed);
  resumed->StopGame();
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(SavedGamesManager::CanLoadGame(resumed->GameMode())) << "it would end again";
  EXPECT_EQ(Scores(*resumed), Scores(*controller));
  EXPECT_EQ(capture.reports, std::vector<std::string>());
}

TEST_F(GameControllerTest, AnotherGameMayStartWhileStepsOfTheOldOneWait) {
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 5)));
  // Twenty actions are too few to finish, so the second start finds the first game under way. That
  // gives exactly one report, and the new game still runs to its end.
  for (int i = 0; i < 20; ++i) controller->ExecuteNextGameAction();
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 6)));
  RunAll(*controller);
  EXPECT_TRUE(controller->Game()->IsOver());
  EXPECT_EQ(capture.reports.size(), 1u);
}

TEST_F(GameControllerTest, TheLogKeepsTheLatestEvents) {
  GameLog& log = controller->GameLog();
  std::string told;
  // Bound before the start, so the reload that comes with a new game is recorded as well. The text
  // then lists insertions with + and removals with -, each with its index.
  log.Bind([&] { told += "reload "; }, [&](int32_t at) { told += "+" + std::to_string(at) + " "; },
           [&](int32_t at) { told += "-" + std::to_string(at) + " "; });
  ASSERT_TRUE(controller->StartGame(GameBetween(kBots, 4)));
  while (log.Size() == 0) controller->ExecuteNextGameAction();
  EXPECT_EQ(told, "reload +0 ");
  // A search backwards from position 0 can only match at the very beginning, so this tests the
  // prefix.
  EXPECT_EQ(log.ItemAtIndex(0).PlayerAction.rfind("<size=150%><sprite name=", 0), 0u);
  RunAll(*controller);
  EXPECT_EQ(log.Size(), 20);
  // New events enter at index 0. With 20 kept, an insertion makes 21, and the oldest, now at index
  // 20, is removed after it. These two notes are seven characters long.
  EXPECT_EQ(told.substr(told.size() - 7), "+0 -20 ");
  EXPECT_EQ(log.ItemAtIndex(0).Type, GameLog::Item::ItemType::EndOfGame);
}

}  // namespace
