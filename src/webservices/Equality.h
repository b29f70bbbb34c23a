#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/platform/Clock.h"
#include "foundation/LinqExtensions.h"

namespace Tessivar {

// Hashes of records, from what they hold: equal records have the same. What is absent counts as 0.
template <class T>
uint32_t HashOf(const T& value) {
  if constexpr (std::is_same_v<T, std::string>) {
    return value.empty() ? 0 : static_cast<uint32_t>(std::hash<std::string>()(value));
  } else if constexpr (std::is_same_v<T, Engine::UtcTime>) {
    return static_cast<uint32_t>(value.time_since_epoch().count());
  } else if constexpr (std::is_class_v<T>) {
    return value.GetHashCode();
  } else {
    return static_cast<uint32_t>(value);
  }
}
// Neither order nor repetitions count.
template <class T>
uint32_t HashOf(const std::vector<T>& list) {
  uint32_t largest = 0;
  for (auto& element : list) largest = std::max(largest, HashOf(element));
  return largest;
}
template <class T>
uint32_t HashOf(const std::optional<T>& value) {
  return value ? HashOf(*value) : 0;
}

template <class... T>
uint32_t XorHash(const T&... values) {
  return (0u ^ ... ^ HashOf(values));
}
template <class First, class... T>
uint32_t ChainHash(const First& first, const T&... values) {
  uint32_t hash = HashOf(first);
  ((hash = hash * 397 ^ HashOf(values)), ...);
  return hash;
}

// Both lists hold the same, in whatever order and how often.
template <class T>
bool HaveSame(const std::vector<T>& a, const std::vector<T>& b) {
  return LinqExtensions::Diff(a, b).empty();
}

}  // namespace Tessivar
