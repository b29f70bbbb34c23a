#pragma once

#include "hub/players/IPlayerListModule.h"
#include "hub/players/PlayersListsContentController.h"
#include "online/setup/BuddyPickerPopup.h"
#include "online/setup/OnlineGameForm.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// A game with friends. They are chosen in the panel beside the screen; the computer may take seats, too.
class InviteGameSetupController : public OnlineGameForm, public IPlayerListPicker {
 public:
  InviteGameSetupController() : OnlineGameForm("Online.Invite") {}
  Engine::Event<OnlineGameSetupDataModel&> StartInvitationHandler;

  bool CanSelectPlayer(const Player& player) const override;
  void AddPlayerToSelection(const Player& player) override;
  void RemovePlayerFromSelection(const Player& player) override;
  void RemoveAllPlayersFromSelection() override;
  bool IsPlayerInSelection(const Player& player) const override { return IndexOfPlayer(player) >= 0; }
  void HighlightPlayerInSelection(const Player& player) override;

  // No seat is empty, and somebody is invited.
  bool IsDataModelValid() const override;
  void ResetController() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnDisabled() override;
  void SeatOthers() override {}  // as they were the last time
  void OnAvatarSelected(size_t seat, PlayerType type) override;
  void Submit() override { StartInvitationHandler(DataModel()); }

 private:
  int32_t IndexOfPlayer(const Player& player) const;
  int32_t SeatForNextPlayer() const;
  void Empty(int32_t seat);
  void EnterBuddyPickingMode(size_t seat);
  void OnModuleAdded(IPlayerListModule* module);
  void SetPickerOfBuddyList(IPlayerListPicker* picker);

  PopUpSlot<BuddyPickerPopup> _buddyPickerTemplate;
  Engine::Ref<BuddyPickerPopup> _buddyPickerPopup;
  Engine::Ref<Engine::Object> _titleLabel;
  Engine::Subscription _newModules;
};

}  // namespace Tessivar
