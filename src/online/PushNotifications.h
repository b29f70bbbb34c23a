#pragma once

#include "foundation/Notification.h"
#include "online/IPushService.h"
#include "server/Protocol.h"

namespace Tessivar {

// The game server tells of one of the user's games.
class OstrelayNotification : public Notification {
 public:
  static constexpr auto Identifier = "OstrelayNotification";

  OstrelayNotification(async::GameNotification gameNotification, bool fromOstrelay)
      : Notification(Identifier), _gameNotification(std::move(gameNotification)), _fromOstrelay(fromOstrelay) {}
  const async::GameNotification& GameNotification() const { return _gameNotification; }
  // It came over the link to the game server, not as a push message.
  bool FromOstrelay() const { return _fromOstrelay; }

 private:
  async::GameNotification _gameNotification;
  bool _fromOstrelay;
};

// Any other push message.
class PushNotification : public Notification {
 public:
  static constexpr auto Identifier = "PushNotification";

  explicit PushNotification(IPushService::MessageData messageData)
      : Notification(Identifier), _messageData(std::move(messageData)) {}
  const IPushService::MessageData& MessageData() const { return _messageData; }

 private:
  IPushService::MessageData _messageData;
};

}  // namespace Tessivar
