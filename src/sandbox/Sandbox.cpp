/*
 * Registers the sandbox's components with the engine's ComponentRegistry, one call for each type.
 * The calls pass nothing to one another and are kept in alphabetical order, which makes a lacking
 * one easy to spot.
 */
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
  ComponentRegistry::Add<AnimationManagerTest>();
  ComponentRegistry::Add<AvatarControllerTest>();
  ComponentRegistry::Add<AvatarSelectorTest>();
  ComponentRegistry::Add<CanBePlayedOnTopOfTest>();
  ComponentRegistry::Add<CardButton>();
  // Derives from HandDisplayTest, yet has a line of its own, as does its base below. Both come
  // from HandDisplayTest.h.
  ComponentRegistry::Add<CardSelectorTest>();
  ComponentRegistry::Add<CardViewerTest>();
  // This one, ScoreDetailsTest, ScorePodiumTest and ScoringTablePopupTest share the header
  // ScorePopupTests.h. ScoringTableTests is no component, just a source of data for them, and so
  // isn't listed.
  ComponentRegistry::Add<EndOfGamePopupTest>();
  ComponentRegistry::Add<HandAnimationTest>();
  ComponentRegistry::Add<HandDisplayTest>();
  ComponentRegistry::Add<PassAndPlayTurnPopupTest>();
  ComponentRegistry::Add<PlayerControllerTest>();
  ComponentRegistry::Add<RulesDisplayerTests>();
  ComponentRegistry::Add<ScoreDetailsTest>();
  ComponentRegistry::Add<ScorePodiumTest>();
  ComponentRegistry::Add<ScoringTablePopupTest>();
  ComponentRegistry::Add<SettingTest>();
  ComponentRegistry::Add<SpecificPanelsTest>();
}

}  // namespace Tessivar
