#pragma once

#include <string>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/scene/DataAsset.h"
#include "progression/achievements/AchievementSystem.h"

namespace Tessivar {

// How achievements are shown: a picture by day for those that are unlocked, by night for the others, and their texts.
class AchievementsUIData : public Engine::DataAsset {
 public:
  // None when the data lack the achievement.
  Engine::Sprite LockedSpriteForAchievementSystem(const AchievementSystem& achievementSystem) const;
  Engine::Sprite UnlockedSpriteForAchievementSystem(const AchievementSystem& achievementSystem) const;
  static std::string LocalizedNameForAchievementSystem(const AchievementSystem& achievementSystem);
  static std::string LocalizedDescriptionForAchievementSystem(const AchievementSystem& achievementSystem);

  void Describe(Engine::Fields& fields) override;

 private:
  struct AchievementBuiltInData {
    int32_t identifier = 0;
    Engine::Sprite lockedSprite, unlockedSprite;
    void Describe(Engine::Fields& fields);
  };
  const AchievementBuiltInData* BuiltInDataForAchievementSystem(const AchievementSystem& achievementSystem) const;

  std::vector<AchievementBuiltInData> _achievementsBuiltInData;
};

}  // namespace Tessivar
