#include "sandbox/Sandbox.h"

#include "engine/scene/ComponentRegistry.h"
#include "sandbox/AnimationManagerTest.h"
#include "sandbox/AvatarControllerTest.h"
#include "sandbox/AvatarSelectorTest.h"
#include "sandbox/CanBePlayedOnTopOfTest.h"
#include "sandbox/CardButton.h"
#include "sandbox/CardViewerTest.h"
#include "sandbox/HandAnimationTest.h"
#include "sandbox/HandDisplayTest.h"
#include "sandbox/PassAndPlayTurnPopupTest.h"
#include "sandbox/PlayerControllerTest.h"
#include "sandbox/RulesDisplayerTests.h"
#include "sandbox/ScorePopupTests.h"
#include "sandbox/SettingTest.h"
#include "sandbox/SpecificPanelsTest.h"

namespace Tessivar {

void RegisterSandbox() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<AnimationManagerTest>("AnimationManagerTest");
  ComponentRegistry::Add<AvatarControllerTest>("AvatarControllerTest");
  ComponentRegistry::Add<AvatarSelectorTest>("AvatarSelectorTest");
  ComponentRegistry::Add<CanBePlayedOnTopOfTest>("CanBePlayedOnTopOfTest");
  ComponentRegistry::Add<CardButton>("CardButton");
  ComponentRegistry::Add<CardSelectorTest>("CardSelectorTest");
  ComponentRegistry::Add<CardViewerTest>("CardViewerTest");
  ComponentRegistry::Add<EndOfGamePopupTest>("EndOfGamePopupTest");
  ComponentRegistry::Add<HandAnimationTest>("HandAnimationTest");
  ComponentRegistry::Add<HandDisplayTest>("HandDisplayTest");
  ComponentRegistry::Add<PassAndPlayTurnPopupTest>("PassAndPlayTurnPopupTest");
  ComponentRegistry::Add<PlayerControllerTest>("PlayerControllerTest");
  ComponentRegistry::Add<RulesDisplayerTests>("RulesDisplayerTests");
  ComponentRegistry::Add<ScoreDetailsTest>("ScoreDetailsTest");
  ComponentRegistry::Add<ScorePodiumTest>("ScorePodiumTest");
  ComponentRegistry::Add<ScoringTablePopupTest>("ScoringTablePopupTest");
  ComponentRegistry::Add<SettingTest>("SettingTest");
  ComponentRegistry::Add<SpecificPanelsTest>("SpecificPanelsTest");
}

}  // namespace Tessivar
