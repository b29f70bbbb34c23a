/*
 * Loads the chart once and passes it the tab's game, whichever of the two is there first.
 */
#include "screens/panel/QuickRulesContent.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"

namespace Tessivar {

void QuickRulesContent::LoadDisplayedContent(Preferences::DisplayMode displayMode) {
  if (_root) return;
  auto& skin = CoreApplication::Instance()->CommunityHubLauncher()->Skin();
  _controller = Load<QuickRulesContentController>(skin.quickRulesContentTemplates, displayMode, "QuickRulesContent");
  if (!_controller) return;
  // The game may have been set before the chart existed, when ShowGame had nobody to tell.
  ShowGame();
  SetTabIcons(skin.quickRulesContentIcons);
}

void QuickRulesContent::ShowGame() {
  if (_controller) _controller->SetGameController(GameController());
}

}  // namespace Tessivar
