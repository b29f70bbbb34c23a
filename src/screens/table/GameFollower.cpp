#include "screens/table/GameFollower.h"

#include "foundation/CoreApplication.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

void GameFollower::OnEnabled() {
  StartListeningToNotifications();
  auto* screen = GameScreen::FindBeside(*this);
  SetGameController(screen ? screen->GameController() : nullptr);
}

void GameFollower::OnDisabled() {
  if (CoreApplication::IsQuitting()) return;
  SetGameController(nullptr);  // this listens again
  StopListeningToNotifications();
}

void GameFollower::SetGameController(std::shared_ptr<RulesEngine::GameController> gameController) {
  StopListeningToNotifications();
  _gameController = std::move(gameController);
  ShowGame();
  StartListeningToNotifications();
}

void GameFollower::StartListeningToNotifications() {
  auto& center = CoreApplication::Instance()->NotificationCenter();
  using Switch = GameScreenDidSwitchGameControllerNotification;
  if (!center.HasObserver(this, Switch::identifier)) {
    center.AddObserver(this, Switch::identifier, &GameFollower::OnSwitch);
  }
  if (_isListeningToNotifications || !_gameController) return;
  _isListeningToNotifications = true;
  ObserveGame(_gameController.get());
}

void GameFollower::StopListeningToNotifications() {
  _isListeningToNotifications = false;
  CoreApplication::Instance()->NotificationCenter().RemoveObserver(this);
}

void GameFollower::OnSwitch(const GameScreenDidSwitchGameControllerNotification& notification) {
  if (notification.Concerns(*this)) SetGameController(notification.GameController());
}

}  // namespace Tessivar
