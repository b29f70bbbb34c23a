#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "server/Protocol.h"

namespace Tessivar {

// The lists of the user's own games and of open tables.
class OnlineGameSetupJoinResumeController : public Engine::Component {
 public:
  std::function<void(const async::GameDetails&)> JoinGameHandler;
  std::function<void(const async::StatusReport&)> ResumeGameHandler;
  // Asks for the user's games again.
  void ResetController() {}
};

}  // namespace Tessivar
