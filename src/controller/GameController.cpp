/*
 * Brings a game into being, either dealt afresh or rebuilt from a record, and ties it to seats,
 * bots, saving and analytics. Start checks the settings, drops the former game and builds the new
 * one step by step. For a record, the moves run through the step queue until a finishing step
 * tells the listener; meanwhile _isReplaying, _sendMustPlay and _sendToServer keep players from
 * being asked and the server from hearing old moves. ReplayRemainingActions has to follow: it
 * plays a move that was held back and turns sending on.
 */
#include "controller/GameController.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <random>
#include <set>

#include "analytics/AnalyticsEvents.h"
#include "analytics/TsvrUserReporting.h"
#include "bots/BotManager.h"
#include "controller/GameLog.h"
#include "controller/IOnlineGames.h"
#include "foundation/QlorTester.h"
#include "foundation/SavedGamesManager.h"
#include "rules/AntiCheat.h"
#include "rules/TutorialCroupier.h"

// The start and the end of a game, its seats, and what it means to the rest of the application. Moves are in
// GameControllerMoves.cpp, the rules' events in GameControllerEvents.cpp.
namespace Tessivar::RulesEngine {

using Severity = QlorLogger::Severity;
using PlayerType = PlayerDescriptor::PlayerType;
using BotType = BotManager::BotType;
using Mode = Tessivar::GameMode;

namespace {

constexpr auto kModuleName = "GameController";
constexpr int32_t kLogSize = 20;
constexpr int32_t kSlowReplay = 2000;    // milliseconds
constexpr uint32_t kMostMoves = 20'000;  // of a record; a long game has a thousand

// Silences a thread while it replays a game.
class QuietLog {
 public:
  // Takes the higher of the two levels, so that a log already quieter than Warning doesn't become
  // louder.
  QuietLog() : _level(QlorLogger::LogLevel()) { QlorLogger::SetLogLevel(std::max(_level, Severity::Warning)); }
  ~QuietLog() { QlorLogger::SetLogLevel(_level); }

 private:
  Severity _level;
};

BotType BotTypeOf(PlayerType persona) {
  switch (persona) {
    case PlayerType::Buffalo:
      return BotType::Penguin1;
    case PlayerType::Rabbit:
      return BotType::ValueBot;
    case PlayerType::Tiger:
      return BotType::ProbaBot;
    case PlayerType::Tutorial:
      return BotType::Tutorial;
    default:
      // An unknown persona is reported but still gets a bot, so its seat has someone to move.
      QlorTester::ReportError(
          kModuleName, [&] { return fmt::format("Unhandled botType:{}", Engine::NameOf(persona)); }, 53);
      return BotType::DumbBot;
  }
}

// Both halves are the same non-negative number.
int64_t NewGameId() {
  // The mask keeps 31 bits, so the shifted half leaves the sign bit at 0. A half of 5 gives 5 *
  // 4294967296 + 5 = 21474836485.
  int64_t half = std::random_device()() & 0x7FFFFFFF;
  return half << 32 | half;
}

}  // namespace

GameController::GameController() : _gameLog(std::make_unique<RulesEngine::GameLog>(kLogSize)) {}
GameController::~GameController() = default;

// --- Starting

bool GameController::StartGame(std::shared_ptr<RulesEngine::GameSettings> gameSettings) {
  QlorLogger::Info(kModuleName, "StartGame");
  // Options without a record make Start deal a new game and ask its first player.
  return Start(std::move(gameSettings), {});
}

bool GameController::StartWithState(std::shared_ptr<RulesEngine::GameSettings> gameSettings,
                                    const RulesEngine::Replay& replay, bool replayLastAction,
                                    bool currentPlayerMustPlay, std::optional<int64_t> gameId) {
  QlorLogger::Info(kModuleName, [&] { return fmt::format("StartWithState ActionsCount:{}", replay.ActionsCount()); });
  // The options hold a pointer to the caller's record, which has to stay alive until Start
  // returns.
  return Start(std::move(gameSettings), {&replay, replayLastAction, currentPlayerMustPlay, gameId});
}

bool GameController::Start(std::shared_ptr<RulesEngine::GameSettings> gameSettings, const StartOptions& options) {
  // These two tests report and go on; their results are not used.
  QlorTester::Test(!_isReplaying, Severity::Error, kModuleName, "Already replaying", 3);
  QlorTester::Test(_rootCodeStepQueue.IsEmpty(), Severity::Error, kModuleName, "_rootCodeStepQueue is not empty", 4);
  // Nothing has been changed yet, so unusable settings leave a game in progress as it was.
  if (!AreUsable(gameSettings.get())) return false;
  if (HasGameActions()) {  // the old game's steps would ask and move the new one's players
    _rootCodeStepQueue.Clear();
    _movesToApply = 0;
  }
  _gameSettings = std::move(gameSettings);
  // These belong to the former game and are let go before its players are replaced.
  _tableCards = nullptr;
  _recipient = nullptr;
  _remainingActionsToReplay.clear();
  _mustPlayAfterRemainingActionsToReplay = _isCurrentPlayerAsked = _isEndDue = false;
  RebuildSeats();
  _game = std::make_shared<RulesEngine::Game>(this);
  // Each bot is given the game and its seat's player, so both must exist by now; DecideGameMode in
  // turn counts the bots.
  RebuildBots();
  DecideGameMode();
  StartRecord(options);
  PushActionBlock("");
  _gameLog->SetGameController(this);
  if (options.record) return ReplayRecord(options);
  Deal();
  _game->PrepareToPlay();
  // When the device is passed around, the local human depends on the current player, so this waits
  // for PrepareToPlay and comes before that player is asked.
  UpdateLocalHumanPlayer(CurrentPlayer());
  QueueMustPlay();
  return true;
}

// Once this holds, seatToPlayerIndex has each player index exactly once, which is why RebuildSeats
// and IndexOfPlayer can use it unchecked.
bool GameController::AreUsable(const RulesEngine::GameSettings* gameSettings) const {
  if (!QlorTester::Test(gameSettings != nullptr, Severity::Error, kModuleName, "gameSettings is null", 5)) return false;
  auto& players = gameSettings->playerGameData;
  auto described = std::count_if(players.begin(), players.end(), [](auto& data) { return data.playerDescriptor; });
  auto& seats = gameSettings->seatToPlayerIndex;
  // The set drops duplicates and the erase drops indices out of range. With four players, {0, 1,
  // 1, 3} leaves three entries and so does {0, 1, 2, 7}; both are refused.
  std::set<uint32_t> taken(seats.begin(), seats.end());
  taken.erase(taken.lower_bound(Player::kPlayerCount), taken.end());
  auto test = [](auto count, const char* field, int32_t code) {
    return QlorTester::Test(
        count == Player::kPlayerCount, Severity::Error, kModuleName,
        [&] {
          return fmt::format("GameSettings.{} doesn't meet requirements {} instead of {}", field, count,
                             Player::kPlayerCount);
        },
        code);
  };
  return test(described, "playerGameData", 7) && test(taken.size(), "seatToPlayerIndex", 8);
}

void GameController::RebuildSeats() {
  // Points to a player that the loop is about to replace.
  _localHumanPlayer = nullptr;
  for (size_t seat = 0; seat < _playerGameDatas.size(); ++seat) {
    // Seats follow the table, player indices follow the settings: seatToPlayerIndex[0] = 2 puts
    // the third described player on seat 0.
    auto& source = _gameSettings->playerGameData[_gameSettings->seatToPlayerIndex[seat]];
    _playerGameDatas[seat] = {std::make_shared<Player>(this, source.playerDescriptor->Nickname()),
                              source.playerDescriptor, source.playerColor};
  }
}

// A human gets a null entry, so that the index in _bots is the seat; IsBot and PlayerText rely on
// it. The bots receive a weak pointer because the controller owns them, and a shared one could
// close a cycle.
void GameController::RebuildBots() {
  _bots.clear();
  for (auto& seat : _playerGameDatas) {
    auto& descriptor = *seat.playerDescriptor;
    _bots.push_back(descriptor.IsBot() ? std::make_unique<BotManager>(BotTypeOf(descriptor.ResolvedType()), _game,
                                                                      seat.player, weak_from_this())
                                       : nullptr);
  }
}

void GameController::DecideGameMode() {
  // A subscriber is what makes a game online, so whoever sends the moves must subscribe before
  // Start.
  bool isOnline = sendLastEventToServerHandler.HasSubscribers();
  // Exactly one human, such as three bots on four seats. An offline game without a human counts as
  // PassAndPlay.
  bool isSolo = BotsCount() + 1 == static_cast<int32_t>(_bots.size());
  _gameMode = isOnline ? Mode::Online : isSolo ? Mode::Solo : Mode::PassAndPlay;
  QlorLogger::Debug(kModuleName, [&] { return "GameMode:" + Engine::NameOf(_gameMode); });
}

void GameController::StartRecord(const StartOptions& options) {
  auto* record = options.record;
  if (record) {
    // A version that doesn't fit is reported, but the replay is tried all the same.
    QlorTester::Test(
        IsVersionCompatible(record->RulesEngineVersion()), Severity::Error, kModuleName,
        [&] {
          return fmt::format("Inconsistency replay.RulesEngineVersion:{}  kRulesEngineVersion:{}",
                             record->RulesEngineVersion(), kRulesEngineVersion);
        },
        6);
  }
  // A given id comes before the record's; a new one is drawn when there is neither.
  _game->SetGameId(options.gameId ? *options.gameId : record ? record->GameId() : NewGameId());
  _isReplaying = record != nullptr;
  // Replayed moves were made before, so they must neither prompt a player nor reach the server
  // again.
  _sendMustPlay = _sendToServer = !_isReplaying;
  _lastReplayDuration = 0;
  _replay.Reset(_game.get());
  // A record's own settings are carried over into the new recording, while the engine version
  // below becomes the present one.
  record ? _replay.SetSettings(record->Settings()) : _replay.SaveGameSettings(*_gameSettings);
  _replay.SetGameId(_game->GameId());
  _replay.SetRulesEngineVersion(kRulesEngineVersion);
}

// The seed decides the deal, which is why the moves of a record fit again. It comes from the
// settings passed to Start, not from the record, so the two must belong together.
void GameController::Deal() {
  std::vector<std::shared_ptr<Player>> players;
  for (auto& seat : _playerGameDatas) players.push_back(seat.player);
  auto generator = std::make_shared<LCGRandomGenerator>(_gameSettings->seed);
  std::unique_ptr<ICroupier> croupier;
  if (_gameSettings->isTutorial) {
    croupier = std::make_unique<TutorialCroupier>(_game->GameBox(), generator);
  } else {
    croupier = std::make_unique<Croupier>(_game->GameBox(), generator);
  }
  _game->Start(std::move(players), std::move(croupier));
}

// --- Replaying

bool GameController::ReplayRecord(const StartOptions& options) {
  // Optional so that it can end early: the finishing step and the second Start below need the log
  // back at its former level.
  std::optional<QuietLog> quiet(std::in_place);
  Deal();
  auto begin = std::chrono::steady_clock::now();
  ReplayActions actions;
  try {
    // Each takes some kilobytes until it has run.
    if (options.record->ActionsCount() > kMostMoves)
      throw std::runtime_error("The record has more moves than any game");
    // A record that can't be turned into actions ends like one that is too long. The cards are
    // dealt by then, so Abandon has to take the game down before false is returned.
    actions = options.record->GenerateReplayActions();
  } catch (const std::runtime_error& error) {
    QlorTester::ReportError(kModuleName, error.what());
    Abandon();
    return false;
  }
  if (!options.replayLastAction && !actions.empty()) {
    // Held back for ReplayRemainingActions, so that the last move can be played once someone is
    // there to see it.
    _remainingActionsToReplay.push_back(std::move(actions.back()));
    actions.pop_back();
  }
  Replay(actions);
  auto elapsed = std::chrono::steady_clock::now() - begin;
  _lastReplayDuration = static_cast<int32_t>(std::chrono::duration_cast<std::chrono::milliseconds>(elapsed).count());
  if (_lastReplayDuration > kSlowReplay) {
    try {
      TsvrUserReporting::CreateUserReport("GameController-01",
                                          fmt::format("Replay takes too much time: {}ms", _lastReplayDuration),
                                          QlorLogger::CallStack(), true, false);
    } catch (...) {
      // The game goes on without the report.
    }
  }

  // Pushed before the finishing step, so that the local human is known when the listener hears of
  // the end of the replay.
  _rootCodeStepQueue.Push([this] { UpdateLocalHumanPlayer(); }, "UpdateLocalHumanPlayer");
  bool isEndUnseen = false;
  // Refers to two locals of this method, so it must not outlive the call: the loop below runs it,
  // or Abandon clears it from the queue.
  auto finish = [this, options, &quiet, &isEndUnseen] {
    // Its winning move was saved, but a game whose end was shown is not kept.
    isEndUnseen = options.replayLastAction && _game->IsOver();
    // Checks the held-back move against the position reached, so that one that doesn't fit refuses
    // the record here and not when it is shown.
    _didMoveFail |= !IsRemainingActionAllowed();
    if (isEndUnseen || _didMoveFail) return;
    quiet.reset();
    FinishReplaying(options.currentPlayerMustPlay);
  };
  _rootCodeStepQueue.Push(finish, "FinishedReplaying");
  _game->PrepareToPlay();
  while (HasGameActions() && !_didMoveFail) ExecuteNextGameAction();
  // Tested before Abandon, which resets _didMoveFail.
  if (!_didMoveFail && !isEndUnseen) return true;
  Abandon();
  if (isEndUnseen) {
    // The second run holds the winning move back. Since isEndUnseen needs replayLastAction, it
    // can't become true again, and this happens once at most.
    StartOptions withEnd = options;
    withEnd.replayLastAction = false;
    // Otherwise the second QuietLog would take the raised level for the one to restore, and the
    // log would still be muted when the listener is called.
    quiet.reset();
    return Start(_gameSettings, withEnd);
  }
  QlorTester::ReportError(kModuleName, "The record has a move that its game does not allow");
  return false;
}

// Serves both the bulk of a record and the move held back from it.
void GameController::Replay(const ReplayActions& actions) {
  QlorLogger::Info(kModuleName, [&] { return fmt::format("Will Replay {} Actions", actions.size()); });
  for (auto& action : actions) action(this, _game.get());
  QlorLogger::Info(kModuleName,
                   [&] { return fmt::format("Did Replay {}/{} Actions", actions.size(), actions.size()); });
}

// Nobody is asked, and so nobody moves, before whoever shows the game is there to see it: that is the way to miss its
// end. ReplayRemainingActions goes on.
void GameController::FinishReplaying(bool currentPlayerMustPlay) {
  // _sendToServer stays off here; ReplayRemainingActions turns it on behind the held-back move.
  _isReplaying = false;
  _sendMustPlay = true;
  _mustPlayAfterRemainingActionsToReplay = currentPlayerMustPlay;
  finishedReplayingListener(MakeContext());  // last: whoever hears of it may take the game over at once
}

// Back to a controller that never started.
void GameController::Abandon() {
  // The steps go first, as they were queued for the game dropped below. _gameSettings stays, since
  // ReplayRecord may start again from it.
  _rootCodeStepQueue.Clear();
  _remainingActionsToReplay.clear();
  _isReplaying = _didMoveFail = false;
  _movesToApply = 0;
  _localHumanPlayer = nullptr;
  _tableCards = nullptr;
  _allowedCombinationsFinder = nullptr;
  _bots.clear();
  _game = nullptr;
}

void GameController::ReplayRemainingActions() {
  QlorLogger::Info(kModuleName, [&] {
    return fmt::format(
        "ReplayRemainingActions  _remainingActionsToReplay:{}  _mustPlayAfterRemainingActionsToReplay:{}",
        _remainingActionsToReplay.size(), _mustPlayAfterRemainingActionsToReplay ? "True" : "False");
  });
  // After a move of a local game its next player is asked anyway.
  bool isAsked = !_remainingActionsToReplay.empty() && _gameMode != Mode::Online;
  // The exchange empties the list before the actions run, so a second call finds nothing to
  // repeat.
  Replay(std::exchange(_remainingActionsToReplay, {}));
  // Before the current player is told: a card that he has to give leaves at once, and the server must hear of it.
  _rootCodeStepQueue.Push(
      [this] {
        // If the replayed move ended the game, sending stays off.
        if (!_game->IsOver()) _sendToServer = true;
      },
      "sendToServer");
  // The exchange is evaluated first, so the flag is cleared even if the player is asked anyway.
  if (std::exchange(_mustPlayAfterRemainingActionsToReplay, false) && !isAsked) QueueMustPlay();
}

void GameController::SendRemainingActions() {
  // Turned on beforehand, so the server hears of the held-back move too, unlike with
  // ReplayRemainingActions alone. The loop then runs the queue dry before returning.
  _sendToServer = true;
  ReplayRemainingActions();
  while (HasGameActions()) ExecuteNextGameAction();
}

// --- Stopping and saving

void GameController::StopGame() {
  // There is no game before the first start or after Abandon.
  if (!_game) return;
  SaveGame();
  auto onlineGames = IOnlineGames::Current();
  if (_gameMode == Mode::Online && onlineGames) onlineGames->LeaveGame(_game->GameId());
}

void GameController::SaveGame() {
  // Reads _gameSettings unchecked; StopGame sees to it by asking for a game first.
  if (_gameSettings->isTutorial || !SavedGamesManager::IsGameModeSupported(_gameMode) || _isReplaying) return;
  // Once the end is due, the stored game is removed instead of updated.
  if (_isEndDue) return SavedGamesManager::DeleteSavedGameForGameMode(_gameMode);
  SavedGamesManager::SaveGame(_replay.Save(), _gameMode, [this](bool isSaved) {
    QlorLogger::Trace(kModuleName, [&] { return fmt::format("Game Saved:{}", isSaved ? "True" : "False"); });
    // The exchange returns the former value: the first failure finds false and goes on to the
    // warning, later ones find true and stay silent. A success in between doesn't reset the flag.
    if (isSaved || std::exchange(_hasFailedToSave, true)) return;
    QlorLogger::Warning(kModuleName, "The game can't be saved: is the disk full?");
  });
}

// --- Seats

bool GameController::IsBot(const Player* player) const {
  // Null and unknown players give -1 and so count as no bot.
  int32_t seat = SeatOfPlayer(player);
  return seat >= 0 && _bots[seat] != nullptr;
}

int32_t GameController::BotsCount() const {
  return static_cast<int32_t>(std::count_if(_bots.begin(), _bots.end(), [](auto& bot) { return bot != nullptr; }));
}

// Compares by identity, so a player of an earlier game is not found once RebuildSeats has run.
const PlayerGameData* GameController::PlayerGameDataForPlayer(const Player* player) const {
  for (auto& seat : _playerGameDatas) {
    if (player && seat.player.get() == player) return &seat;
  }
  return nullptr;
}

int32_t GameController::SeatOfPlayer(const Player* player) const {
  // Null is answered silently, whereas a player without a seat is reported below.
  if (!player) return -1;
  // The pointer lies inside _playerGameDatas, so its distance from the start is the seat: the
  // third entry gives 2.
  if (auto* data = PlayerGameDataForPlayer(player)) return static_cast<int32_t>(data - _playerGameDatas.data());
  QlorTester::ReportError(
      kModuleName, [&] { return "Unknown player:" + player->Name(); }, 52);
  return -1;
}

Player* GameController::PlayerAtSeat(int32_t seat) const {
  bool isSeat = seat >= 0 && seat < static_cast<int32_t>(_playerGameDatas.size());
  QlorTester::Test(
      isSeat, Severity::Error, kModuleName,
      [&] { return fmt::format("seat:{} is out of bounds (PlayerGameDatas)", seat); }, 1);
  // The report doesn't stop the caller, who has to cope with null for a wrong seat.
  return isSeat ? _playerGameDatas[seat].player.get() : nullptr;
}

// Undoes PlayerAtIndex: with seatToPlayerIndex {2, 0, 3, 1} the player on seat 0 has index 2, and
// index 2 leads back to seat 0.
int32_t GameController::IndexOfPlayer(const Player* player) const {
  if (!player) return -1;
  int32_t seat = SeatOfPlayer(player);
  bool isSeat = seat >= 0;
  QlorTester::Test(
      isSeat, Severity::Error, kModuleName,
      [&] { return fmt::format("seat:{} is out of bounds (seatToPlayerIndex)", seat); }, 2);
  return isSeat ? static_cast<int32_t>(_gameSettings->seatToPlayerIndex[seat]) : -1;
}

Player* GameController::PlayerAtIndex(int32_t index) const {
  int32_t found = -1;
  for (int32_t seat = 0; seat < static_cast<int32_t>(_playerGameDatas.size()); ++seat) {
    if (static_cast<int32_t>(_gameSettings->seatToPlayerIndex[seat]) == index) found = seat;
  }
  // An index that no seat has leaves -1 here, which PlayerAtSeat reports and answers with null.
  return PlayerAtSeat(found);
}

void GameController::UpdateLocalHumanPlayer() {
  // A finished game asks nobody, so the lack of a current player is no error then.
  if (_game->IsOver()) return;
  if (QlorTester::Test(CurrentPlayer() != nullptr, Severity::Error, kModuleName, "must have current player", 12)) {
    UpdateLocalHumanPlayer(CurrentPlayer());
  }
}

void GameController::UpdateLocalHumanPlayer(Player* currentPlayer) {
  switch (_gameMode) {
    case Mode::Online: {
      auto onlineGames = IOnlineGames::Current();
      auto account = onlineGames ? onlineGames->AuthenticatedPlayerGlobalId() : std::nullopt;
      for (auto& seat : _playerGameDatas) {
        if (account && seat.playerDescriptor->QuenlorId() == *account) return SetLocalHumanPlayer(seat.player.get());
      }
      // Without a signed-in account, or when nobody at the table has it, there is no local human.
      return SetLocalHumanPlayer(nullptr);
    }
    case Mode::PassAndPlay:
      // Moves from human to human with the turn, and is null while a bot plays.
      return SetLocalHumanPlayer(currentPlayer && !IsBot(currentPlayer) ? currentPlayer : nullptr);
    case Mode::Solo:
      for (auto& seat : _playerGameDatas) {
        // Takes the first human seat and then keeps it: the pointer is null after RebuildSeats,
        // and later calls find it set.
        if (!_localHumanPlayer && !IsBot(seat.player.get())) SetLocalHumanPlayer(seat.player.get());
      }
      return;
    default:
      QlorTester::ReportError(
          kModuleName, [&] { return "Unhandled GameMode:" + Engine::NameOf(_gameMode); }, 54);
  }
}

void GameController::SetLocalHumanPlayer(Player* player) {
  if (player == _localHumanPlayer) return;
  _localHumanPlayer = player;
  QlorLogger::Debug(kModuleName, [&] { return "LocalHumanPlayer: " + (player ? player->Name() : ""); });
}

// --- Analytics

std::string GameController::PlayerText(int32_t seat, const std::string& localPlayer) const {
  auto& descriptor = *_playerGameDatas[seat].playerDescriptor;
  // A human's nickname is not given out: online the account's number stands for it, otherwise the
  // text that the caller chose.
  if (_bots[seat]) return descriptor.Nickname();
  return _gameMode == Mode::Online ? std::to_string(descriptor.QuenlorId()) : localPlayer;
}

void GameController::LogMatchStartEvent() {
  std::string mode = _gameSettings->isTutorial ? "tutorial" : Engine::NameOf(_gameMode);
  // The parameter is unsigned because tolower is undefined for the negative values that a plain
  // char may have.
  std::transform(mode.begin(), mode.end(), mode.begin(), [](unsigned char letter) { return std::tolower(letter); });
  Properties players;
  for (int32_t seat = 0; seat < static_cast<int32_t>(_bots.size()); ++seat) {
    players[fmt::format("player_{}", seat)] = PlayerText(seat, "local_player");
  }
  auto humans = static_cast<int32_t>(_bots.size()) - BotsCount();
  AnalyticsEvents::LogMatchStartEvent(std::to_string(_game->GameId()), {}, mode, {}, {}, humans, BotsCount(), {},
                                      _gameSettings->launchMethod, {}, {}, false, _gameSettings->isTutorial, {}, {}, {},
                                      {}, {}, {}, players);
}

void GameController::LogMatchStopEvent() {
  auto* gameSet = _game->GameSet();
  auto* gameTurn = _game->GameTurn();
  auto* currentPlayer = CurrentPlayer();
  Properties properties;
  // Without a set, a trick or a current player the key is still sent, with an empty value.
  properties["set_count"] = gameSet ? Properties(gameSet->Index()) : Properties();
  properties["player_current_score"] = currentPlayer ? Properties(currentPlayer->Score()) : Properties();
  for (int32_t seat = 0; seat < static_cast<int32_t>(_bots.size()); ++seat) {
    properties[fmt::format("player_{}_score", seat)] = _playerGameDatas[seat].player->Score();
    properties[fmt::format("player_{}", seat)] = PlayerText(seat, std::to_string(seat));
  }
  properties["replay_duration_ms_last"] = _lastReplayDuration;
  properties["turn_count"] = gameTurn ? Properties(gameTurn->Index()) : Properties();

  std::optional<MATCH_STOP::player_result> result;
  // Victory or defeat is told from the side of the one human, so the result stays empty in the
  // other modes and for a game left early.
  if (_game->IsOver() && _gameMode == Mode::Solo) {
    result =
        _game->Winner() == _localHumanPlayer ? MATCH_STOP::player_result::victory : MATCH_STOP::player_result::defeat;
  }
  auto humans = static_cast<int32_t>(_bots.size()) - BotsCount();
  AnalyticsEvents::LogMatchStopEvent(humans, BotsCount(), _game->IsOver() ? "game_over" : "quit", result, {},
                                     properties);
}

std::string GameController::ToString() const {
  return fmt::format("HasGameActions:{}  RemainingActionsToReplayCount:{}", HasGameActions() ? "True" : "False",
                     RemainingActionsToReplayCount());
}

}  // namespace Tessivar::RulesEngine
