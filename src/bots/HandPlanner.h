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

  // One hand of a plan, and what the plan is worth up to it.
  struct Node {
    Combinations::Combination hand;
    int32_t score;
  };
  // The last plan in the order in which it was found.
  const std::vector<Node>& BestPath() const { return _bestPath; }

  static int32_t Evaluate(CardSet cards, Hand::Combination kind);
  static int32_t EvaluateSingle(const Card* card);

 private:
  void FirstParsingLogic(CardSet cards, bool ignoreTinyCombinations);
  void NextParsingLogic(CardSet cards, int32_t level, int32_t score, bool hasM1);
  void TreatLeaf(int32_t level, bool hasM1);

  std::function<bool()> _canContinue;
  bool _needM1 = false;
  std::vector<Node> _path, _bestPath;
};

}  // namespace Tessivar::RulesEngine
