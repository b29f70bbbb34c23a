/*
 * Collects frame timings, screenshots and report requests, and turns them into reports that are
 * posted as CBOR. Requests are only queued when they are made; Update, called once a frame,
 * samples the timings, takes the wanted pictures and then makes the wanted reports, in that order.
 * What goes into the metadata and how a body is posted is left to the configured platform.
 */
#include "analytics/UserReportClient.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Http.h"
#include "engine/scene/World.h"
#include "foundation/OutsideServices.h"

namespace Tessivar {

namespace {

// Pairs become a list of objects and not one object, which keeps their order and allows a name to
// occur twice. No pairs give an empty list.
nlohmann::ordered_json ToJson(const UserReport::Pairs& pairs) {
  auto list = nlohmann::ordered_json::array();
  for (auto& [name, value] : pairs) list.push_back({{"name", name}, {"value", value}});
  return list;
}

// The report must have device metadata, because the pointer is followed without a test.
std::string ToText(const UserReport& report) {
  nlohmann::ordered_json json = {{"projectIdentifier", report.projectIdentifier},
                                 {"deviceMetadata", *report.deviceMetadata},
                                 {"dimensions", ToJson(report.dimensions)},
                                 {"fields", ToJson(report.fields)},
                                 {"measures", report.measures}};
  for (auto& attachment : report.attachments) {
    // The first attachment turns the missing entry into an array; a report without attachments has
    // no such key.
    json["attachments"].push_back({{"name", attachment.name},
                                   {"fileName", attachment.fileName},
                                   {"contentType", attachment.contentType},
                                   {"data", nlohmann::ordered_json::binary_t(std::vector<uint8_t>(
                                                attachment.bytes.begin(), attachment.bytes.end()))}});
  }
  // CBOR carries the binary data as raw bytes, so the text returned may contain zero bytes and is
  // not readable JSON.
  auto bytes = nlohmann::ordered_json::to_cbor(json);
  return {bytes.begin(), bytes.end()};
}

}  // namespace

// Makes a new map on each call, so additions for one report do not reach another. The "Platform"
// entry is the one TsvrUserReporting looks up for its dimensions.
std::shared_ptr<UserReportPlatform::Metadata> UserReportPlatform::GetDeviceMetadata() {
  auto& device = Engine::Device::Current();
  return std::make_shared<Metadata>(Metadata{{"Platform", device.platformName},
                                             {"OperatingSystem", device.osFamily + " " + device.osVersion},
                                             {"DeviceModel", device.model}});
}

void UserReportPlatform::Post(const std::string& address, const std::string& contentType, const std::string& body,
                              std::function<void()> onDone) {
  Engine::HttpRequest request;
  request.method = "POST";
  request.url = address;
  request.headers = {{"Content-Type", contentType}};
  request.body = body;
  // The response is not examined: onDone tells that the request is over, not that it was accepted.
  // It may be empty, as it is for the ping.
  Engine::Http::Send(std::move(request), [onDone](const Engine::HttpResponse&) {
    if (onDone) onDone();
  });
}

UserReportClient& UserReportClient::Current() {
  static UserReportClient client;
  return client;
}

void UserReportClient::Configure(std::shared_ptr<UserReportPlatform> platform) {
  // Null selects the plain platform, as MakeReport and SendReport use _platform without testing
  // it.
  _platform = platform ? std::move(platform) : std::make_shared<UserReportPlatform>();
}

std::string UserReportClient::ProjectIdentifier() const { return OutsideServices::Current().userReports.project; }

std::string UserReportClient::AddressOf(const std::string& operation) const {
  auto& service = OutsideServices::Current().userReports;
  // An empty result means that the service is not configured, and callers then post nothing.
  if (service.address.empty() || service.project.empty()) return "";
  return service.address + "/api/userreporting/projects/" + service.project + "/" + operation;
}

void UserReportClient::TakeScreenshot(int32_t maximumWidth, int32_t maximumHeight) {
  _wantedPictures.push_back({maximumWidth, maximumHeight});
}

void UserReportClient::CreateReport(ReportCompletion onDone) { _wantedReports.push_back(std::move(onDone)); }

void UserReportClient::SendReport(const UserReport& report, std::function<void()> onDone) {
  std::string address = AddressOf("reports");
  // Still calls onDone, and does so before returning, so that the submitter can leave its sending
  // state.
  if (address.empty()) return onDone();
  _platform->Post(address, "application/cbor", ToText(report), std::move(onDone));
}

void UserReportClient::Update() {
  TakeSamples();
  // The queue is emptied before the loop, here and for the reports below, so a callback can safely
  // queue another request; that one waits for the next Update.
  for (auto [width, height] : std::exchange(_wantedPictures, {})) {
    if (_screenshot) _pictures.push_back(_screenshot(width, height));
  }
  for (auto& onDone : std::exchange(_wantedReports, {})) onDone(TryMakeReport());
}

// Turns an exception into a null report, so that the requester's callback still runs and the other
// queued reports are still made.
std::shared_ptr<UserReport> UserReportClient::TryMakeReport() {
  try {
    return MakeReport();
  } catch (...) {
    Engine::Log::Error("A user report can't be made: " + Engine::Log::CurrentException());
    return nullptr;
  }
}

void UserReportClient::TakeSamples() {
  if (!Engine::World::Exists()) return;
  auto& timings = Engine::World::Current().Timings();
  const std::pair<const char*, float> samples[] = {{"LateBehaviourUpdate", timings.lateUpdate},
                                                   {"BehaviourUpdate", timings.update},
                                                   {"Camera.Render", timings.drawing},
                                                   {"Overhead", timings.overhead},
                                                   {"WaitForRenderJobs", timings.waitingForDisplay},
                                                   {"WaitForTargetFPS", timings.waitingForTargetRate}};
  for (auto& [name, milliseconds] : samples) {
    // Sum and count grow with every frame, and MakeReport divides them: frames of 16 and 18
    // milliseconds give 34 / 2 = 17.
    _samples[name].sum += milliseconds;
    ++_samples[name].count;
  }
}

std::shared_ptr<UserReport> UserReportClient::MakeReport() {
  auto report = std::make_shared<UserReport>();
  report->projectIdentifier = ProjectIdentifier();
  report->deviceMetadata = _platform->GetDeviceMetadata();
  for (auto& [sampler, name] : _platform->GetSamplerNames()) {
    // Samplers that are unknown or have no samples yet are skipped, which also avoids a division
    // by zero.
    if (auto found = _samples.find(sampler); found != _samples.end() && found->second.count > 0) {
      report->measures[name] = static_cast<float>(found->second.sum / found->second.count);
    }
  }
  // Takes all pictures collected so far and leaves none behind, so the next report does not repeat
  // them.
  for (auto& picture : std::exchange(_pictures, {})) {
    report->attachments.push_back({"Screenshot", "Screenshot.png", "image/png", picture});
  }
  return report;
}

}  // namespace Tessivar
