/*
 * Keeps an achievement's handlers by event name and has them observe a notification centre from
 * registration until the unlock, whether they were added before or after registering.
 */
#include "progression/achievements/AchievementSystem.h"

#include <stdexcept>

namespace Tessivar {

void AchievementSystem::RegisterWithNotificationCenter(NotificationCenter& notifCenter) {
  if (IsUnlocked()) return;
  _notificationCenter = &notifCenter;
  for (auto& [name, handler] : _notificationHandlerMap) notifCenter.AddObserver(this, name, handler);
}

void AchievementSystem::UnRegisterWithNotificationCenter() {
  if (auto* center = std::exchange(_notificationCenter, nullptr)) center->RemoveObserver(this);
}

void AchievementSystem::SubscribeTo(const std::string& eventName, NotificationHandler handler) {
  if (IsUnlocked()) return;
  auto [entry, isNew] = _notificationHandlerMap.emplace(eventName, std::move(handler));
  // The map keeps the earlier handler, so a second one for the same name is refused aloud instead
  // of silently dropped.
  if (!isNew) throw std::invalid_argument(Tag() + " watches " + eventName + " already");
  if (_notificationCenter) _notificationCenter->AddObserver(this, eventName, entry->second);
}

void AchievementSystem::MarkAsUnlocked(bool fromServer, bool notify) {
  _identity.isUnlocked = true;
  _isSync = fromServer;
  // Posted after the flags are set, so observers find it unlocked, and before unregistering, which
  // clears the centre.
  if (_notificationCenter && notify) {
    _notificationCenter->PostNotification(kAchievementUnlockedNotificationName, this);
  }
  UnRegisterWithNotificationCenter();
}

}  // namespace Tessivar
