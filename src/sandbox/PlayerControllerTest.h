#pragma once

#include "engine/text/InputField.h"
#include "screens/seats/PlayerController.h"

namespace Tessivar {

// A seat at the table, for a player whose name, points, colour and account can be changed.
class PlayerControllerTest : public Engine::Component {
 public:
  using ColorType = PlayerColor::ColorType;

  void OnIsBotClicked(bool value);
  void OnIsOnlineClicked(bool state) { _playerController->SetIsOnline(state); }
  void OnIsCurrentPlayerClicked(bool state) { _playerController->SetIsCurrentPlayer(state); }
  void OnBlueClicked(bool value) { ChooseColor(ColorType::Blue, value); }
  void OnGreenClicked(bool value) { ChooseColor(ColorType::Green, value); }
  void OnOrangeClicked(bool value) { ChooseColor(ColorType::Yellow, value); }
  void OnPurpleClicked(bool value) { ChooseColor(ColorType::Purple, value); }
  // These clear the field. A text that is no number changes nothing else.
  void OnNameChanged(const std::string& name);
  void OnAddScoreChanged(const std::string& addScore);
  void OnQuenlorIdChanged(const std::string& newId);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override { ShowPlayer(); }

 private:
  void ChooseColor(ColorType color, bool isChosen);
  void ShowPlayer();

  Engine::Ref<PlayerController> _playerController;
  Engine::Ref<Engine::InputField> _nameInputField, _addScoreInputField, _quenlorIdInputField;
  Engine::Ref<Engine::Object> _quenlorIdObject;
  ColorType _colorType = ColorType::Blue;
  std::string _playerName = "toto";
  uint32_t _score = 0;
  bool _bot = false;
  int32_t _quenlorId = 0;
};

}  // namespace Tessivar
