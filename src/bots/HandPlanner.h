#pragma once

#include <functional>
#include <vector>

#include "rules/Combinations.h"

namespace Tessivar::RulesEngine {

// Searches the best way to take a whole hand apart into combinations, one after another, depth first and strongest
// first. The same cards give the same plan as long as the search may end by itself.
class HandPlanner {
 public:
  // `canContinue` is asked before every descent; once it says no, the best plan found so far comes back.
  explicit HandPlanner(std::function<bool()> canContinue) : _canContinue(std::move(canContinue)) {}

  // Weakest first; empty when no plan was found in time. If asked for, one hand holds the multicoloured 1.
  std::vector<Hand> Plan(CardSet cards, bool needM1);

  static int32_t Evaluate(CardSet cards, Hand::Combination kind);
  static int32_t EvaluateSingle(const Card* card);

 private:
  using Combination = Combinations::Combination;

  void SearchFirst(CardSet cards, bool ignoreTinyCombinations);
  void SearchNext(CardSet cards, int32_t level, int32_t score, bool hasM1);
  void EndPath(int32_t level, int32_t score, bool hasM1);

  std::function<bool()> _canContinue;
  bool _needM1 = false;
  std::vector<Combination> _path, _bestPath;
  int32_t _bestScore = 0;
};

}  // namespace Tessivar::RulesEngine
