#pragma once

#include <functional>

#include "engine/scene/Template.h"
#include "engine/widgets/Button.h"
#include "screens/seats/PlayerController.h"
#include "ui/PopUp.h"

namespace Tessivar {

// Asks for the device to be handed to the next player, before anybody sees his cards.
class PassAndPlayTurnController : public Engine::Component {
 public:
  // The completion runs when the popup has faded out, before it goes.
  void Init(const RulesEngine::PlayerGameData& playerGameData, std::function<void()> completion);
  void Dismiss();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  Engine::Template<PlayerController> _playerControllerTemplate;
  Engine::Ref<Engine::Object> _playerViewContainer;
  Engine::Ref<Engine::Button> _okButton;
};

}  // namespace Tessivar
