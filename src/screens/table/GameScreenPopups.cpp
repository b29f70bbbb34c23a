// The popups of the table, and the ways away from it.
#include <fmt/format.h>

#include "analytics/AnalyticsEvents.h"
#include "analytics/TsvrUserReporting.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "rules/RandomGenerator.h"
#include "screens/application/ScreenServices.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/GameScreen.h"
#include "screens/table/MainScreenCanvas.h"
#include "ui/AlertController.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "GameScreen";
using TransitionType = SceneTransitionManager::TransitionType;
Engine::Ref<GameScreen> handlingScreen;  // whose handler is installed

// At most one of a kind is open.
template <class PopUp>
bool IsFree(const Engine::Ref<PopUp>& popup, const char* message, int32_t code) {
  return QlorTester::Test(!popup, QlorTester::Severity::Warning, kModuleName, message, code);
}

template <class PopUp>
void Close(Engine::Ref<PopUp>& popup) {
  if (popup) popup->Owner().Remove();
  popup = nullptr;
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

void GameScreen::RemoveFailedConditionHandler() {
  if (!(handlingScreen == this)) return;  // the next screen has its own already
  handlingScreen = nullptr;
  QlorTester::SetFailedConditionHandler(nullptr);
}

void GameScreen::InGameFailedConditionHandler(Engine::Ref<GameScreen> screen, Severity severity,
                                              const std::string& module, const std::string& message,
                                              QlorTester::Code code) {
  auto title = code ? fmt::format("{}-{}", module, *code) : module;
  QlorLogger::Log(severity, title, message);
  try {
    TsvrUserReporting::CreateUserReport(title, message, QlorLogger::CallStack(), true, false);
  } catch (...) {
    // The report must not do more harm than what it is about.
  }
  if (severity < Severity::Error) return;
  if (CoreApplication::IsMainThread() && CoreApplication::HasInstance() && !CoreApplication::IsQuitting()) {
    auto quit = CoreApplication::Instance()->LocalizationManager()->GetLocalizedText("ErrorAlert.Quit.Button");
    AlertController::InstantiateAlertController(title, message)
        .AddAction(std::string(quit), AlertController::ButtonStyle::Cancel, [screen] {
          if (screen) screen->Quit();
        });
  }
  if (severity > Severity::Error) throw std::runtime_error(title + " - " + message);
}

// --- Popups

void GameScreen::OnGameSetDidComplete(const GameSetDidCompleteNotification& notification) {
  TessivarApplicationDelegate::PlaySound("rope-sliding");
  // Nobody is asked to act, which would show that the winner has no cards any more.
  for (auto& seat : _playerControllers) seat->UpdateCardsCount();
  if (!IsFree(_endOfSetPopup, "EndOfSetPopup already displayed", 5)) return;
  _endOfSetPopup = &_endOfSetPopupTemplate.Instantiate();
  _endOfSetPopup->Display(*_animationManager, _gameController->PlayerGameDatas(), notification.PlayersCardsCount(),
                          notification.WinnerIndex(), notification.LoserIndex());
}

void GameScreen::AnimatePass() {
  if (!IsFree(_passPopup, "PassPopup already displayed", 6)) return;
  _passPopup = &_passPopupTemplate.Instantiate();
  _passPopup->Display(*_animationManager);
}

void GameScreen::DisplayPassAndPlayTurnPopup(Player* player) {
  _passAndPlayTurnPopup = &_passAndPlayTurnPopupTemplate.Instantiate();
  Engine::Ref<Player> next = player;
  Engine::Ref<GameScreen> self = this;
  _passAndPlayTurnPopup->Init(*_gameController->PlayerGameDataForPlayer(player), [self, next] {
    if (!self || !next || !self->IsLocal(next.Get())) return;
    self->ShowLocalHand(next.Get());
    self->_localGameActionsController->SetVisible(true);
  });
}

// Whoever had to act before has acted, or his game has left the table.
void GameScreen::ClosePassAndPlayTurnPopup() { Close(_passAndPlayTurnPopup); }

// What the animations of a game would have taken away: they have been cut short.
void GameScreen::CloseGamePopups() {
  Close(_passPopup);
  Close(_endOfSetPopup);
  _endOfTurnPopup->SetEnabled(false);
}

void GameScreen::DisplayScoringTable() {
  if (!_gameController || !IsFree(_scoringTablePopup, "ScoringTablePopup already displayed", 3)) return;
  _scoringTablePopup = &_scoringTablePopupTemplate.Instantiate();
  _scoringTablePopup->DisplayScore(PlayerGameDatas());
  AnalyticsEvents::LogPushModalScreenDisplayEvent("scoring_panel", "scores_button_clicked");
  _scoringTablePopup->OnCloseButtonClicked.Subscribe(
      this, [] { AnalyticsEvents::LogPopModalScreenDisplayEvent("close_button_clicked"); });
}

void GameScreen::OnGameDidStart(const GameDidStartNotification&) {
  if (_gameController->GameSettings()->isTutorial && _tutorialSlide) _tutorialSlide.Instantiate(&Owner());
}

void GameScreen::OnGameDidComplete(const GameDidCompleteNotification& notification) {
  for (auto& seat : _playerControllers) seat->SetPlayerGameData({});
  _handDisplay->SetHand(nullptr);
  _cardSelector->SetHand(nullptr);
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
  if (!winner || controller->IsBot(winner) || !counts || !leaderboards) return;
  auto& descriptor = *controller->PlayerGameDataForPlayer(winner)->playerDescriptor;
  bool isFirst = leaderboards->AddLocalEntry(mode, descriptor.Nickname(), descriptor.QuenlorId(), winner->Score());
  if (mode == GameMode::Solo && isFirst) leaderboards->PublishSoloScore(winner->Score());
}

void GameScreen::DisplayEndGameScreen() {
  if (!IsFree(_endOfGamePopup, "EndOfGamePopup already displayed", 4)) return;
  _endOfGamePopup = &_endOfGamePopupTemplate.Instantiate();
  _endOfGamePopup->DisplayScore(PlayerGameDatas());
  _endOfGamePopup->OnQuitButtonClicked.Subscribe(this, [this] {
    AnalyticsEvents::LogPopModalScreenDisplayEvent("quit_button_clicked");
    Quit();
  });
  _endOfGamePopup->OnRematchButtonClicked.Subscribe(this, [this] {
    AnalyticsEvents::LogPopModalScreenDisplayEvent("rematch_button_clicked");
    Rematch();
  });
  auto& table = ScreenServices::Current().onlineTable;
  int32_t index = _gameController->IndexOfPlayer(_gameController->LocalHumanPlayer());
  if (table && _gameController->GameMode() == GameMode::Online && index >= 0) {
    table->GameOutcomeConfirmation(_gameController->Game()->GameId(), index + 1);
  }
  AnalyticsEvents::LogPushModalScreenDisplayEvent("end_of_game_panel", "automatic");
}

// --- Ways out

void GameScreen::Rematch() {
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  if (!_gameController || transition->IsTransitioning()) return;
  _gameController->StopGame();
  auto settings = _gameController->GameSettings();
  settings->seed = LCGRandomGenerator().Rand();
  settings->launchMethod = "rematch";
  transition->DisplayScene("GameScreen", TransitionType::FadeOutIn, 1, true, [settings](Engine::Scene& scene) {
    auto controller = std::make_shared<RulesEngine::GameController>();
    auto* next = FindIn(scene);
    if (next && controller->StartGame(settings)) next->PushNextContext(controller);
  });
}

void GameScreen::Quit() {
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  if (transition->IsTransitioning()) return;
  if (_gameController) _gameController->StopGame();
  transition->DisplayScene("MainScreen", TransitionType::FadeOutIn, 1, false,
                           [this](Engine::Scene&) { GoBackInMainScreen(); });
  AnalyticsEvents::LogScreenDisplayEvent("main_screen", "outgame", "back_button_clicked");
}

// He lands where games like the last one are set up.
void GameScreen::GoBackInMainScreen() {
  auto* mainScreen = Engine::World::Current().Find<MainScreenCanvas>();
  if (!mainScreen || !_gameController) return;
  switch (_gameController->GameMode()) {
    case GameMode::Solo:
    case GameMode::PassAndPlay:
      return mainScreen->PerformNavigationAction(NavigationAction::LocalGameSetup);
    case GameMode::AroundMe:
      return mainScreen->PerformNavigationAction(NavigationAction::AroundMeGameSetup);
    case GameMode::Online:
      return mainScreen->PerformNavigationAction(NavigationAction::OnlineGameSetup);
    case GameMode::Undefined:
      return;
  }
}

}  // namespace Tessivar
