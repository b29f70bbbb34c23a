/*
 * Tests the play from a single Player up to whole games by feeding in moves and looking at what
 * comes out. Small listeners and a recording engine note submissions, winners and events, while
 * ReportCapture and LogCapture collect complaints. Player, AntiCheat, GameTurn and GameSet are
 * driven by hand with chosen cards. Chronicle then follows random games run by Playout and checks
 * the state inside its callbacks.
 */
#include "rules/Game.h"

#include <gmock/gmock.h>

#include <numeric>
#include <sstream>

#include "rules/AntiCheat.h"
#include "rules/Score.h"
#include "tests/rules/HandOf.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Playout.h"
#include "tests/support/ReportCapture.h"

using namespace Tessivar::RulesEngine;
using Tessivar::LCGRandomGenerator;
using testing::ElementsAre;

namespace {

// Writes down what is submitted.
struct Submissions : Tessivar::IPlayerToEngine {
  void Pass(Player*) override { all.push_back("pass"); }
  void PlayHand(Player*, const Hand& hand) override { all.push_back("play " + hand.ToString()); }
  void GiveCard(Player*, const Card* card, Player*) override { all.push_back("give " + card->ToString()); }
  std::vector<std::string> all;
};

struct QuietPlayerListener : IPlayerListener {
  void PlayerIsExpectedToPlay(Player*, const PlayExpectation&) override {}
  void PlayerDidPlay(Player*, const Hand&, bool) override {}
  void PlayerDidPass(Player*) override {}
  void PlayerIsExpectedToGiveCard(Player*, Player*, bool) override {}
  void PlayerDidGiveCard(Player*, const Card*, Player*) override {}
  void PlayerDidReceiveCard(Player*, const Card*) override {}
};

// player holds four known cards, other only serves as a recipient. submissions and listener are
// declared before the players that point to them, so they outlive them.
struct PlayerTest : testing::Test {
  PlayerTest() {
    player.listener = &listener;
    player.Hand().SetCards(HandOf("1M, 3G, 3Y, 9G"));
  }
  Submissions submissions;
  QuietPlayerListener listener;
  Player player{&submissions, "Bo"};
  Player other{&submissions, "Al"};
  ReportCapture reports;
};

TEST_F(PlayerTest, SubmitsOnlyWhatIsAskedFor) {
  player.HandToPlay().SetCards(HandOf("3G"));
  // No PrepareToPlay has come yet, so both calls are reported as NotYourTurn, submit nothing and
  // leave the selection empty.
  player.PlayHand();
  player.Pass();
  EXPECT_TRUE(player.HandToPlay().Empty());

  // With PlayM1 demanded, a pass and a 3G are both refused, but the turn stays open, so the 1M
  // that follows is still submitted.
  player.PrepareToPlay(nullptr, 5, true);
  EXPECT_EQ(player.MustPlay(), PlayType::PlayM1);
  player.Pass();
  player.HandToPlay().SetCards(HandOf("3G"));
  player.PlayHand();
  player.HandToPlay().SetCards(HandOf("1M"));
  player.PlayHand();

  // Nothing held beats a 9R: the 9G has the lower colour and the two 3s are a pair. Only a pass is
  // left, so PlayHand is refused.
  Hand table = HandOf("9R");
  player.PrepareToPlay(&table, 1, false);
  EXPECT_EQ(player.MustPlay(), PlayType::Pass);
  player.PlayHand();
  player.Pass();

  EXPECT_THAT(submissions.all, ElementsAre("play [Single: 1M #6]", "pass"));
  EXPECT_THAT(reports.reports, ElementsAre("Player-10 player:Bo  PlayHand legality: NotYourTurn  reason: MustPlay:",
                                           "Player-9 player:Bo  Pass legality: NotYourTurn  reason: MustPlay:",
                                           "Player-9 player:Bo  Pass legality: Illegal  reason: MustPlay:PlayM1",
                                           "Player-10 player:Bo  PlayHand legality: Illegal  reason: MustPlay:PlayM1\n"
                                           "HandToPlay:[Single: 3G #13] should contain M1",
                                           "Player-10 player:Bo  PlayHand legality: Illegal  reason: MustPlay:Pass"));
}

TEST_F(PlayerTest, GivesItsBestOrItsLowestSelectedCard) {
  player.PrepareToGiveCard(&other, true);
  player.GiveBestCard(&other);
  player.PrepareToGiveCard(&other, false);
  // An empty selection is reported and gives nothing, but the request stays open. Two selected
  // cards are reported as well, yet the lower one, 3G #13, is given.
  player.GiveCard(&other);
  player.HandToPlay().SetCards(HandOf("3G, 3Y"));
  player.GiveCard(&other);
  EXPECT_THAT(submissions.all, ElementsAre("give 9G #49", "give 3G #13"));
  EXPECT_THAT(reports.reports, ElementsAre("Player-20 HandToPlay should contain 1 card [Empty: ]",
                                           "Player-20 HandToPlay should contain 1 card [Pair: 3G #13, 3Y #15]"));
}

TEST_F(PlayerTest, SelectsOnlyCardsItHolds) {
  player.HandToPlay().SetCards(HandOf("3G, 9G"));
  // Losing the 9G from the hand also takes it out of the selection, with a report.
  player.Hand().RemoveCards(HandOf("9G"));
  EXPECT_EQ(player.HandToPlay(), HandOf("3G"));
  EXPECT_THAT(reports.reports, ElementsAre(testing::StartsWith("Player-2 Cards 9G #49 are not in player Hand")));
}

TEST(AntiCheat, FindsMissingCardsAndMixedFlags) {
  LogCapture log;
  Playout playout(1);
  Game& game = playout.Current();
  // Nothing has been played yet, so the four hands alone must hold the 64 cards and the other two
  // piles may be null.
  EXPECT_TRUE(AntiCheat::IsCardsCountValid(game.GameBox(), game.Players(), nullptr, nullptr));
  game.Players()[0]->Hand().RemoveCard(game.Players()[0]->BestCard());
  EXPECT_FALSE(AntiCheat::IsCardsCountValid(game.GameBox(), game.Players(), nullptr, nullptr));
  EXPECT_TRUE(log.Has("[Error][AntiCheat] IsCardsCountValid failed: Not enough cards (63 instead of 64)"));
  // Play types are flags that can be combined, but PlayM1 has to stand alone.
  EXPECT_TRUE(AntiCheat::IsMustPlayValid(PlayType::Pass | PlayType::PlayHand));
  EXPECT_FALSE(AntiCheat::IsMustPlayValid(PlayType::Pass | PlayType::PlayM1));
  EXPECT_TRUE(log.Has("PlayM1 should be exclusive\nPass|PlayM1"));
}

// Seat 0 leads with a single, whatever the others hold.
TEST(GameTurn, IsWonByTheLastToPlay) {
  struct : IGameTurnListener {
    void PlayerIsExpectedToPlay(GameTurn*, Player*, const PlayExpectation&) override {}
    void PlayerDidPlay(GameTurn*, Player*, const Hand&, bool) override {}
    void PlayerDidPass(GameTurn*, Player*) override {}
    void GameTurnDidStart(GameTurn*, Player*) override {}
    void GameTurnDidProgress(GameTurn*, Player*) override {}
    void GameTurnDidComplete(GameTurn*, Player*, int32_t winnerIndex) override { winner = winnerIndex; }
    int32_t winner = -1;
  } listener;
  // Three passes in a row end the turn, and so does a player's last hand. Counterclockwise runs
  // through seats 0, 1, 2, 3 and clockwise through 0, 3, 2, 1, so in the fourth case seat 3 plays
  // second and wins. In the fifth nobody plays: seats 0, 1 and 2 pass, which leaves the win to
  // seat 3. A winner of -1 means that the turn is still running.
  struct {
    const char* moves;
    bool counterClockwise;
    int32_t winner;
  } cases[] = {{"play pass pass pass", true, 0},
               {"play pass play pass pass", true, -1},
               {"play pass play pass pass pass", true, 2},
               {"play play pass pass pass", false, 3},
               {"pass pass pass", true, 3},
               {"last", true, 0}};
  for (auto& [moves, counterClockwise, winner] : cases) {
    std::vector<std::unique_ptr<Player>> owned;
    std::vector<Player*> players;
    for (int i = 0; i < 4; ++i) players.push_back(owned.emplace_back(std::make_unique<Player>(nullptr, "")).get());
    GameTurn turn(&listener);
    listener.winner = -1;
    turn.Start(0, players, counterClockwise, 0, false);
    std::istringstream words(moves);
    for (std::string move; words >> move;) {
      EXPECT_EQ(listener.winner, -1) << moves;
      if (move == "pass") turn.PlayerDidPass(turn.CurrentPlayer());
      if (move != "pass") turn.PlayerDidPlay(turn.CurrentPlayer(), HandOf("2G"), move == "last");
    }
    EXPECT_EQ(listener.winner, winner) << moves;
  }
}

// The holder of the multicoloured 1 has no other card and ends the set at once.
TEST(GameSet, ScoresAndNamesItsLoser) {
  // Deals hands of chosen sizes, where a count of 0 stands for the player with only the 1M. That
  // card is taken out of the box first, so nobody else can get it.
  struct CountingCroupier : ICroupier {
    void DealCards(std::span<Player* const> players, uint32_t) override {
      CardList cards = GameBox().Clone();
      std::erase(cards, &kCards[6]);
      for (size_t i = 0; i < players.size(); ++i) {
        CardList dealt(cards.end() - counts[i], cards.end());
        if (counts[i] == 0) dealt = {&kCards[6]};
        cards.resize(cards.size() - counts[i]);
        players[i]->Hand().AddCards(dealt, true);
      }
    }
    std::array<int32_t, 4> counts;
  } croupier;
  struct : QuietGameListener {
    void GameSetDidComplete(Game*, GameSet*, std::span<const int32_t>, Player*, int32_t, Player*,
                            int32_t loserIndex) override {
      loser = loserIndex;
    }
    int32_t loser;
  } listener;
  // A card left over costs 1 point in a hand of up to 7, 2 from 8, 3 from 11, 4 from 14 and 5 with
  // 16: 9 cards cost 18, 13 cost 39, 16 cost 80. Between equal card counts the higher total makes
  // the loser, 50 rather than 45 in the third case. If the totals match too, it is the first of
  // them after the winner: seat 1 after seat 0, seat 3 after seat 2.
  struct {
    std::array<int32_t, 4> counts;
    std::array<uint32_t, 4> scoresBefore;
    std::array<uint32_t, 4> scoresAfter;
    int32_t loser;
  } cases[] = {
      {{0, 9, 9, 4}, {20, 32, 32, 6}, {20, 50, 50, 10}, 1}, {{9, 4, 0, 9}, {32, 6, 20, 32}, {50, 10, 20, 50}, 3},
      {{0, 9, 9, 4}, {20, 27, 32, 6}, {20, 45, 50, 10}, 2}, {{0, 16, 15, 13}, {0, 0, 0, 0}, {0, 80, 60, 39}, 1},
      {{0, 7, 8, 11}, {0, 0, 0, 0}, {0, 7, 16, 33}, 3},     {{0, 10, 14, 1}, {0, 0, 0, 0}, {0, 20, 56, 1}, 2},
  };
  for (auto& [counts, scoresBefore, scoresAfter, loser] : cases) {
    croupier.counts = counts;
    Game game(&listener);
    std::vector<std::shared_ptr<Player>> players;
    for (uint32_t score : scoresBefore) {
      players.push_back(std::make_shared<Player>(nullptr, ""));
      // Earlier totals must be in place before Start, since the set adds its points to them.
      players.back()->SetScore(score);
    }
    game.Start(players, std::make_unique<CountingCroupier>(croupier));
    game.PrepareToPlay();
    // The holder of the 1M begins, and playing it empties the hand, so this one move ends the set.
    game.CurrentPlayer()->UpdateWithPlayedHand(HandOf("1M"));
    std::array<uint32_t, 4> scores;
    for (size_t i = 0; i < 4; ++i) scores[i] = players[i]->Score();
    EXPECT_EQ(scores, scoresAfter);
    EXPECT_EQ(listener.loser, loser);
  }
}

// Writes down the big events, and checks the game at every step.
struct Chronicle : Playout {
  void PlayerIsExpectedToPlay(Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player,
                              const PlayExpectation& expectation) override {
    EXPECT_EQ(player, game->CurrentPlayer());
    EXPECT_EQ(expectation.tableCards, gameTurn->LatestPlayedHand());
    // The direction changes with the set: even ones run counterclockwise, odd ones clockwise.
    EXPECT_EQ(gameSet->Index() % 2 == 0, game->CounterClockwise());
    // Hands, cards on the table and cards of earlier turns must add up to the full box whenever a
    // move is asked for.
    EXPECT_TRUE(AntiCheat::IsCardsCountValid(game->GameBox(), game->Players(), &gameTurn->PlayedHands(),
                                             &gameSet->PreviousTurnsDiscardedCards()));
    Add("play");
    Playout::PlayerIsExpectedToPlay(game, gameSet, gameTurn, player, expectation);
  }
  void PlayerIsExpectedToGiveCard(Game* game, GameSet* gameSet, Player* player, Player* recipient,
                                  bool giveBestCard) override {
    Add(giveBestCard ? "give best" : "give any");
    EXPECT_EQ(game->GameTurn(), nullptr);
    // While the best card is due, a second giver follows: NextPlayers has 5 entries, and entries 1
    // and 2 are the same player. With one giver left it has 4, and entries 0 and 1 match. The last
    // to give is thus also the first to follow the exchange.
    size_t givers = giveBestCard ? 2 : 1;
    auto next = gameSet->NextPlayers();
    ASSERT_EQ(next.size(), givers + 3);
    EXPECT_EQ(next[0], player);
    EXPECT_EQ(next[givers - 1], next[givers]);
    Playout::PlayerIsExpectedToGiveCard(game, gameSet, player, recipient, giveBestCard);
  }
  void PlayerDidReceiveCard(Game*, GameSet*, Player* player, const Card*) override {
    // The count is 17 after the best card arrives on top of 16 dealt, and 16 once the other player
    // has got a card back.
    Add("received " + std::to_string(player->Hand().Count()));
  }
  void GameTurnDidStart(Game* game, GameSet*, GameTurn* gameTurn, Player* nextPlayer) override {
    EXPECT_EQ(game->CurrentPlayer(), nextPlayer);
    if (gameTurn->Index() == 0) Add("turn start");
  }
  void GameSetDidStart(Game* game, GameSet* gameSet, GameTurn*, Player* nextPlayer) override {
    EXPECT_EQ(game->CurrentPlayer(), nextPlayer);
    Add("set " + std::to_string(gameSet->Index()) + " start");
  }
  void GameSetDidComplete(Game* game, GameSet* gameSet, std::span<const int32_t> counts, Player*, int32_t winnerIndex,
                          Player*, int32_t) override {
    EXPECT_EQ(game->GameSet(), gameSet);
    EXPECT_EQ(counts[winnerIndex], 0);
    Add("set end");
  }
  void GameDidStart(Game*) override { Add("game start"); }
  void GameDidComplete(Game* game) override {
    EXPECT_EQ(game->GameSet(), nullptr);
    Add("game end");
  }
  // Repeats in a row are stored once, so a set of many moves shows as a single play.
  void Add(std::string event) {
    if (events.empty() || events.back() != event) events.push_back(std::move(event));
  }

  std::vector<std::string> events;
};

TEST(Game, RunsFromTheFirstDealToTheLastScore) {
  ReportCapture reports;
  for (uint32_t seed = 0; seed < 20; ++seed) {
    LCGRandomGenerator random(seed);
    Chronicle playout;
    playout.Start(seed);
    while (!playout.Current().IsOver()) playout.PlayRandomMove(random);
    // Fourteen entries reach one past the end of the second set. That last one may be the start of
    // a third set or the end of the game, so a wildcard matches it.
    playout.events.resize(14);
    EXPECT_THAT(playout.events,
                ElementsAre("game start", "turn start", "set 0 start", "play", "set end", "set 1 start", "give best",
                            "received 17", "give any", "received 16", "turn start", "play", "set end", testing::_));
    for (Player* player : playout.Current().Players()) {
      // The lowest score wins, and a total must be the sum of the points of its sets.
      EXPECT_GE(player->Score(), playout.Current().Winner()->Score());
      EXPECT_EQ(player->Score(), std::accumulate(player->PointsPerSet().begin(), player->PointsPerSet().end(), 0u));
    }
    uint32_t moves = playout.MovesCount();
    // Once the game is over, PrepareToPlay must neither open a set nor bring another move.
    playout.Current().PrepareToPlay();
    EXPECT_EQ(playout.Current().GameSet(), nullptr);
    EXPECT_EQ(playout.MovesCount(), moves);
  }
  EXPECT_THAT(reports.reports, testing::IsEmpty());
}

}  // namespace
