/*
 * Carries out the back action stored in a screen: MainScreen wakes the menu, and a setup action
 * replaces this screen with a new instance of that setup. Other actions end up in the log, and the
 * screen stays.
 */
#include "screens/menu/ReturningScreen.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void ReturningScreen::Describe(Engine::Fields& fields) {
  MenuScreen::Describe(fields);
  fields("localGameSetup", _localGameSetup);
  fields("onlineGameSetup", _onlineGameSetup);
  fields("OnBackClicked", &ReturningScreen::OnBackClicked);
}

void ReturningScreen::OnEnabled() {
  MenuScreen::OnEnabled();
  TessivarApplicationDelegate::Instance()->SetCommunityHubDisplayedContent(TessivarApplicationDelegate::Empty);
}

void ReturningScreen::PerformNavigationAction(NavigationAction action) {
  if (action == NavigationAction::MainScreen) return GoBackToMenu();
  // Leaderboard, for example, picks _localGameSetup here, but isSetup is then false and the check
  // below returns before it is used.
  auto& setup = action == NavigationAction::OnlineGameSetup ? _onlineGameSetup : _localGameSetup;
  bool isSetup = action == NavigationAction::LocalGameSetup || action == NavigationAction::OnlineGameSetup;
  if (!isSetup || !setup) return QlorLogger::Error(_moduleName, "Invalid action " + Engine::NameOf(action));
  // Comes after the checks because Leave marks the screen as left for good.
  if (!Leave()) return;
  auto& screen = setup.Instantiate(Owner().Parent());
  if (whenBack) whenBack(screen);
  AnalyticsEvents::LogScreenDisplayEvent("game_setup_screen", "outgame", "back_button_clicked");
}

}  // namespace Tessivar
