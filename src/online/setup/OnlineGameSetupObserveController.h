#pragma once

#include "online/setup/OnlineGameSetupJoinResumeController.h"

namespace Tessivar {

// The list of games that one may watch.
class OnlineGameSetupObserveController : public OnlineGameSetupJoinResumeController {
 public:
  std::function<void(const async::GameDetails&)> ObserveGameHandler;
};

}  // namespace Tessivar
