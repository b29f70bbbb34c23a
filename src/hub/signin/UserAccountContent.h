/*
 * Puts the account controller into a tab of the hub. It declares its own close-button flag and its
 * own events for closing and logging out, beside the reference to the controller.
 */
#pragma once

#include "hub/CommunityHubContent.h"

namespace Tessivar {

class UserAccountContentController;

// The tab with the signed-in player's account.
class UserAccountContent : public CommunityHubContent {
 public:
  Engine::Event<> UserAccountDidClose, UserDidLogOut;
  bool shouldDisplayCloseButton = true;

  UserAccountContentController* Controller() const { return _controller.Get(); }
  Layout DisplayedLayout() const override { return Layout::Tab; }
  void LoadDisplayedContent(Preferences::DisplayMode displayMode) override;

 private:
  Engine::Ref<UserAccountContentController> _controller;
};

}  // namespace Tessivar
