/*
 * Wires buttons and toggles to one AvatarController, which is initialised anew whenever the player
 * or the colour is to change. The current colour and occupant are read back from the controller,
 * while the members here keep the starting values.
 */
#pragma once

#include "engine/widgets/Toggle.h"
#include "screens/setup/AvatarController.h"

namespace Tessivar {

// A seat of a game that is being set up: with every kind of player, in every colour.
class AvatarControllerTest : public Engine::Component {
 public:
  void OnPlayerButon() { _avatarController->Init(_playerDescriptor, _playerColor); }
  void OnEmptyButon() { _avatarController->Init(nullptr, _playerColor); }
  void OnNextPlayerType() { StepPlayerType(1); }
  void OnPreviousPlayerType() { StepPlayerType(-1); }
  void OnNextColor() { ShowColor(_avatarController->PlayerColor()->Next()); }
  void OnPreviousColor() { ShowColor(_avatarController->PlayerColor()->Previous()); }
  void OnEditNameToggle(bool editable) { _avatarController->SetEditable(editable); }
  void OnSelectableToggle(bool selectable) { _avatarController->SetSelectable(selectable); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  void StepPlayerType(int step);
  // Reuses whatever descriptor the seat holds now, so an empty seat stays empty. _playerColor is
  // left alone, and therefore OnPlayerButon() and OnEmptyButon() return to the starting colour.
  void ShowColor(const PlayerColor* color) { _avatarController->Init(_avatarController->PlayerDescriptor(), color); }

  Engine::Ref<AvatarController> _avatarController;
  Engine::Ref<Engine::Toggle> _editNicknameToggle, _selectableToggle;
  std::shared_ptr<RulesEngine::PlayerDescriptor> _playerDescriptor;
  const PlayerColor* _playerColor = nullptr;
};

}  // namespace Tessivar
