#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "bots/IContext.h"
#include "engine/core/Entity.h"
#include "engine/core/Event.h"
#include "foundation/CodeStepQueue.h"
#include "foundation/GameMode.h"
#include "rules/Game.h"
#include "rules/GameSettings.h"
#include "rules/Replay.h"

namespace Tessivar::RulesEngine {

class BotManager;
class GameLog;

// Drives one game from its first deal to its last score: asks people and bots for their moves, records them, saves the
// game after every move of a person, and can bring a game back from its record.
//
// Moves and events are not passed on at once. Each becomes a named step, and whoever shows the game runs the steps one
// by one, as fast as its animations allow:
//   while (controller->HasGameActions()) controller->ExecuteNextGameAction();
//
// One thread at a time uses a controller; only subscribing is possible from any other.
class GameController : public Engine::Entity,
                       public std::enable_shared_from_this<GameController>,
                       public IPlayerToEngine,
                       public IGameListener {
 public:
  // What every listener is told besides its event.
  class Context;

  using Seats = std::array<PlayerGameData, Player::kPlayerCount>;

  static constexpr int32_t kRulesEngineVersion = RulesEngine::Replay::kRulesEngineVersion;
  // Whether games recorded by this version can be played here.
  static bool IsVersionCompatible(int32_t gameVersion) { return gameVersion == kRulesEngineVersion; }

  GameController();
  ~GameController() override;

  // A start returns false, after reporting why, when the settings or the record can't be used. The controller then has
  // no game, and must not be shown. The settings stay shared with the caller.
  bool StartGame(std::shared_ptr<RulesEngine::GameSettings> gameSettings);
  // Brings back the recorded game before it returns. It stands still until ReplayRemainingActions, for which the last
  // move can be held back, too, so that people see it happen. Without a game id, the game takes the record's.
  bool StartWithState(std::shared_ptr<RulesEngine::GameSettings> gameSettings, const RulesEngine::Replay& replay,
                      bool replayLastAction, bool currentPlayerMustPlay, std::optional<int64_t> gameId = {});
  // For whoever begins to show the game: queues what was held back, and asks the current player.
  void ReplayRemainingActions();
  // In place of that, for a game that nobody sees: makes and sends at once what is left to be made.
  void SendRemainingActions();
  int32_t RemainingActionsToReplayCount() const { return static_cast<int32_t>(_remainingActionsToReplay.size()); }
  // The user leaves the table.
  void StopGame();
  // Keeps a local game on the device until its end is told; other games are not touched.
  void SaveGame();

  bool HasGameActions() const { return !_rootCodeStepQueue.IsEmpty(); }
  void ExecuteNextGameAction();

  // The moves of the person at this device, made with the cards selected in the current player's HandToPlay. Ignored
  // while the last move is still to be applied.
  void Pass();
  void PlaySelectedHand();
  void GiveSelectedCard();
  // What the current player may do.
  const std::vector<Hand>& AllowedCombinations() const;
  const Hand* TableCards() const { return _tableCards; }
  bool CanPass() const { return _canPass; }
  bool NextPlayerHasOneCard() const { return _nextPlayerHasOneCard; }

  // None before a start.
  RulesEngine::Game* Game() const { return _game.get(); }
  const std::shared_ptr<RulesEngine::GameSettings>& GameSettings() const { return _gameSettings; }
  RulesEngine::Replay& Replay() { return _replay; }
  RulesEngine::GameLog& GameLog() const { return *_gameLog; }
  Tessivar::GameMode GameMode() const { return _gameMode; }
  // Nothing that happens now is to be shown.
  bool IsReplaying() const { return _isReplaying; }
  int32_t LastReplayDuration() const { return _lastReplayDuration; }  // in milliseconds

  // None between sets.
  Player* CurrentPlayer() const { return _game ? _game->CurrentPlayer() : nullptr; }
  // Whether he has been told to act. In an online game only the server has that said.
  bool IsCurrentPlayerAsked() const { return _isCurrentPlayerAsked; }
  // Whether he has to give his best card, about which nobody is asked.
  bool IsBestCardDue() const;
  // Nobody chooses the next move: it is to be repeated, or leaves by itself.
  bool IsNextMoveSettled() const { return RemainingActionsToReplayCount() > 0 || IsBestCardDue(); }
  // While the current player must give a card: to whom.
  Player* Recipient() const { return _recipient; }
  // Whom the person at this device plays at the moment, if anybody.
  Player* LocalHumanPlayer() const { return _localHumanPlayer; }
  // The player must be one of this game.
  bool IsBot(const Player* player) const;
  int32_t BotsCount() const;

  // By seat. An index counts the players in the order of the settings; seats and indexes are -1 for nobody.
  const Seats& PlayerGameDatas() const { return _playerGameDatas; }
  const PlayerGameData* PlayerGameDataForPlayer(const Player* player) const;
  int32_t SeatOfPlayer(const Player* player) const;
  Player* PlayerAtSeat(int32_t seat) const;
  int32_t IndexOfPlayer(const Player* player) const;
  Player* PlayerAtIndex(int32_t index) const;

  void LogMatchStartEvent();
  void LogMatchStopEvent();

  std::string ToString() const;

  template <class... Args>
  using Listener = Engine::Event<const Context&, Args...>;
  using FinishedReplayingListener = Listener<>;
  using MustPlayHandOrPassListener = Listener<>;
  using MustPassListener = Listener<>;
  using MustPlayHandListener = Listener<>;
  using MustPlayM1Listener = Listener<>;
  using MustMustGiveCardListener = Listener<Player* /*recipient*/>;
  using PlayerIsExpectedToPlayListener = Listener<const PlayExpectation&>;
  using PlayerDidPlayListener = Listener<Player*, const Hand& /*playedHand*/, bool /*noMoreCards*/>;
  using PlayerDidPassListener = Listener<Player*>;
  using PlayerIsExpectedToGiveCardListener = Listener<Player* /*recipient*/, bool /*giveBestCard*/>;
  using PlayerDidGiveCardListener = Listener<Player*, const Card*, Player* /*recipient*/>;
  using PlayerDidReceiveCardListener = Listener<Player*, const Card*>;
  using GameTurnDidStartListener = Listener<>;
  using GameTurnDidProgressListener = Listener<>;
  using GameTurnDidCompleteListener = Listener<Player* /*winner*/, int32_t /*winnerIndex*/>;
  using GameSetDidStartListener = Listener<>;
  using GameSetDidProgressListener = Listener<>;
  using GameSetDidCompleteListener = Listener<const std::vector<int32_t>& /*playersCardsCount*/, Player* /*winner*/,
                                              int32_t /*winnerIndex*/, Player* /*loser*/, int32_t /*loserIndex*/>;
  using GameDidStartListener = Listener<>;
  using GameDidCompleteListener = Listener<>;
  using SendEventToServerHandler = Engine::Event<GameController*, RulesEngine::Replay&, Player*>;

  // The game is where its record ends; what was told before is not to be shown.
  FinishedReplayingListener finishedReplayingListener;

  // The current player has to act now.
  MustPlayHandOrPassListener mustPlayHandOrPassListener;
  MustPassListener mustPassListener;
  MustPlayHandListener mustPlayHandListener;
  MustPlayM1Listener mustPlayM1Listener;
  MustMustGiveCardListener mustMustGiveCardListener;

  // The events of the rules.
  PlayerIsExpectedToPlayListener playerIsExpectedToPlayListener;
  PlayerDidPlayListener playerDidPlayListener;
  PlayerDidPassListener playerDidPassListener;
  PlayerIsExpectedToGiveCardListener playerIsExpectedToGiveCardListener;
  PlayerDidGiveCardListener playerDidGiveCardListener;
  PlayerDidReceiveCardListener playerDidReceiveCardListener;
  GameTurnDidStartListener gameTurnDidStartListener;
  GameTurnDidProgressListener gameTurnDidProgressListener;
  GameTurnDidCompleteListener gameTurnDidCompleteListener;
  GameSetDidStartListener gameSetDidStartListener;
  GameSetDidProgressListener gameSetDidProgressListener;
  GameSetDidCompleteListener gameSetDidCompleteListener;
  GameDidStartListener gameDidStartListener;
  GameDidCompleteListener gameDidCompleteListener;

  // Gets every new move of an online game; a game is online when somebody listens here before its start. It is also
  // called on the thread that starts a game.
  SendEventToServerHandler sendLastEventToServerHandler;
  // Tells of each of these moves before it is made: at a table its steps wait until all is shown that comes before.
  Engine::Event<> moveSubmittedListener;

 private:
  using CodeStepQueue = Tessivar::CodeStepQueue;
  using ReplayActions = std::vector<RulesEngine::Replay::ReplayAction>;

  struct StartOptions {
    const RulesEngine::Replay* record = nullptr;
    bool replayLastAction = false;
    bool currentPlayerMustPlay = true;
    std::optional<int64_t> gameId;
  };
  bool Start(std::shared_ptr<RulesEngine::GameSettings> gameSettings, const StartOptions& options);
  bool AreUsable(const RulesEngine::GameSettings* gameSettings) const;
  void RebuildSeats();
  void RebuildBots();
  void DecideGameMode();
  void StartRecord(const StartOptions& options);
  void Deal();
  bool ReplayRecord(const StartOptions& options);
  void Replay(const ReplayActions& actions);
  bool IsRemainingActionAllowed();
  void FinishReplaying(bool currentPlayerMustPlay);
  void Abandon();
  void UpdateLocalHumanPlayer();  // for the current player, while the game goes on
  void UpdateLocalHumanPlayer(Player* currentPlayer);
  void SetLocalHumanPlayer(Player* player);
  std::string PlayerText(int32_t seat, const std::string& localPlayer) const;

  // Submitted moves.
  void Pass(Player* player) override;
  void PlayHand(Player* player, const Hand& hand) override;
  void GiveCard(Player* player, const Card* card, Player* recipient) override;
  std::shared_ptr<CodeStepQueue> PushActionBlock(const std::string& name);
  void PushMove(const std::shared_ptr<CodeStepQueue>& block, const std::string& name, std::function<bool()> isAllowed,
                CodeStepQueue::Action apply);
  // What the rules allow now. Players ask before they submit a move, records don't.
  class MoveCheck;
  bool IsExpectedTo(RulesEngine::PlayType play, Player* player) const;
  bool MayPlay(Player* player, const Hand& hand) const;
  bool MayGive(Player* player, const Card* card, const Player* recipient) const;
  void PostProcess(CodeStepQueue& block, Player* player);
  CodeStepQueue& CurrentQueue();
  void QueueMustPlay();
  void MustPlay();
  void TellCurrentPlayer(Player* player);
  void SendLastEventToServer(Player* player);
  void CheckCardsCount(int32_t code) const;

  // The rules' events.
  struct Origin;
  template <class TellBot, class... Listened, class... Args>
  void Announce(const char* name, const char* arguments, const Origin& origin, TellBot tellBot,
                Listener<Listened...>& listener, Args... args);
  template <class... Listened, class... Args>
  void AnnounceTurn(const char* name, int32_t code, Player* player, Listener<Listened...>& listener, Args... args);
  template <class Tell>
  void TellBots(Tell tell);
  void Check(const Origin& origin, const Context& context) const;
  Context MakeContext(GameSet* gameSet = nullptr, GameTurn* gameTurn = nullptr);

  void PlayerIsExpectedToPlay(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player,
                              const PlayExpectation& expectation) override;
  void PlayerDidPlay(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player,
                     const Hand& playedHand, bool noMoreCards) override;
  void PlayerDidPass(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player) override;
  void PlayerIsExpectedToGiveCard(RulesEngine::Game* game, GameSet* gameSet, Player* player, Player* recipient,
                                  bool giveBestCard) override;
  void PlayerDidGiveCard(RulesEngine::Game* game, GameSet* gameSet, Player* player, const Card* card,
                         Player* recipient) override;
  void PlayerDidReceiveCard(RulesEngine::Game* game, GameSet* gameSet, Player* player, const Card* card) override;
  void GameTurnDidStart(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) override;
  void GameTurnDidProgress(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) override;
  void GameTurnDidComplete(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* winner,
                           int32_t winnerIndex) override;
  void GameSetDidStart(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) override;
  void GameSetDidProgress(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* nextPlayer) override;
  void GameSetDidComplete(RulesEngine::Game* game, GameSet* gameSet, std::span<const int32_t> playersCardsCount,
                          Player* winner, int32_t winnerIndex, Player* loser, int32_t loserIndex) override;
  void GameDidStart(RulesEngine::Game* game) override;
  void GameDidComplete(RulesEngine::Game* game) override;

  std::shared_ptr<RulesEngine::GameSettings> _gameSettings;
  std::shared_ptr<RulesEngine::Game> _game;
  RulesEngine::Replay _replay;
  std::unique_ptr<RulesEngine::GameLog> _gameLog;
  Seats _playerGameDatas;
  std::vector<std::unique_ptr<BotManager>> _bots;  // by seat; none for a person
  Tessivar::GameMode _gameMode = Tessivar::GameMode::Undefined;
  Player* _localHumanPlayer = nullptr;
  int32_t _lastReplayDuration = 0;

  // What the current player may do; the finder is none while cards are exchanged.
  std::vector<Hand> _allowedCombinations;
  std::shared_ptr<AllowedCombinationsFinder> _allowedCombinationsFinder;
  const Hand* _tableCards = nullptr;
  bool _nextPlayerHasOneCard = false;
  bool _canPass = false;
  Player* _recipient = nullptr;

  // Both count at the moment a move is submitted, not when it is applied.
  bool _sendMustPlay = true;
  bool _sendToServer = false;
  bool _isCurrentPlayerAsked = false;
  bool _isReplaying = false;
  bool _isEndDue = false;  // it is told next
  bool _hasFailedToSave = false;
  std::vector<RulesEngine::Replay::ReplayAction> _remainingActionsToReplay;
  bool _mustPlayAfterRemainingActionsToReplay = false;

  CodeStepQueue _rootCodeStepQueue{"Root"};
  int32_t _actionCount = 0;
  int32_t _movesToApply = 0;
  bool _didMoveFail = false;
};

// It refers to the game as it goes on: without a set or a trick of its own, it shows those of the moment when it is
// asked.
class GameController::Context : public IContext {
 public:
  Context(RulesEngine::GameController* gameController, std::shared_ptr<RulesEngine::GameSettings> gameSettings,
          Player* localHumanPlayer, RulesEngine::Game* game, RulesEngine::GameSet* gameSet = nullptr,
          RulesEngine::GameTurn* gameTurn = nullptr)
      : _gameController(gameController),
        _gameSettings(std::move(gameSettings)),
        _localHumanPlayer(localHumanPlayer),
        _game(game),
        _gameSet(gameSet),
        _gameTurn(gameTurn) {}

  RulesEngine::GameController* GameController() const { return _gameController.Get(); }
  const std::shared_ptr<RulesEngine::GameSettings>& GameSettings() const { return _gameSettings; }
  Player* LocalHumanPlayer() const { return _localHumanPlayer.Get(); }
  RulesEngine::Game* Game() const { return _game.Get(); }
  RulesEngine::GameSet* GameSet() const { return _gameSet || !_game ? _gameSet.Get() : _game->GameSet(); }
  RulesEngine::GameTurn* GameTurn() const { return _gameTurn || !_game ? _gameTurn.Get() : _game->GameTurn(); }
  Player* CurrentPlayer() const override { return _game ? _game->CurrentPlayer() : nullptr; }

 private:
  Engine::Ref<RulesEngine::GameController> _gameController;
  std::shared_ptr<RulesEngine::GameSettings> _gameSettings;
  Engine::Ref<Player> _localHumanPlayer;
  Engine::Ref<RulesEngine::Game> _game;
  Engine::Ref<RulesEngine::GameSet> _gameSet;
  Engine::Ref<RulesEngine::GameTurn> _gameTurn;
};

}  // namespace Tessivar::RulesEngine
