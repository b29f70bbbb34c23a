/*
 * Builds the text that explains why a selection can't be played. LocalizedContextualHelpMessage
 * goes through the reasons in a fixed order and returns the first that fits; if there are cards on
 * the table, CompareWithTable looks for one in the kinds of the two hands, and CompareSameKind
 * shows hands of one kind as pictures. An empty text from these helpers means that no reason was
 * found.
 */
#include "screens/table/WhyMessage.h"

#include <fmt/format.h>

#include "foundation/Text.h"

namespace Tessivar {

using RulesEngine::Card;
using RulesEngine::CardList;
using RulesEngine::CombinationMethods;
using RulesEngine::Hand;
using Combination = Hand::Combination;

namespace {

constexpr auto kBeatenBy = " <sprite name=leftArrow> ";

std::string NameOfCombination(const Hand& hand) {
  return Text("Combination." + Engine::NameOf(hand.CombinationType()));
}

}  // namespace

// The highlighted place is counted from 0 in the order of the hand's cards. The default of -1
// matches no place, so all cards keep their size.
std::string WhyMessage::HandToString(const Hand& hand, int32_t cardToHighlight) {
  std::string text;
  int32_t index = 0;
  for (const Card* card : hand.Cards()) {
    auto sprite = fmt::format("<sprite name={}{}W>", Card::GetColorString(card->color), card->value);
    text += index++ == cardToHighlight ? "<size=150%>" + sprite + "<size=100%>" : sprite;
  }
  return text;
}

int32_t WhyMessage::DifferenceIndex(const Hand& a, const Hand& b) {
  CardList cardsA, cardsB;
  for (const Card* card : a.Cards()) cardsA.push_back(card);
  for (const Card* card : b.Cards()) cardsB.push_back(card);
  // Goes from the last place to the first, and passes over places that the second hand doesn't
  // have. With 3, 5, 9 against 3, 6, 9 in the same colours, place 2 is equal and place 1 differs,
  // so the result is 1.
  for (auto i = static_cast<int32_t>(cardsA.size()) - 1; i >= 0; --i) {
    auto place = static_cast<size_t>(i);
    if (place < cardsB.size() && cardsA[place]->CompareTo(*cardsB[place], false) != 0) return i;
  }
  return -1;
}

std::string WhyMessage::CompareSameKind(const Hand& table, const Hand& selection) {
  if (table.CombinationType() != Combination::FullHouse) {
    int32_t difference = DifferenceIndex(selection, table);
    auto text = HandToString(selection, difference) + kBeatenBy + HandToString(table, difference);
    // Without a difference no card is enlarged, and a second line says that the hands are equal.
    return difference < 0 ? text + "\n" + Text("Why.Sub.Equal") : text;
  }
  CardList tableThree, tablePair, selectionThree, selectionPair;
  // In a full house the three cards and the pair are taken apart, since only the three decide.
  table.SplitFull(tableThree, tablePair);
  selection.SplitFull(selectionThree, selectionPair);
  Hand three(selectionThree), otherThree(tableThree);
  int32_t difference = DifferenceIndex(otherThree, three);
  // The new hands have three cards and so can't be full houses: this calls itself once at most,
  // and ends in the text for equal hands.
  if (difference < 0) return CompareSameKind(otherThree, three);  // the pairs don't count
  return HandToString(three, difference) + " " + HandToString(Hand(selectionPair)) + kBeatenBy +
         HandToString(otherThree, difference) + " " + HandToString(Hand(tablePair));
}

std::string WhyMessage::CompareWithTable(const Hand& table, const Hand& selection, bool canPlay) {
  // What nobody could do isn't asked for.
  auto mustPlay = [&](const char* key) { return Text(canPlay ? key : "Why.NothingToPlay"); };
  auto kind = table.CombinationType(), selectedKind = selection.CombinationType();
  // From here on the kinds differ, so the checks below need only name the kind that the table asks
  // for.
  if (kind == selectedKind) return CompareSameKind(table, selection);
  if (kind == Combination::Single) return mustPlay("Why.MustPlaySingle");
  if (kind == Combination::Pair) return mustPlay("Why.MustPlayPair");
  if (kind == Combination::ThreeOfAKind) return mustPlay("Why.MustPlayThreeOfAKind");
  if (CombinationMethods::IsABrakk(kind)) {
    if (!CombinationMethods::IsABrakk(selectedKind)) return mustPlay("Why.MustPlayBrakk");
    // Shows the sizes instead of the cards: four selected cards against five on the table give 4
    // on the left and 5 on the right.
    return fmt::format("Brakk of {}{}Brakk of {}", selection.Count(), kBeatenBy, table.Count());
  }
  // No reason is known for other sizes; the empty text becomes "Why.NoIdea" in the caller.
  if (table.Count() != 5) return {};
  if (selection.Count() != 5 || selectedKind == Combination::None) return mustPlay("Why.MustPlayFiveCards");
  // Both hands are combinations of five cards but of different kinds, so the names of the kinds
  // are the explanation.
  return NameOfCombination(selection) + kBeatenBy + NameOfCombination(table);
}

std::string WhyMessage::LocalizedContextualHelpMessage(const Hand* tableCards, const Hand& selection,
                                                       const std::vector<Hand>& allowed, bool mustPlayM1,
                                                       bool nextPlayerHasOneCard) {
  if (selection.Empty()) return Text(allowed.empty() ? "Why.NothingToPlay" : "Why.NothingSelected");
  if (!tableCards) {
    if (mustPlayM1 && !selection.Contains(1, Card::Color::Multi)) return Text("Why.MustPlayM1");
    if (selection.CombinationType() == Combination::None) return Text("Why.InvalidCombination");
  }
  // Only the first entry of the allowed hands is looked at here, and only the last one for a Brakk
  // below. The list must therefore have its singles in front and its Brakks at the end.
  if (nextPlayerHasOneCard && selection.Count() == 1 && !allowed.empty()) {
    if (allowed.front().Count() == 1) return Text("Why.NextPlayerHasOneCard.PlayHighestSingle");
    // On an empty table other hands are allowed but no single is, so the single itself is the
    // mistake. With cards on the table, the comparison below explains more.
    if (!tableCards) return Text("Why.NextPlayerHasOneCard.CantPlaySingle");
  }
  auto text = tableCards ? CompareWithTable(*tableCards, selection, !allowed.empty()) : std::string();
  // The hint is left out if a Brakk already lies on the table, for then it is no way around the
  // kind that is asked for.
  bool mayBrakk = tableCards && !allowed.empty() && CombinationMethods::IsABrakk(allowed.back().CombinationType()) &&
                  !CombinationMethods::IsABrakk(tableCards->CombinationType());
  if (!text.empty() && mayBrakk) text += "\n" + Text("Why.Sub.OrPlayABrakk");
  return text.empty() ? Text("Why.NoIdea") : text;
}

}  // namespace Tessivar
