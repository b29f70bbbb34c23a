#pragma once

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// The one table of an enumeration's names, for data files, stored values and messages. Beside the enumeration:
//   template <> struct Engine::EnumNames<Alignment> {
//     static constexpr std::pair<std::string_view, Alignment> kNames[] = {{"Left", Alignment::Left}, ...};
//   };
template <class E>
struct EnumNames;

template <class E>
concept NamedEnum = requires {
  std::begin(EnumNames<E>::kNames);
};

template <NamedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
  for (auto& [text, value] : EnumNames<E>::kNames) {
    if (text == name) return value;
  }
  return std::nullopt;
}

// The value's name, or its number when it has none.
template <NamedEnum E>
std::string NameOf(E value) {
  for (auto& [text, named] : EnumNames<E>::kNames) {
    if (named == value) return std::string(text);
  }
  return std::to_string(static_cast<long long>(value));
}

}  // namespace Engine
