#pragma once

#include "engine/core/Routine.h"
#include "online/PushNotifications.h"

namespace Tessivar {

// Receives push messages and posts them in the application. It also tells the game server's client where messages
// reach this device.
class PushNotificationManager : public Engine::Entity {
 public:
  explicit PushNotificationManager(std::shared_ptr<IPushService> service);

 private:
  void OnChecked(const std::string& status);
  void OnPushTokenReceived(const std::string& token);
  void OnPushMessageReceived(const std::optional<IPushService::MessageData>& message);
  // Of messages that come in quick succession only the last one counts.
  static Engine::Routine SendNotificationWithDelay(Engine::Ref<PushNotificationManager> manager, std::string data,
                                                   int32_t number);
  void SendNotificationFromOstrelay(const std::string& data);
  void SendNotification(const IPushService::MessageData& data);

  std::shared_ptr<IPushService> _service;
  int32_t _delayedRequest = 0;
};

}  // namespace Tessivar
