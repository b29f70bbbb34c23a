#include "online/setup/OnlineGameSetupCanvas.h"

#include <fmt/format.h>

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/SignedInServer.h"
#include "online/OnlineGameBridge.h"
#include "online/OnlineTableEntrance.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/TableEntrance.h"
#include "ui/AlertController.h"

namespace Tessivar {

using Severity = QlorTester::Severity;

// Where an action leads, and how. Those that lead to another screen have their button.
struct OnlineGameSetupCanvas::Place {
  const char* action;
  void (*go)(OnlineGameSetupCanvas& canvas);
  Engine::Ref<ActivityIndicatorButton> OnlineGameSetupCanvas::*button = nullptr;
};

const std::vector<OnlineGameSetupCanvas::Place>& OnlineGameSetupCanvas::Places() {
  using Canvas = OnlineGameSetupCanvas;
  static const std::vector<Place> places{
      {"mainScreen", [](Canvas& canvas) { canvas.GoToMainScreen(); }, &Canvas::_backButton},
      {"connecting", [](Canvas& canvas) { canvas.SetOnlineGameSetupController(ControllerType::Connecting); }},
      {"menu", [](Canvas& canvas) { canvas.SetOnlineGameSetupController(ControllerType::Menu); }},
      {"joinresume", [](Canvas& canvas) { canvas.SetOnlineGameSetupController(ControllerType::JoinResume); }},
      {"newgame", [](Canvas& canvas) { canvas.SetOnlineGameSetupController(ControllerType::NewGame); }},
      {"observe", [](Canvas& canvas) { canvas.SetOnlineGameSetupController(ControllerType::Observe); }},
      {"gamedetails", [](Canvas& canvas) { canvas.OpenGameDetails(); }},
      {"gamescreen", [](Canvas& canvas) { canvas.StartRoutine(canvas.GoToGameScreen()); }},
      {"leaderboard",
       [](Canvas& canvas) {
         canvas.Open(canvas._leaderboardTemplate, "leaderboards_screen", "leaderboards_button_clicked");
       },
       &Canvas::_leaderboardButton},
      {"achievement",
       [](Canvas& canvas) {
         canvas.Open(canvas._achievementTemplate, "achievements_screen", "achievements_button_clicked");
       },
       &Canvas::_achievementButton}};
  return places;
}

void OnlineGameSetupCanvas::Describe(Engine::Fields& fields) {
  MenuScreen::Describe(fields);
  fields("connecting", _connectingObject);
  fields("menu", _menuController);
  fields("menuObjects", _menuObjects);
  fields("joinResume", _joinResumeController);
  fields("joinResumeObjects", _joinResumeObjects);
  fields("newGame", _newGameController);
  fields("newGameObjects", _newGameScreenObjects);
  fields("observe", _observeController);
  fields("observeObjects", _observeObjects);
  fields("gameDetails", _onlineGameDetailsPopupTemplate);
  fields("passwordPopup", _passwordPopup);
  fields("leaderboard", _leaderboardTemplate);
  fields("achievements", _achievementTemplate);
  fields("backButton", _backButton);
  fields("leaderboardButton", _leaderboardButton);
  fields("achievementButton", _achievementButton);
  fields("OnBackClicked", &OnlineGameSetupCanvas::OnBackClicked);
  fields("OnLeaderboardClicked", &OnlineGameSetupCanvas::OnLeaderboardClicked);
  fields("OnAchievementClicked", &OnlineGameSetupCanvas::OnAchievementClicked);
}

void OnlineGameSetupCanvas::OnCreated() {
  MenuScreen::OnCreated();
  _menuController->SetNavigationController(this);
  _newGameController->AutoMatchHandler = Guarded(&OnlineGameSetupCanvas::AutoMatchGame);
  _newGameController->GameCreationHandler = Guarded(&OnlineGameSetupCanvas::CreateGame);
  _newGameController->StartInvitationHandler = Guarded(&OnlineGameSetupCanvas::StartInvitation);
  _joinResumeController->JoinGameHandler = Guarded(&OnlineGameSetupCanvas::JoinGame);
  _joinResumeController->ResumeGameHandler = Guarded(&OnlineGameSetupCanvas::ResumeGame);
  _observeController->ObserveGameHandler = Guarded(&OnlineGameSetupCanvas::ObserveGame);
}

void OnlineGameSetupCanvas::OnEnabled() {
  MenuScreen::OnEnabled();
  PerformNavigationAction("connecting", false);
  if (auto* launcher = CoreApplication::Instance()->CommunityHubLauncher()) {
    WhileEnabled(launcher->communityHubDidStart.Subscribe(this, &OnlineGameSetupCanvas::LinkCommunityHub));
  }
  LinkCommunityHub();
}

// --- Navigation

std::vector<std::string> OnlineGameSetupCanvas::AllowedActions() const {
  std::vector<std::string> actions;
  for (auto& place : Places()) actions.push_back(place.action);
  return actions;
}

void OnlineGameSetupCanvas::PerformNavigationAction(const std::string& action, bool) {
  auto place = std::find_if(Places().begin(), Places().end(), [&](auto& one) { return one.action == action; });
  auto describe = [&] { return "Invalid action " + action; };
  if (!QlorTester::Test(place != Places().end(), Severity::Error, kModuleName, describe, 1) || _isLeaving) return;
  _wayOut.Stop();
  ShowWayOut(nullptr);
  if (place->button && IsAwaitingSeat()) {
    _wayOut = StartRoutine(LeaveOnceAnswered(&*place));
    return;
  }
  if (_onlineGameDetailsPopup) _onlineGameDetailsPopup->Dismiss();
  place->go(*this);
}

// Whoever asked for a seat is told first whether he has one. With it, its table opens, and he leaves that.
Engine::Routine OnlineGameSetupCanvas::LeaveOnceAnswered(const Place* place) {
  ShowWayOut(place);
  auto isAnswered = [this] { return !IsAwaitingSeat(); };
  co_await Engine::Until(isAnswered);
  place->go(*this);
}

// As for any button that waits: the others can't be pressed. None: nobody waits any more.
void OnlineGameSetupCanvas::ShowWayOut(const Place* awaited) {
  for (auto& place : Places()) {
    if (!place.button) continue;
    auto& button = *(this->*place.button);
    button.SetWaiting(&place == awaited);
    button.SetInteractable(!awaited);
  }
}

void OnlineGameSetupCanvas::PerformBackAction(bool animated) {
  bool isFirst =
      _onlineGameSetupController == ControllerType::Connecting || _onlineGameSetupController == ControllerType::Menu;
  PerformNavigationAction(isFirst ? "mainScreen" : "menu", animated);
}

// A node that several screens share takes the word of the last one.
void OnlineGameSetupCanvas::SetOnlineGameSetupController(ControllerType type) {
  _onlineGameSetupController = type;
  _connectingObject->SetActive(type == ControllerType::Connecting);
  auto show = [type](const Objects& objects, ControllerType owner) {
    for (auto& object : objects) object->SetActive(type == owner);
  };
  show(_menuObjects, ControllerType::Menu);
  show(_joinResumeObjects, ControllerType::JoinResume);
  show(_newGameScreenObjects, ControllerType::NewGame);
  show(_observeObjects, ControllerType::Observe);
}

void OnlineGameSetupCanvas::GoToMainScreen() {
  _isLeaving = true;
  if (auto* connection = Server().ServerConnection()) connection->DisconnectAfterDelay();
  if (auto* hub = CoreApplication::Instance()->CommunityHub()) {
    hub->RequiredOnlineStatusForType<InternetConnectionWithOstrelayConnectionRequiredStatus>().GiveUp();
  }
  GoBackToMenu();
  StopLobby();
}

// A scene that is still being uncovered refuses to be replaced. Who sits at another table finds it when he comes back.
Engine::Routine OnlineGameSetupCanvas::GoToGameScreen() {
  std::optional<int64_t> table;  // its details close meanwhile
  if (IsAtTable()) table = _onlineGameDetailsPopup->GameDetails()->game_id();
  auto isOpen = [] { return TableEntrance::IsOpen(); };
  co_await Engine::Until(isOpen);
  if (_isLeaving) co_return;
  if (table) Server().LobbyWorkflow()->UnseenTable = table;
  OnlineTableEntrance::Enter();
  _isLeaving = true;
  StopLobby();
}

// The lobby isn't left: whoever comes back finds himself in it.
void OnlineGameSetupCanvas::Open(const Engine::Template<ReturningScreen>& screen, const char* name,
                                 const char* button) {
  _isLeaving = true;
  Leave();
  auto& opened = screen.Instantiate(Owner().Parent());
  opened.SetBackNavigationAction(NavigationAction::OnlineGameSetup);
  opened.whenBack = [shown = _onlineGameSetupController](Engine::Object& setup) {
    setup.Find<OnlineGameSetupCanvas>()->ComeBackTo(shown);
  };
  AnalyticsEvents::LogPushModalScreenDisplayEvent(name, button);
}

// It may have found itself in the lobby at once.
void OnlineGameSetupCanvas::ComeBackTo(ControllerType type) {
  if (type == ControllerType::Connecting) return;
  IsInLobby() ? SetOnlineGameSetupController(type) : void(_firstController = type);
}

void OnlineGameSetupCanvas::Reset() {
  switch (_onlineGameSetupController) {
    case ControllerType::Menu:
      return;
    case ControllerType::JoinResume:
      return _joinResumeController->ResetController();
    case ControllerType::NewGame:
      return _newGameController->ResetController();
    case ControllerType::Observe:
      return _observeController->ResetController();
    case ControllerType::Connecting:
      QlorLogger::Error(kModuleName, fmt::format("Unhandled OnlineGameSetupController \"{}\"",
                                                 Engine::NameOf(_onlineGameSetupController)));
  }
}

void OnlineGameSetupCanvas::DisplayErrorThenExit(const char* titleKey, const char* messageKey) {
  if (_isLeaving) return;
  AlertController::InstantiateAlertController(Text(titleKey), Text(messageKey))
      .AddAction(Text("Standard.Alert.Ok"), AlertController::ButtonStyle::Default,
                 Guarded([this] { PerformNavigationAction("mainScreen", false); }));
}

// --- The lobby

OstrelayManager& OnlineGameSetupCanvas::Server() { return *CoreApplication::Instance()->OstrelayManager(); }

void OnlineGameSetupCanvas::LinkCommunityHub() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (!hub) return;
  hub->RequireOnlineStatus<InternetConnectionWithOstrelayConnectionRequiredStatus>(
      Guarded(&OnlineGameSetupCanvas::StartLobby), Guarded([this](bool isGivenUp) {
        isGivenUp ? PerformNavigationAction("mainScreen", false)
                  : DisplayErrorThenExit("Standard.Error.Title", "SSO.Error.UnableToConnect");
      }));
}

void OnlineGameSetupCanvas::StartLobby() {
  if (_isLeaving) return;
  auto& lobby = *Server().LobbyWorkflow();
  if (lobby.State() == LobbyWorkflow::LobbyState::ExitingLobby) {  // he is back before the server let him go
    return lobby.ExitLobby(Guarded([this](bool) {
      if (!_isLeaving) LinkCommunityHub();
    }));
  }
  lobby.EnterLobby(Guarded([this](bool isEntered) {
    if (_isLeaving) return;
    if (isEntered) return OnLobbyEntered();
    if (!SaysWhyOutside()) LinkCommunityHub();  // the link was lost on the way in
  }));
}

void OnlineGameSetupCanvas::DisplayLobby() {
  if (_isLeaving) return;
  if (_onlineGameDetailsPopup) _onlineGameDetailsPopup->Dismiss();
  SetOnlineGameSetupController(std::exchange(_firstController, ControllerType::Menu));
  LookForUnseenGame();
  ShowUnseenTable();
}

void OnlineGameSetupCanvas::OnLobbyEntered() {
  DisplayLobby();
  using Application = TessivarApplicationDelegate;
  Application::Instance()->SetCommunityHubDisplayedContent(Application::Chat | Application::PlayersLists);
  _lobby.End();
  auto& lobby = *Server().LobbyWorkflow();
  lobby.AutomaticallyEnterLobbyAgainAfterReAuthentication = true;
  _lobby += lobby.EnteredLobby.Subscribe(this, &OnlineGameSetupCanvas::DisplayLobby);
  _lobby += lobby.ExitedLobby.Subscribe(this, &OnlineGameSetupCanvas::ExitedLobby);
  _lobby += lobby.LobbyGamesUpdated.Subscribe(this, &OnlineGameSetupCanvas::ShowUnseenTable);
  _lobby += Server().ServerConnection()->GaveUp.Subscribe(this, &OnlineGameSetupCanvas::ExitedLobby);
  _lobby += Server().GameWorkflow()->gameCreatedListener.Subscribe(this, &OnlineGameSetupCanvas::GameCreated);
  auto& general = *Server().GeneralWorkflow();
  if (!general.SubscribedToPresenceService()) general.SubscribePresenceService();  // leaderboards lead back to here
}

// Whatever was asked for is never answered, and who sat at a table still does. As soon as there is a link again, the
// lobby is entered by itself; who has one was refused.
void OnlineGameSetupCanvas::ExitedLobby() {
  _joinResumeController->SetIsJoining(false);
  _seatAskedAt = 0;
  auto* details = _onlineGameDetailsPopup.Get();
  if (details && details->GameDetails()) Server().LobbyWorkflow()->UnseenTable = details->GameDetails()->game_id();
  if (_wayOut.IsRunning()) return;
  _passwordPopup.Close();
  PerformNavigationAction("connecting", false);
  SaysWhyOutside();
}

// Not while the link may come back.
bool OnlineGameSetupCanvas::SaysWhyOutside() {
  auto& connection = *Server().ServerConnection();
  if (connection.IsSignedInElsewhere()) {
    DisplayErrorThenExit("Ostrelay.WaitAlert.Title", "Ostrelay.SignedInElsewhere.Message");
  } else if (SignedInServer::Get()) {
    DisplayErrorThenExit("Standard.Error.Title", "Ostrelay.Error.UnableToEnterLobby");
  } else if (!connection.IsComingBack()) {
    DisplayErrorThenExit("Standard.Error.Title", "SSO.Error.UnableToConnect");
  } else {
    return false;
  }
  return true;
}

// A link that was lost and comes back doesn't lead into the lobby any more. Who goes on to a table on his way into it
// leaves it as soon as he is there, unless he is back by then. Who goes back to the menu is let go with the link, which
// nobody needs for long; so is who may still get a seat there, which he can only leave in the lobby.
void OnlineGameSetupCanvas::StopLobby() {
  _lobby.End();
  auto* lobby = Server().LobbyWorkflow();
  if (!lobby) return;
  lobby->AutomaticallyEnterLobbyAgainAfterReAuthentication = false;
  auto& general = *Server().GeneralWorkflow();
  if (!SignedInServer::Get()) return general.ForgetPresenceService();
  if (general.SubscribedToPresenceService()) general.UnsubscribePresenceService();
  if (lobby->State() != LobbyWorkflow::LobbyState::EnteringLobby) {
    if (_seatAskedAt == 0 || Server().ServerConnection()->IsNeeded()) lobby->ExitLobby({});
  } else if (Server().ServerConnection()->IsNeeded()) {
    lobby->EnterLobby([lobby](bool isEntered) {
      if (isEntered && OnlineGameBridge::Current().CurrentGameId() != 0) lobby->ExitLobby({});
    });
  }
}

// The lists tell of games that one was invited to.
void OnlineGameSetupCanvas::GameCreated(const async::GameCreatedRequest& request) {
  if (request.invited_by() != 0) return;
  OnlineGameBridge::Current().SwitchToGame(request.details());
  PerformNavigationAction("gamescreen", false);
}

}  // namespace Tessivar
