/*
 * Finds the maximum or the sum of a list of integers in a single pass; an empty list gives -1,
 * none or 0.
 */
#include "foundation/ListExtension.h"

#include <algorithm>

namespace Tessivar {

int32_t ListExtension::Max(std::span<const int32_t> items) {
  int32_t max = -1;
  for (int32_t item : items) max = std::max(max, item);
  return max;
}

std::optional<int32_t> ListExtension::Max(std::span<const std::optional<int32_t>> items) {
  std::optional<int32_t> max;  // none is less than any value
  for (auto& item : items) max = std::max(max, item);
  return max;
}

int32_t ListExtension::Sum(std::span<const int32_t> items) {
  // Signed overflow would be undefined; in unsigned arithmetic 2147483647 + 1 comes out as
  // -2147483648 after the cast.
  uint32_t sum = 0;
  for (int32_t item : items) sum += static_cast<uint32_t>(item);
  return static_cast<int32_t>(sum);
}

}  // namespace Tessivar
