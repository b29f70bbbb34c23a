#pragma once

#include <cstdint>

namespace Tessivar {

// Some consecutive numbers: the rows that a list shows.
struct Range {
  int32_t from = 0, count = 0;
};

// The last of them; 0 for none.
inline int32_t Last(const Range& range) { return range.count == 0 ? 0 : range.from + range.count - 1; }
inline bool Contains(const Range& range, int32_t number) {
  return number >= range.from && number < range.from + range.count;
}

}  // namespace Tessivar
