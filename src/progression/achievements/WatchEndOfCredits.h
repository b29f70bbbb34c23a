#pragma once

#include "progression/achievements/TessivarAchievementSystem.h"

namespace Tessivar {

class WatchEndOfCredits : public TessivarAchievementSystem {
 public:
  explicit WatchEndOfCredits(Identity identity) : TessivarAchievementSystem(std::move(identity)) {
    SubscribeTo("CreditsDidFinishToScroll", [this](const Notification&) { Unlock(); });
  }
};

}  // namespace Tessivar
