/*
 * Loads the account screen for a display mode, unless there is one already, and passes its close
 * and log-out events on as its own.
 */
#include "hub/signin/UserAccountContent.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/signin/UserAccountContentController.h"

namespace Tessivar {

void UserAccountContent::LoadDisplayedContent(Preferences::DisplayMode displayMode) {
  if (_root) return;
  auto& skin = CoreApplication::Instance()->CommunityHubLauncher()->Skin();
  SetTabIcons(skin.userAccountContentIcons);
  _controller = Load<UserAccountContentController>(skin.userAccountContentTemplates, displayMode, "UserAccountContent");
  // Without a controller there is nothing to subscribe to; the tab icons have been set all the
  // same.
  if (!_controller) return;
  _controller->shouldDisplayCloseButton = shouldDisplayCloseButton;
  _controller->UserAccountDidClose.Subscribe(this, [this] { UserAccountDidClose(); });
  _controller->UserDidLogOut.Subscribe(this, [this] { UserDidLogOut(); });
}

}  // namespace Tessivar
