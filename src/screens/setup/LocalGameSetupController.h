#pragma once

#include "screens/setup/AvatarSelector.h"
#include "screens/setup/GameSetupPlayerSlotsLayout.h"
#include "screens/setup/LocalGameSetupDataModel.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The players of a game on this device. The first is always its user; the others stay as they were chosen last.
class LocalGameSetupController : public Engine::Component {
 public:
  std::shared_ptr<RulesEngine::GameSettings> ComputeGameSettings();
  // No seat is empty, and somebody is there to play.
  bool IsDataModelValid() const;
  void UpdatePlayButton();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

  void SeatUser();
  void UpdateLocalPlayerUserInfo();
  void OnAvatarControllerClicked(AvatarController& avatarController);
  void OnAvatarSelected(size_t seat, PlayerType type);

  PopUpSlot<AvatarSelector> _avatarSelector;
  Engine::Ref<GameSetupPlayerSlotsLayout> _playerSlots;
  Engine::Ref<Engine::Button> _playButton;

  std::unique_ptr<LocalGameSetupDataModel> _dataModel;
  std::vector<AvatarController*> _avatarControllers;  // by seat
};

}  // namespace Tessivar
