#pragma once

#include <memory>
#include <vector>

#include "foundation/screen/ActivityIndicatorButton.h"
#include "online/OnlineGameSetupDataModel.h"
#include "online/setup/ObserversPopup.h"
#include "online/setup/TimeoutPopup.h"
#include "screens/setup/AvatarSelector.h"
#include "screens/setup/GameSetupPlayerSlotsLayout.h"
#include "ui/PopUpSlot.h"
#include "ui/StatusWidgets.h"

namespace Tessivar {

// What sets up a new online game. All its forms have four seats, of which the first is the user's, a switch for ranked
// games, and a button that asks for the game. That button works once, until the form is reset.
class OnlineGameForm : public Engine::Component {
 public:
  virtual bool IsDataModelValid() const;
  void UpdatePlayButton();
  void UpdateRankedGameButton();
  void UpdateTimeoutButton();
  void UpdateObserversButton();
  virtual void ResetController();
  void Describe(Engine::Fields& fields) override;

 protected:
  using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

  // Its choices are stored under this key.
  explicit OnlineGameForm(const char* gameModeKey) : _gameModeKey(gameModeKey) {}
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  // At first the other seats are for whoever comes, whatever was stored for them.
  virtual void SeatOthers();
  // The user gave a seat to somebody else.
  virtual void OnAvatarSelected(size_t /*seat*/, PlayerType) {}
  // Asks for the game.
  virtual void Submit() = 0;

  OnlineGameSetupDataModel& DataModel() const { return *_dataModel; }
  const std::vector<AvatarController*>& AvatarControllers() const { return _avatarControllers; }
  void UpdateAvatarControllerAtIndex(size_t seat);
  // Lets the user choose who sits there.
  void OnAvatarControllerClicked(AvatarController& avatarController);

 private:
  void UpdateLocalPlayerUserInfo();
  void OnPlayButtonClicked();
  void OnRankedGameButtonClicked();
  void OnTimeoutButtonClicked();
  void OnObserversButtonClicked();

  const char* _gameModeKey;
  Engine::Ref<GameSetupPlayerSlotsLayout> _playerSlots;
  Engine::Ref<ActivityIndicatorButton> _playButton;
  Engine::Ref<StatusButton> _rankedGameButton;
  PopUpSlot<AvatarSelector> _avatarSelector;
  PopUpSlot<TimeoutPopup> _timeoutPopup;
  PopUpSlot<ObserversPopup> _observersPopup;
  Engine::Ref<Engine::Label> _timeoutLabel;    // a form may have none
  Engine::Ref<StatusButton> _observersButton;  // nor this one
  std::unique_ptr<OnlineGameSetupDataModel> _dataModel;
  std::vector<AvatarController*> _avatarControllers;  // by seat
};

}  // namespace Tessivar
