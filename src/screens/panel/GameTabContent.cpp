/*
 * Keeps a tab on the game that the table shows, from Start to Stop, and hands each change to
 * ShowGame, which finds the new controller already stored.
 */
#include "screens/panel/GameTabContent.h"

#include "foundation/CoreApplication.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

void GameTabContent::Start() {
  _switches.End();
  auto onSwitch = [this](const Notification& notification) {
    SetGameController(static_cast<const GameScreenDidSwitchGameControllerNotification&>(notification).GameController());
  };
  _switches = CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, GameScreenDidSwitchGameControllerNotification::identifier, onSwitch);
  auto* screen = GameScreen::FindGameScreen();
  SetGameController(screen ? screen->GameController() : nullptr);
}

void GameTabContent::Stop() {
  // Ended first, so that no switch can bring a game back after it is cleared.
  _switches.End();
  SetGameController(nullptr);
}

void GameTabContent::SetGameController(SharedGameController gameController) {
  _gameController = std::move(gameController);
  ShowGame();
}

}  // namespace Tessivar
