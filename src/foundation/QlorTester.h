#pragma once

#include <functional>
#include <optional>

#include "foundation/QlorLogger.h"

namespace Tessivar {

// Reports what should not have happened, and lets the caller go on:
//   if (!QlorTester::Test(index < count, Severity::Error, kModuleName, "Invalid index", 3)) return nullptr;
// The module and the code, numbered within the module, tell where a report comes from.
class QlorTester {
 public:
  using Severity = QlorLogger::Severity;
  using Code = std::optional<int32_t>;
  using TestFailedConditionHandler =
      std::function<void(Severity, const std::string& module, const std::string& message, Code)>;

  // Returns the condition. The message is built only when it does not hold.
  static bool Test(bool condition, Severity severity, std::string_view module, const LazyString& message,
                   Code code = {}) {
    if (!condition) Report(severity, module, message, code);
    return condition;
  }
  static void ReportWarning(std::string_view module, const LazyString& message, Code code = {}) {
    Report(Severity::Warning, module, message, code);
  }
  static void ReportError(std::string_view module, const LazyString& message, Code code = {}) {
    Report(Severity::Error, module, message, code);
  }
  static void ReportFatal(std::string_view module, const LazyString& message, Code code = {}) {
    Report(Severity::Fatal, module, message, code);
  }

  // Who gets the reports, on the reporting thread; none means the default handler.
  static TestFailedConditionHandler FailedConditionHandler();
  static void SetFailedConditionHandler(TestFailedConditionHandler handler);

  // Logs; in debug builds shows errors to the developer; throws a fatal one.
  static void DefaultFailedConditionHandler(Severity severity, const std::string& module, const std::string& message,
                                            Code code);

  // Shows an alert with one "Ok" button. The user interface supplies it; it is called on the main thread only.
  using AlertPresenter = std::function<void(const std::string& title, const std::string& message)>;
  static void SetAlertPresenter(AlertPresenter presenter);

 private:
  static void Report(Severity severity, std::string_view module, const LazyString& message, Code code);
};

}  // namespace Tessivar
