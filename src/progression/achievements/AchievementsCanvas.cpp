/*
 * Shows a note about the achievement whose button is selected. OnCreated equips the buttons and
 * begins without a selection. While the screen is enabled, a button's notification brings its
 * achievement to DisplayAchievement, and OnUpdate hides the note once no toggle is on.
 */
#include "progression/achievements/AchievementsCanvas.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "progression/achievements/AchievementButton.h"

namespace Tessivar {

void AchievementsCanvas::Describe(Engine::Fields& fields) {
  ReturningScreen::Describe(fields);
  fields("achievementsUIData", _achievementsUIData);
  fields("toggles", _toggles);
  fields("note", _note);
  fields("name", _achievementNameLabel);
  fields("description", _achievementDescriptionLabel);
  fields("progress", _progress);
  fields("pearl", _pearl);
}

void AchievementsCanvas::OnCreated() {
  ReturningScreen::OnCreated();
  for (auto* button : Owner().FindAllInChildren<AchievementButton>(true)) {
    // The buttons need both when they are created, as they draw themselves right then.
    button->Init(*_achievementsUIData, *Main().AnimationManager());
  }
  DisplayAchievement(nullptr);
}

void AchievementsCanvas::OnEnabled() {
  ReturningScreen::OnEnabled();
  WhileEnabled(CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, AchievementButton::kAchievementSelectedNotification, [this](const Notification& notification) {
        DisplayAchievement(dynamic_cast<AchievementSystem*>(notification.Subject().Get()));
      }));
}

void AchievementsCanvas::OnUpdate() {
  // Switching a toggle off posts nothing, so this is where it is noticed. Once the note is hidden,
  // the first test spares further calls.
  if (_note->IsActive() && !_toggles->IsAnyOn()) DisplayAchievement(nullptr);
}

void AchievementsCanvas::DisplayAchievement(const AchievementSystem* achievement) {
  _note->SetActive(achievement != nullptr);
  if (!achievement) return _toggles->TurnAllOff();
  _achievementNameLabel->SetText(AchievementsUIData::LocalizedNameForAchievementSystem(*achievement));
  _achievementDescriptionLabel->SetText(AchievementsUIData::LocalizedDescriptionForAchievementSystem(*achievement));
  _progress->SetActive(achievement->IsCounted());
  float progress = achievement->Progress();
  // Equal anchors pin the pearl to a single point: a progress of 0.25 puts it at a quarter of its
  // parent's width, at half height.
  _pearl->Transform().SetAnchors({progress, 0.5f}, {progress, 0.5f});
}

}  // namespace Tessivar
