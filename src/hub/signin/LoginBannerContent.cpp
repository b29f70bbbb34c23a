#include "hub/signin/LoginBannerContent.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/signin/LoginBannerContentController.h"

namespace Tessivar {

void LoginBannerContent::LoadDisplayedContent(Preferences::DisplayMode displayMode) {
  if (_root) return;
  auto& skin = CoreApplication::Instance()->CommunityHubLauncher()->Skin();
  _controller = Load<LoginBannerContentController>(skin.loginBannerContentTemplates, displayMode, "LoginBannerContent");
  if (!_controller) return;
  _controller->SetAllowAutoCollapse(_allowAutoCollapse);
  _controller->LoginBannerDidSelectAccount.Subscribe(this, [this] { LoginBannerDidSelectAccount(); });
}

void LoginBannerContent::SetAllowAutoCollapse(bool allow) {
  _allowAutoCollapse = allow;
  if (_controller) _controller->SetAllowAutoCollapse(allow);
}

}  // namespace Tessivar
