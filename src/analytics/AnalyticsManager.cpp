/*
 * Collects what accompanies the events and the user, and passes both to the analytics service. Two
 * property sets are built with defaults on first use and then changed through setters; LogEvent
 * merges the event's properties with the first, stamps the times and sends. Contexts are owned in
 * a map by kind name, and pausing, resuming and quitting are handed on to each of them. A service
 * must be set, by starting or by SetAnalyticsService, before anything is sent; until then calls
 * have no receiver.
 */
#include "analytics/AnalyticsManager.h"

#include <fmt/format.h>

#include "analytics/SignedInAccount.h"
#include "analytics/VeltraceSDK.h"
#include "engine/core/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Network.h"
#include "engine/scene/World.h"
#include "foundation/AuthoringTool.h"
#include "foundation/CoreApplication.h"
#include "foundation/OutsideServices.h"
#include "foundation/SDKVersionManager.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AnalyticsManager";

// An engine name of "Abc" gives the key "abc_sdk_version". The cast to unsigned char matters
// because tolower is undefined for negative values.
std::string SdkVersionKey() {
  std::string engine = Engine::Device::Current().engineName;
  for (char& letter : engine) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return engine + "_sdk_version";
}

const char* ConnectionType() {
  switch (Engine::Network::InternetReachability()) {
    case Engine::Network::Reachability::LocalNetwork:
      return "local_area_network";
    case Engine::Network::Reachability::CarrierData:
      return "carrier_data_network";
    default:
      return "no_connection";
  }
}

// Misuse of contexts is only a warning in the authoring tool but an error elsewhere; neither stops
// the caller.
void Report(const std::string& message) {
  QlorLogger::Log(IsAuthoringTool() ? QlorLogger::Severity::Warning : QlorLogger::Severity::Error, kModuleName,
                  message);
}

}  // namespace

// The account follows the gate before the early return, so this also happens when a service was
// set beforehand. That service is kept.
void AnalyticsManager::OnStarted() {
  auto* gate = CoreApplication::HasInstance() ? CoreApplication::Instance()->OAuthGate() : nullptr;
  if (gate) SignedInAccount::Current().Follow(*gate);
  if (_analyticsService) return;
  _analyticsService = std::make_unique<VeltraceSDK>(OutsideServices::Current().analytics.prod);
}

// Null marks the set as not yet made. Setters come through here too, so a value set before the
// first event lands on top of the defaults and isn't overwritten by them. Screen and connection
// are read once; a size of 1920 by 1080 becomes "1920*1080".
Properties& AnalyticsManager::EventProperties() {
  if (!_eventProperties.is_null()) return _eventProperties;
  auto size = Engine::World::Current().Screen().size;
  _eventProperties = {{"environment", IsAuthoringTool() ? "dev" : "prod"},
                      {"screen_resolution", fmt::format("{:.0f}*{:.0f}", size.x, size.y)},
                      {"connection_type", ConnectionType()},
                      {SdkVersionKey(), SDKVersionManager::Version()},
                      {"version_build_number", nullptr},
                      {"app_boot_session_id", nullptr},
                      {"client_local_time", nullptr},
                      {"time_session", nullptr},
                      {"time_session_gameplay", nullptr}};
  return _eventProperties;
}

Properties& AnalyticsManager::UserProperties() {
  if (!_userProperties.is_null()) return _userProperties;
  _userProperties = {{"timezone_client", static_cast<double>(Engine::Clock::UtcOffset().count())}};
  for (auto* key : {"backend_platform", "backend_user_id", "ua_platform", "ua_user_id", "ua_channel", "push_platform",
                    "push_user_id", "first_party", "user_id_first_party", "time_ltd", "time_ltd_gameplay",
                    "ab_test_group", "karma", "elo_rating", "is_payer"}) {
    _userProperties[key] = nullptr;
  }
  return _userProperties;
}

void AnalyticsManager::SetEventProperty(const char* key, const OptionalText& value) {
  EventProperties()[key] = value ? Properties(*value) : Properties();
}

void AnalyticsManager::SetSdkVersion(const OptionalText& value) { SetEventProperty(SdkVersionKey().c_str(), value); }

// The order decides who wins: merge first, then overwrite the times. With no application context
// the event still goes out, after an error in the log.
void AnalyticsManager::LogEvent(const std::string& eventType, const Properties& eventProperties) {
  Properties sent = Merge(eventProperties, EventProperties());
  // The clock on the user's wall, read as if it were UTC.
  std::chrono::seconds offset = Engine::Clock::UtcOffset();
  // With an offset of one hour, Unix time 1000 becomes 1000 + 3600 = 4600.
  sent["client_local_time"] = Engine::Clock::UnixSeconds() + offset.count();
  // Asks HasContext first, since GetContext would report a missing context itself.
  if (HasContext<ApplicationAnalyticsContext>()) {
    auto& application = *GetContext<ApplicationAnalyticsContext>();
    sent["app_boot_session_id"] = application.AppBootSessionId;
    sent["time_session"] = application.TimeSession();
    sent["time_session_gameplay"] = application.TimeSessionGamePlay();
    sent["time_ltd"] = application.TimeLifeToDate();
    sent["time_ltd_gameplay"] = application.TimeLifeToDateGameplay();
  } else {
    Engine::Log::Error("Ask for ApplicationAnalyticsContext but it doesn't exist");
  }
  if (_analyticsService) _analyticsService->LogEvent(eventType, sent);
}

void AnalyticsManager::SetUserProperties(const Properties& userProperties) {
  Properties sent = Merge(userProperties, UserProperties());
  if (_analyticsService) _analyticsService->UpdateUserProperties(sent);
}

void AnalyticsManager::SetUserId(const OptionalText& userId) {
  if (_analyticsService) _analyticsService->SetUserId(userId);
}

// A duplicate is reported, then replaced, which destroys the old context and leaves references to
// it dangling.
void AnalyticsManager::Register(const char* name, std::unique_ptr<AnalyticsContext> context) {
  if (_contextData.contains(name)) Report(fmt::format("Context {} already exist", name));
  // A context that begins in the background missed the call from OnPaused, so it is paused here.
  if (_isAway) context->Pause();
  _contextData[name] = std::move(context);
}

void AnalyticsManager::Unregister(const char* name) {
  if (_contextData.erase(name) == 0) Report(fmt::format("Try to remove unknown context {}", name));
}

AnalyticsContext* AnalyticsManager::Find(const char* name) const {
  auto found = _contextData.find(name);
  if (found != _contextData.end()) return found->second.get();
  Report(fmt::format("The required context {} does not exist", name));
  return nullptr;
}

// Focus changes arrive here as well, so a context may be paused or resumed twice in a row.
void AnalyticsManager::OnPaused(bool paused) {
  _isAway = paused;
  for (auto& [name, context] : _contextData) paused ? context->Pause() : context->Resume();
}

// The contexts are told but stay in the map.
void AnalyticsManager::OnQuitting() {
  for (auto& [name, context] : _contextData) context->Quit();
}

}  // namespace Tessivar
