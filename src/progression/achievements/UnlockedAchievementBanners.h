#pragma once

#include <deque>

#include "engine/scene/Template.h"
#include "progression/achievements/UnlockedAchievementBanner.h"

namespace Tessivar {

// Beside the application: shows a banner for each achievement that is unlocked, one after another. They stay when the
// scene changes.
class UnlockedAchievementBanners : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void OnAchievementUnlocked(const Notification& notification);
  Engine::Routine DisplayNext();
  void Display(const AchievementSystem& achievement);

  Engine::Template<UnlockedAchievementBanner> _unlockedAchievementBannerTemplate;
  std::deque<Engine::Ref<AchievementSystem>> _unlockedAchievements;
  Engine::Ref<UnlockedAchievementBanner> _banner;
};

}  // namespace Tessivar
