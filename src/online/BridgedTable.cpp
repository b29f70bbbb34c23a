/*
 * Hands new game states to the table screen, if there is one, and keeps one alert in step with the
 * current notice. The alert's number is remembered, so SetNotice can tell its own alert from a
 * later one.
 */
#include "online/BridgedTable.h"

#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "screens/table/BackMenu.h"

namespace Tessivar {

namespace {

std::pair<const char*, const char*> TextsOf(BridgedTable::Notice notice) {
  using Notice = BridgedTable::Notice;
  constexpr auto kLost = "Ostrelay.WaitAlert.Title";
  switch (notice) {
    case Notice::LinkGivenUp:
      return {kLost, "Ostrelay.LinkGivenUp.Message"};
    case Notice::SignedInElsewhere:
      return {kLost, "Ostrelay.SignedInElsewhere.Message"};
    case Notice::NothingToShow:
      return {"Ostrelay.NothingToShow.Title", "Ostrelay.NothingToShow.Message"};
    case Notice::Aborted:
      return {"Ostrelay.Aborted.Title", "Ostrelay.Aborted.Message"};
    // Waiting and WaitingOrBack share this text; None doesn't get here, as SetNotice returns
    // before.
    default:
      return {kLost, "Ostrelay.WaitAlert.Message"};
  }
}

}  // namespace

void BridgedTable::PushNextContext(std::shared_ptr<RulesEngine::GameController> gameController,
                                   GameScreen::Clocks clocks, bool isAtOnce) {
  if (auto* screen = GameScreen::FindGameScreen()) screen->PushNextContext(std::move(gameController), clocks, isAtOnce);
}

void BridgedTable::SetNotice(Notice notice) {
  bool isShown = _alert && _alert->Number() == _alertNumber;
  // The same notice is put up again if its alert has meanwhile gone or been replaced.
  if (isShown && notice == _notice) return;
  _notice = notice;
  if (notice == Notice::None) {
    if (isShown) _alert->Dismiss();
    _alert = nullptr;
    return;
  }
  auto [title, message] = TextsOf(notice);
  _alert = &AlertController::InstantiateAlertController(Text(title), Text(message));
  _alertNumber = _alert->Number();
  // Plain waiting offers no button; the other notices get one that asks to quit the game screen.
  if (notice == Notice::Waiting) return;
  _alert->AddAction(Text("Standard.Alert.Back"), AlertController::ButtonStyle::Cancel, [] {
    CoreApplication::Instance()->NotificationCenter().PostNotification(BackMenu::kQuitGameScreenRequestNotification);
  });
}

}  // namespace Tessivar
