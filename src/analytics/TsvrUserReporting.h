#pragma once

#include <memory>
#include <string>

#include "analytics/TsvrReportingPlatform.h"

namespace Tessivar {

// Tells the makers of what should never happen, with the solo game as it was saved. One report at a time: what comes
// meanwhile, from another thread or without a running application, is dropped.
class TsvrUserReporting {
 public:
  using UserReport = Tessivar::UserReport;

  static void CreateUserReport(const std::string& codeError, const std::string& message, const std::string& stackTrace,
                               bool directlySubmit, bool takeScreenshot);
  static void SubmitUserReport();
  static void CancelUserReport();

  static bool IsUserReportingAllowed();
  static bool CanCreateANewReport();
  static bool IsSubmitting() { return State().isSubmitting; }

  // Made last, and neither sent nor cancelled yet.
  static std::shared_ptr<UserReport> CurrentUserReport() { return State().report; }
  static void SetCurrentUserReport(std::shared_ptr<UserReport> report) { State().report = std::move(report); }

 private:
  struct Reporting {
    bool isSubmitting = false, isCreatingUserReport = false;
    int requestNumber = 0;  // a report that was cancelled meanwhile is not taken
    std::shared_ptr<UserReport> report;
    std::shared_ptr<TsvrReportingPlatform> platform;  // once set up
  };
  static Reporting& State();
  static void SetUp();
  static void EnsureEventSystem();
  static void Fill(UserReport& report, const std::string& codeError, const std::string& message,
                   const std::string& stackTrace);
};

}  // namespace Tessivar
