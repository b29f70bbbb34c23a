/*
 * Finds the sprites and texts of an achievement by its identifier. The sprites come from a list
 * filled by a data file and searched anew on each call. Names and descriptions need no such entry,
 * since their text keys are built from the identifier alone, so those functions are static.
 */
#include "progression/achievements/AchievementsUIData.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"
#include "foundation/Text.h"

namespace Tessivar {

void AchievementsUIData::AchievementBuiltInData::Describe(Engine::Fields& fields) {
  fields("identifier", identifier);
  fields("locked", lockedSprite);
  fields("unlocked", unlockedSprite);
}

void AchievementsUIData::Describe(Engine::Fields& fields) { fields("achievements", _achievementsBuiltInData); }

// The first entry with the identifier wins. A missing one is logged and gives null, which both
// sprite functions turn into a default sprite. The result points into the list and is owned by it.
const AchievementsUIData::AchievementBuiltInData* AchievementsUIData::BuiltInDataForAchievementSystem(
    const AchievementSystem& achievementSystem) const {
  auto& all = _achievementsBuiltInData;
  auto found =
      std::find_if(all.begin(), all.end(), [&](auto& data) { return data.identifier == achievementSystem.Id(); });
  if (found != all.end()) return &*found;
  QlorLogger::Error("AchievementsUIData",
                    "Missing built in data for achievement " + std::to_string(achievementSystem.Id()));
  return nullptr;
}

Engine::Sprite AchievementsUIData::LockedSpriteForAchievementSystem(const AchievementSystem& achievementSystem) const {
  auto* data = BuiltInDataForAchievementSystem(achievementSystem);
  return data ? data->lockedSprite : Engine::Sprite();
}

Engine::Sprite AchievementsUIData::UnlockedSpriteForAchievementSystem(
    const AchievementSystem& achievementSystem) const {
  auto* data = BuiltInDataForAchievementSystem(achievementSystem);
  return data ? data->unlockedSprite : Engine::Sprite();
}

std::string AchievementsUIData::LocalizedNameForAchievementSystem(const AchievementSystem& achievementSystem) {
  // Identifier 12 looks up "12.Name", so changing an achievement's number also means renaming its
  // texts.
  return Text(std::to_string(achievementSystem.Id()) + ".Name");
}

std::string AchievementsUIData::LocalizedDescriptionForAchievementSystem(const AchievementSystem& achievementSystem) {
  return Text(std::to_string(achievementSystem.Id()) + ".Description");
}

}  // namespace Tessivar
