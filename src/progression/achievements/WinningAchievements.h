#pragma once

#include "progression/achievements/TessivarAchievementSystem.h"

namespace Tessivar {

// Those for whoever wins a game or a set.

class WinAGame : public PlayedAchievement {
 public:
  explicit WinAGame(Identity identity);

 private:
  void OnGameDidComplete(const GameDidCompleteNotification& event);
};

// With so many points at most.
class WinAGameWithLessThanXPts : public PlayedAchievement {
 public:
  WinAGameWithLessThanXPts(Identity identity, uint32_t points);

 private:
  void OnGameDidComplete(const GameDidCompleteNotification& event);

  uint32_t _points;
};

// In the last set.
class WinWithoutPlayingSingle : public PlayedAchievement {
 public:
  explicit WinWithoutPlayingSingle(Identity identity);

 private:
  void OnGameDidComplete(const GameDidCompleteNotification& event);
};

class WinSetWhileOneOpponentHasXCard : public PlayedAchievement {
 public:
  WinSetWhileOneOpponentHasXCard(Identity identity, uint32_t cardCountTarget);

 private:
  void OnGameSetDidComplete(const GameSetDidCompleteNotification& event);

  uint32_t _cardCountTarget;
};

// From one set to the next.
class FromLastToFirstPlace : public PlayedAchievement {
 public:
  explicit FromLastToFirstPlace(Identity identity);

 private:
  void OnGameSetDidComplete(const GameSetDidCompleteNotification& event);
};

// With at least so many in all.
class WinAGameSetWithOpponentsScoreGreaterThanXPts : public PlayedAchievement {
 public:
  WinAGameSetWithOpponentsScoreGreaterThanXPts(Identity identity, uint32_t pointsToValidate);

 private:
  void OnGameSetDidComplete(const GameSetDidCompleteNotification& event);

  uint32_t _pointsToValidate;
};

}  // namespace Tessivar
