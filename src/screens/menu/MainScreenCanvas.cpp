/*
 * Runs the main menu: its entrance, its idle loop, the play menu and the way to other screens.
 * OnEnabled starts the entrance, whose end starts the idle loop. PerformNavigationAction cuts the
 * entrance short, lets the loop run out, opens the panel and puts the next screen beside this one,
 * which switches itself off when the panel animation stops. Enabling it again brings it back. In
 * between, _isLeaving tells clicks and callbacks that the menu is on its way out.
 */
#include "screens/menu/MainScreenCanvas.h"

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "analytics/TessivarVersionManager.h"
#include "controller/GameController.h"
#include "engine/platform/Links.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/OutsideServices.h"
#include "foundation/Preferences.h"
#include "foundation/Text.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/moregames/MoreGamesPopup.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/menu/TutorialGame.h"
#include "screens/table/TableEntrance.h"
#include "ui/AlertController.h"

namespace Tessivar {

using ButtonStyle = AlertController::ButtonStyle;

// What PerformNavigationAction needs to go to one screen. The template is named by a pointer to
// member, so that one static table serves whichever canvas reads it.
struct MainScreenCanvas::Destination {
  NavigationAction action;
  Engine::Template<Engine::Object> MainScreenCanvas::*screen;
  const char *name, *button;  // for the analytics
};

void MainScreenCanvas::Describe(Engine::Fields& fields) {
  fields("version", _versionLabel);
  fields("backButton", _backButtonContainer);
  fields("localGameSetup", _localGameSetup);
  fields("onlineGameSetup", _onlineGameSetup);
  fields("rulesBook", _rulesBook);
  fields("credits", _credits);
  fields("settings", _settings);
  fields("leaderboard", _leaderboard);
  fields("achievements", _achievements);
  fields("launchClip", _launchClip);
  fields("panelTransitionClip", _panelTransitionClip);
  fields("idleClip", _idleClip);
  fields("playMenuClip", _playMenuClip);
  fields("OnPlayClicked", &MainScreenCanvas::OnPlayClicked);
  fields("OnBackClicked", &MainScreenCanvas::OnBackClicked);
  fields("OnTutorialClicked", &MainScreenCanvas::OnTutorialClicked);
  fields("OnPlayLocalClicked", &MainScreenCanvas::OnPlayLocalClicked);
  fields("OnPlayOnlineCicked", &MainScreenCanvas::OnPlayOnlineCicked);
  fields("OnPlayAroundMeClicked", &MainScreenCanvas::OnPlayAroundMeClicked);
  fields("OnLeaderboardsClicked", &MainScreenCanvas::OnLeaderboardsClicked);
  fields("OnAchievementsClicked", &MainScreenCanvas::OnAchievementsClicked);
  fields("OnRulesClicked", &MainScreenCanvas::OnRulesClicked);
  fields("OnCreditsClicked", &MainScreenCanvas::OnCreditsClicked);
  fields("OnSettingsClicked", &MainScreenCanvas::OnSettingsClicked);
  fields("OnMoreGamesClicked", &MainScreenCanvas::OnMoreGamesClicked);
  fields("OnSupportClicked", &MainScreenCanvas::OnSupportClicked);
}

// --- Coming and going

void MainScreenCanvas::OnCreated() {
  // Play uses the animation manager of this screen, so the canvas needs a MainScreen among its
  // parents.
  _mainScreen = Owner().FindInParents<MainScreen>();
  _backButtonContainer->SetActive(Preferences::IsDesktop());
}

void MainScreenCanvas::OnStarted() { _versionLabel->SetText(TessivarVersionManager::fullVersion); }

void MainScreenCanvas::OnEnabled() {
  // The hub may start later than the menu is enabled. So it is linked below if it is there
  // already, and again from here when the launcher reports its start.
  if (auto* launcher = CoreApplication::Instance()->CommunityHubLauncher()) {
    WhileEnabled(launcher->communityHubDidStart.Subscribe(this, &MainScreenCanvas::LinkCommunityHub));
  }
  LinkCommunityHub();
  // Cleared before the entrance is played, since StartIdleAnimation does nothing while it is set.
  _isLeaving = false;
  auto idle = [this] { StartIdleAnimation(); };
  // The launch clip is for the first time only; after that, the menu arrives by the same panel
  // clip with which it leaves, played backwards.
  if (std::exchange(_firstLaunch, false)) {
    _entrance = Play("Main Screen - Launch Transition", _launchClip, PlayMode::Forward, idle);
  } else {
    TessivarApplicationDelegate::PlaySound("wood-panel-closing");
    _entrance = Play("Main Screen - Panel Closing Transition", _panelTransitionClip, PlayMode::Backward, idle);
  }
}

void MainScreenCanvas::LinkCommunityHub() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (!hub) return;
  TessivarApplicationDelegate::Instance()->SetCommunityHubDisplayedContent(TessivarApplicationDelegate::LoginBanner);
  auto signIn = [hub](bool isReachable) {
    if (isReachable) hub->RequireOnlineStatus<InternetConnectionWithPrivateScopeTokenOptionalStatus>({}, {});
  };
  WhileEnabled(hub->networkReachabilityDidChange.Subscribe(this, signIn));  // the game may have begun without one
  // The event tells only of changes, so the present state needs a call of its own.
  signIn(hub->IsNetworkReachable());
}

void MainScreenCanvas::PerformNavigationAction(NavigationAction action) {
  using Action = NavigationAction;
  static const Destination destinations[] = {
      {Action::LocalGameSetup, &MainScreenCanvas::_localGameSetup, "game_setup_local_screen",
       "play_local_button_clicked"},
      {Action::OnlineGameSetup, &MainScreenCanvas::_onlineGameSetup, "game_setup_online_screen",
       "play_online_button_clicked"},
      {Action::Leaderboard, &MainScreenCanvas::_leaderboard, "leaderboards_screen", "leaderboards_button_clicked"},
      {Action::Achievement, &MainScreenCanvas::_achievements, "achievements_screen", "achievements_button_clicked"}};
  // An action counts as handled only if its screen was assigned as well. This is settled before
  // _isLeaving is set, so an unhandled action leaves the menu usable.
  auto* destination = std::find_if(std::begin(destinations), std::end(destinations),
                                   [&](auto& one) { return one.action == action && this->*one.screen; });
  if (destination == std::end(destinations)) {
    QlorLogger::Error("MainScreenCanvas", "Unhandled action \"" + Engine::NameOf(action) + "\"");
    return;
  }
  // A second click on the way out is ignored. The flag must be set before Skip: the end of the
  // entrance calls StartIdleAnimation, which would otherwise start the loop just as the menu
  // leaves.
  if (std::exchange(_isLeaving, true)) return;
  _entrance->Skip(true, true);  // else both would move the menu
  StopIdleAnimation();
  TessivarApplicationDelegate::PlaySound("wood-panel-opening");
  Play("Main Screen - Panel Opening Transition", _panelTransitionClip, PlayMode::Forward, [this] {
    Owner().SetActive(false);
  })->SetUserInteractionEnabled(false);
  // Background and new screen do not wait for the panel; only switching off the menu does, in the
  // callback above.
  _mainScreen->PlayBackgroundFadesInTransition();
  (this->*destination->screen).Instantiate(Owner().Parent());
  AnalyticsEvents::LogScreenDisplayEvent(destination->name, "outgame", destination->button);
}

// --- Animations

std::shared_ptr<AnimatorAnimation> MainScreenCanvas::Play(const char* name, const Clip& clip, PlayMode playMode,
                                                          std::function<void()> whenStopped) {
  auto stop = [whenStopped = Guarded(std::move(whenStopped))](AnimationBase&, bool) { whenStopped(); };
  auto animation = std::make_shared<AnimatorAnimation>(name, Owner(), clip, AnimationBase::StartHook(), stop);
  // The direction is set before the manager gets the animation. Loop and user interaction are set
  // by the callers afterwards, on the animation that they get back.
  animation->PlayMode = playMode;
  _mainScreen->AnimationManager()->PlayAnimation(animation);
  return animation;
}

// Only while the menu is there: it may have been left before it had arrived.
void MainScreenCanvas::StartIdleAnimation() {
  if (_isLeaving || !IsActiveAndEnabled()) return;
  // After a quick return the last round may still be playing, and a second animation would move
  // the same menu.
  if (_idleAnimation && !_idleAnimation->IsOver()) {
    _idleAnimation->Loop = true;  // its last round goes on
    return;
  }
  _idleAnimation = Play("Main Screen - Idle Animation", _idleClip, PlayMode::Forward);
  _idleAnimation->Loop = true;
}

void MainScreenCanvas::StopIdleAnimation() {
  // The round under way is played to its end instead of being cut off, and StartIdleAnimation can
  // take it up again until then.
  if (_idleAnimation) _idleAnimation->Loop = false;
}

// --- The play menu

void MainScreenCanvas::OnPlayClicked() {
  _isPlayMenuShown = true;
  TessivarApplicationDelegate::PlaySound("play-button");
  Play("Main Screen - Main Menu", _playMenuClip, PlayMode::Forward)->SetUserInteractionEnabled(false);
}

void MainScreenCanvas::OnBackClicked() {
  // The first step back closes the play menu, with its clip in reverse. Only the next one asks
  // whether to quit, and only on a desktop; elsewhere it does nothing.
  if (std::exchange(_isPlayMenuShown, false)) {
    Play("Main Screen - Main Screen", _playMenuClip, PlayMode::Backward)->SetUserInteractionEnabled(false);
  } else if (Preferences::IsDesktop()) {
    AskToCloseApplication();
  }
}

void MainScreenCanvas::AskToCloseApplication() {
  auto& alert = AlertController::InstantiateAlertController("", Text("CloseApplicationAlert.Message"));
  // Cancel gets no callback; quitting hangs on the other button alone.
  alert.AddAction(Text("Standard.Alert.Cancel"), ButtonStyle::Default);
  alert.AddAction(Text("CloseApplicationAlert.CloseButton"), ButtonStyle::Destructive,
                  [] { Engine::World::Current().Quit(); });
}

void MainScreenCanvas::OnTutorialClicked() {
  // If the entrance is not open, the click ends here before a game is made. A game that fails to
  // start is dropped, and the menu stays.
  if (!TableEntrance::IsOpen()) return;
  auto game = std::make_shared<RulesEngine::GameController>();
  if (game->StartGame(TutorialGameSettings())) TableEntrance::Enter(game, "tutorial_button_clicked");
}

void MainScreenCanvas::OnPlayAroundMeClicked() {
  AlertController::InstantiateAlertController("Not Available", "This game mode is not yet available")
      .AddAction(Text("Standard.Alert.Ok"), ButtonStyle::Default);
}

// --- Other entries

void MainScreenCanvas::OpenPopUp(PopUpSlot<PopUp>& popUp, const char* screen, const char* button) {
  // Only a pop-up that Open reports as opened is logged, so other clicks do not count as a
  // display.
  if (popUp.Open()) AnalyticsEvents::LogPushModalScreenDisplayEvent(screen, button);
}

void MainScreenCanvas::OnMoreGamesClicked() { MoreGamesPopup::InstantiateMoreGames(); }

void MainScreenCanvas::OnSupportClicked() {
  Engine::Links::Open(OutsideServices::Current().support.address);
  // Logged whatever came of opening the link, as its result is not looked at.
  AnalyticsEvents::LogCustomerSupportDisplayedEvent("customer_support_button", {});
}

}  // namespace Tessivar
