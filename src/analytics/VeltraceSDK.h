#pragma once

#include <memory>

#include "analytics/VeltraceHttp.h"

namespace Tessivar {

// The vendor's client, shared by the whole application.
class Veltrace {
 public:
  static Veltrace& Instance();

  void Initialize(const std::string& apiKey) { _sender = std::make_unique<VeltraceHttp>(apiKey); }
  void LogEvent(const std::string& eventType, const Properties& eventProperties) {
    if (_sender) _sender->LogEvent(eventType, eventProperties);
  }
  void SetUserProperties(const Properties& userProperties) {
    if (_sender) _sender->UpdateUserProperties(userProperties);
  }
  void SetUserId(const std::optional<std::string>& userId) {
    if (_sender) _sender->SetUserId(userId);
  }

 private:
  std::unique_ptr<VeltraceHttp> _sender;
};

inline Veltrace& Veltrace::Instance() {
  static Veltrace instance;
  return instance;
}

// The sender in use: hands everything to the vendor's client.
class VeltraceSDK : public IAnalyticsService {
 public:
  explicit VeltraceSDK(const std::string& apiKey) { Veltrace::Instance().Initialize(apiKey); }

  void LogEvent(const std::string& eventType, const Properties& eventProperties) override {
    Veltrace::Instance().LogEvent(eventType, eventProperties);
  }
  void UpdateUserProperties(const Properties& userProperties) override {
    Veltrace::Instance().SetUserProperties(userProperties);
  }
  void SetUserId(const std::optional<std::string>& userId) override { Veltrace::Instance().SetUserId(userId); }
};

}  // namespace Tessivar
