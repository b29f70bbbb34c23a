#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "server/Protocol.h"

namespace Tessivar {

// One online game, and what can be done with it. It shows either a table of the lobby or how one of the user's games
// stands.
class OnlineGameDetailsPopup : public Engine::Component {
 public:
  // Whoever opens the popup sets these.
  std::function<void()> DismissCallback;
  std::function<void(const async::StatusReport&)> SwitchToGameCallback, ObserveGameCallback;

  void SetGameDetails(const async::GameDetails&) {}
  void SetStatusReport(const async::StatusReport&) {}
  // Calls back once it has faded out.
  void Dismiss() {}
};

}  // namespace Tessivar
