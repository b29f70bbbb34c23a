#include "screens/popups/PassAndPlayTurnController.h"

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

void PassAndPlayTurnController::Describe(Engine::Fields& fields) {
  fields("seat", _playerControllerTemplate);
  fields("container", _playerViewContainer);
  fields("ok", _okButton);
  fields("Dismiss", &PassAndPlayTurnController::Dismiss);
}

void PassAndPlayTurnController::OnCreated() {
  _responsivePopUp = Owner().Find<ResponsivePopUp>();
  if (!_responsivePopUp) {
    QlorLogger::Error("PassAndPlayTurnController", "Missing ResponsivePopUp behavior");
  }
}

void PassAndPlayTurnController::Init(const RulesEngine::PlayerGameData& playerGameData,
                                     std::function<void()> completion) {
  auto& seat = _playerControllerTemplate.Instantiate(_playerViewContainer.Get());
  seat.Transform().SetLocalPosition(Engine::Vec3(0));
  seat.SetIsLocalPlayer(true);
  seat.SetPlayerGameData(playerGameData);
  _completion = std::move(completion);
}

void PassAndPlayTurnController::Dismiss() {
  if (!_okButton->Interactable()) return;
  _okButton->SetInteractable(false);
  auto finish = [this] {
    if (_completion) _completion();
    Owner().Remove();
  };
  _responsivePopUp ? _responsivePopUp->FadeOut(finish) : finish();
}

}  // namespace Tessivar
