/*
 * Pins down which cards come out for given seeds, so that a change to the generator or to the
 * dealing shows at once. Table supplies four players and reads their hands back as card
 * identifiers; the tests deal into it and compare with fixed lists or with another deal. Deals by
 * one croupier share the state of its generator, so their order matters.
 */
#include <gmock/gmock.h>

#include "rules/TutorialCroupier.h"
#include "tests/rules/HandOf.h"
#include "tests/support/Playout.h"

using namespace Tessivar::RulesEngine;
using Tessivar::LCGRandomGenerator;

namespace {

// DealCards takes the plain pointers in players, while owned keeps the same players alive, so both
// are filled together.
struct Table {
  Table() {
    for (auto& player : players) {
      owned.push_back(std::make_unique<Player>(nullptr, ""));
      player = owned.back().get();
    }
  }
  std::vector<std::vector<uint32_t>> Identifiers() const {
    std::vector<std::vector<uint32_t>> hands(players.size());
    for (size_t i = 0; i < players.size(); ++i) {
      for (const Card* card : players[i]->Hand().Cards()) hands[i].push_back(card->identifier);
    }
    return hands;
  }

  std::array<Player*, 4> players;
  std::vector<std::unique_ptr<Player>> owned;
};

TEST(RandomGenerator, DrawsTheSameNumbersForever) {
  LCGRandomGenerator random(0);
  EXPECT_EQ(random.Rand(), 1013904223u);
  EXPECT_EQ(random.Rand(), 1196435762u);
  random.SetSeed(1);
  EXPECT_EQ(random.Range(0, 10), 8u);
}

// Worked out apart from this code: stored and online games depend on them.
TEST(Croupier, DealsTheSameHandsFromOneSeedForever) {
  Table table;
  Croupier croupier(GameBox(), std::make_shared<LCGRandomGenerator>(20261222));
  croupier.DealCards(table.players, 0);
  EXPECT_EQ(table.Identifiers(), (std::vector<std::vector<uint32_t>>{
                                     {0, 3, 4, 7, 8, 9, 18, 21, 22, 26, 32, 36, 39, 41, 48, 58},
                                     {5, 10, 15, 16, 17, 23, 25, 27, 29, 35, 43, 47, 50, 51, 52, 63},
                                     {2, 6, 11, 12, 14, 20, 28, 31, 33, 34, 42, 49, 54, 59, 60, 62},
                                     {1, 13, 19, 24, 30, 37, 38, 40, 44, 45, 46, 53, 55, 56, 57, 61},
                                 }));
  // A second deal replaces the first: the hands have 16 cards again, not 32. The generator goes on
  // from where the first deal left it.
  croupier.DealCards(table.players, 1);
  EXPECT_EQ(table.Identifiers(), (std::vector<std::vector<uint32_t>>{
                                     {3, 4, 8, 9, 10, 11, 16, 21, 24, 25, 27, 28, 34, 46, 48, 55},
                                     {2, 15, 17, 18, 19, 26, 31, 32, 41, 43, 44, 47, 57, 60, 61, 62},
                                     {0, 1, 5, 7, 12, 13, 14, 20, 22, 33, 36, 39, 40, 45, 52, 53},
                                     {6, 23, 29, 30, 35, 37, 38, 42, 49, 50, 51, 54, 56, 58, 59, 63},
                                 }));
  // A fresh generator is needed, as the croupier's own has moved on. Seat 2 is the one that got
  // card 6, the 1M, in the first deal.
  LCGRandomGenerator sameSeed(20261222);
  EXPECT_EQ(Croupier::FirstPlayerIndex(GameBox(), sameSeed), 2);
}

TEST(TutorialCroupier, DealsItsScriptWithoutDrawing) {
  Table table;
  auto generator = std::make_shared<LCGRandomGenerator>(1);
  TutorialCroupier croupier(GameBox(), generator);
  croupier.DealCards(table.players, 0);
  // The scripted deal must leave the seed at 1, because the comparison at the end relies on it:
  // the next deal then matches the first one of a plain Croupier with seed 1.
  EXPECT_EQ(generator->Seed(), 1u);
  EXPECT_EQ(table.players[1]->Hand(), HandOf("1M, 1R2, 2Y2, 2R, 4R2, 7R, 8G2, 9Y, 10Y, 10R2, 12R"));
  EXPECT_EQ(table.players[3]->Hand().Count(), 16u);
  croupier.DealCards(table.players, 1);
  Table other;
  Croupier(GameBox(), std::make_shared<LCGRandomGenerator>(1)).DealCards(other.players, 0);
  EXPECT_EQ(table.Identifiers(), other.Identifiers());
}

}  // namespace
