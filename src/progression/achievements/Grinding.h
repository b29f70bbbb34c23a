#pragma once

#include "progression/achievements/GameCounter.h"
#include "progression/achievements/TessivarAchievementSystem.h"

namespace Tessivar {

// So many games of one mode. Its counter must have counted a game before this hears of its end.
class Grinding : public TessivarAchievementSystem {
 public:
  Grinding(Identity identity, GameMode gameMode, int32_t targetGameCount)
      : TessivarAchievementSystem(std::move(identity), {gameMode}), _targetGameCount(targetGameCount) {
    SubscribeToGames(&Grinding::OnGameDidComplete);
  }

  bool IsCounted() const override { return true; }

 private:
  float ComputeProgress() const override {
    return std::min(1.0f, static_cast<float>(GameCounter::Count(Modes().front())) / _targetGameCount);
  }
  void OnGameDidComplete(const GameDidCompleteNotification&) {
    if (GameCounter::Count(Modes().front()) >= _targetGameCount) Unlock();
  }

  int32_t _targetGameCount;
};

}  // namespace Tessivar
