/*
 * Walks an index list through the choices by raising the rightmost index that still has room.
 */
#include "bots/CombinationGenerator.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace Tessivar::RulesEngine {

CombinationGenerator::CombinationGenerator(int32_t n, int32_t r) : _n(n), _r(r) {
  if (n < r) throw std::invalid_argument(fmt::format("r > n, r={}, n= {}", r, n));
  if (n < 1) throw std::invalid_argument(fmt::format("n < 1, n= {}", n));
  _a.resize(r);
  // Multiplying first keeps each division exact: for n=5, r=2 the total goes 1, 5, 20/2=10.
  for (int32_t i = 1; i <= std::min(r, n - r); ++i) _total = _total * (n - i + 1) / i;
  Reset();
}

void CombinationGenerator::Reset() {
  std::iota(_a.begin(), _a.end(), 0);
  _numLeft = _total;
}

const std::vector<int32_t>& CombinationGenerator::Next() {
  if (_numLeft != _total) {
    int32_t last = _r - 1;
    while (_a[last] == _n - _r + last) --last;
    // With n=5, r=3, {0,3,4} has room only at index 0 and becomes {1,2,3}.
    ++_a[last];
    for (int32_t i = last + 1; i < _r; ++i) _a[i] = _a[last] + (i - last);
  }
  --_numLeft;
  return _a;
}

}  // namespace Tessivar::RulesEngine
