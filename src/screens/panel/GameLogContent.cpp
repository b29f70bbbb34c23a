/*
 * Loads the log view for a display mode and connects it to the current game's log, or to none
 * while there is no game controller.
 */
#include "screens/panel/GameLogContent.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"

namespace Tessivar {

void GameLogContent::LoadDisplayedContent(Preferences::DisplayMode displayMode) {
  if (_root || _controller) return;
  auto& skin = CoreApplication::Instance()->CommunityHubLauncher()->Skin();
  _controller = Load<GameLogContentController>(skin.gameLogContentTemplates, displayMode, "GameLogContent");
  if (!_controller) return;
  ShowGame();
  SetTabIcons(skin.gameLogContentIcons);
}

void GameLogContent::DisposeDisplayedContent() {
  // Makes the controller unbind its callbacks from the log before the reference to it is dropped.
  if (_controller) _controller->SetGameLog(nullptr);
  _controller = nullptr;
  Dispose();
}

void GameLogContent::ShowGame() {
  if (_controller) _controller->SetGameLog(GameController() ? &GameController()->GameLog() : nullptr);
}

}  // namespace Tessivar
