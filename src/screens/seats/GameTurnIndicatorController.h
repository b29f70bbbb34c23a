/*
 * Declares a game follower that keeps one direction of play and shows it on the arrows, their
 * rotation and the markers.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/Image.h"
#include "rules/GameSet.h"
#include "screens/table/GameFollower.h"
#include "ui/AnimationManager.h"
#include "ui/SmallMotions.h"

namespace Tessivar {

// Arrows in the middle of the table, and markers between the seats, that show which way round the set is played.
class GameTurnIndicatorController : public GameFollower {
 public:
  // Without a manager the direction changes at once, with no entrance.
  void SetAnimationManager(AnimationManager* manager) { _animationManager = manager; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void ShowGame() override;
  void ObserveGame(RulesEngine::GameController* gameController) override;

 private:
  void OnSetDidStart(const GameSetDidStartNotification& notification);
  void OnSetDidComplete(const GameSetDidCompleteNotification& notification);
  void OnFinishedReplaying(const FinishedReplayingNotification& notification);

  // Null hides the arrows and the markers. The second argument only matters when there is a set.
  void UpdateWithGameSet(const RulesEngine::GameSet* gameSet, bool animated);
  void UpdateIndicator(bool animated);
  void Animate(float sign);

  Engine::Ref<Engine::Image> _gameTurnIndicatorArrows;
  // May be none, unlike the arrows.
  Engine::Ref<AutoRotate> _gameTurnIndicatorAutoRotate;
  // In counterclockwise order, which Animate relies on to bring them up one after the other.
  std::vector<Engine::Ref<Engine::Object>> _gameTurnDirections;
  Engine::Ref<AnimationManager> _animationManager;
  // Set from the game set before each UpdateIndicator, which takes its sign from it.
  bool _counterClockwise = false;
};

}  // namespace Tessivar
