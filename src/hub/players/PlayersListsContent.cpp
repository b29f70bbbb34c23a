/*
 * Loads the players' tab from the skin's templates for a display mode, and keeps its controller.
 */
#include "hub/players/PlayersListsContent.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"

namespace Tessivar {

void PlayersListsContent::LoadDisplayedContent(Preferences::DisplayMode displayMode) {
  // Once there is a root, a further call changes nothing, whatever its display mode.
  if (_root) return;
  auto& skin = CoreApplication::Instance()->CommunityHubLauncher()->Skin();
  _controller =
      Load<PlayersListsContentController>(skin.playersListsContentTemplates, displayMode, "PlayersListsContent");
  SetTabIcons(skin.playersListsContentIcons);
}

}  // namespace Tessivar
