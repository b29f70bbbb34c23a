/*
 * Plays short authored games with the real rules and checks which achievements they earn. The
 * helpers at the top write down hands and scores and let Anna win a set or a game; IsEarned runs
 * such a script with fresh achievements and asks for one of them. A table pairs each script that
 * earns with one that just fails, and later tests cover restarts, other players and the counting
 * of games. The achievements must exist before the game is played, because they learn of it
 * through the application's notification center.
 */
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "tests/progression/Achievements.h"
#include "tests/progression/AuthoredGame.h"
#include "tests/support/ReportCapture.h"
#include "tests/support/TestFolder.h"

using namespace Tessivar;

namespace {

using Others = std::array<std::string, 3>;

// Anna plays her last cards at once.
void WinSet(AuthoredGame& game, const std::string& cards = "5G", const Others& others = {"2", "2", "2"}) {
  // A number stands for that many of the lowest cards left in the box once the named ones are
  // taken.
  game.Deal({cards, others[0], others[1], others[2]});
  game.Play({cards});
}
void WinGame(AuthoredGame& game, uint32_t points, const std::string& cards = "5G") {
  // The others stand so high that the cards left in their hands end the game, while Anna keeps her
  // points.
  game.SetScores({points, 99, 99, 99});
  WinSet(game, cards);
}
void ClimbFrom(AuthoredGame& game, const std::array<uint32_t, 4>& scores) {
  WinSet(game);
  game.ExchangeCards(false);
  // Written after the first set, which would otherwise add its own points to them.
  game.SetScores(scores);
  WinSet(game);
}
// On the table, with cards left.
void Play(AuthoredGame& game, const std::string& cards) {
  // The extra card keeps the set from ending with this move, so the achievement is earned by the
  // cards played and not by winning.
  game.Deal({cards + ", 10R", "9", "9", "9"});
  game.Play({cards});
}

struct Case {
  int32_t id;
  std::function<void(AuthoredGame&)> earns, barelyMisses;
};

class AchievementRules : public testing::Test {
 protected:
  AchievementRules() {
    // The members declared below are already constructed when this body runs, so the world is
    // there before the object is created.
    Engine::Object::Create("Application").Add<CoreApplication>();
    world.Step(0);
  }

  bool IsEarned(int32_t id, const std::function<void(AuthoredGame&)>& play, GameMode mode = GameMode::Online) {
    // A new store for each script, so nothing earned or counted in one helps the next. It also
    // outlives the game.
    Achievements achievements(CoreApplication::Instance()->NotificationCenter());
    AuthoredGame game(mode);
    play(game);
    return achievements.Get(id).IsUnlocked();
  }

  TestFolder folder;
  Engine::World world;
  Engine::Input input;
  ReportCapture reports;  // authored cards don't add up
};

TEST_F(AchievementRules, EachIsEarnedByPlayingAndBarelyMissed) {
  // Where a number decides, the pairs lie right at the limit, such as 50 and 51 points for 720.
  // For 726 the single card that won the earlier set does no harm; in the last set it does.
  const Case cases[] = {
      {718, [](auto& game) { WinSet(game), game.ExchangeCards(true); },
       [](auto& game) { WinSet(game), game.ExchangeCards(false); }},
      {719, [](auto& game) { WinGame(game, 98); },
       [](auto& game) {
         game.SetScores({99, 99, 96, 99}), WinSet(game);
       }},
      {720, [](auto& game) { WinGame(game, 50); }, [](auto& game) { WinGame(game, 51); }},
      {721, [](auto& game) { WinGame(game, 40); }, [](auto& game) { WinGame(game, 41); }},
      {722, [](auto& game) { WinGame(game, 30); }, [](auto& game) { WinGame(game, 31); }},
      {723, [](auto& game) { WinGame(game, 20); }, [](auto& game) { WinGame(game, 21); }},
      {724, [](auto& game) { WinGame(game, 10); }, [](auto& game) { WinGame(game, 11); }},
      {725, [](auto& game) { WinGame(game, 0); }, [](auto& game) { WinGame(game, 1); }},
      {726, [](auto& game) { WinSet(game), game.ExchangeCards(false), WinGame(game, 60, "5G2"); },
       [](auto& game) { WinGame(game, 60, "5G"); }},
      {727,
       [](auto& game) {
         WinSet(game, "5G", {"4", "4", "1"});
       },
       [](auto& game) {
         WinSet(game, "5G", {"4", "4", "2"});
       }},
      {728,
       [](auto& game) {
         // One card in one hand decides: 16 left earn it, 15 don't.
         WinSet(game, "5G", {"4", "16", "4"});
       },
       [](auto& game) {
         WinSet(game, "5G", {"4", "15", "4"});
       }},
      {729,
       [](auto& game) {
         // At 20 against 19 Anna is last before she wins. With one of the others at 21, as below,
         // she isn't.
         ClimbFrom(game, {20, 19, 19, 19});
       },
       [](auto& game) {
         ClimbFrom(game, {20, 21, 19, 19});
       }},
      {730, [](auto& game) { Play(game, "3G2, 3Y, 11G, 11Y"); }, [](auto& game) { Play(game, "3G2, 3Y, 10G, 10Y"); }},
      {731, [](auto& game) { Play(game, "3G2, 3Y2"); }, [](auto& game) { Play(game, "3G2, 3Y"); }},
      {732, [](auto& game) { Play(game, "3G2, 3Y2, 3R"); }, [](auto& game) { Play(game, "3G2, 3Y2"); }},
      {733, [](auto& game) { Play(game, "3G2, 3Y2, 3R2"); }, [](auto& game) { Play(game, "3G2, 3Y2, 3R"); }},
      {734, [](auto& game) { Play(game, "1G2, 1Y2, 1R2, 1M"); }, [](auto& game) { Play(game, "1G2, 1Y2, 1R2"); }},
      {744,
       [](auto& game) {
         game.Deal({"2G, 4G2, 4Y2, 9G", "3G2, 3Y2, 9Y", "9", "9"});
         // Four equal cards are answered with four higher ones after two passes. Everyone keeps a
         // 9, so the set goes on. Below, the same answer meets a single card and earns nothing.
         game.Play({"2G", "3G2, 3Y2", "", "", "4G2, 4Y2"});
       },
       [](auto& game) {
         game.Deal({"2G, 4G2, 4Y2, 9G", "3G, 9Y", "9", "9"});
         game.Play({"2G", "3G", "", "", "4G2, 4Y2"});
       }},
      {745,
       [](auto& game) {
         game.Deal({"3G2, 3Y2, 5G2, 5Y2, 9G", "4G2, 4Y2, 9Y", "9", "9"});
         // Here Anna's own four cards were beaten before she beats the four of seat 1. Below, she
         // began with a single card.
         game.Play({"3G2, 3Y2", "4G2, 4Y2", "", "", "5G2, 5Y2"});
       },
       [](auto& game) {
         game.Deal({"3G, 5G2, 5Y2, 9G", "4G2, 4Y2, 9Y", "9", "9"});
         game.Play({"3G", "4G2, 4Y2", "", "", "5G2, 5Y2"});
       }},
      {746,
       [](auto& game) {
         game.SetScores({0, 14, 15, 15}), WinSet(game);
       },
       [](auto& game) {
         game.SetScores({0, 14, 14, 15}), WinSet(game);
       }},
  };
  for (auto& test : cases) {
    EXPECT_TRUE(IsEarned(test.id, test.earns)) << test.id;
    EXPECT_FALSE(IsEarned(test.id, test.barelyMisses)) << test.id;
  }
}

TEST_F(AchievementRules, ASingleCountsThoughTheApplicationWasOpenedAgain) {
  Achievements achievements(CoreApplication::Instance()->NotificationCenter());
  AuthoredGame game;
  game.SetScores({60, 99, 99, 99});
  game.Deal({"2G, 5G2", "9", "9", "9"});
  // The single card is played before the restart and must still count against 726, though the pair
  // that wins would earn it.
  game.Play({"2G", "", "", ""});
  achievements.Restart();
  game.Play({"5G2"});
  EXPECT_TRUE(achievements.Get(719).IsUnlocked());
  EXPECT_FALSE(achievements.Get(726).IsUnlocked());
}

TEST_F(AchievementRules, ACardMayBeGivenBackThoughTheApplicationWasOpenedAgain) {
  Achievements achievements(CoreApplication::Instance()->NotificationCenter());
  AuthoredGame game;
  WinSet(game);
  achievements.Restart();
  game.ExchangeCards(true);
  EXPECT_TRUE(achievements.Get(718).IsUnlocked());
}

// What others do earns nothing, and neither does a game around one device, but for those that count them.
TEST_F(AchievementRules, OnlyTheLocalHumanEarns) {
  auto othersPlay = [](auto& game) {
    // Seat 1 plays the very cards that earn 731 when Anna plays them.
    game.Deal({"2G, 9G", "3G2, 3Y2, 9Y", "9", "9"});
    game.Play({"2G", "3G2, 3Y2"});
  };
  EXPECT_FALSE(IsEarned(731, othersPlay));
  EXPECT_FALSE(IsEarned(
      719, [](auto& game) { WinGame(game, 0); }, GameMode::PassAndPlay));
}

TEST_F(AchievementRules, GamesAreCountedOnceForAllThatNeedThem) {
  Achievements achievements(CoreApplication::Instance()->NotificationCenter());
  auto finishGame = [](GameMode mode) {
    AuthoredGame game(mode);
    WinGame(game, 60);
  };
  for (int i = 0; i < 9; ++i) finishGame(GameMode::Solo);
  finishGame(GameMode::PassAndPlay);
  // Nine of ten solo games; the one around the device doesn't count here but is the first of ten
  // for 741.
  EXPECT_FLOAT_EQ(achievements.Get(738).Progress(), 0.9f);
  EXPECT_FALSE(achievements.Get(738).IsUnlocked());
  finishGame(GameMode::Solo);
  EXPECT_TRUE(achievements.Get(738).IsUnlocked());
  // The same ten solo games are ten of a thousand here.
  EXPECT_FLOAT_EQ(achievements.Get(740).Progress(), 0.01f);
  EXPECT_FLOAT_EQ(achievements.Get(741).Progress(), 0.1f);

  const std::pair<GameMode, std::vector<std::pair<int32_t, int32_t>>> series[] = {
      {GameMode::Solo, {{739, 100}, {740, 1000}}}, {GameMode::PassAndPlay, {{741, 10}, {742, 100}, {743, 1000}}}};
  for (auto& [mode, targets] : series) {
    // Targets rise within a mode. The other way round, a count of 998 would unlock the achievement
    // for 100 games before its turn.
    for (auto [id, target] : targets) {
      // Two games short of the target: from 98 the first game leads to 99, which isn't enough, and
      // the second to 100.
      KeyValueStore::SetInt(Engine::NameOf(mode) + "_GameCount", target - 2);
      finishGame(mode);
      EXPECT_FALSE(achievements.Get(id).IsUnlocked()) << id;
      finishGame(mode);
      EXPECT_TRUE(achievements.Get(id).IsUnlocked()) << id;
    }
  }
}

}  // namespace
