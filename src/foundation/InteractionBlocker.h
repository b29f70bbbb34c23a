#pragma once

#include <string>

namespace Tessivar {

// Stops the player from touching the interface while something must not be disturbed. The interface's navigation,
// beside the application, implements it. Requests are counted: each begin needs its end.
class InteractionBlocker {
 public:
  virtual ~InteractionBlocker() = default;
  virtual void BeginIgnoringInteractionEvents(const std::string& requester) = 0;
  virtual void EndIgnoringInteractionEvents(const std::string& requester) = 0;
};

}  // namespace Tessivar
