#pragma once

#include <memory>

#include "controller/GameController.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// A game of one person against the three kinds of computer players. Beside the table's screen, it starts one when the
// table is opened by itself, and not from another screen.
class SoloGame : public Engine::Component {
 public:
  static std::shared_ptr<RulesEngine::GameController> Start();

 protected:
  void OnStarted() override;
};

}  // namespace Tessivar
