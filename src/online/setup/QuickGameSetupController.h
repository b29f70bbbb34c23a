#pragma once

#include "online/setup/OnlineGameForm.h"

namespace Tessivar {

// A game with whoever is there.
class QuickGameSetupController : public OnlineGameForm {
 public:
  QuickGameSetupController() : OnlineGameForm("Online.Quick") {}
  Engine::Event<OnlineGameSetupDataModel&> CreateQuickGameHandler;

 protected:
  void SeatOthers() override {
    for (int32_t seat : {1, 2, 3}) DataModel().SetUnknown(seat);
  }
  void Submit() override { CreateQuickGameHandler(DataModel()); }
};

}  // namespace Tessivar
