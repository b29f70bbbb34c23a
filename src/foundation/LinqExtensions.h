#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <vector>

namespace Tessivar {

class IEnumerableExtension {
 public:
  // Of a sequence that has one.
  template <class Items>
  static auto First(const Items& items) {
    return *std::begin(items);
  }
};

class LinqExtensions {
 public:
  // What only one of the two has, each element once: two lists hold the same when there is nothing.
  template <class Items, class Equal = std::equal_to<>>
  static auto Diff(const Items& first, const Items& second, Equal equal = {}) {
    std::vector<typename Items::value_type> difference;
    auto has = [&equal](auto& items, auto& element) {
      return std::any_of(std::begin(items), std::end(items), [&](auto& item) { return equal(item, element); });
    };
    auto addMissing = [&](const Items& from, const Items& in) {
      for (auto& element : from) {
        if (!has(in, element) && !has(difference, element)) difference.push_back(element);
      }
    };
    addMissing(first, second);
    addMissing(second, first);
    return difference;
  }
};

}  // namespace Tessivar
