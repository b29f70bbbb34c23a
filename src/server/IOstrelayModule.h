#pragma once

#include "server/AuthenticationWorkflow.h"

namespace Tessivar {

class OstrelayManager;

// A part of the game server's client that takes what it needs from the manager, and subscribes there.
class IOstrelayModule {
 public:
  virtual ~IOstrelayModule() = default;
  virtual void Init(OstrelayManager& manager) = 0;
};

}  // namespace Tessivar
