#pragma once

#include "hub/CommunityHubContent.h"
#include "hub/players/PlayersListsContentController.h"

namespace Tessivar {

// The panel's tab with friends, ignored players, who is in the lobby, recent opponents, and a search.
class PlayersListsContent : public CommunityHubContent {
 public:
  PlayersListsContentController* Controller() const { return _controller.Get(); }

  Layout DisplayedLayout() const override { return Layout::Tab; }
  void LoadDisplayedContent(Preferences::DisplayMode displayMode) override;

 private:
  Engine::Ref<PlayersListsContentController> _controller;
};

}  // namespace Tessivar
