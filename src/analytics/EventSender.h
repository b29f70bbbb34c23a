#pragma once

#include <fmt/format.h>

#include <charconv>
#include <initializer_list>

#include "analytics/AnalyticsManager.h"
#include "foundation/CoreApplication.h"

// What all event loggers have in common.
namespace Tessivar {

// None without an application.
inline AnalyticsManager* Manager() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->AnalyticsManager() : nullptr;
}

// The number as people write it: 1.99, not 1.9900000095367432.
inline double AsWritten(float value) {
  double written = value;
  std::string text = fmt::format("{}", value);
  std::from_chars(text.data(), text.data() + text.size(), written);
  return written;
}

// A property's value: enumerations go by name, what is absent is null.
struct Value {
  Properties json;

  template <class T>
  Value(const T& value) {
    if constexpr (Engine::NamedEnum<T>) {
      json = Engine::NameOf(value);
    } else if constexpr (std::is_same_v<T, float>) {
      json = AsWritten(value);
    } else {
      json = value;
    }
  }
  template <class T>
  Value(const std::optional<T>& value) {
    if (value) json = Value(*value).json;
  }
};

inline void Send(AnalyticsManager& manager, const char* event,
                 std::initializer_list<std::pair<const char*, Value>> ownProperties, const Properties& custom) {
  Properties own = Properties::object();
  for (auto& [key, value] : ownProperties) own[key] = value.json;
  manager.LogEvent(event, Merge(custom, own));
}

}  // namespace Tessivar
