/*
 * Runs the table: it takes the next game from a queue, shows it, and lets its rules advance while
 * no animation is in the way. OnUpdate drives this, first switching games if one is due, then
 * executing actions. SetGameController replaces everything that belongs to a game, in a fixed
 * order, and tells the other parts of the table. The game's events come back as notifications,
 * which refresh the seats, the local hand and the popups. Between two switches, the controller,
 * the local player and the subscriptions must belong together.
 */
#include "screens/table/GameScreen.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/EventManager.h"
#include "hub/CommunityHub.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/BackMenu.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "GameScreen";

}  // namespace

// Null as well when the subject is gone or is something other than a screen.
GameScreen* GameScreenDidSwitchGameControllerNotification::GameScreen() const {
  return dynamic_cast<Tessivar::GameScreen*>(Subject().Get());
}

bool GameScreenDidSwitchGameControllerNotification::Concerns(const Engine::Component& component) const {
  auto* screen = GameScreen();
  return !screen || screen->Owner().Scene() == component.Owner().Scene();
}

// Searches the component's own scene, so each part finds its own screen even while two tables
// exist.
GameScreen* GameScreen::FindBeside(const Engine::Component& component) {
  auto* scene = component.Owner().Scene();
  return scene ? scene->Find<GameScreen>() : nullptr;
}

// For callers that have no component at the table; null when no scene of that name is found.
GameScreen* GameScreen::FindGameScreen() {
  auto* scene = Engine::World::Current().FindScene("GameScreen");
  return scene ? scene->Find<GameScreen>() : nullptr;
}

void GameScreen::Describe(Engine::Fields& fields) {
  fields("players", _playerControllers);
  fields("table", _handDisplay);
  fields("hand", _cardSelector);
  fields("tutorialSlide", _tutorialSlide);
  fields("actions", _localGameActionsController);
  fields("message", _localPlayerMessageController);
  fields("turnIndicator", _gameTurnIndicatorController);
  fields("cardAnimations", _cardAnimationsController);
  fields("skin", _skin);
  fields("passAndPlayTurnPopup", _passAndPlayTurnPopup);
  fields("scoringTablePopup", _scoringTablePopup);
  fields("endOfGamePopup", _endOfGamePopup);
  fields("endOfSetPopup", _endOfSetPopup);
  fields("passPopup", _passPopup);
  fields("endOfTurnPopup", _endOfTurnPopup);
  fields("deck", _tableDeckContainer);
  fields("cardFlip", _cardFlipTemplate);
  fields("deckClip", _displayTableDeckAnimationClip);
}

// --- Life

void GameScreen::OnCreated() { _animationManager = Owner().Find<AnimationManager>(); }

void GameScreen::OnEnabled() {
  QlorLogger::Debug(kModuleName, "Enabled");
  InstallFailedConditionHandler();
  // The manager was looked up in OnCreated, which has to run before this.
  _gameTurnIndicatorController->SetAnimationManager(_animationManager.Get());
  _localPlayerMessageController->SetAnimationManager(_animationManager.Get());
  _handDisplay->SetSkin(_skin.Get());
  _cardSelector->SetSkin(_skin.Get());
  _cardAnimationsController->SetCardInstantiator(_cardSelector.Get());
  UpdateCommunityHubContent();
  auto& center = CoreApplication::Instance()->NotificationCenter();
  // Without a game, too: he must get out of here.
  WhileEnabled(center.AddObserver(this, BackMenu::kQuitGameScreenRequestNotification, &GameScreen::OnQuitRequest));
  WhileEnabled(
      center.AddObserver(this, BackMenu::kDisplayScoringTableRequestNotification, &GameScreen::OnScoringTableRequest));
  StartListeningToNotifications();
}

void GameScreen::OnStarted() {
  QlorLogger::Debug(kModuleName, "Started");
  if (auto* hub = CoreApplication::Instance()->CommunityHub()) {
    hub->RequireOnlineStatus<NoOnlineConnectionStatus>({}, {});
  }
  auto* application = TessivarApplicationDelegate::Instance();
  if (application && application->AudioManager()) application->AudioManager()->PlayMusic("in-game-music");
}

void GameScreen::OnDisabled() {
  QlorLogger::Debug(kModuleName, "Disabled");
  // While the application quits, the game is left as it is. Otherwise it is taken off the table,
  // which also empties the seats and tells the followers.
  if (CoreApplication::IsQuitting()) return;
  RemoveFailedConditionHandler();
  SetGameController(nullptr);
}

// --- The games to show

void GameScreen::PushNextContext(std::shared_ptr<RulesEngine::GameController> gameController, Clocks clocks,
                                 bool isAtOnce) {
  QlorLogger::Info(kModuleName,
                   [&] { return "PushNextContext " + (gameController ? gameController->ToString() : "none"); });
  // The queue has its own lock so that games can be pushed from another thread; they are shown
  // later, from OnUpdate.
  std::lock_guard lock(_contextsMutex);
  _gameScreenContexts.push_back({std::move(gameController), std::move(clocks), isAtOnce});
}

// With isAtOnce set, a context is given out just if it is marked so itself. Only the front is
// looked at, so the order is kept: an urgent context behind an ordinary one waits until that one
// is taken.
std::optional<GameScreen::GameScreenContext> GameScreen::TakeContext(bool isAtOnce) {
  std::lock_guard lock(_contextsMutex);
  if (_gameScreenContexts.empty() || (isAtOnce && !_gameScreenContexts.front().isAtOnce)) return {};
  auto context = std::move(_gameScreenContexts.front());
  _gameScreenContexts.pop_front();
  return context;
}

// A paused queue holds the game, too, even while it is empty.
bool GameScreen::IsAllowedToExecuteGameActions() const {
  // Without a manager this is false, so no action is executed and the screen counts as busy.
  return _animationManager && _animationManager->IsEmpty(AnimationManager::QueuedAnimation) &&
         !_animationManager->IsPaused(AnimationManager::QueuedAnimation);
}

void GameScreen::OnUpdate() {
  // Busy means that animations are under way or the shown game has actions left. Until that is
  // over, only a context marked as at once may replace the game.
  bool isBusy = !IsAllowedToExecuteGameActions() || (_gameController && _gameController->HasGameActions());
  if (auto context = TakeContext(isBusy)) {
    SetGameController(context->gameController);
    // Has to follow the switch, since the clocks are laid out from the new game's reference seat.
    UpdatePlayerClocks(context->playerClocksRemainingSeconds);
  }
  // Asked again instead of using isBusy, as the switch may have brought another game and cleared
  // the animations.
  if (_gameController && IsAllowedToExecuteGameActions() && _gameController->HasGameActions()) ExecuteGameActions();
}

void GameScreen::ExecuteGameActions() {
  QlorTester::Test(!_isExecutingGameActions, Severity::Error, kModuleName, "Is already executing game actions", 1);
  _isExecutingGameActions = true;
  QlorLogger::Debug(kModuleName, "------------------------------");
  QlorLogger::Debug(kModuleName, "Will execute game actions");
  int32_t count = 0;
  // A step may end the game that is shown.
  while (_gameController && IsAllowedToExecuteGameActions() && _gameController->HasGameActions()) {
    QlorLogger::Debug(kModuleName, "Execute game action");
    // Holds the controller during its own step, which may replace _gameController and drop the
    // last other reference.
    auto controller = _gameController;
    controller->ExecuteNextGameAction();
    ++count;
  }
  _isExecutingGameActions = false;
  QlorLogger::Debug(kModuleName, [count] { return " Did execute " + std::to_string(count) + " game actions"; });
}

void GameScreen::SetGameController(std::shared_ptr<RulesEngine::GameController> gameController) {
  auto previous = _gameController;  // what is shown belongs to it until all is refreshed
  // Compares games, not controllers: a new controller for the same game id keeps the picked cards
  // and the popups that suit it, and no start or stop is logged.
  bool isSameGame = previous && gameController && previous->Game() && gameController->Game() &&
                    previous->Game()->GameId() == gameController->Game()->GameId();
  // What he has picked up stays so, as far as he still holds it.
  auto picked = isSameGame && _localHumanPlayer ? _localHumanPlayer->HandToPlay().Set() : RulesEngine::CardSet();
  // From here until the new game is shown, no event may reach the handlers, which would mix the
  // two games.
  StopListeningToNotifications();
  if (!isSameGame && previous) previous->LogMatchStopEvent();
  _gameController = gameController;
  QlorLogger::Info(kModuleName, [&] {
    return "New Game Controller " + (gameController ? gameController->ToString() : std::string("none"));
  });
  // A different controller has its own player, so the picked cards are handed over to him, less
  // those he no longer holds. If two were picked and one has left his hand, the other stays
  // picked. With the same controller, his selection is left alone.
  if (auto* player = gameController ? gameController->LocalHumanPlayer() : nullptr;
      player && previous != gameController) {
    player->HandToPlay().SetCards(picked & player->Hand().Set());
  }
  _gameControllerNotificationDispatcher.SetGameController(gameController);
  // Animations of the former state would otherwise run on over the new one and hold up its
  // actions.
  if (_animationManager) _animationManager->Clear(AnimationManager::AllAnimations);
  CloseGamePopups(isSameGame);
  if (gameController) ShowSeatsAndActions(true);         // the game before may have ended
  _cardAnimationsController->Owner().DestroyChildren();  // cards that were in the air
  CoreApplication::Instance()->NotificationCenter().PostNotification(
      GameScreenDidSwitchGameControllerNotification(this, gameController));
  UpdatePlayerControllersAndActions();
  UpdateTablePlayedHands();
  if (!_cardSelector->Owner().IsActive()) FinishDeal();  // it was cut short
  // Queued rather than done here; by the time it runs the screen may be disabled, which the method
  // checks for itself.
  EventManager::QueueEvent(this, &GameScreen::UpdateCommunityHubContent);
  StartListeningToNotifications();
  if (!gameController) return;
  ShowExpectedGift();
  // Comes after the observers are back, since FinishedReplayingNotification has to be heard.
  gameController->ReplayRemainingActions();
  if (!isSameGame) gameController->LogMatchStartEvent();
}

// What happened during the replay wasn't shown, so the whole table is set up again from the state
// the game has reached.
void GameScreen::OnFinishedReplaying(const FinishedReplayingNotification&) { SetGameController(_gameController); }

// --- Notifications

// Nothing of what a game repeats from its record is shown.
template <class Notification>
void GameScreen::Observe(void (GameScreen::*handler)(const Notification&)) {
  auto unlessReplaying = [this, handler](const Tessivar::Notification& notification) {
    // The center passes the base class. The cast gives the handler its own type, and a
    // notification of another class is ignored.
    auto* event = dynamic_cast<const Notification*>(&notification);
    if (event && _gameController && !_gameController->IsReplaying()) (this->*handler)(*event);
  };
  _gameSubscriptions += CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, Notification::identifier, NotificationHandler(unlessReplaying), _gameController.get());
}

template <class Notification>
void GameScreen::ObserveMustPlay() {
  // Before a gift the device stays where it is: whoever gives may not have to do anything.
  constexpr bool isBeforeGift = std::is_same_v<Notification, PlayerIsExpectedToGiveCardNotification>;
  auto refresh = [this](const Tessivar::Notification&) {
    // Looks at the controller of the moment, not one captured at registration, so a late call
    // after a switch to no game does nothing.
    if (!_gameController || _gameController->IsReplaying()) return;
    if (isBeforeGift && _gameController->GameMode() == GameMode::PassAndPlay) return;
    _endOfGamePopup.Close();  // the move that ended the game didn't count
    UpdatePlayerControllersAndActions();
  };
  _gameSubscriptions += CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, Notification::identifier, NotificationHandler(refresh), _gameController.get());
}

void GameScreen::StartListeningToNotifications() {
  // Makes a second call harmless: without it, each handler would be registered twice.
  StopListeningToNotifications();
  if (!_gameController) return;
  // These notifications refresh the table whoever has to act. Those about giving a card have a
  // handler of their own as well, registered below.
  ObserveMustPlay<PlayerIsExpectedToPlayNotification>();
  ObserveMustPlay<PlayerIsExpectedToGiveCardNotification>();
  ObserveMustPlay<MustPlayHandOrPassNotification>();
  ObserveMustPlay<MustPassNotification>();
  ObserveMustPlay<MustPlayHandNotification>();
  ObserveMustPlay<MustPlayM1Notification>();
  ObserveMustPlay<MustGiveCardNotification>();
  Observe(&GameScreen::OnPlayerDidPlay);
  Observe(&GameScreen::OnPlayerDidPass);
  Observe(&GameScreen::OnPlayerIsExpectedToGiveCard);
  Observe(&GameScreen::OnMustGiveCard);
  Observe(&GameScreen::OnPlayerDidGiveCard);
  Observe(&GameScreen::OnPlayerDidReceiveCard);
  Observe(&GameScreen::OnGameTurnDidComplete);
  Observe(&GameScreen::OnGameSetDidStart);
  Observe(&GameScreen::OnGameSetDidComplete);
  Observe(&GameScreen::OnGameDidStart);
  Observe(&GameScreen::OnGameDidComplete);
  // Added directly and not through Observe, whose check for a replay might drop the very event
  // that ends it.
  _gameSubscriptions += CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, FinishedReplayingNotification::identifier, &GameScreen::OnFinishedReplaying, _gameController.get());
}

void GameScreen::StopListeningToNotifications() { _gameSubscriptions.End(); }

// --- Who sits where, and whose hand is seen

void GameScreen::UpdatePlayerControllersAndActions() {
  auto* localPlayer = _gameController ? _gameController->LocalHumanPlayer() : nullptr;
  // Whose last move is still to be repeated does not get the device again, nor does he whose best card is due: it
  // leaves by itself.
  if (localPlayer && _gameController->GameMode() == GameMode::PassAndPlay && _gameController->IsNextMoveSettled()) {
    // Treated as if nobody at the device had to act, so his hand is hidden and a pending handover
    // popup is closed.
    localPlayer = nullptr;
  }
  if (!_gameController) {
    _localHumanPlayer = nullptr;
    ShowLocalHand(nullptr);
    _passAndPlayTurnPopup.Close();
  } else if (!(_localHumanPlayer == localPlayer)) {
    // Done on a change of player only. Otherwise each refresh in the same turn would close the
    // handover popup and open it again.
    UpdateLocalHumanPlayer(localPlayer);
  }
  UpdatePlayerControllers();
}

void GameScreen::UpdateLocalHumanPlayer(Player* player) {
  _localHumanPlayer = player;
  _passAndPlayTurnPopup.Close();  // whoever had to act before has acted
  // Nobody sees the cards before the device is in the right hands.
  bool isHandedOver = player && _gameController->GameMode() == GameMode::PassAndPlay && !(_deviceHolder == player);
  ShowLocalHand(isHandedOver ? nullptr : player);
  _localGameActionsController->SetVisible(!isHandedOver);
  if (isHandedOver) DisplayPassAndPlayTurnPopup(player);
}

void GameScreen::ShowLocalHand(Player* player) {
  HandDisplay::SharedHand hand, selection;
  if (player) {
    auto& shared = _gameController->PlayerGameDataForPlayer(player)->player;
    // Points at the hand inside the player but shares ownership of the player himself, so he stays
    // alive while the selector shows his cards.
    hand = {shared, &player->Hand()};
    selection = {shared, &player->HandToPlay()};
  }
  _cardSelector->SetHand(std::move(hand));
  _cardSelector->SetSelection(std::move(selection));
}

// The seat shown first: that of the local player or, without one, of the current player. A player
// without a seat counts as seat 0, so the sums below never start from a negative number. There
// must be a game.
int32_t GameScreen::ReferenceSeat() const {
  auto* player = _gameController->LocalHumanPlayer();
  return std::max(_gameController->SeatOfPlayer(player ? player : _gameController->CurrentPlayer()), 0);
}

void GameScreen::UpdatePlayerControllers() {
  size_t count = _playerControllers.size();
  for (size_t i = 0; i < count; ++i) {
    auto& seat = *_playerControllers[i];
    if (!_gameController) {
      seat.SetPlayerGameData({});
      continue;
    }
    // Turns the table so that the reference seat comes first. With four places and reference seat
    // 2, they show the seats 2, 3, 0 and 1. The game must have data for each place.
    auto& data = _gameController->PlayerGameDatas()[(static_cast<size_t>(ReferenceSeat()) + i) % count];
    seat.SetPlayerGameData(data);
    seat.SetIsCurrentPlayer(data.player.get() == _gameController->CurrentPlayer());
    seat.SetIsOnline(_gameController->GameMode() == GameMode::Online);
    seat.SetPlayerIndex(_gameController->IndexOfPlayer(data.player.get()));
  }
}

// Times come by seat of the game and are turned like the players, so each clock stands beside its
// owner. Without times or without a game, the clocks get 0.
void GameScreen::UpdatePlayerClocks(const Clocks& clocks) {
  size_t count = _playerControllers.size();
  for (size_t i = 0; i < count; ++i) {
    auto* clock = _playerControllers[i]->Clock();
    if (!clock) continue;
    auto& seconds = clocks.remainingSeconds;
    bool isTimed = !seconds.empty() && _gameController;
    // A list that isn't empty must cover all places, as at() throws beyond its end.
    clock->SetRemainingSeconds(isTimed ? seconds.at((static_cast<size_t>(ReferenceSeat()) + i) % count) : 0,
                               clocks.cameAt);
  }
}

// The rules may have gone on to the next player, so the seat that shows this one counts.
PlayerController& GameScreen::PlayerControllerForPlayer(const Player* player) const {
  for (auto& seat : _playerControllers) {
    if (seat->PlayerGameData().player.get() == player) return *seat;
  }
  // A player who is not on display gets the first place, so the caller has a controller in any
  // case. The list must not be empty.
  return *_playerControllers.front();
}

void GameScreen::UpdateTablePlayedHands() {
  auto* game = _gameController ? _gameController->Game() : nullptr;
  auto* turn = game ? game->GameTurn() : nullptr;
  auto* played = turn ? turn->LatestPlayedHand() : nullptr;
  if (!played) return _handDisplay->SetHand(nullptr);
  // Compared by content, so a refresh in the middle of a turn doesn't set the same hand again.
  if (auto& shown = _handDisplay->Hand(); shown && *shown == *played) return;
  // The display gets its own copy, independent of what the game does with its hand.
  _handDisplay->SetHand(std::make_shared<Hand>(*played));
}

void GameScreen::UpdateCommunityHubContent() {
  auto* application = TessivarApplicationDelegate::Instance();
  // Needed because SetGameController queues this call, and the screen may have been disabled
  // since.
  if (!application || !IsActiveAndEnabled()) return;
  using Content = TessivarApplicationDelegate::CommunityHubDisplayedContentType;
  bool isOnline = _gameController && _gameController->GameMode() == GameMode::Online;
  // The kinds are combined as bits: rules and log are there in each game, chat is added for an
  // online one.
  uint32_t content = Content::QuickRules | Content::GameLog;
  if (isOnline) content |= Content::Chat;
  application->SetCommunityHubDisplayedContent(content);
}

std::vector<RulesEngine::PlayerGameData> GameScreen::PlayerGameDatas() const {
  // Returns copies, so the caller's list doesn't change along with the controller's. There must be
  // a game.
  auto& datas = _gameController->PlayerGameDatas();
  return {datas.begin(), datas.end()};
}

}  // namespace Tessivar
