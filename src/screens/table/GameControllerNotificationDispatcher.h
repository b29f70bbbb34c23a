/*
 * Holds one game controller together with the subscriptions to its events, so that both are
 * replaced in a single call.
 */
#pragma once

#include <vector>

#include "screens/table/GameControllerNotifications.h"

namespace Tessivar {

// Announces everything that one game controller tells its listeners.
class GameControllerNotificationDispatcher : public Engine::Entity {
 public:
  const std::shared_ptr<RulesEngine::GameController>& GameController() const { return _gameController; }
  void SetGameController(std::shared_ptr<RulesEngine::GameController> gameController);

 private:
  void BindGameController();
  void UnBindGameController();
  template <class Notification, class... Args>
  void Announce(Engine::Event<Args...>& listener);

  std::shared_ptr<RulesEngine::GameController> _gameController;
  // Belong to the controller above: ended before it is replaced, and filled again if there is a
  // new one.
  std::vector<Engine::Subscription> _subscriptions;
};

}  // namespace Tessivar
