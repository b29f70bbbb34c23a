#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <random>

#include "tests/support/BotTable.h"
#include "tests/support/ReportCapture.h"

using namespace Tessivar::RulesEngine;
using BotType = BotManager::BotType;

namespace {

// Asks bots of one type what they would do, and expects one move each time; a refused one would be reported.
class Survey : public BotTable {
 public:
  Survey(uint32_t seed, BotType type) : BotTable(seed, {type, type, type, type}), _moves(seed), _random(seed) {}

  // Along a game of random moves. Often a bot has heard a good part of the set before it first has to think, as after
  // resuming.
  int AskAlongAGame() {
    int count = 0;
    while (!Current().IsOver() && !testing::Test::HasFailure()) {
      PlayType mustPlay = *Current().CurrentPlayer()->MustPlay();
      if (mustPlay == PlayType::PlayM1 || (mustPlay != PlayType::GiveBestCard && Pick(0, 2) == 0)) {
        Ask();
        ++count;
      }
      PlayRandomMove(_moves);
    }
    return count;
  }

  // With cards dealt at will over any table, every second time before a player with one card.
  void AskAnywhere() {
    auto& players = Current().Players();
    CardList box = GameBox().Cards();
    std::shuffle(box.begin(), box.end(), _random);
    auto draw = [&box](int count) {
      CardSet cards;
      for (; count > 0 && !box.empty(); --count, box.pop_back()) cards |= box.back();
      return cards;
    };
    for (Player* player : players) player->Hand().SetCards(draw(Pick(1, 15)));
    if (Pick(0, 1)) players[1]->Hand().SetCards(CardSet(players[1]->Hand().Set().Lowest()));

    Hand table;
    if (Pick(0, 3) > 0) {
      Combinations others(draw(Pick(4, 16)));
      auto& one = others.All()[Pick(0, static_cast<int>(others.All().size()) - 1)];
      table = Hand(one.cards, one.kind);
    }
    ManagerOf(players[0]).GameSetDidStart(*this);
    players[0]->PrepareToPlay(table.Empty() ? nullptr : &table, players[1]->Hand().Count(), false);
    Ask();
  }

 private:
  int Pick(int from, int to) { return std::uniform_int_distribution(from, to)(_random); }

  void Ask() {
    auto begin = std::chrono::steady_clock::now();
    EXPECT_THAT(AskOnly(), testing::SizeIs(1)) << "after " << MovesCount() << " moves";
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(6));
  }

  Tessivar::LCGRandomGenerator _moves;
  std::mt19937 _random;
};

// BOT_POSITIONS asks for a longer survey.
TEST(Bots, MoveInEveryPosition) {
  const char* wanted = std::getenv("BOT_POSITIONS");
  int positions = wanted ? std::atoi(wanted) : 500;
  for (auto& [name, type] : Engine::EnumNames<BotType>::kNames) {
    SCOPED_TRACE(name);
    ReportCapture capture;
    int count = 0;
    for (uint32_t seed = 1; count < positions && !HasFailure(); ++seed) count += Survey(seed, type).AskAlongAGame();
    Survey anywhere(1, type);
    for (int i = 0; i < positions && !HasFailure(); ++i) anywhere.AskAnywhere();
    EXPECT_EQ(capture.reports, std::vector<std::string>());
  }
}

}  // namespace
