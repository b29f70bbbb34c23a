/*
 * Shows which way round a set is played, and hides everything while there is no set. ShowGame and
 * the notifications all meet in UpdateWithGameSet, which switches the objects on or off;
 * UpdateIndicator then puts them straight into their final direction, and Animate adds the
 * entrance for a set that starts outside a replay. The start and the end of a set are ignored
 * during a replay, and its finish brings the indicator up to date in one step.
 */
#include "screens/seats/GameTurnIndicatorController.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

using Timing = LambdaAnimation::TimingFunction;

void GameTurnIndicatorController::Describe(Engine::Fields& fields) {
  fields("arrows", _gameTurnIndicatorArrows);
  fields("autoRotate", _gameTurnIndicatorAutoRotate);
  fields("directions", _gameTurnDirections);
}

// Hidden from the start, until a set is known.
void GameTurnIndicatorController::OnCreated() { UpdateWithGameSet(nullptr, false); }

void GameTurnIndicatorController::ShowGame() {
  auto* game = GameController() ? GameController()->Game() : nullptr;
  // Not animated, since the set may have been under way for a while.
  UpdateWithGameSet(game ? game->GameSet() : nullptr, false);
}

void GameTurnIndicatorController::ObserveGame(RulesEngine::GameController* gameController) {
  auto& center = CoreApplication::Instance()->NotificationCenter();
  UntilNextGame(center.AddObserver(this, GameSetDidStartNotification::identifier,
                                   &GameTurnIndicatorController::OnSetDidStart, gameController));
  UntilNextGame(center.AddObserver(this, GameSetDidCompleteNotification::identifier,
                                   &GameTurnIndicatorController::OnSetDidComplete, gameController));
  UntilNextGame(center.AddObserver(this, FinishedReplayingNotification::identifier,
                                   &GameTurnIndicatorController::OnFinishedReplaying, gameController));
}

void GameTurnIndicatorController::OnSetDidStart(const GameSetDidStartNotification& notification) {
  auto& context = notification.Context();
  if (!context.GameController()->IsReplaying()) UpdateWithGameSet(context.GameSet(), true);
}

void GameTurnIndicatorController::OnSetDidComplete(const GameSetDidCompleteNotification& notification) {
  if (!notification.Context().GameController()->IsReplaying()) UpdateWithGameSet(nullptr, false);
}

void GameTurnIndicatorController::OnFinishedReplaying(const FinishedReplayingNotification& notification) {
  // A null set hides the indicator here, just as a completed set does.
  UpdateWithGameSet(notification.Context().GameSet(), false);
}

void GameTurnIndicatorController::UpdateWithGameSet(const RulesEngine::GameSet* gameSet, bool animated) {
  _gameTurnIndicatorArrows->Owner().SetActive(gameSet != nullptr);
  for (auto& direction : _gameTurnDirections) direction->SetActive(gameSet != nullptr);
  // While hidden, _counterClockwise keeps the value of the last set.
  if (!gameSet) return;
  _counterClockwise = gameSet->CounterClockwise();
  UpdateIndicator(animated);
}

void GameTurnIndicatorController::UpdateIndicator(bool animated) {
  // Counterclockwise shows the pictures as they are; clockwise mirrors them with a scale of -1 in
  // x and turns the rotation axis round with the same sign.
  float sign = _counterClockwise ? 1 : -1;
  _gameTurnIndicatorArrows->Transform().SetLocalScale({sign, 1, 1});
  if (_gameTurnIndicatorAutoRotate) _gameTurnIndicatorAutoRotate->SetAxis({0, 0, sign});
  for (auto& direction : _gameTurnDirections) direction->Transform().SetLocalScale({sign, 1, 1});
  // The final scales are already set, so without an animation manager the indicator is still
  // right.
  if (animated && _animationManager) Animate(sign);
}

// The arrows turn; then one marker after the other springs up, the way the game goes.
void GameTurnIndicatorController::Animate(float sign) {
  auto group = std::make_shared<AnimationGroup>("Update GameTurnIndicatorController");
  Engine::Ref<Engine::Image> arrows = _gameTurnIndicatorArrows;
  group->AddAnimation(std::make_shared<LambdaAnimation>(
      "Rotate arrows", 1.0f,
      [arrows, sign](LambdaAnimation&, float progress) {
        // Halfway, at a progress of 0.5, the arrows stand at 60 degrees, or at -60 for clockwise
        // play. The lambda has its own reference and tests it at each step, so it needs nothing
        // from the controller.
        if (arrows) arrows->Transform().SetLocalEulerAngles({0, 0, 120 * progress * sign});
      },
      Timing::Linear));

  auto directions = _gameTurnDirections;
  // The markers are listed in counterclockwise order. Only the local copy is reversed, so the next
  // set starts from the same list.
  if (!_counterClockwise) std::reverse(directions.begin(), directions.end());
  float delay = 0;
  for (auto& direction : directions) {
    auto queue = std::make_shared<AnimationQueue>("Scale directions");
    // The delay adds up over the loop: the markers wait 0.5, 1, 1.5 and so on. As each spring
    // lasts 2, a marker starts while the one before it is still moving.
    queue->AddAnimation(LambdaAnimation::Pause("Delai", delay += 0.5f));
    queue->AddAnimation(std::make_shared<LambdaAnimation>(
        "Scale direction", 2.0f,
        [direction, sign](LambdaAnimation&, float progress) {
          // The sign stays in x during the growth, or a clockwise marker would lose its mirroring.
          if (direction) direction->Transform().SetLocalScale({sign * progress, progress, 1});
        },
        Timing::Spring));
    group->AddAnimation(std::move(queue));
  }
  _animationManager->PlayAnimation(std::move(group));
}

}  // namespace Tessivar
