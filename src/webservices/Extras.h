#pragma once

#include <cstdint>
#include <string>

namespace Tessivar {

// What else an account may be asked for; they add up.
enum class Extras : int32_t { None = 0, Boardgames = 1, Onlinegames = 2, Features = 4, Partners = 8, All = 15 };

constexpr Extras operator|(Extras a, Extras b) {
  return static_cast<Extras>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool Has(Extras extras, Extras wanted) {
  return (static_cast<int32_t>(extras) & static_cast<int32_t>(wanted)) != 0;
}

// "boardgames,onlinegames,features", after what comes first.
inline std::string ExtrasList(std::string first, Extras extras) {
  auto add = [&](Extras wanted, const char* name) {
    if (Has(extras, wanted)) first += (first.empty() ? "" : ",") + std::string(name);
  };
  add(Extras::Boardgames, "boardgames");
  add(Extras::Onlinegames, "onlinegames");
  add(Extras::Features, "features");
  return first;
}

}  // namespace Tessivar
