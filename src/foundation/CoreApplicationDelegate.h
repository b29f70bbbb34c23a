#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Sits beside the application and adds a game's own services. Derived classes call this OnStarted first.
class CoreApplicationDelegate : public Engine::Component {
 protected:
  void OnStarted() override {}
};

}  // namespace Tessivar
