/*
 * Passes the events of one game controller on to the application's notification center.
 * SetGameController drops the subscriptions to the former controller, keeps the new one and
 * subscribes to its listeners, each tied to one notification class. With a null controller nothing
 * stays subscribed.
 */
#include "screens/table/GameControllerNotificationDispatcher.h"

#include "foundation/CoreApplication.h"

namespace Tessivar {

void GameControllerNotificationDispatcher::SetGameController(
    std::shared_ptr<RulesEngine::GameController> gameController) {
  // Comes first even if the same controller is set again, as the screen does after a replay.
  // Otherwise each of its events would be announced twice.
  UnBindGameController();
  _gameController = std::move(gameController);
  if (_gameController) BindGameController();
}

// The arguments are deduced from the listener, so a call names just the notification. Its
// constructor has to take what the event sends, in the same order; arguments that don't fit don't
// compile.
template <class Notification, class... Args>
void GameControllerNotificationDispatcher::Announce(Engine::Event<Args...>& listener) {
  _subscriptions.push_back(listener.Subscribe(this, [](Args... args) {
    CoreApplication::Instance()->NotificationCenter().PostNotification(Notification(args...));
  }));
}

void GameControllerNotificationDispatcher::BindGameController() {
  // A listener that is missing from this list is never announced from here, and whoever observes
  // its notification waits in vain.
  auto& controller = *_gameController;
  Announce<MustPlayHandOrPassNotification>(controller.mustPlayHandOrPassListener);
  Announce<MustPassNotification>(controller.mustPassListener);
  Announce<MustPlayHandNotification>(controller.mustPlayHandListener);
  Announce<MustPlayM1Notification>(controller.mustPlayM1Listener);
  Announce<MustGiveCardNotification>(controller.mustMustGiveCardListener);
  Announce<PlayerIsExpectedToPlayNotification>(controller.playerIsExpectedToPlayListener);
  Announce<PlayerDidPlayNotification>(controller.playerDidPlayListener);
  Announce<PlayerDidPassNotification>(controller.playerDidPassListener);
  Announce<PlayerIsExpectedToGiveCardNotification>(controller.playerIsExpectedToGiveCardListener);
  Announce<PlayerDidGiveCardNotification>(controller.playerDidGiveCardListener);
  Announce<PlayerDidReceiveCardNotification>(controller.playerDidReceiveCardListener);
  Announce<GameTurnDidStartNotification>(controller.gameTurnDidStartListener);
  Announce<GameTurnDidProgressNotification>(controller.gameTurnDidProgressListener);
  Announce<GameTurnDidCompleteNotification>(controller.gameTurnDidCompleteListener);
  Announce<GameSetDidStartNotification>(controller.gameSetDidStartListener);
  Announce<GameSetDidProgressNotification>(controller.gameSetDidProgressListener);
  Announce<GameSetDidCompleteNotification>(controller.gameSetDidCompleteListener);
  Announce<GameDidStartNotification>(controller.gameDidStartListener);
  Announce<GameDidCompleteNotification>(controller.gameDidCompleteListener);
  Announce<FinishedReplayingNotification>(controller.finishedReplayingListener);
}

void GameControllerNotificationDispatcher::UnBindGameController() {
  for (auto& subscription : _subscriptions) subscription.End();
  _subscriptions.clear();
}

}  // namespace Tessivar
