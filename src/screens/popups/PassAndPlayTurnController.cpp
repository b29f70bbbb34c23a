/*
 * Shows the seat of the next player in a popup and closes it when he confirms. Init builds the
 * seat from a template and ties the completion to the popup's fading out, which Dismiss sets
 * going. Both need a PopUp on this same object.
 */
#include "screens/popups/PassAndPlayTurnController.h"

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"
#include "ui/ResponsivePopUp.h"

namespace Tessivar {

void PassAndPlayTurnController::Describe(Engine::Fields& fields) {
  fields("seat", _playerControllerTemplate);
  fields("container", _playerViewContainer);
  fields("ok", _okButton);
  fields("Dismiss", &PassAndPlayTurnController::Dismiss);
}

void PassAndPlayTurnController::OnCreated() {
  if (!Owner().Find<ResponsivePopUp>()) {
    QlorLogger::Error("PassAndPlayTurnController", "Missing ResponsivePopUp behavior");
  }
}

void PassAndPlayTurnController::Init(const RulesEngine::PlayerGameData& playerGameData,
                                     std::function<void()> completion) {
  auto& seat = _playerControllerTemplate.Instantiate(_playerViewContainer.Get());
  seat.Transform().SetLocalPosition(Engine::Vec3(0));
  seat.SetIsLocalPlayer(true);
  seat.SetPlayerGameData(playerGameData);
  // An empty function would throw when called, so it is not subscribed.
  if (completion) Owner().Find<PopUp>()->fadedOut.Subscribe(this, std::move(completion));
}

void PassAndPlayTurnController::Dismiss() {
  // Turned off first, so that a second press does not close the popup again.
  _okButton->SetInteractable(false);
  Owner().Find<PopUp>()->Close("PassAndPlayTurnController");
}

}  // namespace Tessivar
