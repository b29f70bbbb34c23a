#pragma once

#include "screens/panel/GameTabContent.h"
#include "screens/panel/QuickRulesContentController.h"

namespace Tessivar {

// The tab with all combinations, which also shows what can be played now.
class QuickRulesContent : public GameTabContent {
 public:
  void LoadDisplayedContent(Preferences::DisplayMode displayMode) override;
  QuickRulesContentController* Controller() const { return _controller.Get(); }

 protected:
  void ShowGame() override;

 private:
  Engine::Ref<QuickRulesContentController> _controller;
};

}  // namespace Tessivar
