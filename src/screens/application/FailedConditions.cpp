/*
 * Takes a failed condition through the log, a user report, an alert and, above Error, an
 * exception, in that order, so that the record is made before anything is thrown.
 */
#include "screens/application/FailedConditions.h"

#include <fmt/format.h>

#include <stdexcept>

#include "analytics/TsvrUserReporting.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"

namespace Tessivar {

void FailedConditions::Handle(QlorTester::Severity severity, const std::string& module, const std::string& message,
                              QlorTester::Code code, const Button& button) {
  using Severity = QlorTester::Severity;
  // Module "Table" with code 7 gives "Table-7"; without a code the module stands alone.
  auto title = code ? fmt::format("{}-{}", module, *code) : module;
  QlorLogger::Log(severity, title, message);
  try {
    TsvrUserReporting::CreateUserReport(title, message, QlorLogger::CallStack(), true, false);
  } catch (...) {
    // The report must not do more harm than what it is about.
  }
  if (severity < Severity::Error) return;
  // Without an alert, for instance on another thread, a fatal condition still throws below.
  if (CoreApplication::IsMainThread() && CoreApplication::HasInstance() && !CoreApplication::IsQuitting()) {
    AlertController::InstantiateAlertController(title, message)
        .AddAction(Text(button.text), button.style, button.action);
  }
  if (severity > Severity::Error) throw std::runtime_error(title + " - " + message);
}

}  // namespace Tessivar
