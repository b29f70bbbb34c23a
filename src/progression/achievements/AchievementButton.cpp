/*
 * Draws one achievement as a toggle, with a sprite for locked or unlocked and a frame for the
 * selection. Init has to come before OnCreated, which finds the achievement by its identifier and
 * draws it at once with the given sprites. Switching the toggle on posts the achievement to the
 * notification centre, and each change of the toggle redraws the button.
 */
#include "progression/achievements/AchievementButton.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "progression/achievements/AchievementManager.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void AchievementButton::Describe(Engine::Fields& fields) {
  fields("identifier", _achievementIdentifier);
  fields("frame", _selectionFrame);
  fields("toggle", _toggle);
  fields("image", _image);
  fields("Select", &AchievementButton::Select);
  fields("OnValueChanged", &AchievementButton::OnValueChanged);
}

void AchievementButton::Init(const AchievementsUIData& achievementsUIData, AnimationManager& animationManager) {
  _achievementsUIData = &achievementsUIData;
  _animationManager = &animationManager;
}

void AchievementButton::OnCreated() {
  // The identifier must belong to a registered achievement: for others the manager gives null, and
  // UpdateState dereferences the result.
  _achievementSystem = TessivarApplicationDelegate::Instance()->AchievementManager()->AchievementSystemForIdentifier(
      _achievementIdentifier);
  UpdateState();
}

void AchievementButton::OnValueChanged(bool selected) {
  if (selected) {
    CoreApplication::Instance()->NotificationCenter().PostNotification(kAchievementSelectedNotification,
                                                                       _achievementSystem.Get());
  }
  UpdateState();
}

void AchievementButton::UpdateState() {
  auto& achievement = *_achievementSystem;
  if (achievement.IsUnlocked()) {
    _image->SetSprite(_achievementsUIData->UnlockedSpriteForAchievementSystem(achievement));
  } else if (achievement.Secret()) {
    Owner().SetActive(false);
  } else {
    _image->SetSprite(_achievementsUIData->LockedSpriteForAchievementSystem(achievement));
  }
  if (!_toggle->IsOn()) return _selectionFrame->SetActive(false);
  // The animation can still run when the frame is gone, so both functions hold their own reference
  // to it and test it on each call.
  auto show = [frame = _selectionFrame](AnimationBase&) {
    if (frame) frame->SetActive(true);
  };
  auto shrink = [frame = _selectionFrame](LambdaAnimation&, float progress) {
    constexpr float kFirstScale = 1.05f;
    // The frame shrinks from 1.05 to its normal size: halfway, the scale is 1.05 - 0.05 * 0.5 =
    // 1.025.
    if (frame) frame->Transform().SetLocalScale(Engine::Vec3(kFirstScale + (1 - kFirstScale) * progress));
  };
  _animationManager->PlayAnimation(std::make_shared<LambdaAnimation>(
      "Display Achievement Frame", 0.1f, show, shrink, nullptr, LambdaAnimation::TimingFunction::EaseOut));
}

}  // namespace Tessivar
