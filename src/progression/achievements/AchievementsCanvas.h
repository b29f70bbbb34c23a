#pragma once

#include "engine/text/Label.h"
#include "engine/widgets/ToggleGroup.h"
#include "progression/achievements/AchievementsUIData.h"
#include "screens/menu/ReturningScreen.h"

namespace Tessivar {

// All achievements, as portholes in the ship's side: the chosen one says what it is and what earns it.
class AchievementsCanvas : public ReturningScreen {
 public:
  AchievementsCanvas() : ReturningScreen("Achievement - Transition", "AchievementsCanvas") {}
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  void DisplayAchievement(const AchievementSystem* achievement);

  Engine::Asset<AchievementsUIData> _achievementsUIData;
  Engine::Ref<Engine::ToggleGroup> _toggles;
  Engine::Ref<Engine::Object> _note;
  Engine::Ref<Engine::Label> _achievementNameLabel, _achievementDescriptionLabel;
  Engine::Ref<Engine::Object> _progress, _pearl;  // a pearl on a rope
};

}  // namespace Tessivar
