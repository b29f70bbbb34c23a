#pragma once

#include <fmt/format.h>

#include <string>
#include <type_traits>
#include <vector>

#include "engine/platform/PercentEncoded.h"

namespace Tessivar {

// Several values as one part of an address, with commas between them.
template <class T>
struct Joined {
  const std::vector<T>& values;
};

template <class T>
auto UrlPart(const T& value) {
  if constexpr (std::is_arithmetic_v<T>) {
    return value;
  } else {
    return Engine::PathSegment(value);
  }
}
template <class T>
std::string UrlPart(const Joined<T>& joined) {
  std::string parts;
  for (auto& value : joined.values) parts += (parts.empty() ? "" : ",") + fmt::to_string(UrlPart(value));
  return parts;
}

// "/main/v1/users?partner={}&partner_user={}": every argument stays the one segment or value that it is, whatever it
// holds.
template <class... Args>
std::string UrlPath(fmt::format_string<std::type_identity_t<decltype(UrlPart(std::declval<const Args&>()))>...> path,
                    const Args&... args) {
  return fmt::format(path, UrlPart(args)...);
}

// "?offset=20&limit=10": what is not positive is left out.
inline std::string PageQuery(int32_t offset, int32_t limit) {
  std::string query;
  if (offset > 0) query += fmt::format("?offset={}", offset);
  if (limit > 0) query += fmt::format("{}limit={}", query.empty() ? '?' : '&', limit);
  return query;
}

}  // namespace Tessivar
