/*
 * Keeps a form of game options in step with its data model. A click handler writes the new value
 * to DataModel() and then redraws the button that shows it, so the model is the one place where
 * the choices live and the buttons hold no state of their own. ResetController redraws the four
 * options from the model after the base class has done its reset. Seats take another way: a choice
 * for a slot arrives in OnAvatarSelected, which fills the model and refreshes that slot.
 */
#include "online/setup/AdvancedGameSetupController.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/Text.h"
#include "hub/SignedInServer.h"
#include "hub/players/PlayersListsHelper.h"

namespace Tessivar {

void AdvancedGameSetupController::Describe(Engine::Fields& fields) {
  OnlineGameForm::Describe(fields);
  fields("passwordPopup", _passwordPopup);
  fields("private", _privateButton);
  fields("karma", _minimumKarmaButton);
  fields("robot", _robotBotHotswapButton);
  fields("gameName", _gameNameInputField);
  fields("OnPrivateButtonClicked", &AdvancedGameSetupController::OnPrivateButtonClicked);
  fields("OnGameNameInputFieldEndEdit", &AdvancedGameSetupController::OnGameNameInputFieldEndEdit);
  fields("OnMinimumKarmaButtonClicked", &AdvancedGameSetupController::OnMinimumKarmaButtonClicked);
  fields("OnRobotHotswapButtonClicked", &AdvancedGameSetupController::OnRobotHotswapButtonClicked);
}

void AdvancedGameSetupController::OnCreated() {
  OnlineGameForm::OnCreated();
  for (auto* slot : AvatarControllers()) {
    // The front slot is subscribed like the others; what sets it apart is that it can't be
    // selected.
    slot->SetSelectable(slot != AvatarControllers().front());
    slot->onAvatarControllerClicked.Subscribe(this, &AdvancedGameSetupController::OnAvatarControllerClicked);
  }
}

void AdvancedGameSetupController::OnDisabled() {
  OnlineGameForm::OnDisabled();
  // An open popup would outlive the form whose model its callback writes to.
  if (!CoreApplication::IsQuitting()) _passwordPopup.Close();
}

void AdvancedGameSetupController::ResetController() {
  OnlineGameForm::ResetController();
  UpdatePrivateButton();
  _gameNameInputField->SetTextSilently(DataModel().GameName());
  UpdateMinimumKarmaButton();
  UpdateRobotHotswapButton();
}

// --- Seats

// A person is whoever comes.
void AdvancedGameSetupController::OnAvatarSelected(size_t seat, PlayerType type) {
  auto index = static_cast<int32_t>(seat);
  if (type == PlayerType::Human) {
    // A person gets id 0 and a name with the seat counted from 1: seat 2 is named with 3.
    DataModel().SetHumanPlayer(index, 0, Text("Player.Format", index + 1));
  } else {
    DataModel().SetBot(index, type);
  }
  UpdateAvatarControllerAtIndex(seat);
}

// --- Options

void AdvancedGameSetupController::UpdatePrivateButton() {
  _privateButton->SetStatus(DataModel().Password().empty() ? "public" : "private");
}

void AdvancedGameSetupController::UpdateMinimumKarmaButton() {
  _minimumKarmaButton->SetStatus(std::to_string(PlayersListsHelper::DotIndexFromKarma(DataModel().MinKarma())));
}

void AdvancedGameSetupController::UpdateRobotHotswapButton() {
  _robotBotHotswapButton->SetStatus(DataModel().InstantBotHotswap() ? "instant" : "timeout");
}

void AdvancedGameSetupController::OnPrivateButtonClicked() {
  auto* popup = _passwordPopup.Open();
  if (!popup) return;
  // Model and button keep the old password until the popup calls back. An empty one makes the
  // table public again.
  popup->Init(DataModel().Password(), Guarded([this](const std::string& password) {
                DataModel().SetPassword(password);
                UpdatePrivateButton();
              }));
}

void AdvancedGameSetupController::OnGameNameInputFieldEndEdit(const std::string& gameName) {
  DataModel().SetGameName(gameName);
  // Shows what the model has kept, which needn't be what was typed.
  _gameNameInputField->SetTextSilently(DataModel().GameName());
}

// Nobody asks for more than he has himself.
void AdvancedGameSetupController::OnMinimumKarmaButtonClicked() {
  auto* user = SignedInServer::Player();
  int32_t own = user ? user->karma() : 0;
  int32_t next = PlayersListsHelper::DotIndexFromKarma(DataModel().MinKarma()) + 1;
  int32_t most = std::min(PlayersListsHelper::karmaDotsCount, PlayersListsHelper::DotIndexFromKarma(own));
  // Goes up one dot per click and starts again at 1, not 0. With 3 dots of his own, a user at 2
  // gets 3; the next click gives 4, which is more than 3, and so 1. Without a signed-in user the
  // limit comes from a karma of 0.
  DataModel().SetMinKarma(PlayersListsHelper::KarmaFromDotIndex(next > most ? 1 : next));
  UpdateMinimumKarmaButton();
}

void AdvancedGameSetupController::OnRobotHotswapButtonClicked() {
  DataModel().SetInstantBotHotswap(!DataModel().InstantBotHotswap());
  UpdateRobotHotswapButton();
}

}  // namespace Tessivar
