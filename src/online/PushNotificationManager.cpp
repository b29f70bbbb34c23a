/*
 * Connects the device's push service with the application. Once the service is found available,
 * its token goes to the authentication workflow and its messages are posted in the notification
 * center. Messages with a "data" entry are held back briefly and decoded as game notifications,
 * others are posted at once as they are.
 */
#include "online/PushNotificationManager.h"

#include "engine/core/Base64.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "NotificationManager";

void Post(const Notification& notification) {
  CoreApplication::Instance()->NotificationCenter().PostNotification(notification);
}

}  // namespace

PushNotificationManager::PushNotificationManager(std::shared_ptr<IPushService> service) : _service(std::move(service)) {
  if (!_service) {
    QlorLogger::Info(kModuleName, "There is no push service on this device");
    return;
  }
  // The answer may come after the manager is gone, so the callback holds a Ref and checks it.
  _service->CheckDependencies([self = Engine::Ref<PushNotificationManager>(this)](const std::string& status) {
    if (self) self->OnChecked(status);
  });
}

void PushNotificationManager::OnChecked(const std::string& status) {
  // Any other status ends it here: nothing is subscribed and no permission is asked.
  if (status != "available") {
    return QlorLogger::Error(kModuleName, "Could not resolve all dependencies of the push service: " + status);
  }
  QlorLogger::Warning(kModuleName, "The push service is initialised");
  // Subscribed before permission is requested, so that a token or message that follows finds its
  // handler.
  _service->TokenReceived.Subscribe(this, &PushNotificationManager::OnPushTokenReceived);
  _service->MessageReceived.Subscribe(this, &PushNotificationManager::OnPushMessageReceived);
  _service->RequestPermission();
}

void PushNotificationManager::OnPushTokenReceived(const std::string& token) {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  auto* authentication = manager ? manager->AuthenticationWorkflow() : nullptr;
  if (authentication) authentication->PushNotificationToken = token;
}

void PushNotificationManager::OnPushMessageReceived(const std::optional<IPushService::MessageData>& message) {
  if (!message) return;
  auto data = message->find("data");
  if (data == message->end()) return SendNotification(*message);
  // Each message takes the next number. If number 2 comes within 0.3 seconds of number 1, the
  // first routine wakes, finds 2 in _delayedRequest and drops its message.
  CoreApplication::ExecuteRoutine(SendNotificationWithDelay(this, data->second, ++_delayedRequest));
}

Engine::Routine PushNotificationManager::SendNotificationWithDelay(Engine::Ref<PushNotificationManager> manager,
                                                                   std::string data, int32_t number) {
  constexpr double kDelay = 0.3;
  co_await Engine::Seconds(kDelay);
  if (manager && manager->_delayedRequest == number) manager->SendNotificationFromOstrelay(data);
}

void PushNotificationManager::SendNotificationFromOstrelay(const std::string& data) {
  async::GameNotification notification;
  auto bytes = Engine::Base64::Decode(data);
  // Text that can't be decoded and bytes that can't be parsed end alike: an error is logged and
  // nothing is posted.
  if (!bytes || !notification.ParseFromString(*bytes)) {
    return QlorLogger::Error(kModuleName, "A push message from Ostrelay can't be read");
  }
  QlorLogger::Info(kModuleName,
                   [&] { return "Receive PushNotification from Ostrelay " + notification.ShortDebugString(); });
  Post(OstrelayNotification(std::move(notification), false));
}

void PushNotificationManager::SendNotification(const IPushService::MessageData& data) {
  QlorLogger::Info(kModuleName, "Receive PushNotification ");
  Post(PushNotification(data));
}

}  // namespace Tessivar
