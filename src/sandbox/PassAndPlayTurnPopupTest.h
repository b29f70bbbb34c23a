#pragma once

#include "engine/text/InputField.h"
#include "rules/GameBox.h"
#include "screens/popups/PassAndPlayTurnController.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The popup that hands the device over, for a player with any name, points and cards.
class PassAndPlayTurnPopupTest : public Engine::Component {
 public:
  void DisplayPassAndPlayTurnPopup();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override { DisplayPassAndPlayTurnPopup(); }

 private:
  PopUpSlot<PassAndPlayTurnController> _passAndPlayTurnPopupTemplate;
  Engine::Ref<Engine::InputField> _playerNameInput, _playerScoreInput, _playerCardCountInput;
  RulesEngine::GameBox _gamebox;
};

}  // namespace Tessivar
