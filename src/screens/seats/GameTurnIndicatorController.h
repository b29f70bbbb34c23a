#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/Image.h"
#include "rules/GameSet.h"
#include "screens/table/GameControllerNotifications.h"
#include "ui/AnimationManager.h"
#include "ui/SmallMotions.h"

namespace Tessivar {

// Arrows in the middle of the table, and markers between the seats, that show which way round the set is played.
class GameTurnIndicatorController : public Engine::Component {
 public:
  void SetAnimationManager(QuenlorNet::UserInterface::AnimationManager* manager) { _animationManager = manager; }
  void SetGameController(std::shared_ptr<RulesEngine::GameController> gameController);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void StartListeningToNotifications();
  void StopListeningToNotifications();
  void OnSwitch(const GameScreenDidSwitchGameControllerNotification& notification);
  void OnSetDidStart(const GameSetDidStartNotification& notification);
  void OnSetDidComplete(const GameSetDidCompleteNotification& notification);
  void OnFinishedReplaying(const FinishedReplayingNotification& notification);

  void UpdateWithGameSet(const RulesEngine::GameSet* gameSet, bool animated);
  void UpdateIndicator(bool animated);
  void Animate(float sign);

  Engine::Ref<Engine::Image> _gameTurnIndicatorArrows;
  Engine::Ref<QuenlorNet::UserInterface::AutoRotate> _gameTurnIndicatorAutoRotate;
  std::vector<Engine::Ref<Engine::Object>> _gameTurnDirections;
  Engine::Ref<QuenlorNet::UserInterface::AnimationManager> _animationManager;
  std::shared_ptr<RulesEngine::GameController> _gameController;
  bool _isListeningToNotifications = false, _counterClockwise = false;
};

}  // namespace Tessivar
