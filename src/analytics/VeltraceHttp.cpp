/*
 * Turns each analytics event into a JSON record and posts it as a form with the key. LogEvent
 * builds the record on the calling side through MakeRecord, which lays the event's own fields over
 * a copy of the cached device fields. Send then waits for the answer in a routine of its own, so
 * the caller never learns of a failure, which goes to the log.
 */
#include "analytics/VeltraceHttp.h"

#include <fmt/format.h>

#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Network.h"
#include "foundation/CoreApplication.h"
#include "foundation/OutsideServices.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "VeltraceHttp";

// Compact, on one line. Text that is not valid UTF-8 gets replacement characters; the default
// handler would throw instead.
std::string ToText(const Properties& properties) {
  return properties.dump(-1, ' ', false, Properties::error_handler_t::replace);
}

// An IPv6 address that others can reach, else an IPv4 one.
Properties OwnAddress() {
  Properties address;
  for (auto& own : Engine::Network::OwnAddresses()) {
    if (own.isIPv6 && own.kind == Engine::Network::Address::Kind::Ordinary) address = own.text;
    if (!own.isIPv6 && address.is_null()) address = own.text;
  }
  return address;
}

}  // namespace

void VeltraceHttp::LogEvent(const std::string& eventType, const Properties& eventProperties) {
  auto& address = OutsideServices::Current().analytics.address;
  if (_apiKey.empty() || address.empty()) return;
  std::string event = ToText(MakeRecord(eventType, eventProperties));
  Engine::HttpRequest request;
  request.method = "POST";
  request.url = address + "/httpapi";
  request.SetForm({{"api_key", _apiKey}, {"event", event}});
  QlorLogger::Trace(kModuleName, [&] { return "LogEvent " + event; });
  CoreApplication::ExecuteRoutine(Send(std::move(request)));
}

// Static and given its request by value: the routine's frame owns what it needs and does not
// depend on the sender staying alive.
Engine::Routine VeltraceHttp::Send(Engine::HttpRequest request) {
  auto transfer = Engine::Http::Send(request);
  Engine::HttpDone done(transfer);
  co_await done;
  auto& response = transfer->Response();
  if (response.Succeeded()) co_return;
  QlorLogger::Error(kModuleName,
                    [&] { return fmt::format("LogEvent Error [{}] {}", response.status, response.error); });
}

Properties VeltraceHttp::MakeRecord(const std::string& eventType, const Properties& eventProperties) {
  Properties record = FixedProperties();
  record["user_id"] = _userId ? Properties(*_userId) : Properties();
  record["time"] = Engine::Clock::UnixSeconds();
  // Counted from 0 for each sender; events dropped for want of a key or an address use up no
  // number.
  record["event_id"] = _eventId++;
  record["event_type"] = eventType;
  record["event_properties"] = eventProperties;
  record["user_properties"] = _userProperties;
  return record;
}

// Null marks the fields as not made yet. Once made they stay: a later change of language or
// network does not show, and session_id remains the time of the first record.
const Properties& VeltraceHttp::FixedProperties() {
  if (!_fixedProperties.is_null()) return _fixedProperties;
  auto& device = Engine::Device::Current();
  auto* texts = CoreApplication::HasInstance() ? CoreApplication::Instance()->LocalizationManager() : nullptr;
  _fixedProperties = {{"device_id", Engine::Device::Id()},
                      {"app_version", device.productVersion},
                      {"platform", device.osFamily},
                      {"os_name", device.osPlatform},
                      {"os_version", device.osVersion},
                      {"device_model", device.model},
                      {"language", texts ? Properties(texts->CurrentLanguageCode()) : Properties()},
                      {"ip", OwnAddress()},
                      {"session_id", Engine::Clock::UnixSeconds()}};
  return _fixedProperties;
}

void VeltraceHttp::UpdateUserProperties(const Properties& userProperties) {
  _userProperties = Merge(userProperties, _userProperties);
}

}  // namespace Tessivar
