#pragma once

#include <memory>

#include "screens/table/GameControllerNotifications.h"

namespace Tessivar {

// A part of the table that always shows the game that the table shows.
class GameFollower : public Engine::Component {
 public:
  void SetGameController(std::shared_ptr<RulesEngine::GameController> gameController);

 protected:
  const std::shared_ptr<RulesEngine::GameController>& GameController() const { return _gameController; }

  // There is another game, or none.
  virtual void ShowGame() = 0;
  // Adds the observers of this game, each with UntilNextGame.
  virtual void ObserveGame(RulesEngine::GameController* gameController) = 0;
  void UntilNextGame(Engine::Subscription subscription) { _gameSubscriptions += std::move(subscription); }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void StartListeningToNotifications();
  void StopListeningToNotifications() { _gameSubscriptions.End(); }
  void OnSwitch(const GameScreenDidSwitchGameControllerNotification& notification);

  std::shared_ptr<RulesEngine::GameController> _gameController;
  Engine::Subscriptions _gameSubscriptions;
};

}  // namespace Tessivar
