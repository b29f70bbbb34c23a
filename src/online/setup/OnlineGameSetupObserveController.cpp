/*
 * Fills the inherited list with games to watch. Subscribing requests them, listens for updates and
 * takes over the lobby's present list; each is offered unfiltered, and a click passes on the
 * selected one.
 */
#include "online/setup/OnlineGameSetupObserveController.h"

#include "hub/SignedInServer.h"

namespace Tessivar {

void OnlineGameSetupObserveController::SubscribeForLobbyGame() {
  auto& lobby = *Server().LobbyWorkflow();
  lobby.SubscribeToObservableGames({}, true);
  _lobby += lobby.ObservableGamesUpdated.Subscribe(this, &OnlineGameSetupObserveController::LobbyGamesUpdated);
  SetAvailableGameRaw(lobby.ObservableGames());
}

void OnlineGameSetupObserveController::UnsubscribeForLobbyGame() {
  _lobby.End();
  // The lobby may be gone by now, hence the test for null.
  if (auto* lobby = SignedInServer::Lobby()) lobby->UnSubscribeToObservableGames({});
}

void OnlineGameSetupObserveController::OnClicked() {
  auto* game = SelectedAvailableGame();
  if (game && ObserveGameHandler) ObserveGameHandler(*game);
}

void OnlineGameSetupObserveController::FilterInternal() {
  for (auto* game : AvailableGameRaw()) Offer(*game);
}

}  // namespace Tessivar
