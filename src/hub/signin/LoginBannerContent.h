#pragma once

#include "hub/CommunityHubContent.h"

namespace Tessivar {

class LoginBannerContentController;

// The plate above the panel that says who one is. It leads to signing in, or to one's account.
class LoginBannerContent : public CommunityHubContent {
 public:
  Engine::Event<> LoginBannerDidSelectAccount;

  // Whether it makes itself small some seconds after news.
  bool AllowAutoCollapse() const { return _allowAutoCollapse; }
  void SetAllowAutoCollapse(bool allow);

  LoginBannerContentController* Controller() const { return _controller.Get(); }
  Layout DisplayedLayout() const override { return Layout::Header; }
  void LoadDisplayedContent(Preferences::DisplayMode displayMode) override;

 private:
  Engine::Ref<LoginBannerContentController> _controller;
  bool _allowAutoCollapse = true;
};

}  // namespace Tessivar
