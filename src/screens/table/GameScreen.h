#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "engine/motion/AnimationClip.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "foundation/QlorTester.h"
#include "screens/cards/CardAnimationsController.h"
#include "screens/cards/HandDisplay.h"
#include "screens/popups/EndOfGamePopup.h"
#include "screens/popups/EndOfSetPopup.h"
#include "screens/popups/EndOfTurnPopup.h"
#include "screens/popups/PassAndPlayTurnController.h"
#include "screens/popups/PassPopup.h"
#include "screens/popups/ScoringTablePopup.h"
#include "screens/seats/GameTurnIndicatorController.h"
#include "screens/seats/PlayerController.h"
#include "screens/table/GameControllerNotificationDispatcher.h"
#include "screens/table/LocalGameActionsController.h"
#include "screens/table/LocalPlayerMessageController.h"
#include "screens/table/TableExit.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The table. It shows one game and is what makes it go on: it runs the game's steps, one after the other, for as long
// as none of them queues an animation. What happens in the game is turned into animations here.
class GameScreen : public Engine::Component {
 public:
  // The time that the players have left. That of the one who is thinking has gone on since the numbers came.
  struct Clocks {
    std::vector<int32_t> remainingSeconds;  // by seat; empty without clocks
    double cameAt;                          // by the device's clock
  };

  // Of the loaded table, if there is one.
  static GameScreen* FindGameScreen();
  // Of the scene that a component is in: while scenes change there are two.
  static GameScreen* FindBeside(const Engine::Component& component);

  const std::shared_ptr<RulesEngine::GameController>& GameController() const { return _gameController; }
  void SetGameController(std::shared_ptr<RulesEngine::GameController> gameController);
  // From any thread. The game, already started, is shown once the one before it has nothing left to show, or at once
  // when that doesn't count.
  void PushNextContext(std::shared_ptr<RulesEngine::GameController> gameController, Clocks clocks = {},
                       bool isAtOnce = false);
  bool IsAllowedToExecuteGameActions() const;
  bool IsLocalPlayerToAct() const { return _localGameActionsController->IsLocalPlayerToAct(); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  using Player = RulesEngine::Player;
  using Hand = RulesEngine::Hand;
  using Severity = QlorTester::Severity;
  struct GameScreenContext {
    std::shared_ptr<RulesEngine::GameController> gameController;
    Clocks playerClocksRemainingSeconds;
    bool isAtOnce;
  };

  // --- The game on the table
  std::optional<GameScreenContext> TakeContext(bool isAtOnce);
  void ExecuteGameActions();
  void StartListeningToNotifications();
  void StopListeningToNotifications();
  template <class Notification>
  void Observe(void (GameScreen::*handler)(const Notification&));
  template <class Notification>
  void ObserveMustPlay();

  void UpdatePlayerControllersAndActions();
  void UpdateLocalHumanPlayer(Player* player);
  void ShowLocalHand(Player* player);
  void UpdatePlayerControllers();
  void UpdatePlayerClocks(const Clocks& clocks);
  int32_t ReferenceSeat() const;
  PlayerController& PlayerControllerForPlayer(const Player* player) const;
  void UpdateTablePlayedHands();
  void UpdateCommunityHubContent();
  std::vector<RulesEngine::PlayerGameData> PlayerGameDatas() const;

  void InstallFailedConditionHandler();
  void RemoveFailedConditionHandler();
  static void InGameFailedConditionHandler(Engine::Ref<GameScreen> screen, Severity severity, const std::string& module,
                                           const std::string& message, QlorTester::Code code);

  void OnFinishedReplaying(const FinishedReplayingNotification& notification);

  // --- Its moves
  void OnPlayerDidPlay(const PlayerDidPlayNotification& notification);
  void OnPlayerDidPass(const PlayerDidPassNotification& notification);
  void OnPlayerIsExpectedToGiveCard(const PlayerIsExpectedToGiveCardNotification& notification);
  void OnMustGiveCard(const MustGiveCardNotification& notification);
  void OnPlayerDidGiveCard(const PlayerDidGiveCardNotification& notification);
  void OnPlayerDidReceiveCard(const PlayerDidReceiveCardNotification& notification);
  void OnGameTurnDidComplete(const GameTurnDidCompleteNotification& notification);
  void OnGameSetDidStart(const GameSetDidStartNotification& notification);
  using Animation = std::shared_ptr<AnimationBase>;
  bool IsLocal(const Player* player) const { return player && _localHumanPlayer == player; }
  void AddDelayAnimation();
  void ShowGift(const Player* giver, const Player* recipient, bool isBest);
  LocalPlayerMessageController::Words GiftWords(const Player& giver, const Player& recipient, bool isBest) const;
  void ShowExpectedGift();
  void AnimateLocalPlayerPlayHand(const Hand& playedHand);
  void AnimatePlayerControllerPlayHand(PlayerController& playerController, const Hand& hand);
  void AnimatePlayHand(const char* name, Hand::Combination combination, Animation flight);
  void ShowOnTable(const Hand& hand, const HandDisplay::CardControllerProvider& views);
  void AnimatePass(PlayerController& seat);
  void DismissMessage();
  void ClearTrick();
  // Hands over the views of cards that the rules have just taken from the local hand; false when it did not show them.
  bool TakeLocalCards(RulesEngine::CardSet cards, const std::function<void(const HandDisplay::CardControllers&)>& use);
  void AnimateCardsDealing();
  Animation MakeDealtCard(Engine::Object& card, size_t index, float spread, float flight);
  void FinishDeal();
  void ShowHands(bool areShown);

  // --- Popups
  void OnGameSetDidComplete(const GameSetDidCompleteNotification& notification);
  void OnGameDidStart(const GameDidStartNotification& notification);
  void OnGameDidComplete(const GameDidCompleteNotification& notification);
  void OnQuitRequest(const Notification&) { Quit(); }
  void OnScoringTableRequest(const Notification&) { DisplayScoringTable(); }
  void DisplayPassAndPlayTurnPopup(Player* player);
  void CloseGamePopups(bool isSameGame);
  void ShowSeatsAndActions(bool areShown);
  void DisplayScoringTable();
  void DisplayEndGameScreen();
  void ConfirmOutcome();
  void AddToLeaderboards(const GameControllerNotification& notification);
  void Quit() { TableExit::Quit(_gameController.get()); }

  // --- Parts of the scene
  std::vector<Engine::Ref<PlayerController>> _playerControllers;  // the first is the local player's, then by seat
  Engine::Ref<HandDisplay> _handDisplay, _cardSelector;           // the table, and the local player's hand
  Engine::Template<Engine::Object> _tutorialSlide;
  Engine::Ref<Engine::Object> _tutorial;  // of the game that is shown
  Engine::Ref<LocalGameActionsController> _localGameActionsController;
  Engine::Ref<LocalPlayerMessageController> _localPlayerMessageController;
  Engine::Ref<GameTurnIndicatorController> _gameTurnIndicatorController;
  Engine::Ref<CardAnimationsController> _cardAnimationsController;
  Engine::Asset<CardSkin> _skin;
  PopUpSlot<PassAndPlayTurnController> _passAndPlayTurnPopup;
  PopUpSlot<ScoringTablePopup> _scoringTablePopup;
  PopUpSlot<EndOfGamePopup> _endOfGamePopup;
  PopUpSlot<EndOfSetPopup> _endOfSetPopup;
  PopUpSlot<PassPopup> _passPopup;
  Engine::Ref<EndOfTurnPopup> _endOfTurnPopup;
  Engine::Ref<Engine::Object> _tableDeckContainer;
  Engine::Template<Engine::Object> _cardFlipTemplate;
  Engine::Asset<Engine::AnimationClip> _displayTableDeckAnimationClip;

  std::shared_ptr<RulesEngine::GameController> _gameController;
  std::mutex _contextsMutex;
  std::deque<GameScreenContext> _gameScreenContexts;
  GameControllerNotificationDispatcher _gameControllerNotificationDispatcher;
  Engine::Subscriptions _gameSubscriptions;
  bool _isExecutingGameActions = false;
  Engine::Ref<AnimationManager> _animationManager;
  Engine::Ref<Player> _localHumanPlayer;
  Engine::Ref<Player> _deviceHolder;  // in pass-and-play, whoever was the last to say that he is ready
};

}  // namespace Tessivar
