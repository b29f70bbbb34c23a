/*
 * Turns game notifications into alerts and takes the user where he chooses to go. A notification
 * passes through several steps: the community hub must have started, the online status is
 * required, the recipient is compared with the authenticated player, and the server is asked for
 * the game's present state. Only then does the alert appear. Its button starts a routine that
 * waits until the main screen is free and then opens the game or its details.
 */
#include "online/RemoteGameAlerts.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorTester.h"
#include "foundation/Text.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "hub/CommunityHubLauncher.h"
#include "online/OnlineGameBridge.h"
#include "online/OnlineTableEntrance.h"
#include "online/setup/OnlineGameSetupCanvas.h"
#include "screens/menu/MainScreenCanvas.h"
#include "server/OstrelayHelper.h"
#include "ui/AlertController.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "TessivarApplicationDelegate";

// What the alert says, and where it leads.
struct Kind {
  std::string title, message;
  bool leadsToGame = false;
};

// Turns and finished games lead to the game, answers to invitations to its details. An event not
// listed here shows its own name with an empty message and leads to the details too.
Kind KindOf(async::GameNotification::Event event, const std::string& game) {
  auto make = [&](const char* title, bool leadsToGame) {
    auto* body = leadsToGame ? "Ostrelay.PushNotif.GoToGameBody" : "Ostrelay.PushNotif.SetupBody";
    return Kind{Text(title, game), Text(body, game), leadsToGame};
  };
  using Notification = async::GameNotification;
  switch (event) {
    case Notification::YOUR_TURN:
    case Notification::YOUR_TURN_INVITE:
    case Notification::YOUR_TURN_ROBOT:
      return make("Ostrelay.PushNotif.Title.YourTurn", true);
    case Notification::GAME_OVER:
      return make("Ostrelay.PushNotif.Title.GameOver", true);
    case Notification::CONFIRM_INVITATION:
      return make("Ostrelay.PushNotif.Title.ConfirmInvitation", false);
    case Notification::INVITEE_ACCEPTED:
      return make("Ostrelay.PushNotif.Title.AcceptedInvitation", false);
    case Notification::INVITEE_DECLINED:
      return make("Ostrelay.PushNotif.Title.RefusedInvitation", false);
    default:
      return {OstrelayHelper::NameOf(event), "", false};
  }
}

OstrelayManager& Server() { return *CoreApplication::Instance()->OstrelayManager(); }

// A player at the table goes on first.
bool IsMainScreenThere() {
  // Being on the main screen isn't enough: during a transition the routines below keep waiting.
  return !CoreApplication::Instance()->SceneTransitionManager()->IsTransitioning() &&
         SceneTransitionManager::IsCurrentScene("MainScreen");
}

// An open setup screen counts as well, even with no game bound to the bridge, so that closing an
// alert doesn't cut the link under it.
bool IsPlayingOnline() {
  return OnlineGameBridge::Current().CurrentGameId() != 0 || Engine::World::Current().Find<OnlineGameSetupCanvas>();
}

}  // namespace

void RemoteGameAlerts::OnEnabled() {
  auto onNotification = [this](const Tessivar::Notification& posted) {
    auto* notification = dynamic_cast<const OstrelayNotification*>(&posted);
    if (notification) HandleRemoteGameNotification(notification->GameNotification(), notification->FromOstrelay());
  };
  WhileEnabled(CoreApplication::Instance()->NotificationCenter().AddObserver(this, OstrelayNotification::Identifier,
                                                                             NotificationHandler(onNotification)));
}

void RemoteGameAlerts::HandleRemoteGameNotification(const Notification& gameNotification, bool fromOstrelay) {
  auto* launcher = CoreApplication::Instance()->CommunityHubLauncher();
  if (!launcher) return;
  if (launcher->IsCommunityHubLaunched()) return GoOnline(gameNotification, fromOstrelay);
  // The callback has to end its own subscription, which exists only after Subscribe returns. So
  // the holder is made first and shared with the callback. Ending it makes this notification go on
  // once, not at each later start of the hub.
  auto hubStart = std::make_shared<Engine::Subscription>();
  *hubStart = launcher->communityHubDidStart.Subscribe(this, [this, hubStart, gameNotification, fromOstrelay] {
    hubStart->End();
    GoOnline(gameNotification, fromOstrelay);
  });
}

void RemoteGameAlerts::GoOnline(const Notification& notification, bool fromOstrelay) {
  // Must be looked at before the online status is required, since that may open the link. It is
  // noted as opened for an alert only if there was none and the message came by push. With a link
  // already there, the flag stays as it was.
  if (Server().ServerConnection()->State() <= ServerConnection::ConnectionState::NotConnected) {
    _hasOpenedLink = !fromOstrelay;
  }
  CoreApplication::Instance()
      ->CommunityHub()
      ->RequireOnlineStatus<InternetConnectionWithOstrelayConnectionRequiredStatus>(
          Guarded([this, notification] { AskForGame(notification); }), [](bool) { Engine::Log::Error("Failure !"); });
}

void RemoteGameAlerts::AskForGame(const Notification& notification) {
  auto& player = Server().AuthenticationWorkflow()->AuthenticatedPlayer();
  // The device may get a message for another account than the one logged in now, or come here with
  // nobody authenticated. Either way it is logged and no alert appears.
  if (!player || player->w_w_w_id() != notification.recipientvmrid()) {
    return QlorLogger::Warning(kModuleName, [&] {
      return fmt::format("Receive a notification not for the current user ({})", notification.recipientvmrid());
    });
  }
  auto onReport = [this, notification](OptionalErrorCode error, const async::StatusReport* report) {
    // Passed as a function because *error may be read only when there is an error. Likewise the
    // report is used only when there is none.
    auto describe = [&] {
      return fmt::format("Failed to get information for game #{:X} ({})", notification.game_id(),
                         OstrelayHelper::NameOf(*error));
    };
    if (QlorTester::Test(!error, QlorTester::Severity::Error, kModuleName, describe)) {
      ShowAlert(notification, *report);
    }
  };
  Server().GeneralWorkflow()->GetGameInformation(Guarded(onReport), notification.game_id());
}

void RemoteGameAlerts::ShowAlert(const Notification& notification, const async::StatusReport& report) {
  // Whoever opened the table chose its name, so it is cut to one short line before it goes into
  // the alert.
  auto kind = KindOf(notification.event(), OnlineGameSettings::ShownName(report.configuration().name()));
  auto& alert = AlertController::InstantiateAlertController(kind.title, kind.message);
  using Style = AlertController::ButtonStyle;
  alert.AddAction(Text("Ostrelay.PushNotif.Button.Close"), Style::Cancel, Guarded([this] {
                    // The flag is cleared first, even if the user is playing online and the link
                    // stays. A later alert that is closed then leaves the link alone, unless it
                    // was opened anew for an alert.
                    if (std::exchange(_hasOpenedLink, false) && !IsPlayingOnline())
                      Server().ServerConnection()->Disconnect(false);
                  }));
  // Who answers several of them goes where the last one leads.
  auto* button = kind.leadsToGame ? "Ostrelay.PushNotif.Button.Load" : "Ostrelay.PushNotif.Button.Show";
  alert.AddAction(Text(button), Style::Default, Guarded([this, report, leadsToGame = kind.leadsToGame] {
                    // The former routine may still be waiting for the main screen. If it went on,
                    // both would navigate once the screen is free.
                    _way.Stop();
                    _way = StartRoutine(leadsToGame ? WaitForMainScreenThenDisplayGame(report)
                                                    : WaitForMainScreenThenDisplayGameDetails(report));
                  }));
}

// The report is taken by value, as the routine outlives the alert that started it.
Engine::Routine RemoteGameAlerts::WaitForMainScreenThenDisplayGame(async::StatusReport report) {
  auto& bridge = OnlineGameBridge::Current();
  if (bridge.CurrentGameId() == report.game_id()) co_return;  // he is there
  co_await Engine::Until(IsMainScreenThere);
  // The bridge must be bound to the game first: the reload and the way to the table below both
  // work on the bridge's current game.
  bridge.SwitchToGame(report);
  // Since the alert came, the game may have gone on and the link may have been closed.
  CoreApplication::Instance()
      ->CommunityHub()
      ->RequireOnlineStatus<InternetConnectionWithOstrelayConnectionRequiredStatus>({}, {});
  bridge.ReloadCurrentGame();
  auto* setup = Engine::World::Current().Find<OnlineGameSetupCanvas>();
  // An open setup screen goes to the table by its own navigation, otherwise the entrance changes
  // the scene.
  setup ? setup->PerformNavigationAction("gamescreen", false) : OnlineTableEntrance::Enter();
}

// The way leads over the menu and through the lobby, whose screen shows the game as soon as it is there.
Engine::Routine RemoteGameAlerts::WaitForMainScreenThenDisplayGameDetails(async::StatusReport report) {
  auto& world = Engine::World::Current();
  co_await Engine::Until(IsMainScreenThere);
  // With the setup screen already open, the way over the menu is skipped. Otherwise another menu
  // screen is left first, and the second wait makes sure that the main canvas exists before it is
  // used.
  if (!world.Find<OnlineGameSetupCanvas>()) {
    if (auto* otherScreen = world.Find<MenuScreen>()) otherScreen->GoBackToMenu();
    auto isMenuThere = [&world] { return IsMainScreenThere() && world.Find<MainScreenCanvas>(); };
    co_await Engine::Until(isMenuThere);
    world.Find<MainScreenCanvas>()->PerformNavigationAction(NavigationAction::OnlineGameSetup);
  }
  // The user may leave the setup screen during the wait. The Ref shows that, and the condition
  // ends the wait then too; otherwise the routine would wait for a lobby that doesn't come.
  Engine::Ref<OnlineGameSetupCanvas> setup = world.Find<OnlineGameSetupCanvas>();
  auto isInLobbyOrLeft = [setup] { return !setup || setup->IsInLobby(); };
  co_await Engine::Until(isInLobbyOrLeft);
  if (!setup) co_return;
  // He may have played on for long before he came here.
  auto show = [setup, report](OptionalErrorCode, const async::StatusReport* now) {
    // If the server gives no newer report, the one from the alert is used. The screen is checked
    // again, as it may have closed before the answer came.
    if (setup) setup->ResumeGame(now ? *now : report);
  };
  Server().GeneralWorkflow()->GetGameInformation(show, report.game_id());
}

}  // namespace Tessivar
