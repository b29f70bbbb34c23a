#pragma once

#include "foundation/NotificationCenter.h"
#include "screens/table/GameControllerNotifications.h"

namespace Tessivar {

// Counts the games of one mode that are played to their end on this device.
class GameCounter : public Engine::Entity {
 public:
  GameCounter(GameMode gameMode, NotificationCenter& notifCenter);
  static int32_t Count(GameMode gameMode);

 private:
  void OnGameDidComplete(const GameDidCompleteNotification& event);

  GameMode _gameMode;
};

}  // namespace Tessivar
