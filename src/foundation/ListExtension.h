/*
 * Reads or takes an element at either end of a list, and condenses integer lists to one number.
 * The return type is chosen at compile time from the element type, so callers can test the result
 * instead of the list.
 */
#pragma once

#include <cstdint>
#include <iterator>
#include <optional>
#include <span>
#include <type_traits>

namespace Tessivar {

// An element or none: a null pointer for lists of pointers, else an empty optional.
template <class T>
inline constexpr bool kIsPointerLike = std::is_pointer_v<T> || requires(const T& value) {
  // Both must compile: std::function can be compared with nullptr but not dereferenced, so it gets
  // an optional.
  value == nullptr;
  *value;
};
// A list of int gives an optional int, a list of shared_ptr gives the shared_ptr itself. There a
// null element looks just like an empty list.
template <class T>
using ElementOrNone = std::conditional_t<kIsPointerLike<T>, T, std::optional<T>>;

// Ends of lists that may be empty.
class ListExtension {
 public:
  template <class List, class T = typename List::value_type>
  static ElementOrNone<T> First(const List& items) {
    return items.empty() ? ElementOrNone<T>() : ElementOrNone<T>(items.front());
  }

  template <class List, class T = typename List::value_type>
  static ElementOrNone<T> Last(const List& items) {
    return items.empty() ? ElementOrNone<T>() : ElementOrNone<T>(items.back());
  }

  template <class List, class T = typename List::value_type>
  static ElementOrNone<T> RemoveFirst(List& items) {
    // Taken before the erase, which ends the element's life in the list.
    auto first = First(items);
    if (!items.empty()) items.erase(items.begin());
    return first;
  }

  template <class List, class T = typename List::value_type>
  static ElementOrNone<T> RemoveLast(List& items) {
    auto last = Last(items);
    if (!items.empty()) items.pop_back();
    return last;
  }

  // Never below -1.
  static int32_t Max(std::span<const int32_t> items);
  static std::optional<int32_t> Max(std::span<const std::optional<int32_t>> items);
  // Wraps around.
  static int32_t Sum(std::span<const int32_t> items);
};

}  // namespace Tessivar
