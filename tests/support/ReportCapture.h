#pragma once

#include <string>
#include <vector>

#include "foundation/QlorTester.h"

// Collects the failed checks reported while it lives, as "Module-code message".
struct ReportCapture {
  ReportCapture() {
    Tessivar::QlorTester::SetFailedConditionHandler(
        [this](auto, const std::string& module, const std::string& message, auto code) {
          reports.push_back(module + "-" + (code ? std::to_string(*code) : "") + " " + message);
        });
  }
  ~ReportCapture() { Tessivar::QlorTester::SetFailedConditionHandler({}); }

  std::vector<std::string> reports;
};
