/*
 * Checks how bots decide, from single positions with a known answer up to whole games, and the
 * parts they calculate with: hand values, plans, probabilities and the listing of subsets.
 * Position sets the hands directly, lets the bot hear what lies on the table and then asks for its
 * move without playing on. Captured reports and logs show whether a move was refused or a decision
 * failed on the way.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "bots/CombinationGenerator.h"
#include "bots/HandPlanner.h"
#include "bots/TSVRProbabilities.h"
#include "bots/ValueBot.h"
#include "foundation/AsyncTaskRoutine.h"
#include "tests/rules/HandOf.h"
#include "tests/support/BotTable.h"
#include "tests/support/LogCapture.h"
#include "tests/support/ReportCapture.h"

using namespace Tessivar::RulesEngine;
using BotType = BotManager::BotType;
using Tessivar::AsyncTaskRoutine;

namespace {

// Puts the bot at seat 0 before a position.
class Position : public BotTable {
 public:
  explicit Position(BotType type) : BotTable(1, {type, type, type, type}) {}

  // What it does; the others hold as many cards as given.
  std::vector<std::string> Answer(const char* hand, const char* table, std::array<uint32_t, 3> others) {
    auto& players = Current().Players();
    Hand held = HandOf(hand), onTable = HandOf(table);
    // A set with all 64 bits on is the whole box, so this leaves the cards that are neither in the
    // hand nor on the table.
    CardSet rest = CardSet(~uint64_t{0}) - held.Set() - onTable.Set();
    players[0]->Hand().SetCards(held);
    // Seat 1 gets the lowest cards left, then seats 2 and 3 the next lowest, so the same case
    // always gives the same deal. The three counts together must not exceed the cards left.
    for (size_t i = 0; i < others.size(); ++i) {
      CardSet cards;
      while (cards.Count() < others[i]) {
        cards |= rest.Lowest();
        rest -= rest.Lowest();
      }
      players[i + 1]->Hand().SetCards(cards);
    }
    auto& bot = ManagerOf(players[0]);
    // The bot's set has to start before it hears of a play. What lies on the table is credited to
    // seat 3, who sits just before the bot.
    bot.GameSetDidStart(*this);
    if (!onTable.Empty()) bot.PlayerDidPlay(*this, players[3], onTable, false);
    // No table means that the bot opens the trick. The first of the other counts belongs to the
    // next player, and a 1 there makes the bots play differently.
    players[0]->PrepareToPlay(onTable.Empty() ? nullptr : &onTable, others[0], false);
    return AskOnly();
  }
};

// The move is written as AskOnly returns it, with spaces between the cards, or as pass. A digit
// after a colour in the hand is a number of copies: 3R2 is played as 3R 3R.
struct Case {
  BotType type;
  const char* hand;
  const char* table;
  std::array<uint32_t, 3> others;
  const char* move;
};

TEST(Bots, TellingDecisions) {
  const Case cases[] = {
      {BotType::DumbBot, "3G, 5G, 5Y", "", {9, 9, 9}, "3G"},
      {BotType::DumbBot, "3G, 3Y, 3R2, 9G, 12R", "8Y", {9, 9, 9}, "9G"},
      {BotType::AggressiveDumbBot, "3G, 3Y, 3R2, 9G", "8Y", {9, 9, 9}, "3G 3Y 3R 3R"},
      {BotType::ValueBot, "3G, 5G, 5Y", "", {9, 9, 9}, "5G 5Y"},
      {BotType::ValueBot, "1G, 2Y, 3R, 4G, 5G", "", {9, 9, 9}, "1G 2Y 3R 4G 5G"},
      // The tiger saves itself while others are close to the end, and never answers with four of a kind alone.
      {BotType::ProbaBot, "4G, 5Y, 6R, 7G, 8Y, 9R, 10G", "3G", {5, 9, 9}, "pass"},
      {BotType::ProbaBot, "4G2, 6R, 9R", "3G, 3Y", {1, 9, 9}, "4G 4G"},
      // Forced to answer, though only four of a kind can.
      {BotType::ProbaBot, "4G2, 4Y2, 9R", "10G, 10R", {1, 9, 9}, "4G 4G 4Y 4Y"},
      {BotType::Penguin1, "3G, 9G, 12R", "7G", {1, 9, 9}, "12R"},
      {BotType::Penguin1, "3G, 5R", "7G", {1, 9, 9}, "pass"},
      {BotType::Penguin1, "4G2, 4Y2, 6G, 8R", "5G", {9, 5, 9}, "4G 4G 4Y 4Y"},
      {BotType::Penguin1, "3G, 4G, 9R", "", {1, 9, 9}, "9R"},
      // The plan breaks the three up, but nothing else may be played.
      {BotType::Penguin1, "8G, 8Y, 8R, 9G, 9Y, 9R, 10G", "7G, 7Y, 7R", {1, 9, 9}, "8G 8Y 8R"},
      // Two phoenixes are planned as singles, which may not open now.
      {BotType::Penguin1, "11G, 11Y", "", {1, 9, 9}, "11G 11Y"},
  };
  // Each case has a new table, so no bot remembers the one before. With the next player at one
  // card, Penguin1 answers 7G with 12R although 9G would be enough.
  for (auto& one : cases) {
    SCOPED_TRACE(std::string(one.hand) + " on " + one.table);
    EXPECT_THAT(Position(one.type).Answer(one.hand, one.table, one.others), testing::ElementsAre(one.move));
  }
}

// Four 5s are gone, so nothing tops the four 4s, though the bot played them before it first had to plan.
TEST(Bots, AResumedPlanKnowsItsOwnPlays) {
  Position position(BotType::Penguin1);
  auto& players = position.Current().Players();
  // These are the cards still held: ten at seat 0 and two at each other seat.
  const char* hands[] = {"1G, 3G, 3Y, 4G2, 4Y2, 6G2, 6Y", "1Y, 2G", "1R, 2Y", "2R, 3R"};
  CardSet held;
  for (size_t i = 0; i < players.size(); ++i) {
    players[i]->Hand().SetCards(HandOf(hands[i]));
    held |= players[i]->Hand().Set();
  }
  Hand own = HandOf("5G2, 5Y2");
  // Everything that is neither held nor played by the bot itself. Reported as one play of seat 1,
  // it leaves only the six cards of the other hands unknown. They form no combination, hence None.
  CardSet others = CardSet(~uint64_t{0}) - held - own.Set();
  auto& bot = position.ManagerOf(players[0]);
  bot.GameSetDidStart(position);
  bot.PlayerDidPlay(position, players[0], own, false);
  bot.PlayerDidPlay(position, players[1], Hand(others, Hand::Combination::None), false);
  // Seat 0 opens, and the next player holds two cards.
  players[0]->PrepareToPlay(nullptr, 2, false);
  EXPECT_THAT(position.AskOnly(), testing::ElementsAre("4G 4G 4Y 4Y"));
}

TEST(Bots, WholeGamesNeverStall) {
  ReportCapture capture;
  const std::array<BotType, 4> mixes[] = {
      {BotType::DumbBot, BotType::AggressiveDumbBot, BotType::ValueBot, BotType::ProbaBot},
      {BotType::ValueBot, BotType::ValueBot, BotType::ProbaBot, BotType::ProbaBot},
      {BotType::Penguin1, BotType::ValueBot, BotType::ProbaBot, BotType::Tutorial},
  };
  uint32_t seed = 0;
  // The seeds run from 1 to 3, one for each mix, so a game that stalls can be played again
  // exactly.
  for (auto& mix : mixes) EXPECT_TRUE(BotTable(++seed, mix).PlayToTheEnd());
  EXPECT_EQ(capture.reports, std::vector<std::string>());
}

constexpr auto kTutorial = BotType::Tutorial;

// Whatever the person at seat 0 plays, the others keep to their script, which ends the first set in its seventh trick.
TEST(Bots, TheTutorialKeepsToItsScript) {
  // Watches the table it plays on: it counts the tricks and remembers who wins the first set. A
  // new trick is still passed on to BotTable, while the end of the set is only noted here. A
  // winner of -1 means that the set is still going.
  struct Tutorial : BotTable {
    explicit Tutorial(uint32_t seed) : BotTable(seed, {kTutorial, kTutorial, kTutorial, kTutorial}, true) {}
    void GameTurnDidStart(Game* game, GameSet* set, GameTurn* turn, Player* next) override {
      ++tricks;
      BotTable::GameTurnDidStart(game, set, turn, next);
    }
    void GameSetDidComplete(Game*, GameSet*, std::span<const int32_t>, Player*, int32_t index, Player*,
                            int32_t) override {
      winner = index;
    }
    int tricks = 1, winner = -1;  // the first trick starts with the game
  };
  ReportCapture capture;
  LogCapture log;
  for (uint32_t seed = 1; seed <= 100; ++seed) {
    SCOPED_TRACE(seed);
    Tessivar::LCGRandomGenerator random(seed);
    Tutorial tutorial(seed);
    while (tutorial.winner < 0) {
      // Seat 0 stands for the person and moves at random, though it has the tutorial type as well.
      // The other three are asked.
      if (tutorial.CurrentPlayer() == tutorial.Current().Players()[0]) {
        tutorial.PlayRandomMove(random);
      } else {
        // Has to stop the test: without a move the set would never end, nor would this loop.
        ASSERT_TRUE(tutorial.AskForMove());
      }
    }
    EXPECT_EQ(tutorial.winner, 3);
    EXPECT_EQ(tutorial.tricks, 7);
  }
  EXPECT_FALSE(log.Has("behaves like a ValueBot"));
  EXPECT_EQ(capture.reports, std::vector<std::string>());
}

TEST(BotManager, AnUnknownTypeIsReportedAndStaysSilent) {
  ReportCapture capture;
  BotManager manager(static_cast<BotType>(9), nullptr, nullptr);
  manager.MustPass(nullptr);
  // Creating the manager and asking it to pass give this one report together.
  EXPECT_EQ(capture.reports, std::vector<std::string>{"BotManager-1 Unhandled BotType:9"});
}

TEST(ValueBot, WorthOfHands) {
  const std::pair<const char*, uint32_t> hands[] = {
      {"5G, 5Y", 25}, {"12R", 22}, {"3G, 3Y, 3R2", 203}, {"7G, 7Y, 7R, 2G, 2Y", 67}, {"5G, 5Y, 5R, 11G, 11Y", 71}};
  for (auto& [hand, value] : hands) EXPECT_EQ(ValueBot::ValueForHand(HandOf(hand)), value) << hand;
  // The same two 5s are worth 25 as a hand and 55 here, so the two scales must not be mixed.
  EXPECT_EQ(ValueBot::GlobalValueForHand(HandOf("5G, 5Y").Set()), 55u);
}

TEST(HandPlanner, EvaluatesAndPlans) {
  const std::pair<const char*, int32_t> hands[] = {
      {"10G, 10R", 24}, {"10G, 10Y", 21}, {"11G, 11Y", 26},           {"7G, 7Y, 7R, 2G, 2Y", 48},
      {"1M", -5},       {"1R", -4},       {"1G, 2Y, 3R, 4G, 5G", 20}, {"2Y, 3R, 4G, 5G, 6G", 25},
      {"9G", 5},        {"12R", 20}};
  // Colour counts as well as rank: 10G scores 24 with 10R but 21 with 10Y. Low singles fall below
  // zero, as 1R does with -4.
  for (auto& [text, score] : hands) {
    Hand hand = HandOf(text);
    EXPECT_EQ(HandPlanner::Evaluate(hand.Set(), hand.CombinationType()), score) << text;
  }
  HandPlanner planner([] { return true; });
  EXPECT_EQ(planner.Plan(HandOf("2Y, 3R, 4G, 5G, 6G").Set(), false), std::vector<Hand>{HandOf("2Y, 3R, 4G, 5G, 6G")});
  EXPECT_EQ(planner.Plan(HandOf("3G, 9G").Set(), false), (std::vector<Hand>{HandOf("3G"), HandOf("9G")}));
  // The callback tells whether planning may go on. Refused from the start, the planner returns no
  // hands at all, so an empty plan does not mean an empty hand.
  HandPlanner hurried([] { return false; });
  EXPECT_TRUE(hurried.Plan(HandOf("3G, 5G2, 9G").Set(), false).empty());
}

// Both questions, answered by trying every subset.
TEST(TSVRProbabilities, AnswersLikeATrialOfAllSubsets) {
  GameBox box;
  TSVRProbabilities beliefs(box);
  Hand mine = HandOf("1G, 2G, 4Y, 5R, 7G, 9G, 9Y, 10R, 12R");
  beliefs.Load(mine);
  Deck played(CardList(GameBox().Cards().begin(), GameBox().Cards().begin() + 25));
  // Cards of the own hand are taken out of the played ones, so that none is loaded in both roles.
  beliefs.Load(Deck(Hand(played.Set() - mine.Set(), Hand::Combination::None)));
  beliefs.ComputeCheck();
  beliefs.Play(1, HandOf("8G"), 9);
  // After player 1 has played 8G alone, 8Y is far less likely in that hand than in the hand of
  // player 2.
  EXPECT_NEAR(beliefs.Of(HandOf("8Y").Set().Lowest()).Players[1], 0.0333f, 1e-4f);
  EXPECT_NEAR(beliefs.Of(HandOf("8Y").Set().Lowest()).Players[2], 0.4833f, 1e-4f);

  for (const char* table : {"6G", "6G, 6Y", "6G, 6Y, 6R"}) {
    Hand onTable = HandOf(table), expected, found;
    CardList candidates;
    for (const Card* card : box.Cards()) {
      // A card with no chance would make the product zero and its subset fail the limit, so
      // leaving it out changes no answer and keeps the subsets few.
      if (beliefs.Of(card).Players[2] > 0) candidates.push_back(card);
    }
    CombinationGenerator subsets(static_cast<int32_t>(candidates.size()), static_cast<int32_t>(onTable.Count()));
    while (subsets.HasMore()) {
      float chance = 1;
      CardSet cards;
      for (int32_t index : subsets.Next()) {
        // The chances are multiplied as if the cards were independent: two cards at 0.5 give 0.25
        // and pass the limit of 0.11, two at 0.3 give 0.09 and do not.
        chance *= beliefs.Of(candidates[index]).Players[2];
        cards |= candidates[index];
      }
      Hand subset(cards);
      // Starts against an empty hand and keeps the greatest that fits the table. It stays empty if
      // nothing does.
      if (chance > 0.11f && subset.CanBePlayedOnTopOf(&onTable) && subset.GreaterThan(expected, true))
        expected = subset;
    }
    // Has to find the same hand with the same limit, without the trial of all subsets.
    beliefs.GetStrongestExceptTSVR(2, found, onTable, 0.11f);
    EXPECT_EQ(found, expected) << table;
  }
  EXPECT_TRUE(beliefs.WhatCanBePlayed(HandOf("9G, 9Y"), 2, 0.15f));
  EXPECT_FALSE(beliefs.WhatCanBePlayed(HandOf("12R"), 1, 0.15f));
}

TEST(CombinationGenerator, ListsInOrderAndRefusesNonsense) {
  CombinationGenerator pairs(5, 2);
  // Two out of five are 5 * 4 / 2 = 10 pairs.
  EXPECT_EQ(pairs.GetTotal(), 10);
  std::string all;
  while (pairs.HasMore()) {
    auto& pair = pairs.Next();
    all += std::to_string(pair[0]) + std::to_string(pair[1]) + " ";
  }
  EXPECT_EQ(all, "01 02 03 04 12 13 14 23 24 34 ");
  // Neither more items than there are nor a choice from nothing is accepted.
  EXPECT_THROW(CombinationGenerator(3, 5), std::invalid_argument);
  EXPECT_THROW(CombinationGenerator(0, 0), std::invalid_argument);
}

// Cannot decide anything.
class FailingBot : public Bot {
 public:
  FailingBot(std::shared_ptr<Tessivar::RulesEngine::Game> game, std::shared_ptr<Player> me)
      : Bot("FailingBot", game, me) {}

 protected:
  Hand SelectHandToPlay(const Hand*, bool) override { throw std::runtime_error("No idea"); }
  Hand SelectHandWithM1() override { throw std::runtime_error("No idea"); }
};

TEST(Bot, MovesThoughItsDecisionFails) {
  Position position(BotType::DumbBot);
  // These pointers own nothing, since they share the ownership of an empty pointer. The position
  // keeps the game and the player, and has to outlive the bot.
  auto game = std::shared_ptr<Game>(std::shared_ptr<void>(), &position.Current());
  auto me = std::shared_ptr<Player>(std::shared_ptr<void>(), position.Current().Players()[0]);
  auto bot = std::make_shared<FailingBot>(game, me);
  LogCapture log;
  me->Hand().SetCards(HandOf("1M, 5G, 5Y, 9R"));
  Hand table = HandOf("8R");
  struct Request {
    const Hand* table;
    bool mustPlayM1;
    uint32_t cardsOfTheNext;
    const char* move;
  };
  // The hand is 1M, 5G, 5Y, 9R. Opening, it plays 1M, whether it must or not, but the pair when
  // the next player has one card. On 8R it plays 9R only in that same danger, and passes
  // otherwise.
  for (const Request& one : std::vector<Request>{{nullptr, true, 9, "1M"},
                                                 {nullptr, false, 9, "1M"},
                                                 {nullptr, false, 1, "5G 5Y"},
                                                 {&table, false, 1, "9R"},
                                                 {&table, false, 9, "pass"}}) {
    me->PrepareToPlay(one.table, one.cardsOfTheNext, one.mustPlayM1);
    auto moves = position.Note([&] {
      bool isNextAtOne = one.cardsOfTheNext == 1;
      AsyncTaskRoutine::RecursivelyMoveNext(one.mustPlayM1 ? bot->PlayM1(one.table)
                                            : isNextAtOne  ? bot->PlayHand(one.table, true)
                                                           : bot->PlayHandOrPass(one.table, false));
    });
    EXPECT_THAT(moves, testing::ElementsAre(one.move));
  }
  // One for each of the five requests.
  EXPECT_EQ(log.Count("[Fatal][FailingBot]"), 5);
}

TEST(Bot, ThinkingEndsOnceWithTheLatestPeriod) {
  std::vector<std::string> reports;
  Bot::SetUserReporter([&](auto& code, auto& message, auto&) { reports.push_back(code + ": " + message); });
  Position position(BotType::Penguin1);
  Bot& bot = *position.ManagerOf(position.Current().Players()[0]).Bot();
  EXPECT_FALSE(bot.CanContinueThinking());
  bot.StartThinking();
  // The second start begins period 2. The limit of period 1 then comes too late to stop anything,
  // and that of period 2 stops the thinking and is reported once, though it arrives twice.
  bot.StartThinking();
  bot.ThinkingTimerLimit(1);
  EXPECT_TRUE(bot.CanContinueThinking());
  bot.ThinkingTimerLimit(2);
  bot.ThinkingTimerLimit(2);
  EXPECT_FALSE(bot.CanContinueThinking());
  // The reporter is shared by all bots and holds a reference to the local list, so it has to be
  // taken away before the list is gone.
  Bot::SetUserReporter({});
  std::string name = "Tessivar.RulesEngine.Bot.PenguinBot";
  EXPECT_THAT(reports, testing::ElementsAre(name + "1: " + name + " bot did spend too much time thinking"));
}

}  // namespace
