/*
 * Keeps the setup form for a new online game in step with its data model. Clicks and popup answers
 * are written to the model first, and the widgets are then redrawn from what the model holds. The
 * seats are filled when the form is created, while the user's own seat and the buttons are
 * refreshed each time it is enabled. A derived form supplies the request itself through Submit.
 */
#include "online/setup/OnlineGameForm.h"

#include "engine/scene/Fields.h"
#include "foundation/Text.h"
#include "hub/SignedInServer.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/DurationFormater.h"

namespace Tessivar {

void OnlineGameForm::Describe(Engine::Fields& fields) {
  fields("playerSlots", _playerSlots);
  fields("playButton", _playButton);
  fields("ranked", _rankedGameButton);
  fields("avatarSelector", _avatarSelector);
  fields("timeoutPopup", _timeoutPopup);
  fields("timeout", _timeoutLabel);
  fields("observers", _observersButton);
  fields("observersPopup", _observersPopup);
  fields("OnPlayButtonClicked", &OnlineGameForm::OnPlayButtonClicked);
  fields("OnRankedGameButtonClicked", &OnlineGameForm::OnRankedGameButtonClicked);
  fields("OnTimeoutButtonClicked", &OnlineGameForm::OnTimeoutButtonClicked);
  fields("OnObserversButtonClicked", &OnlineGameForm::OnObserversButtonClicked);
}

void OnlineGameForm::OnCreated() {
  _dataModel = OnlineGameSetupDataModel::CreateGameSetupDataModel(_gameModeKey);
  _dataModel->onPlayerModified.Subscribe(this, &OnlineGameForm::UpdatePlayButton);
  _dataModel->onPlayerAdded.Subscribe(this, &OnlineGameForm::UpdatePlayButton);
  _dataModel->onPlayerRemoved.Subscribe(this, &OnlineGameForm::UpdatePlayButton);
  // A virtual call, so a derived form can seat others its own way. It comes before the slots are
  // set up below, which then show the seats as it left them.
  SeatOthers();
  _avatarControllers = _playerSlots->AvatarControllers();
  auto* color = TessivarApplicationDelegate::UserColor();
  // Colours follow the seats: seat 0 gets the user's colour, seat 1 the next one, seat 2 the one
  // after that. The model needs a player for each slot.
  for (size_t seat = 0; seat < _avatarControllers.size(); ++seat, color = color->Next()) {
    _avatarControllers[seat]->Init(_dataModel->Players()[seat], color);
  }
}

void OnlineGameForm::OnEnabled() {
  UpdateLocalPlayerUserInfo();  // somebody else may have signed in since the last visit
  ResetController();
}

// The link may be lost while one of them is open.
void OnlineGameForm::OnDisabled() {
  if (CoreApplication::IsQuitting()) return;
  _avatarSelector.Close();
  _timeoutPopup.Close();
  _observersPopup.Close();
}

void OnlineGameForm::SeatOthers() {
  // Seat 0 is left out, as UpdateLocalPlayerUserInfo fills it.
  for (int32_t seat : {1, 2, 3}) _dataModel->SetUnknown(seat);
}

// The game server knows him before his account's record is there. There is nobody only while the link is being lost,
// and the form goes with it.
void OnlineGameForm::UpdateLocalPlayerUserInfo() {
  auto* user = SignedInServer::Player();
  if (!user) return;
  _dataModel->SeatUser(user->w_w_w_id(), user->name().empty() ? Text("Player.Format", 1) : user->name());
  _avatarControllers.front()->Init(_dataModel->GetPlayer(0), TessivarApplicationDelegate::UserColor());
  for (size_t seat = 1; seat < _avatarControllers.size(); ++seat) {
    // Slots that already hold the model's player are left as they are.
    if (_avatarControllers[seat]->PlayerDescriptor() != _dataModel->Players()[seat])
      UpdateAvatarControllerAtIndex(seat);
  }
}

void OnlineGameForm::UpdateAvatarControllerAtIndex(size_t seat) {
  auto& slot = *_avatarControllers[seat];
  // The slot hands back its own colour, so a change of player doesn't change the colour given in
  // OnCreated.
  slot.Init(_dataModel->Players()[seat], slot.PlayerColor());
}

void OnlineGameForm::OnAvatarControllerClicked(AvatarController& avatarController) {
  _playerSlots->AskWhoSits(avatarController, _avatarSelector, Guarded(&OnlineGameForm::OnAvatarSelected));
}

bool OnlineGameForm::IsDataModelValid() const { return _dataModel->HumanPlayersCount() > 0; }

// Also runs whenever a player is added, changed or removed, so such a change ends the waiting that
// a click on the button began.
void OnlineGameForm::UpdatePlayButton() {
  _playButton->SetWaiting(false);
  _playButton->SetInteractable(IsDataModelValid());
}

void OnlineGameForm::UpdateRankedGameButton() {
  _rankedGameButton->SetStatus(_dataModel->Ranked() ? "ranked" : "not_ranked");
}

void OnlineGameForm::UpdateTimeoutButton() {
  if (_timeoutLabel) _timeoutLabel->SetText(DurationFormater::Format(_dataModel->Timeout(), true, 2));
}

void OnlineGameForm::UpdateObserversButton() {
  if (!_observersButton) return;
  _observersButton->SetStatus(ObserversPopup::StatusOf(_dataModel->Observers(), _dataModel->ObservedContent()));
}

// Changes nothing in the model: the choices stay, and the play button can be pressed again if they
// are valid.
void OnlineGameForm::ResetController() {
  UpdatePlayButton();
  UpdateObserversButton();
  UpdateRankedGameButton();
  UpdateTimeoutButton();
}

void OnlineGameForm::OnPlayButtonClicked() {
  // Locked before Submit, so that a second click can't ask twice, and so that a reset made within
  // Submit isn't undone afterwards.
  _playButton->SetInteractable(false);
  _playButton->SetWaiting(true);
  Submit();
}

void OnlineGameForm::OnRankedGameButtonClicked() {
  _dataModel->SetRanked(!_dataModel->Ranked());
  UpdateRankedGameButton();
}

void OnlineGameForm::OnTimeoutButtonClicked() {
  using Model = OnlineGameSetupDataModel;
  auto* popup = _timeoutPopup.Open();
  if (!popup) return;
  popup->Init(_dataModel->Timeout(), Model::kMinTimeout, Model::kMidTimeout, Model::kMaxTimeout,
              Guarded([this](int32_t timeout) {
                _dataModel->SetTimeout(timeout);
                UpdateTimeoutButton();
                // The observers popup is given the timeout along with a limit for it, so the
                // observers button is redrawn with each new timeout.
                UpdateObserversButton();
              }));
}

void OnlineGameForm::OnObserversButtonClicked() {
  auto* popup = _observersPopup.Open();
  if (!popup) return;
  popup->Init(_dataModel->Observers(), _dataModel->ObservedContent(), _dataModel->Timeout(),
              OnlineGameSetupDataModel::kObservabilityTimeoutLimit,
              Guarded([this](ObserversPopup::ObserversType observers, ObserversPopup::ObservedContentType content) {
                // Both values are stored before the redraw, because the button's status is made
                // from the pair.
                _dataModel->SetObservers(observers);
                _dataModel->SetObservedContent(content);
                UpdateObserversButton();
              }));
}

}  // namespace Tessivar
