/*
 * Keeps a part of the table on the game that its screen shows: fetched when enabled, updated by
 * each switch that concerns it, and let go when disabled.
 */
#include "screens/table/GameFollower.h"

#include "foundation/CoreApplication.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

void GameFollower::OnEnabled() {
  WhileEnabled(CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, GameScreenDidSwitchGameControllerNotification::identifier, &GameFollower::OnSwitch));
  // The last switch may have been announced before this part was listening, so the present game is
  // fetched once.
  auto* screen = GameScreen::FindBeside(*this);
  SetGameController(screen ? screen->GameController() : nullptr);
}

void GameFollower::OnDisabled() {
  if (!CoreApplication::IsQuitting()) SetGameController(nullptr);
}

void GameFollower::SetGameController(std::shared_ptr<RulesEngine::GameController> gameController) {
  StopListeningToNotifications();
  _gameController = std::move(gameController);
  // Runs while no observer of either game is registered, so an event can't reach a part that is
  // half refreshed.
  ShowGame();
  StartListeningToNotifications();
}

void GameFollower::StartListeningToNotifications() {
  StopListeningToNotifications();
  if (_gameController) ObserveGame(_gameController.get());
}

void GameFollower::OnSwitch(const GameScreenDidSwitchGameControllerNotification& notification) {
  if (notification.Concerns(*this)) SetGameController(notification.GameController());
}

}  // namespace Tessivar
