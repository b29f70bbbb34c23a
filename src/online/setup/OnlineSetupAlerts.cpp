/*
 * Shows a message in an alert with a single Ok button; ShowError supplies the standard error title
 * and leaves the rest to Show.
 */
#include "online/setup/OnlineSetupAlerts.h"

#include "foundation/Text.h"
#include "ui/AlertController.h"

namespace Tessivar {

void OnlineSetupAlerts::Show(const std::string& title, const std::string& message) {
  AlertController::InstantiateAlertController(title, message)
      .AddAction(Text("Standard.Alert.Ok"), AlertController::ButtonStyle::Default);
}

void OnlineSetupAlerts::ShowError(const std::string& error) { Show(Text("Standard.Error.Title"), error); }

}  // namespace Tessivar
