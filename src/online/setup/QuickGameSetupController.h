#pragma once

#include "online/setup/OnlineGameForm.h"

namespace Tessivar {

// A game with whoever is there.
class QuickGameSetupController : public OnlineGameForm {
 public:
  QuickGameSetupController() : OnlineGameForm("Online.Quick") {}
  Engine::Event<OnlineGameSetupDataModel&> CreateQuickGameHandler;

 protected:
  void Submit() override { CreateQuickGameHandler(DataModel()); }
};

}  // namespace Tessivar
