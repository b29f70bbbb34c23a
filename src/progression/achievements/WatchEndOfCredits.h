/*
 * Unlocks when the credits report that they have scrolled to their end. It has no game modes, so
 * it uses SubscribeTo directly: SubscribeToGames would drop every event for an empty list of
 * modes.
 */
#pragma once

#include "progression/achievements/TessivarAchievementSystem.h"
#include "screens/reading/CreditDisplayerManager.h"

namespace Tessivar {

class WatchEndOfCredits : public TessivarAchievementSystem {
 public:
  explicit WatchEndOfCredits(Identity identity) : TessivarAchievementSystem(std::move(identity)) {
    SubscribeTo(CreditDisplayerManager::kCreditsDidFinishToScrollNotification,
                [this](const Notification&) { Unlock(); });
  }
};

}  // namespace Tessivar
