#pragma once

#include <memory>

#include "hub/CommunityHubContent.h"
#include "screens/table/GameControllerNotifications.h"

namespace Tessivar {

// A tab beside the table, about the game that the table shows.
class GameTabContent : public CommunityHubContent {
 public:
  using SharedGameController = std::shared_ptr<RulesEngine::GameController>;

  Layout DisplayedLayout() const override { return Layout::Tab; }
  void Start() override;
  void Stop() override;

  const SharedGameController& GameController() const { return _gameController; }
  void SetGameController(SharedGameController gameController);

 protected:
  // There is another game, or none.
  virtual void ShowGame() = 0;

 private:
  SharedGameController _gameController;
  Engine::Subscription _switches;
};

}  // namespace Tessivar
