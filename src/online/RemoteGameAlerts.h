#pragma once

#include "engine/scene/Component.h"
#include "online/PushNotifications.h"

namespace Tessivar {

// Answers push messages about the user's games with an alert that leads to the game, or to its details. Beside the
// application.
class RemoteGameAlerts : public Engine::Component {
 public:
  void HandleRemoteGameNotification(const async::GameNotification& gameNotification, bool fromOstrelay);

 protected:
  void OnEnabled() override;

 private:
  using Notification = async::GameNotification;
  void GoOnline(const Notification& notification, bool fromOstrelay);
  void AskForGame(const Notification& notification);
  void ShowAlert(const Notification& notification, const async::StatusReport& report);
  static Engine::Routine WaitForMainScreenThenDisplayGame(async::StatusReport report);
  static Engine::Routine WaitForMainScreenThenDisplayGameDetails(async::StatusReport report);

  bool _hasOpenedLink = false;  // to the game server, for an alert
  Engine::RoutineHandle _way;   // to where the last alert leads
};

}  // namespace Tessivar
