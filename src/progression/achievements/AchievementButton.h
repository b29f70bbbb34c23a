#pragma once

#include "engine/drawing/Image.h"
#include "engine/widgets/Toggle.h"
#include "progression/achievements/AchievementsUIData.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// The porthole of one achievement. A secret one has none until it is unlocked.
class AchievementButton : public Engine::Component {
 public:
  static constexpr auto kAchievementSelectedNotification = "AchievementSelectedNotification";

  int32_t AchievementIdentifier() const { return _achievementIdentifier; }
  // Given by the screen, before the porthole is created.
  void Init(const AchievementsUIData& achievementsUIData, AnimationManager& animationManager);

  void Select() { _toggle->SetOn(true); }
  void OnValueChanged(bool selected);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  void UpdateState();

  int32_t _achievementIdentifier = 0;
  Engine::Ref<AchievementSystem> _achievementSystem;
  Engine::Ref<const AchievementsUIData> _achievementsUIData;
  Engine::Ref<AnimationManager> _animationManager;
  Engine::Ref<Engine::Object> _selectionFrame;
  Engine::Ref<Engine::Toggle> _toggle;
  Engine::Ref<Engine::Image> _image;
};

}  // namespace Tessivar
