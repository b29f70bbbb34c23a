#pragma once

#include <cstdint>
#include <vector>

namespace Tessivar::RulesEngine {

// All ways to choose r of n things, as rising indices, in lexicographic order. Ask for the next one while some are
// left; the list given is overwritten by the next.
class CombinationGenerator {
 public:
  // Throws std::invalid_argument when there is nothing to choose from, or not enough.
  CombinationGenerator(int32_t n, int32_t r);

  void Reset();
  int64_t GetNumLeft() const { return _numLeft; }
  bool HasMore() const { return _numLeft > 0; }
  int64_t GetTotal() const { return _total; }
  const std::vector<int32_t>& Next();

 private:
  std::vector<int32_t> _a;
  int32_t _n, _r;
  int64_t _numLeft = 0, _total = 1;
};

}  // namespace Tessivar::RulesEngine
