/*
 * Connects the seats of the data model with the slots on screen for a local game. The model's
 * events switch the play button, while presses on a slot lead through the selector back to the
 * model. Setting a player makes a new descriptor, so the slot must be given it by Init each time.
 * Seat 0 belongs to the user and follows the signed-in account.
 */
#include "screens/setup/LocalGameSetupController.h"

#include "analytics/SignedInAccount.h"
#include "engine/scene/Fields.h"
#include "foundation/Text.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void LocalGameSetupController::Describe(Engine::Fields& fields) {
  fields("avatarSelector", _avatarSelector);
  fields("playerSlots", _playerSlots);
  fields("playButton", _playButton);
}

void LocalGameSetupController::OnCreated() {
  _dataModel = LocalGameSetupDataModel::CreateGameSetupDataModel("Online.Local");
  // Subscribed before SeatUser, so that seating the user already brings the play button up to
  // date.
  _dataModel->onPlayerModified.Subscribe(this, &LocalGameSetupController::UpdatePlayButton);
  _dataModel->onPlayerAdded.Subscribe(this, &LocalGameSetupController::UpdatePlayButton);
  _dataModel->onPlayerRemoved.Subscribe(this, &LocalGameSetupController::UpdatePlayButton);
  _avatarControllers = _playerSlots->AvatarControllers();
  SeatUser();
  auto* color = TessivarApplicationDelegate::UserColor();
  for (size_t seat = 0; seat < _avatarControllers.size(); ++seat, color = color->Next()) {
    auto& slot = *_avatarControllers[seat];
    slot.Init(_dataModel->Players()[seat], color);
    slot.SetEditable(true);
    // The user's own seat can be renamed but not given to somebody else.
    slot.SetSelectable(seat > 0);
    slot.onAvatarControllerClicked.Subscribe(this, &LocalGameSetupController::OnAvatarControllerClicked);
  }
}

void LocalGameSetupController::OnEnabled() {
  WhileEnabled(
      SignedInAccount::Current().didChange.Subscribe(this, &LocalGameSetupController::UpdateLocalPlayerUserInfo));
}

void LocalGameSetupController::SeatUser() {
  auto& account = SignedInAccount::Current();
  // Without a login name the user gets the placeholder for player 1, and without an account the id
  // 0.
  auto name = account.LoginName().empty() ? Text("Player.Format", 1) : account.LoginName();
  _dataModel->SetHumanPlayer(0, account.UserId().value_or(0), name);
}

// Who has named himself keeps that name when his account becomes known, and whenever there is news of it.
void LocalGameSetupController::UpdateLocalPlayerUserInfo() {
  // Holding the old descriptor keeps its name and id readable after SeatUser has replaced it.
  auto last = _dataModel->GetPlayer(0);
  SeatUser();
  auto user = _dataModel->GetPlayer(0);
  // An id of 0 with a name other than the placeholder means it was typed in. Going from id 0 and
  // the placeholder to account 42 takes the login name; further news of account 42 keeps the name
  // shown.
  bool isNamed = last->QuenlorId() == 0 && last->Nickname() != Text("Player.Format", 1);
  if (isNamed || last->QuenlorId() == user->QuenlorId()) user->SetNickname(last->Nickname());
  _avatarControllers.front()->Init(_dataModel->GetPlayer(0), TessivarApplicationDelegate::UserColor());
}

void LocalGameSetupController::OnAvatarControllerClicked(AvatarController& avatarController) {
  _playerSlots->AskWhoSits(avatarController, _avatarSelector, Guarded(&LocalGameSetupController::OnAvatarSelected));
}

// Who stays keeps the name he was given.
void LocalGameSetupController::OnAvatarSelected(size_t seat, PlayerType type) {
  auto& slot = *_avatarControllers[seat];
  if (slot.PlayerDescriptor()->PublicType() == type) return;
  auto index = static_cast<int32_t>(seat);
  // Further people get the id -1, which tells them from a user without an account, who has 0.
  auto player = type == PlayerType::Human ? _dataModel->SetHumanPlayer(index, -1) : _dataModel->SetBot(index, type);
  slot.Init(player, slot.PlayerColor());
}

// Seats left Unknown are not counted, so they keep the game from starting, as does a table of bots
// alone.
bool LocalGameSetupController::IsDataModelValid() const {
  return _dataModel->PlayersCount() == RulesEngine::Player::kPlayerCount && _dataModel->HumanPlayersCount() > 0;
}

// Replacing a player calls this twice: the button goes off while the seat is empty and is judged
// anew once it is filled.
void LocalGameSetupController::UpdatePlayButton() { _playButton->SetInteractable(IsDataModelValid()); }

std::shared_ptr<RulesEngine::GameSettings> LocalGameSetupController::ComputeGameSettings() {
  auto settings = std::make_shared<RulesEngine::GameSettings>();
  settings->seed = _dataModel->RandomSeed();
  settings->launchMethod = "create";
  for (size_t seat = 0; seat < _avatarControllers.size(); ++seat) {
    // The settings share the descriptors with the model instead of copying them, so a later rename
    // shows in both.
    settings->playerGameData[seat] = {nullptr, _dataModel->Players()[seat], _avatarControllers[seat]->PlayerColor()};
  }
  return settings;
}

}  // namespace Tessivar
