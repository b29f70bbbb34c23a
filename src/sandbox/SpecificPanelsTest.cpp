/*
 * Opens the end-of-set popup on a click and makes the work of the AnimationManager visible.
 * OnStarted looks the manager up and logs the starts and stops it reports; OnUpdate and the click
 * handler then rely on that reference.
 */
#include "sandbox/SpecificPanelsTest.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Fields.h"
#include "sandbox/ScoringTableTests.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void SpecificPanelsTest::Describe(Engine::Fields& fields) {
  fields("animationIndicator", _animationIndicator);
  fields("fastAnimations", _fastAnimations);
  fields("endOfSetTemplate", _endOfSetTemplate);
  fields("OnDisplayEndOfSetClicked", &SpecificPanelsTest::OnDisplayEndOfSetClicked);
}

void SpecificPanelsTest::OnStarted() {
  _animationManager = Owner().Find<AnimationManager>();
  _animationManager->AnimationWillStart.Subscribe(this, [](AnimationBase& animation) {
    Engine::Log::Info("AnimationManager.AnimationWillStart '" + animation.Name + "'");
  });
  _animationManager->AnimationDidStop.Subscribe(this, [](AnimationBase& animation, bool finished) {
    Engine::Log::Info(fmt::format("AnimationManager.AnimationDidStop '{}'  [finished={}]", animation.Name,
                                  finished ? "True" : "False"));
  });
}

void SpecificPanelsTest::OnUpdate() {
  // Asked again at every update, so the indicator needs no event: green for an empty queue, red
  // otherwise.
  bool isEmpty = _animationManager->IsEmpty(AnimationManager::QueuedAnimation);
  _animationIndicator->SetColor(isEmpty ? Engine::Color(0, 1, 0, 0.33f) : Engine::Color(1, 0, 0, 0.5f));
}

void SpecificPanelsTest::OnDisplayEndOfSetClicked() {
  // Overwrites the user's setting at each click, even if no popup opens afterwards.
  TessivarApplicationDelegate::Settings()->SetFastAnimation(_fastAnimations);
  auto* popup = _endOfSetTemplate.Open();
  if (!popup) return;
  EndOfSetPopup::PlayerGameDatas players;
  // Copying doesn't enlarge the target, so it must already have room for the four players.
  std::ranges::copy(ScoringTableTests::CreatePlayersInfo(), players.begin());
  popup->Display(*_animationManager, players, {2, 0, 16, 8}, 1, 2);
}

}  // namespace Tessivar
