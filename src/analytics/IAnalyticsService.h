#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "foundation/QlorLogger.h"

namespace Tessivar {

// Named values in the order in which they are sent.
using Properties = Table;

// Carries events to whoever evaluates them.
class IAnalyticsService {
 public:
  virtual ~IAnalyticsService() = default;

  virtual void LogEvent(const std::string& eventType, const Properties& eventProperties) = 0;
  virtual void UpdateUserProperties(const Properties& userProperties) = 0;
  virtual void SetUserId(const std::optional<std::string>& userId) = 0;
};

// The first entries, then those of the second whose keys are not among them.
inline Properties Merge(const Properties& first, const Properties& second) {
  Properties merged = first.is_null() ? Properties::object() : first;
  for (auto& [key, value] : second.items()) {
    if (!merged.contains(key)) merged[key] = value;
  }
  return merged;
}

}  // namespace Tessivar
