#pragma once

#include "progression/achievements/AchievementManagerDelegate.h"
#include "progression/achievements/GameCounter.h"

namespace Tessivar {

// This game's achievements.
class TessivarAchievementManagerDelegate : public AchievementManagerDelegate {
 public:
  explicit TessivarAchievementManagerDelegate(NotificationCenter& notifCenter);

 private:
  // They hear of a game's end before the achievements do.
  GameCounter _soloGames, _passAndPlayGames;
};

}  // namespace Tessivar
