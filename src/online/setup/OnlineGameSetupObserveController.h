#pragma once

#include "online/setup/OnlineGameSetupJoinResumeController.h"

namespace Tessivar {

// The list of games that one may watch, below the user's own.
class OnlineGameSetupObserveController : public OnlineGameSetupJoinResumeController {
 public:
  std::function<void(const GameDetails&)> ObserveGameHandler;

 protected:
  void SubscribeForLobbyGame() override;
  void UnsubscribeForLobbyGame() override;
  void OnClicked() override;
  void FilterInternal() override;
};

}  // namespace Tessivar
