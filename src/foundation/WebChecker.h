#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Routine.h"

namespace Tessivar {

// Whether the internet, and a given address, can be reached.
class WebChecker {
 public:
  using Action = std::function<void()>;

  static inline double timeOut = 5;  // seconds; tests wait for less

  static bool IsNetworkReachable();

  // The web service's own health address.
  static std::string DefaultTargetURL();

  // Asks the address and calls one of the two, or runs one of the two routines to its end. Each may be none. An answer
  // that takes longer than the time-out, or reports an error, is none.
  static Engine::Routine WebRequest(Action connectionSuccess, Action connectionError,
                                    std::string targetURL = DefaultTargetURL());
  static Engine::Routine WebRequest(std::optional<Engine::Routine> connectionSuccess,
                                    std::optional<Engine::Routine> connectionError,
                                    std::string targetURL = DefaultTargetURL());
};

}  // namespace Tessivar
