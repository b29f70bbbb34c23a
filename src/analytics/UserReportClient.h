#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "analytics/UserReport.h"

namespace Tessivar {

// What a game may add to the client of the user-report service.
class UserReportPlatform {
 public:
  using Metadata = std::map<std::string, std::string>;

  virtual ~UserReportPlatform() = default;

  // Shared with the report: later entries still count until it is sent.
  virtual std::shared_ptr<Metadata> GetDeviceMetadata();
  // From the engine's timings to the names that they are reported under.
  virtual Metadata GetSamplerNames() { return {}; }
  virtual void Post(const std::string& address, const std::string& contentType, const std::string& body,
                    std::function<void()> onDone);
};

// The client of the user-report service: makes reports and sends them. Without an address and a project, nothing is
// sent and every sending fails quietly. Main thread only.
class UserReportClient {
 public:
  static UserReportClient& Current();

  void Configure(std::shared_ptr<UserReportPlatform> platform);
  UserReportPlatform& Platform() { return *_platform; }
  std::string ProjectIdentifier() const;
  // Of the service for the project: "ping" or "reports"; empty when nothing may be sent.
  std::string AddressOf(const std::string& operation) const;

  // Pictures show the last whole frame, and go with the next report.
  using Screenshot = std::function<std::string(int32_t maximumWidth, int32_t maximumHeight)>;
  void SetScreenshot(Screenshot screenshot) { _screenshot = std::move(screenshot); }
  void TakeScreenshot(int32_t maximumWidth, int32_t maximumHeight);

  using ReportCompletion = std::function<void(std::shared_ptr<UserReport>)>;
  // Completed in a later Update; with none when the report can't be made.
  void CreateReport(ReportCompletion onDone);
  // `onDone` comes whether it arrived or not.
  void SendReport(const UserReport& report, std::function<void()> onDone);

  // Once a frame: samples the engine's timings and does what is pending.
  void Update();

 private:
  struct Sample {
    double sum = 0;
    int count = 0;
  };

  void TakeSamples();
  std::shared_ptr<UserReport> TryMakeReport();
  std::shared_ptr<UserReport> MakeReport();

  std::shared_ptr<UserReportPlatform> _platform = std::make_shared<UserReportPlatform>();
  Screenshot _screenshot;
  std::vector<std::pair<int32_t, int32_t>> _wantedPictures;  // width and height
  std::vector<std::string> _pictures;
  std::vector<ReportCompletion> _wantedReports;
  std::map<std::string, Sample> _samples;
};

}  // namespace Tessivar
