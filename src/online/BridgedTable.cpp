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
  auto [title, message] =
      notice == Notice::NothingToShow ? std::pair("Ostrelay.NothingToShow.Title", "Ostrelay.NothingToShow.Message")
      : notice == Notice::LinkGivenUp ? std::pair("Ostrelay.WaitAlert.Title", "Ostrelay.LinkGivenUp.Message")
                                      : std::pair("Ostrelay.WaitAlert.Title", "Ostrelay.WaitAlert.Message");
  _alert = &AlertController::InstantiateAlertController(Text(title), Text(message));
  _alertNumber = _alert->Number();
  if (notice == Notice::Waiting) return;
  _alert->AddAction(Text("Standard.Alert.Back"), AlertController::ButtonStyle::Cancel, [] {
    CoreApplication::Instance()->NotificationCenter().PostNotification(BackMenu::kQuitGameScreenRequestNotification);
  });
}

}  // namespace Tessivar
