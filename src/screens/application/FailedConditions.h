#pragma once

#include "foundation/QlorTester.h"
#include "ui/AlertController.h"

namespace Tessivar {

// What every screen does about a condition that failed: it is logged and reported, and from errors on the player is
// told.
class FailedConditions {
 public:
  // The one button of the alert; its text is a key.
  struct Button {
    const char* text;
    AlertController::ButtonStyle style;
    AlertController::Action action = {};
  };
  // Throws after a fatal one.
  static void Handle(QlorTester::Severity severity, const std::string& module, const std::string& message,
                     QlorTester::Code code, const Button& button);
};

}  // namespace Tessivar
