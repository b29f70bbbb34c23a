#include <gtest/gtest.h>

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
    const char *onTable, *selected, *allowed;
    bool mustPlayM1, nextHasOne;
    std::string text;  // a key, or the text itself
  } cases[] = {
      {"5G", kNone, "6G", false, false, "Why.NothingSelected"},
      {"5G", kNone, kNone, false, false, "Why.NothingToPlay"},
      {kNone, "2G", "1M", true, false, "Why.MustPlayM1"},
      {kNone, "2G, 3G", "2G", false, false, "Why.InvalidCombination"},
      {"5G", "6G", "9G", false, true, "Why.NextPlayerHasOneCard.PlayHighestSingle"},
      {"5G", "6G", kNone, false, true,
       "<size=150%><sprite name=G6W><size=100%> <sprite name=leftArrow> "
       "<size=150%><sprite name=G5W><size=100%>"},
      {"5G", "6G, 6Y", "9G", false, false, "Why.MustPlaySingle"},
      {"5G, 5Y", "6G", "9G, 9Y", false, false, "Why.MustPlayPair"},
      {"5G, 5Y, 5R", "6G", "9G, 9Y, 9R", false, false, "Why.MustPlayThreeOfAKind"},
      {"5G, 5Y, 5R, 5R", "6G", "9G, 9Y, 9R, 9R", false, false, "Why.MustPlayBrakk"},
      {"2G, 3Y, 4G, 5R, 6R", "6G", "3G, 4Y, 5G, 6R, 7R", false, false, "Why.MustPlayFiveCards"},
      {"2G, 4G, 6G, 8G, 9G", "2Y, 3Y, 4G, 5R, 6R", "1Y, 2Y, 6Y, 8Y, 9Y", false, false,
       "Straight <sprite name=leftArrow> Flush"},
  };
  for (auto& one : cases) {
    auto read = [](const char* cards) { return *cards ? HandOf(cards) : Hand(); };
    Hand onTable = read(one.onTable);
    std::vector<Hand> allowed;
    if (*one.allowed) allowed.push_back(read(one.allowed));
    auto text = WhyMessage::LocalizedContextualHelpMessage(*one.onTable ? &onTable : nullptr, read(one.selected),
                                                           allowed, one.mustPlayM1, one.nextHasOne);
    EXPECT_EQ(text, texts.GetLocalizedText(one.text)) << one.onTable << " / " << one.selected;
  }
}

TEST(EndOfSetTest, CountsTheWinnerFirstAndTheLoserLast) {
  using Order = std::array<size_t, 4>;
  EXPECT_EQ(EndOfSetPopup::CountingOrder({3, 0, 3, 9}, 1, 3), (Order{1, 0, 2, 3}));
  EXPECT_EQ(EndOfSetPopup::CountingOrder({12, 5, 0, 3}, 2, 0), (Order{2, 3, 1, 0}));
}

TEST(ScoreDetailsTest, OrdersPlayersByTheirPointsAndKeepsEqualOnesAsTheyWere) {
  ScoreDetails::PlayerGameDatas players;
  for (uint32_t score : {30u, 10u, 30u, 0u}) {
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
  binder.ValidatePlayerAssets("AssetBinder");
  for (auto& [name, type] : Engine::EnumNames<AssetBinder::PlayerType>::kNames) {
    for (auto& [colorName, color] : Engine::EnumNames<AssetBinder::ColorType>::kNames) {
      EXPECT_TRUE(binder.PlayerPortraitSprite(type, color)) << name << colorName;
      EXPECT_TRUE(binder.PlayerAvatarOnSprite(type, color));
    }
  }
  using Type = AssetBinder::PlayerType;
  EXPECT_EQ(binder.PlayerAvatarOffSprite(Type::Tiger, AssetBinder::ColorType::Blue),
            binder.PlayerAvatarOffSprite(Type::Tiger));
  EXPECT_NE(binder.PlayerAvatarOnSprite(Type::Tiger, AssetBinder::ColorType::Blue),
            binder.PlayerAvatarOnSprite(Type::Tiger));
  EXPECT_EQ(log.Errors(), "");

  binder.playerAssets.push_back(binder.playerAssets.front());
  binder.ValidatePlayerAssets("AssetBinder");
  EXPECT_TRUE(log.Has("AssetBinder in Player Assets contains at least one duplicate, this is not allowed"));
  EXPECT_THROW(binder.PlayerPortraitSprite(binder.playerAssets.front().type), std::logic_error);
  binder.playerAssets.pop_back();
}

}  // namespace
