/*
 * Splits a set of cards into hands by trying strong combinations first and scoring a path by the
 * sum of its hands. Plan resets the search and runs FirstParsingLogic for level 0, which descends
 * through NextParsingLogic on the cards left over. Both write the current attempt into _path, and
 * TreatLeaf copies it to _bestPath when it counts as better. A search cut short by _canContinue
 * leaves the best path so far.
 */
#include "bots/HandPlanner.h"

#include <algorithm>
#include <stdexcept>

#include "rules/CombinationRules.h"

namespace Tessivar::RulesEngine {

namespace {

// By the value of the card, of the pair's higher card, or of the full house's three.
constexpr int32_t kSingles[] = {0, -4, -3, -2, -1, 0, 1, 2, 3, 5, 10};
constexpr int32_t kPairs[] = {0, 4, 6, 6, 8, 10, 14, 15, 16, 17, 21};
constexpr int32_t kFullHouses[] = {0, 40, 42, 43, 44, 45, 46, 48, 49, 50, 50};

int32_t EvaluatePair(const Card* higher) {
  if (higher->value == Card::ValuePhoenix) return 26;
  if (higher->value == 10 && higher->color == Card::Color::Red) return 24;
  return kPairs[higher->value];
}

}  // namespace

// The special cards return before the lookup, since kSingles ends at index 10. Low cards score
// below zero, which makes a plan that ends on one worth less.
int32_t HandPlanner::EvaluateSingle(const Card* card) {
  if (card->IsM1()) return -5;
  if (card->value == Card::ValueDragon) return 20;
  if (card->value == Card::ValuePhoenix) return card->color == Card::Color::Green ? 12 : 16;
  return kSingles[card->value];
}

int32_t HandPlanner::Evaluate(CardSet cards, Hand::Combination kind) {
  using Kind = Hand::Combination;
  switch (kind) {
    case Kind::Single:
      return EvaluateSingle(cards.Highest());
    case Kind::Pair:
      return EvaluatePair(cards.Highest());
    case Kind::ThreeOfAKind:
      return cards.Highest()->value <= 5 ? 10 : 15;
    case Kind::Straight:
    case Kind::Flush:
      return cards.Highest()->value <= 5 ? 20 : 25;
    case Kind::FullHouse:
      return kFullHouses[CombinationRules::ThreeOf(cards).Highest()->value];
    case Kind::StraightFlush:
      return 60;
    case Kind::None:
    case Kind::Empty:
      throw std::out_of_range("Only combinations can be evaluated");
    // Kinds not named above score 100, more than any of the others.
    default:
      return 100;
  }
}

std::vector<Hand> HandPlanner::Plan(CardSet cards, bool needM1) {
  _needM1 = needM1;
  _bestPath.clear();
  // Each level uses up at least one card, so the depth can't outgrow this size.
  _path.resize(cards.Count() + 1);
  // A plan starts with a strong hand, if there is one.
  FirstParsingLogic(cards, true);
  if (_bestPath.empty() && _canContinue()) FirstParsingLogic(cards, false);
  std::vector<Hand> plan;
  for (auto& [hand, score] : _bestPath) plan.emplace_back(hand.cards, hand.kind);
  std::sort(plan.begin(), plan.end(), [](const Hand& a, const Hand& b) { return a.LessThan(b, true); });
  return plan;
}

void HandPlanner::FirstParsingLogic(CardSet cards, bool ignoreTinyCombinations) {
  Combinations combinations(cards);
  for (auto one = combinations.All().rbegin(); one != combinations.All().rend(); ++one) {
    // The list is read from its strong end, so the first hand under four cards ends this pass.
    if (ignoreTinyCombinations && one->cards.Count() < 4) return;
    int32_t score = Evaluate(one->cards, one->kind);
    bool hasM1 = one->cards.Contains(kM1);
    _path[0] = {*one, score};
    CardSet rest = cards - one->cards;
    if (!rest.Empty()) {
      if (_canContinue()) NextParsingLogic(rest, 0, score, hasM1);
    } else {
      TreatLeaf(0, hasM1);
      if (!_canContinue()) return;
    }
  }
}

void HandPlanner::NextParsingLogic(CardSet cards, int32_t level, int32_t score, bool hasM1) {
  Combinations combinations(cards);
  ++level;
  for (auto one = combinations.All().rbegin(); one != combinations.All().rend(); ++one) {
    // Scores add up along the path: a full house of sevens (48), a pair of threes (6) and a single
    // 2 (-3) give 48, 54, 51.
    int32_t newScore = score + Evaluate(one->cards, one->kind);
    bool nowHasM1 = hasM1 || one->cards.Contains(kM1);
    _path[level] = {*one, newScore};
    // A single closes the path whatever cards remain; those appear in no planned hand.
    if (one->kind == Hand::Combination::Single) {
      TreatLeaf(level, nowHasM1);
      if (!_canContinue()) return;
    } else if (_canContinue()) {
      NextParsingLogic(cards - one->cards, level, newScore, nowHasM1);
    }
  }
}

// Of equal paths the last one counts; a shorter one never replaces a longer one.
void HandPlanner::TreatLeaf(int32_t level, bool hasM1) {
  if (_needM1 && !hasM1) return;
  bool isWorse = !_bestPath.empty() && _path[level].score < _bestPath.back().score;
  if (isWorse || level + 1 < static_cast<int32_t>(_bestPath.size())) return;
  _bestPath.assign(_path.begin(), _path.begin() + level + 1);
}

}  // namespace Tessivar::RulesEngine
