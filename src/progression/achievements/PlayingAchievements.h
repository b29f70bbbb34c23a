#pragma once

#include "progression/achievements/TessivarAchievementSystem.h"

namespace Tessivar {

// Those for a single move.

// The winner of a set gives the loser back the very card that he got from him.
class GiveBackCard : public PlayedAchievement {
 public:
  explicit GiveBackCard(Identity identity);

 private:
  void OnPlayerDidGiveCard(const PlayerDidGiveCardNotification& event);
};

class PlayPhoenixFullHouse : public PlayedAchievement {
 public:
  explicit PlayPhoenixFullHouse(Identity identity);

 private:
  void OnPlayerDidPlay(const PlayerDidPlayNotification& event);
};

class PlayCombination : public PlayedAchievement {
 public:
  PlayCombination(Identity identity, RulesEngine::Hand::Combination combinationTarget);

 private:
  void OnPlayerDidPlay(const PlayerDidPlayNotification& event);

  RulesEngine::Hand::Combination _combinationTarget;
};

// Four cards or more of one value, played on so many others of that kind in a row.
class BetterTsvr : public PlayedAchievement {
 public:
  BetterTsvr(Identity identity, uint32_t beatenCount);

 private:
  void OnPlayerDidPlay(const PlayerDidPlayNotification& event);

  uint32_t _beatenCount;
};

}  // namespace Tessivar
