#pragma once

#include "screens/panel/GameLogContentController.h"
#include "screens/panel/GameTabContent.h"

namespace Tessivar {

// The tab with the latest events of the game.
class GameLogContent : public GameTabContent {
 public:
  ~GameLogContent() override { DisposeDisplayedContent(); }
  void LoadDisplayedContent(Preferences::DisplayMode displayMode) override;
  void DisposeDisplayedContent() override;
  GameLogContentController* Controller() const { return _controller.Get(); }

 protected:
  void ShowGame() override;

 private:
  Engine::Ref<GameLogContentController> _controller;
};

}  // namespace Tessivar
