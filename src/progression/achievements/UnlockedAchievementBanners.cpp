/*
 * Queues unlocked achievements and shows their banners one at a time. Each notification adds to
 * the queue and starts DisplayNext, which does nothing while a banner is up. When that banner
 * disappears, its event starts DisplayNext again, until the queue is empty.
 */
#include "progression/achievements/UnlockedAchievementBanners.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void UnlockedAchievementBanners::Describe(Engine::Fields& fields) {
  fields("banner", _unlockedAchievementBannerTemplate);
}

void UnlockedAchievementBanners::OnEnabled() {
  WhileEnabled(CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, AchievementSystem::kAchievementUnlockedNotificationName,
      [this](const Notification& notification) { OnAchievementUnlocked(notification); }));
}

void UnlockedAchievementBanners::OnAchievementUnlocked(const Notification& notification) {
  auto* achievement = dynamic_cast<AchievementSystem*>(notification.Subject().Get());
  // Subjects of another type are passed over.
  if (!achievement) return;
  _unlockedAchievements.push_back(achievement);
  StartRoutine(DisplayNext());
}

Engine::Routine UnlockedAchievementBanners::DisplayNext() {
  // Puts the banner off until the frame's other work is done.
  co_await Engine::EndOfFrame();
  // Two unlocks in one frame start two routines. The first shows a banner and leaves the loop. The
  // second finds _banner set and leaves its achievement in the queue for later.
  while (!_banner && !_unlockedAchievements.empty()) {
    auto achievement = _unlockedAchievements.front();
    _unlockedAchievements.pop_front();
    // An achievement may have gone while it waited. Then _banner is still empty and the loop tries
    // the next one.
    if (achievement) Display(*achievement);
  }
}

void UnlockedAchievementBanners::Display(const AchievementSystem& achievement) {
  _banner = &_unlockedAchievementBannerTemplate.Instantiate();
  Engine::World::Current().KeepAcrossScenes(_banner->Owner());
  _banner->unlockedAchievementBannerDidDisappear.Subscribe(this, [this] {
    // Cleared by hand, since the event comes before the banner is destroyed. DisplayNext needs it
    // empty to go on.
    _banner = nullptr;
    StartRoutine(DisplayNext());
  });
  // Subscribed first, so that the end of the banner cannot be missed.
  _banner->Display(achievement);
}

}  // namespace Tessivar
