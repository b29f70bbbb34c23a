// The popups of the table.
#include "analytics/AnalyticsEvents.h"
#include "screens/application/FailedConditions.h"
#include "screens/application/ScreenServices.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "GameScreen";
Engine::Ref<GameScreen> handlingScreen;  // whose handler is installed

// At most one of a kind is open.
template <class T>
T* Open(PopUpSlot<T>& slot, const char* refusal, int32_t code) {
  // The slot gives null while a popup of this kind is still open. The test only reports that as a
  // warning and does not stop anything, so a caller has to check the pointer it gets back.
  auto* popup = slot.Open();
  QlorTester::Test(popup, QlorTester::Severity::Warning, kModuleName, refusal, code);
  return popup;
}

}  // namespace

// --- What should not happen

void GameScreen::InstallFailedConditionHandler() {
  handlingScreen = this;
  QlorTester::SetFailedConditionHandler(
      [screen = Engine::Ref<GameScreen>(this)](Severity severity, const std::string& module, const std::string& message,
                                               QlorTester::Code code) {
        InGameFailedConditionHandler(screen, severity, module, message, code);
      });
}

// Called by a screen that goes, perhaps after its successor has come. If A installs, then B, then
// A removes, handlingScreen is B: A returns early and B's handler stays in place.
void GameScreen::RemoveFailedConditionHandler() {
  if (!(handlingScreen == this)) return;  // the next screen has its own already
  handlingScreen = nullptr;
  QlorTester::SetFailedConditionHandler(nullptr);
}

void GameScreen::InGameFailedConditionHandler(Engine::Ref<GameScreen> screen, Severity severity,
                                              const std::string& module, const std::string& message,
                                              QlorTester::Code code) {
  // The alert may still be there when the screen has gone, so the button holds a reference and
  // looks at it only when it is pressed.
  FailedConditions::Handle(severity, module, message, code,
                           {"ErrorAlert.Quit.Button", AlertController::ButtonStyle::Cancel, [screen] {
                              if (screen) screen->Quit();
                            }});
}

// --- Popups

void GameScreen::OnGameSetDidComplete(const GameSetDidCompleteNotification& notification) {
  TessivarApplicationDelegate::PlaySound("rope-sliding");
  // Nobody is asked to act, which would show that the winner has no cards any more.
  for (auto& seat : _playerControllers) seat->UpdateCardsCount();
  // The sound and the counts above come even if the popup is refused; what follows the end of the
  // set hangs on the popup alone.
  if (auto* popup = Open(_endOfSetPopup, "EndOfSetPopup already displayed", 5)) {
    popup->Display(*_animationManager, _gameController->PlayerGameDatas(), notification.PlayersCardsCount(),
                   notification.WinnerIndex(), notification.LoserIndex());
    // The table moves on only when the popup goes, so the players can read the result over the
    // cards as they were.
    popup->WillDismiss.Subscribe(this, [this] {
      _scoringTablePopup.Close();  // it lies there with the points of before
      UpdatePlayerControllers();
      ShowHands(false);
    });
  }
}

// Closing first frees the slot, so that Open has a popup to give and can be dereferenced without a
// check. A pass that follows quickly on another cuts the earlier popup short.
void GameScreen::AnimatePass(PlayerController& seat) {
  _passPopup.Close();
  auto& popup = *_passPopup.Open();
  popup.Owner().SetParent(&seat.PassPlace(), false);
  popup.Display(*_animationManager);
}

void GameScreen::DisplayPassAndPlayTurnPopup(Player* player) {
  auto* popup = Open(_passAndPlayTurnPopup, "PassAndPlayTurnPopup already displayed", 2);
  if (!popup) return;
  Engine::Ref<Player> next = player;
  popup->Init(*_gameController->PlayerGameDataForPlayer(player), Guarded([this, next] {
    // Between the display of the popup and this call the player may have gone or may no longer be
    // played at this device; then the holder and the hand stay as they are.
    if (!next || !IsLocal(next.Get())) return;
    _deviceHolder = next;
    ShowLocalHand(next.Get());
    // Comes after the hand is shown, since it tells the observers at once what the new holder may
    // play and has selected.
    _localGameActionsController->SetVisible(true);
  }));
}

// What the animations of a game would have taken away: they have been cut short. Its scores go with the game itself.
void GameScreen::CloseGamePopups(bool isSameGame) {
  if (!isSameGame) {
    _scoringTablePopup.Close();
    _endOfGamePopup.Close();
  }
  _passPopup.Close();
  _endOfSetPopup.Close();
  _endOfTurnPopup->SetEnabled(false);
  if (_tutorial) _tutorial->Remove();
  // Within the same game the slip keeps its message and jumps to the end of its movement; for
  // another game the message is dropped as well and the slip goes down.
  isSameGame ? _localPlayerMessageController->Settle() : _localPlayerMessageController->Hide();
}

void GameScreen::ShowSeatsAndActions(bool areShown) {
  for (auto& seat : _playerControllers) seat->Owner().SetActive(areShown);
  _localGameActionsController->Owner().SetActive(areShown);
}

void GameScreen::DisplayScoringTable() {
  if (!_gameController) return;
  auto* popup = Open(_scoringTablePopup, "ScoringTablePopup already displayed", 3);
  // A refused popup leaves before the event is logged, so only tables that really appeared are
  // counted.
  if (!popup) return;
  popup->DisplayScore(PlayerGameDatas());
  AnalyticsEvents::LogPushModalScreenDisplayEvent("scoring_panel", "scores_button_clicked");
  popup->OnCloseButtonClicked.Subscribe(this,
                                        [] { AnalyticsEvents::LogPopModalScreenDisplayEvent("close_button_clicked"); });
}

void GameScreen::OnGameDidStart(const GameDidStartNotification&) {
  if (_gameController->GameSettings()->isTutorial && _tutorialSlide) _tutorial = &_tutorialSlide.Instantiate(&Owner());
}

void GameScreen::OnGameDidComplete(const GameDidCompleteNotification& notification) {
  // The seats, the hand and the selector let go of the finished game before the end screen is
  // opened over the table.
  for (auto& seat : _playerControllers) seat->SetPlayerGameData({});
  _handDisplay->SetHand(nullptr);
  _cardSelector->SetHand(nullptr);
  ShowSeatsAndActions(false);
  DisplayEndGameScreen();
  AddToLeaderboards(notification);
}

void GameScreen::AddToLeaderboards(const GameControllerNotification& notification) {
  auto& context = notification.Context();
  auto* controller = context.GameController();
  auto* winner = context.Game()->Winner();
  auto mode = controller->GameMode();
  bool counts = mode == GameMode::Solo || mode == GameMode::PassAndPlay;
  auto& leaderboards = ScreenServices::Current().leaderboards;
  // The order matters: the winner is tested for null before IsBot gets it. Only a human who wins a
  // solo or pass-and-play game gets an entry.
  if (!winner || controller->IsBot(winner) || !counts || !leaderboards) return;
  auto& descriptor = *controller->PlayerGameDataForPlayer(winner)->playerDescriptor;
  int32_t userId = descriptor.QuenlorId();
  bool isFirst = leaderboards->AddLocalEntry(mode, descriptor.Nickname(), userId, winner->Score());
  // The entry above is local and made for both modes. Publishing needs a solo game and a true
  // result from AddLocalEntry, so a pass-and-play win stays on the device.
  if (mode == GameMode::Solo && isFirst) leaderboards->PublishSoloScore(userId, winner->Score());
}

void GameScreen::ConfirmOutcome() {
  auto& table = ScreenServices::Current().onlineTable;
  int32_t index = _gameController->IndexOfPlayer(_gameController->LocalHumanPlayer());
  // The table counts players from 1: index 0 is sent as 1, index 3 as 4. A negative index means
  // that the local player has no place in the game, and nothing is sent.
  if (table && index >= 0) table->GameOutcomeConfirmation(_gameController->Game()->GameId(), index + 1);
}

void GameScreen::DisplayEndGameScreen() {
  bool isOnline = _gameController->GameMode() == GameMode::Online;
  // Comes before the return below, so an outcome that the server repeats is confirmed each time,
  // while the popup stays as it is and no warning about a second one is raised.
  if (isOnline) ConfirmOutcome();
  if (isOnline && _endOfGamePopup.IsOpen()) return;  // the server told it again
  auto* popup = Open(_endOfGamePopup, "EndOfGamePopup already displayed", 4);
  if (!popup) return;
  popup->DisplayScore(PlayerGameDatas(), !isOnline);
  popup->OnQuitButtonClicked.Subscribe(this, [this] {
    AnalyticsEvents::LogPopModalScreenDisplayEvent("quit_button_clicked");
    Quit();
  });
  popup->OnRematchButtonClicked.Subscribe(this, [this] {
    AnalyticsEvents::LogPopModalScreenDisplayEvent("rematch_button_clicked");
    // The click can come long after the game has ended, so the controller is looked up and tested
    // then.
    if (_gameController) TableExit::Rematch(*_gameController);
  });
  AnalyticsEvents::LogPushModalScreenDisplayEvent("end_of_game_panel", "automatic");
}

}  // namespace Tessivar
