#pragma once

#include <fmt/format.h>

#include <string>
#include <string_view>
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

// Nothing but white space: as good as not given.
inline bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n\v\f") == text.npos; }

// "/main/v1/games" or "/main/v1/games/QJ": a blank last part is left out.
inline std::string WithPart(std::string path, const std::string& part) {
  return IsBlank(part) ? path : path + UrlPath("/{}", part);
}

// Adds "offset=20" to an address, after "?" or "&".
template <class T>
void AddToQuery(std::string& url, const char* name, const T& value) {
  url += fmt::format("{}{}={}", url.find('?') == url.npos ? '?' : '&', name, UrlPart(value));
}

// Which part of a list: what is not positive is left out.
inline std::string WithPage(std::string url, int32_t offset, int32_t limit) {
  if (offset > 0) AddToQuery(url, "offset", offset);
  if (limit > 0) AddToQuery(url, "limit", limit);
  return url;
}

}  // namespace Tessivar
