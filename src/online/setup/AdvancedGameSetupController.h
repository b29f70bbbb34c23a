/*
 * Declares the form for a table with a password, a name, a minimum karma and a choice of how bots
 * step in. Submit passes the data model on through CreateAdvancedGameHandler and does nothing else
 * with it.
 */
#pragma once

#include "engine/text/InputField.h"
#include "online/setup/OnlineGameForm.h"
#include "online/setup/PasswordPopup.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// A table to the user's taste: who may come, how long they think, and which seats the computer takes.
class AdvancedGameSetupController : public OnlineGameForm {
 public:
  AdvancedGameSetupController() : OnlineGameForm("Online.Advanced") {}
  // Takes the model by reference: what a handler changes in it is changed for the form, too.
  Engine::Event<OnlineGameSetupDataModel&> CreateAdvancedGameHandler;

  void ResetController() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnDisabled() override;
  void OnAvatarSelected(size_t seat, PlayerType type) override;
  void Submit() override { CreateAdvancedGameHandler(DataModel()); }

 private:
  void UpdatePrivateButton();
  void UpdateMinimumKarmaButton();
  void UpdateRobotHotswapButton();
  void OnPrivateButtonClicked();
  void OnGameNameInputFieldEndEdit(const std::string& gameName);
  void OnMinimumKarmaButtonClicked();
  void OnRobotHotswapButtonClicked();

  // Opened by a click on the private button, closed in OnDisabled.
  PopUpSlot<PasswordPopup> _passwordPopup;
  Engine::Ref<StatusButton> _privateButton, _minimumKarmaButton, _robotBotHotswapButton;
  Engine::Ref<Engine::InputField> _gameNameInputField;
};

}  // namespace Tessivar
