#pragma once

#include <string>

#include "server/OstrelayHelper.h"

namespace Tessivar {

// What the online setup screens tell when something was refused or went wrong.
class OnlineSetupAlerts {
 public:
  static void Show(const std::string& title, const std::string& message);
  static void ShowError(const std::string& error);
  static void ShowError(async::ErrorCode error) { ShowError(OstrelayHelper::NameOf(error)); }
};

}  // namespace Tessivar
