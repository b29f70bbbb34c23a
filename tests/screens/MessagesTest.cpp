/*
 * Checks what is told and shown around a game: the reason why a selection cannot be played, the
 * order in which a finished set is counted, the ranking by points and the art of the players. The
 * two tests about order call static functions with plain values. The others build a table first,
 * because texts and art are reached through the application's instance.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "rules/AllowedCombinationsFinder.h"
#include "screens/popups/EndOfSetPopup.h"
#include "screens/popups/ScoreDetails.h"
#include "screens/table/WhyMessage.h"
#include "tests/rules/HandOf.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TablePlayer.h"

using namespace Tessivar;
using RulesEngine::Hand;

namespace {

TEST(WhyMessageTest, SaysWhatIsWrongWithTheSelection) {
  TablePlayer table;
  auto& texts = *Tessivar::CoreApplication::Instance()->LocalizationManager();
  constexpr auto kNone = "";
  struct {
    const char *onTable, *hand, *selected;
    // When the next player has one card left, a single has to be the highest one. Over 5G, a hand
    // of 6G and 9G may not play the 6G, although it would beat the table.
    bool mustPlayM1, nextHasOne;
    std::string text;  // keys, one a line, or the text itself
  } cases[] = {
      {"5G", "6G", kNone, false, false, "Why.NothingSelected"},
      {"5G", "4G", kNone, false, false, "Why.NothingToPlay"},
      {kNone, "1M, 2G", "2G", true, false, "Why.MustPlayM1"},
      {kNone, "2G, 3G", "2G, 3G", false, false, "Why.InvalidCombination"},
      {"5G", "6G, 9G", "6G", false, true, "Why.NextPlayerHasOneCard.PlayHighestSingle"},
      {"2G", "4G, 4Y, 4R, 4R, 5G, 9G", "5G", false, true, "Why.NextPlayerHasOneCard.PlayHighestSingle"},
      {"2G", "6G, 6Y, 9G", "6G, 6Y", false, true, "Why.MustPlaySingle"},
      {kNone, "6G, 6Y, 9G", "9G", false, true, "Why.NextPlayerHasOneCard.CantPlaySingle"},
      {kNone, "3G, 6G, 9G", "6G", false, true, "Why.NextPlayerHasOneCard.PlayHighestSingle"},
      {"5G, 5Y", "2G, 2Y, 9G, 9Y", "9G", false, true, "Why.MustPlayPair"},
      {"5G, 5Y", "5R, 5R, 2G, 2Y", "2G, 2Y", false, true,
       "<sprite name=G2W><size=150%><sprite name=Y2W><size=100%> <sprite name=leftArrow> "
       "<sprite name=G5W><size=150%><sprite name=Y5W><size=100%>"},
      {"5G", "4G", "4G", false, true,
       "<size=150%><sprite name=G4W><size=100%> <sprite name=leftArrow> "
       "<size=150%><sprite name=G5W><size=100%>"},
      {"5G", "5G, 9G", "5G", false, false,
       "<sprite name=G5W> <sprite name=leftArrow> <sprite name=G5W>\nWhy.Sub.Equal"},
      {"5G", "6G, 6Y", "6G, 6Y", false, false, "Why.MustPlaySingle"},
      {"5G", "6G, 6Y, 6R, 6R, 7G, 7Y", "7G, 7Y", false, false, "Why.MustPlaySingle\nWhy.Sub.OrPlayABrakk"},
      {"5G, 5Y", "6G, 9G, 9Y", "6G", false, false, "Why.MustPlayPair"},
      {"5G, 5Y, 5R", "6G, 9G, 9Y, 9R", "6G", false, false, "Why.MustPlayThreeOfAKind"},
      {"5G, 5Y, 5R, 5R", "6G, 9G, 9Y, 9R, 9R", "6G", false, false, "Why.MustPlayBrakk"},
      {"2G, 3Y, 4G, 5R, 6R", "6G, 2G, 2Y, 2R, 6Y", "6G", false, false, "Why.MustPlayFiveCards"},
      {"5G, 5Y", "4G, 4Y, 9G", "9G", false, false, "Why.NothingToPlay"},
      {"2G, 4G, 6G, 8G, 9G", "2Y, 3Y, 4G, 5R, 6R", "2Y, 3Y, 4G, 5R, 6R", false, false,
       "Straight <sprite name=leftArrow> Flush"},
  };
  // Turns an empty string into an empty hand without asking HandOf() to read it.
  auto read = [](const char* cards) { return *cards ? HandOf(cards) : Hand(); };
  for (auto& one : cases) {
    Hand onTable = read(one.onTable), selected = read(one.selected);
    // A null pointer stands for an empty table, where the player is free to choose the
    // combination.
    Hand* beaten = *one.onTable ? &onTable : nullptr;
    RulesEngine::AllowedCombinationsFinder finder(read(one.hand), beaten, one.nextHasOne, one.mustPlayM1);
    // Guards the table of cases itself: a selection that is allowed has no reason to be explained,
    // so such a case would be a mistake.
    EXPECT_FALSE(finder.Contains(selected)) << "nobody asks why: " << one.hand << " / " << one.selected;
    std::string expected;
    std::istringstream lines(one.text);
    // Looks up each line on its own and joins the results again, so "Why.MustPlaySingle" and
    // "Why.Sub.OrPlayABrakk" become two translated lines. Lines that are no keys, such as those
    // with sprites, are expected to come back as they are.
    for (std::string line; std::getline(lines, line);) {
      if (!expected.empty()) expected += "\n";
      expected += texts.GetLocalizedText(line);
    }
    EXPECT_EQ(WhyMessage::LocalizedContextualHelpMessage(beaten, selected, finder.AllowedCombinations(), one.mustPlayM1,
                                                         one.nextHasOne),
              expected)
        << one.onTable << " / " << one.hand << " / " << one.selected;
  }
}

TEST(EndOfSetTest, CountsTheWinnerFirstAndTheLoserLast) {
  using Order = std::array<size_t, 4>;
  // The winner's index comes first and the loser's last; those between go by their numbers, lowest
  // first. Players 0 and 2 both have 3 here and keep their order. In the second call player 3 with
  // 3 comes before player 1 with 5.
  EXPECT_EQ(EndOfSetPopup::CountingOrder({3, 0, 3, 9}, 1, 3), (Order{1, 0, 2, 3}));
  EXPECT_EQ(EndOfSetPopup::CountingOrder({12, 5, 0, 3}, 2, 0), (Order{2, 3, 1, 0}));
}

TEST(ScoreDetailsTest, OrdersPlayersByTheirPointsAndKeepsEqualOnesAsTheyWere) {
  ScoreDetails::PlayerGameDatas players;
  for (uint32_t score : {30u, 10u, 30u, 0u}) {
    // The name is the place in the list before sorting, P0 to P3. With 30, 10, 30 and 0 points the
    // order is P3, P1 and then P0 before P2, which are equal.
    auto player = std::make_shared<RulesEngine::Player>(nullptr, "P" + std::to_string(players.size()));
    player->SetScore(score);
    players.push_back({player, nullptr, nullptr});
  }
  std::string order;
  for (auto& data : ScoreDetails::OrderedByScore(players)) order += data.player->Name();
  EXPECT_EQ(order, "P3P1P0P2");
}

TEST(AssetBinderTest, IsCompleteAndFallsBackToColourlessArt) {
  TablePlayer table;
  LogCapture log;
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  // Reports what it finds to the log instead of returning it, which is why the log is checked
  // below.
  binder.ValidatePlayerAssets("AssetBinder");
  for (auto& [name, type] : Engine::EnumNames<AssetBinder::PlayerType>::kNames) {
    for (auto& [colorName, color] : Engine::EnumNames<AssetBinder::ColorType>::kNames) {
      EXPECT_TRUE(binder.PlayerPortraitSprite(type, color)) << name << colorName;
      EXPECT_TRUE(binder.PlayerAvatarOnSprite(type, color));
    }
  }
  using Type = AssetBinder::PlayerType;
  // There is no blue version of this sprite, so the lookup falls back to the one without a colour.
  // The "on" sprite below does have its own blue art.
  EXPECT_EQ(binder.PlayerAvatarOffSprite(Type::Tiger, AssetBinder::ColorType::Blue),
            binder.PlayerAvatarOffSprite(Type::Tiger));
  EXPECT_NE(binder.PlayerAvatarOnSprite(Type::Tiger, AssetBinder::ColorType::Blue),
            binder.PlayerAvatarOnSprite(Type::Tiger));
  // Has to stand before the next part, which provokes a message on purpose.
  EXPECT_EQ(log.Errors(), "");

  // A second entry for the same type makes the lookup ambiguous: validation only logs it, but
  // asking for that type's portrait throws.
  binder.playerAssets.push_back(binder.playerAssets.front());
  binder.ValidatePlayerAssets("AssetBinder");
  EXPECT_TRUE(log.Has("AssetBinder in Player Assets contains at least one duplicate, this is not allowed"));
  EXPECT_THROW(binder.PlayerPortraitSprite(binder.playerAssets.front().type), std::logic_error);
  // The binder belongs to the application and not to this test, so the extra entry is taken out
  // again.
  binder.playerAssets.pop_back();
}

}  // namespace
