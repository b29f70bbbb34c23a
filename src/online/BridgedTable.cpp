#include "online/BridgedTable.h"

#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "screens/table/BackMenu.h"

namespace Tessivar {

void BridgedTable::PushNextContext(std::shared_ptr<RulesEngine::GameController> gameController,
                                   GameScreen::Clocks clocks) {
  if (auto* screen = GameScreen::FindGameScreen()) screen->PushNextContext(std::move(gameController), clocks);
}

void BridgedTable::SetNotice(Notice notice) {
  bool isShown = _alert && _alert->Number() == _alertNumber;
  if (isShown && notice == _notice) return;
  _notice = notice;
  if (notice == Notice::None) {
    if (isShown) _alert->Dismiss();
    _alert = nullptr;
    return;
  }
  bool isWaiting = notice != Notice::NothingToShow;
  _alert = &AlertController::InstantiateAlertController(
      Text(isWaiting ? "Ostrelay.WaitAlert.Title" : "Ostrelay.NothingToShow.Title"),
      Text(isWaiting ? "Ostrelay.WaitAlert.Message" : "Ostrelay.NothingToShow.Message"));
  _alertNumber = _alert->Number();
  if (notice == Notice::Waiting) return;
  _alert->AddAction(Text("Standard.Alert.Back"), AlertController::ButtonStyle::Cancel, [] {
    CoreApplication::Instance()->NotificationCenter().PostNotification(BackMenu::kQuitGameScreenRequestNotification);
  });
}

}  // namespace Tessivar
