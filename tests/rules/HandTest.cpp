/*
 * Checks how cards and hands are read, ordered, grouped into combinations and compared, and how a
 * hand announces or refuses changes. Several tests are tables of card texts that HandOf turns into
 * hands, whose answers are compared with the listed ones. The search for combinations is held
 * against known counts, a plain search through subsets and the rules on what may be played now.
 */
#include "rules/Hand.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "rules/HandSignature.h"
#include "tests/rules/HandOf.h"

using namespace Tessivar::RulesEngine;
using Tessivar::LCGRandomGenerator;
using Kind = Hand::Combination;

namespace {

TEST(Card, IsNamedAndOrderedByValueColorAndIdentifier) {
  EXPECT_EQ(kCards[59].ToString(), "10R #59");
  EXPECT_EQ(kCards[6].ToString(), "1M #6");
  EXPECT_EQ(kCards[63].ToString(), "12R #63");
  // kCards is indexed by identifier and already sorted. Cards 25 and 26 are the two 5G, which are
  // equal once identifiers are left out.
  for (uint32_t i = 1; i < kCardCount; ++i) EXPECT_TRUE(kCards[i - 1].LessThan(kCards[i], true));
  EXPECT_EQ(kCards[25].CompareTo(kCards[26], false), 0);
  EXPECT_TRUE(kCards[6].HasColor(Card::Color::Red));
  EXPECT_FALSE(kCards[0].HasColor(Card::Color::Multi));
  EXPECT_THROW(Card(0, Card::Color::Green, 13), std::out_of_range);
  EXPECT_THROW(Card::GetColorString(Card::Color(3)), std::runtime_error);
}

TEST(CardTarget, ReadsScripts) {
  auto targets = *CardTarget::FromString(" 1G, 5R2");
  ASSERT_EQ(targets.size(), 2u);
  EXPECT_EQ(targets[0].ToString(), "Target (01G) for 1");
  EXPECT_EQ(targets[1].ToString(), "Target (05R) for 2");
  EXPECT_FALSE(CardTarget::FromString(""));
  EXPECT_THROW(CardTarget::FromString("1G,"), std::invalid_argument);
  EXPECT_THROW(CardTarget::FromString("5r"), std::runtime_error);
}

TEST(Hand, KnowsItsCombination) {
  // An 11 stays out of straights and flushes, though a pair of them fits a full house. The 1M
  // takes the colour it needs. Where two kinds fit, the higher is named: 1M, 1G2, 2G2 could be all
  // green, yet it is a full house.
  struct {
    const char* cards;
    Kind kind;
  } cases[] = {
      {"", Kind::Empty},
      {"12R", Kind::Single},
      {"11G, 11Y", Kind::Pair},
      {"1G, 5R", Kind::None},
      {"1M, 1G, 1R", Kind::ThreeOfAKind},
      {"1G, 2G, 3Y, 4R, 5G", Kind::Straight},
      {"6G, 7Y, 8G, 9R, 10G", Kind::Straight},
      {"7G, 8Y, 9G, 10R, 11G", Kind::None},
      {"1M, 3G, 5G, 7G, 9G", Kind::Flush},
      {"3G2, 5G, 7G, 9G", Kind::Flush},
      {"3G, 5G, 7G, 9G, 11G", Kind::None},
      {"1M, 1G2, 2G2", Kind::FullHouse},
      {"5G2, 5Y, 11G, 11Y", Kind::FullHouse},
      {"5G2, 5Y, 11G, 12R", Kind::None},
      {"1M, 2G, 3G, 4G, 5G", Kind::StraightFlush},
      {"5G2, 5Y2", Kind::Tessivar},
      {"1M, 1G2, 1Y2", Kind::BrakkOfFive},
      {"5G2, 5Y2, 5R2", Kind::BrakkOfSix},
      {"1M, 1G2, 1Y2, 1R2", Kind::BrakkOfSeven},
  };
  for (auto& [cards, kind] : cases) EXPECT_EQ(HandOf(cards).CombinationType(), kind) << cards;
  EXPECT_EQ(HandOf("5G2").ToString(), "[Pair: 5G #25, 5G #26]");
}

TEST(Hand, BeatsTheTable) {
  // Sizes must match, unless the hand is four of a kind, which beats a single and even a straight
  // flush. Equal values are decided by colour, and full houses by their three: 2s with 10s lose to
  // 3s with 4s. Cards that form no combination can't be played even on an empty table.
  struct {
    const char* hand;
    const char* table;
    bool beats;
  } cases[] = {
      {"2G", "", true},
      {"2G, 3G", "", false},
      {"5R", "5Y", true},
      {"1M", "1R", true},
      {"5G, 5R", "5Y2", true},
      {"5Y2", "5G, 5R", false},
      {"9G2, 9R", "2G2", false},
      {"3G, 5G, 7G, 9G, 10G", "2G2", false},
      {"6G, 7Y, 8G, 9R, 10G", "1G, 3G, 5G, 7G, 9G", false},
      {"1M, 2G, 3G, 4G, 6G", "6G, 7Y, 8G, 9R, 10G", true},
      {"2G2, 2Y, 10G, 10Y", "3G2, 3Y, 4G, 4Y", false},
      {"2G2, 2Y2", "6R, 7R, 8R, 9R, 10R", true},
      {"6R, 7R, 8R, 9R, 10R", "2G2, 2Y2", false},
      {"1M, 1G2, 1Y2", "10G2, 10Y2", true},
      {"2G2, 2Y2", "12R", true},
  };
  for (auto& [hand, table, beats] : cases) {
    Hand onTable = HandOf(table);
    EXPECT_EQ(HandOf(hand).CanBePlayedOnTopOf(&onTable), beats) << hand << " on " << table;
  }
  // Two cards that differ by their identifiers only.
  Hand first{CardSet(&kCards[25])};
  Hand second{CardSet(&kCards[26])};
  // Twin cards don't beat each other; comparing identifiers only serves to give a fixed order.
  EXPECT_FALSE(second.CanBePlayedOnTopOf(&first));
  EXPECT_TRUE(second.GreaterThan(first, true));
}

TEST(Hand, TellsItsListenersWhatChanged) {
  struct Listener : Engine::Entity {
    void OnChange(const Hand&, const CardSet* added, const CardSet* removed) {
      changes.push_back((added ? "+" + std::to_string(added->Count()) : "") +
                        (removed ? "-" + std::to_string(removed->Count()) : ""));
    }
    std::vector<std::string> changes;
  } listener;
  Hand hand;
  hand.HandDidChange().Subscribe(&listener, &Listener::OnChange);
  // An empty hand has nothing to clear, so nobody is told. SetCards sends the difference: from 1G,
  // 2G, 3G to 3G, 4G is one added and two removed. Setting the same cards still notifies, with two
  // empty sets.
  hand.Clear();
  hand.AddCards(HandOf("1G, 2G, 3G"));
  hand.SetCards(HandOf("3G, 4G"));
  hand.SetCards(Hand(hand));
  hand.RemoveCard(&kCards[13]);
  hand.Clear();
  EXPECT_THAT(listener.changes, testing::ElementsAre("+3", "+1-2", "+0-0", "-1", "-1"));
}

TEST(Hand, RefusesWrongChangesWhole) {
  // These are 17 cards, the most a hand takes. A Deck may hold an 18th, but then no Hand can be
  // made from it.
  Hand hand = HandOf("1G2, 1Y2, 1R2, 1M, 2G2, 2Y2, 2R2, 3G2, 3Y2");
  EXPECT_THROW(hand.AddCard(&kCards[63]), std::invalid_argument);
  Deck deck(hand);
  deck.AddCard(&kCards[63]);
  EXPECT_THROW(Hand{deck}, std::invalid_argument);

  Hand small = HandOf("1G, 2G");
  // One bad card refuses the whole change: the 3G isn't added because the 2G is held already, and
  // the 1G isn't removed because the 3G is missing.
  EXPECT_THROW(small.AddCards(HandOf("3G, 2G")), std::invalid_argument);
  EXPECT_THROW(small.RemoveCards(HandOf("1G, 3G")), std::out_of_range);
  EXPECT_EQ(small, HandOf("1G, 2G"));
}

TEST(HandSignature, IsTheSameForAllCopies) {
  HandSignature first{Hand(CardSet(&kCards[25]) | &kCards[31])};
  HandSignature second{Hand(CardSet(&kCards[26]) | &kCards[32])};
  EXPECT_EQ(first.Value(), second.Value());
  EXPECT_EQ(HandSignature(HandOf("1M, 5G2, 10R, 11Y, 12R")).ToString(), "[5G x2][10R x1][PY][DR][1M]");
}

TEST(Combinations, OfTheSevenOnes) {
  std::array<int, 13> counts{};
  auto combinations = HandOf("1M, 1G2, 1Y2, 1R2").AllCombinations();
  // With seven cards of one value, any choice of them is a combination: 7 singles, 21 pairs, 35
  // threes, 35 fours, 21 fives, 7 sixes and 1 seven make 127. Positions in counts follow the order
  // of the enum.
  for (const Hand& combination : combinations) ++counts[static_cast<int>(combination.CombinationType())];
  EXPECT_EQ(combinations.size(), 127u);
  EXPECT_THAT(counts, testing::ElementsAre(0, 0, 7, 21, 35, 0, 0, 0, 0, 35, 21, 7, 1));
  EXPECT_EQ(Hand().AllCombinations().size(), 0u);
}

TEST(Combinations, AreAllSubsetsThatAreOneInOrder) {
  LCGRandomGenerator random(7);
  for (int round = 0; round < 30; ++round) {
    CardList cards = GameBox().Clone();
    // Few values give many of a kind, straights and full houses.
    if (round % 2) std::erase_if(cards, [](const Card* card) { return card->value > 5; });
    random.Shuffle(cards);
    cards.resize(13);
    Hand hand(cards);
    // The slow way to the same answer: 13 cards have 5811 subsets of one to seven cards, and those
    // that form no combination are dropped.
    std::vector<Hand> expected = hand.AllPartialPermutations(1, 7);
    std::erase_if(expected, [](const Hand& subset) { return subset.CombinationType() == Kind::None; });
    // Identifiers must take part, or twin cards would tie and the expected order would be open.
    std::sort(expected.begin(), expected.end(), [](const Hand& a, const Hand& b) { return a.LessThan(b, true); });
    EXPECT_EQ(hand.AllCombinations(), expected) << hand.ToString();
  }
}

TEST(Combinations, ThatMayBePlayedNow) {
  // When the next player has one card, a single must be the highest one held, and a lead must be a
  // longer combination if there is one: with 7Y, 7R and 12R only the pair is left. A pass is then
  // allowed only if nothing beats the table. A demanded 1M must be part of the combination, so
  // leading without it leaves neither a play nor a pass.
  struct {
    const char* hand;
    const char* table;
    bool nextPlayerHasOneCard;
    bool mustPlayM1;
    const char* allowed;
    bool canPass;
  } cases[] = {
      {"3G, 7R, 12R", "", true, false, "12R", false},
      {"3G, 7Y, 7R, 12R", "", true, false, "7Y 7R", false},
      {"3G, 9G", "9R", true, false, "", true},
      {"3G, 9G, 12R", "8R", true, false, "12R", false},
      {"3G, 9G, 12R", "8R", false, false, "9G, 12R", true},
      {"3G2, 3R2, 9G", "8R", false, false, "9G, 3G 3G 3R 3R", true},
      {"1M, 1G, 2G", "", false, true, "1M, 1G 1M", false},
      {"1M, 1G, 2G", "", true, true, "1G 1M", false},
      {"1G, 2G", "", false, true, "", false},
  };
  for (auto& [cards, tableCards, nextPlayerHasOneCard, mustPlayM1, allowed, canPass] : cases) {
    Hand hand = HandOf(cards);
    Hand table = HandOf(tableCards);
    std::string found;
    for (const Hand& combination : hand.AllCombinationsOnTopOf(&table, nextPlayerHasOneCard, mustPlayM1)) {
      if (!found.empty()) found += ", ";
      for (const Card* card : combination.Cards()) {
        std::string text = card->ToString();
        found += (found.empty() || found.back() == ' ' ? "" : " ") + text.substr(0, text.find(' '));
      }
    }
    EXPECT_EQ(found, allowed) << cards << " on " << tableCards;
    EXPECT_EQ(hand.CanPassOnTopOf(&table, nextPlayerHasOneCard, mustPlayM1), canPass) << cards << " on " << tableCards;
  }
}

}  // namespace
