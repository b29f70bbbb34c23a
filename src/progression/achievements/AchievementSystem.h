#pragma once

#include <map>
#include <string>

#include "foundation/NotificationCenter.h"

namespace Tessivar {

// One achievement: a small rule that watches what is announced in the application, and unlocks itself. Locked ones
// watch from their registration on; an unlocked one never again.
class AchievementSystem : public Engine::Entity {
 public:
  // Its subject is the achievement.
  static constexpr auto kAchievementUnlockedNotificationName = "AchievementUnlocked";

  struct Identity {
    int32_t id = 0;
    std::string tag;
    bool secret = false;
    bool isUnlocked = false;
  };

  explicit AchievementSystem(Identity identity) : _identity(std::move(identity)) {}
  AchievementSystem(const AchievementSystem&) = delete;

  int32_t Id() const { return _identity.id; }
  // What the account and the analytics know it by.
  const std::string& Tag() const { return _identity.tag; }
  // Nobody is to know of it before it is unlocked.
  bool Secret() const { return _identity.secret; }
  bool IsUnlocked() const { return _identity.isUnlocked; }
  // Whether the account is known to hold it.
  bool IsSync() const { return _isSync; }
  // Whether it is earned step by step.
  virtual bool IsCounted() const { return false; }
  // Between 0 and 1.
  float Progress() const { return IsUnlocked() ? 1 : ComputeProgress(); }

  void RegisterWithNotificationCenter(NotificationCenter& notifCenter);
  void UnRegisterWithNotificationCenter();
  void MarkAsUnlocked(bool fromServer, bool notify);
  void MarkAsSync() { _isSync = true; }

 protected:
  // One handler a name.
  void SubscribeTo(const std::string& eventName, NotificationHandler handler);
  virtual float ComputeProgress() const { return 0; }

 private:
  Identity _identity;
  bool _isSync = false;
  std::map<std::string, NotificationHandler> _notificationHandlerMap;
  NotificationCenter* _notificationCenter = nullptr;
};

}  // namespace Tessivar
