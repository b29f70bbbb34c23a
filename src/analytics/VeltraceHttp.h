#pragma once

#include <string>

#include "analytics/IAnalyticsService.h"
#include "engine/core/Routine.h"
#include "engine/platform/Http.h"

namespace Tessivar {

// Posts each event to the vendor's web interface. Without a key or an address, nothing is sent.
class VeltraceHttp : public IAnalyticsService {
 public:
  explicit VeltraceHttp(std::string apiKey) : _apiKey(std::move(apiKey)) {}

  void LogEvent(const std::string& eventType, const Properties& eventProperties) override;
  // Adds to what was given before.
  void UpdateUserProperties(const Properties& userProperties) override;
  void SetUserId(const std::optional<std::string>& userId) override { _userId = userId; }

 private:
  static Engine::Routine Send(Engine::HttpRequest request);
  Properties MakeRecord(const std::string& eventType, const Properties& eventProperties);
  const Properties& FixedProperties();

  std::string _apiKey;
  int32_t _eventId = 0;
  Properties _userProperties = Properties::object();
  std::optional<std::string> _userId;
  Properties _fixedProperties;  // of the device; made when first needed
};

}  // namespace Tessivar
