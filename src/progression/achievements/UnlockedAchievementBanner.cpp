/*
 * Fills the banner with an achievement's picture and name, then plays its animation with a sound.
 * While it is on the screen, Hang moves it to the place that suits the open popup. When the
 * animation is over, the banner reports that it has gone and destroys its owner.
 */
#include "progression/achievements/UnlockedAchievementBanner.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/popups/EndOfGamePopup.h"
#include "screens/popups/EndOfSetPopup.h"

namespace Tessivar {

void UnlockedAchievementBanner::Describe(Engine::Fields& fields) {
  fields("achievementsUIData", _achievementsUIData);
  fields("clip", _animationClip);
  fields("icon", _icon);
  fields("label", _label);
  fields("hanging", _hanging);
  fields("set", _placeOnSet);
  fields("ranking", _placeOnRanking);
}

void UnlockedAchievementBanner::Hang() {
  auto& world = Engine::World::Current();
  // The ranking wins if both popups are there. With neither, the banner goes back to the parent it
  // had when created.
  auto& place = world.Find<EndOfGamePopup>() ? _placeOnRanking : world.Find<EndOfSetPopup>() ? _placeOnSet : _place;
  // Hang runs on every update, so the parent is set just when the place has changed.
  if (_hanging->Parent() != place.Get()) _hanging->SetParent(place.Get(), false);
}

void UnlockedAchievementBanner::Display(const AchievementSystem& achievementSystem) {
  _icon->SetSprite(_achievementsUIData->UnlockedSpriteForAchievementSystem(achievementSystem));
  _label->SetText(AchievementsUIData::LocalizedNameForAchievementSystem(achievementSystem));
  // Placed before the animation starts, so that it does not begin at the old place and jump on the
  // next update.
  Hang();
  auto playSound = [](AnimationBase&) {
    constexpr float kUntilItHangs = 0.6f;  // seconds
    // Without an audio manager the banner still shows, in silence.
    auto* audio = TessivarApplicationDelegate::Instance()->AudioManager();
    if (audio) audio->PlaySound("achievement-unlock", kUntilItHangs);
  };
  auto disappear = Guarded([this] {
    // Raised before the owner is destroyed, so listeners are called while the banner still exists.
    unlockedAchievementBannerDidDisappear();
    Owner().Destroy();
  });
  Owner().Find<AnimationManager>()->PlayAnimation(std::make_shared<AnimatorAnimation>(
      "UnlockedAchievementBanner", *_hanging, _animationClip, playSound, disappear));
}

}  // namespace Tessivar
