/*
 * Turns submitted moves into blocks on the root step queue and asks the current player for the
 * next move. The screen's requests go through the current Player. Moves that arrive with a Player
 * are recorded in _replay at once, but change the game only when their step runs. A block holds
 * Process, with the move itself, and PostProcess, which prepares the next turn. _movesToApply
 * counts a move from PushMove until its PrepareToPlay step, so PushMove and PostProcess must be
 * called as a pair. In a replay, IsExpectedTo, MayPlay and MayGive decide whether a recorded move
 * still fits.
 */
#include <fmt/format.h>

#include "bots/BotManager.h"
#include "controller/GameControllerSteps.h"
#include "foundation/QlorTester.h"
#include "rules/AntiCheat.h"

// How submitted moves become steps, and how the current player is told what to do.
namespace Tessivar::RulesEngine {

using Severity = QlorLogger::Severity;

namespace {

constexpr auto kProcess = "Process";
constexpr auto kPostProcess = "PostProcess";

}  // namespace

// --- From the screen

// A second request before the first is applied would count as another move.
void GameController::Pass() {
  QlorLogger::Debug(kModuleName, "UI Action: Pass");
  if (auto* player = CurrentPlayer(); player && _movesToApply == 0) player->Pass();
}

void GameController::PlaySelectedHand() {
  QlorLogger::Debug(kModuleName, "UI Action: PlaySelectedHand");
  if (auto* player = CurrentPlayer(); player && _movesToApply == 0) player->PlayHand();
}

void GameController::GiveSelectedCard() {
  QlorLogger::Debug(kModuleName, "UI Action: GiveSelectedCard");
  if (auto* player = CurrentPlayer(); player && _recipient && _movesToApply == 0) player->GiveCard(_recipient);
}

const std::vector<Hand>& GameController::AllowedCombinations() const {
  return _allowedCombinationsFinder ? _allowedCombinationsFinder->AllowedCombinations() : _allowedCombinations;
}

void GameController::ExecuteNextGameAction() {
  QlorLogger::Debug(kModuleName,
                    [&] { return "CodeStepQueue Will ExecuteNextGameAction\n" + _rootCodeStepQueue.PrettyPrint(0); });
  _rootCodeStepQueue.Step();
  QlorLogger::Debug(kModuleName,
                    [&] { return "CodeStepQueue Did ExecuteNextGameAction\n" + _rootCodeStepQueue.PrettyPrint(0); });
}

// --- From the players

void GameController::Pass(Player* player) {
  if (!PlayerGameDataForPlayer(player)) return;  // he thought on while another game began
  QlorLogger::Debug(kModuleName,
                    [&] { return "Process Action IPlayerToEngine.<Pass> ->{Pass} player:" + player->Name(); });
  auto block = PushActionBlock("Pass");
  auto apply = [player] {
    QlorLogger::Info(kModuleName, [&] { return "{Pass} player:" + player->Name(); });
    player->HandToPlay().Clear();
    player->UpdateWithPlayedHand(Hand());
  };
  auto isAllowed = [this, player] { return IsExpectedTo(PlayType::Pass, player); };
  PushMove(block, "Pass", isAllowed, apply);
  // PostProcess may call SaveGame at once, so the move is recorded before that, though its step
  // hasn't run yet.
  _replay.Pass(player);
  PostProcess(*block, player);
}

// The cards are copied: until the step runs, the selection may change.
void GameController::PlayHand(Player* player, const Hand& hand) {
  if (!PlayerGameDataForPlayer(player)) return;  // he thought on while another game began
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Process Action IPlayerToEngine.<PlayHand> ->{{PlayHand}} player:{}  hand:{}", player->Name(),
                       hand.ToString());
  });
  auto block = PushActionBlock("PlayHand");
  auto apply = [player, hand] {
    QlorLogger::Info(kModuleName,
                     [&] { return fmt::format("{{PlayHand}} player:{}  hand:{}", player->Name(), hand.ToString()); });
    // Puts back the cards as they were when the move was submitted, whatever has been selected
    // since.
    player->HandToPlay() = hand;
    player->UpdateWithPlayedHand(hand);
  };
  auto isAllowed = [this, player, hand] { return MayPlay(player, hand); };
  PushMove(block, "PlayHand", isAllowed, apply);
  _replay.PlayHand(player, hand);
  PostProcess(*block, player);
}

void GameController::GiveCard(Player* player, const Card* card, Player* recipient) {
  if (!PlayerGameDataForPlayer(player)) return;  // he thought on while another game began
  auto text = [player, card, recipient](const char* prefix, const char* part) {
    return fmt::format("{}{{GiveCard}}{} player:{}  card:{}  recipient:{}", prefix, part, player->Name(),
                       card->ToString(), recipient->Name());
  };
  QlorLogger::Debug(kModuleName, [&] { return text("Process Action IPlayerToEngine.<GiveCard> ->", ""); });
  auto block = PushActionBlock("GiveCard");
  // Weak, since the queue owns the step: a shared pointer would close a ring that keeps both alive
  // while the step is queued.
  std::weak_ptr<CodeStepQueue> process = block->SubQueueWithName(kProcess);  // which holds this step
  auto apply = [player, card, recipient, process, text] {
    QlorLogger::Info(kModuleName, [&] { return text("", " (Give) "); });
    player->UpdateWithoutGivenCard(card, recipient);
    auto receive = [card, recipient, text] {
      QlorLogger::Info(kModuleName, [&] { return text("", " (Receive) "); });
      recipient->UpdateWithReceivedCard(card);
    };
    // Receiving is a step of its own, pushed after the giver's update. Events which that update
    // sends through CurrentQueue come first, and PostProcess still waits until the card has
    // arrived.
    process.lock()->Push(receive, "ReceiveCard");
  };
  auto isAllowed = [this, player, card, recipient] { return MayGive(player, card, recipient); };
  PushMove(block, "GiveCard", isAllowed, apply);
  _replay.GiveCard(player, card, recipient);
  PostProcess(*block, player);
}

// With _actionCount at 7, a pass becomes the block "Action 7 Pass" and the count goes to 8.
// Process is pushed first, so the move runs before its follow-up. The block is already in the root
// queue when the caller gets it back to fill it.
std::shared_ptr<GameController::CodeStepQueue> GameController::PushActionBlock(const std::string& name) {
  auto block = std::make_shared<CodeStepQueue>(fmt::format("Action {} {}", _actionCount++, name));
  block->Push(std::make_shared<CodeStepQueue>(kProcess));
  block->Push(std::make_shared<CodeStepQueue>(kPostProcess));
  _rootCodeStepQueue.Push(block);
  return block;
}

// The count goes up at once, which holds back further requests from the screen until the
// PrepareToPlay step lowers it again. isAllowed is asked when the step runs, and only in a replay,
// because moves queued ahead can still change whose turn it is. A refused move sets _didMoveFail
// and is not applied.
void GameController::PushMove(const std::shared_ptr<CodeStepQueue>& block, const std::string& name,
                              std::function<bool()> isAllowed, CodeStepQueue::Action apply) {
  ++_movesToApply;
  _isCurrentPlayerAsked = false;
  auto step = [this, game = _game, isAllowed = std::move(isAllowed), apply = std::move(apply)] {
    if (_isReplaying && !isAllowed()) {
      _didMoveFail = true;
      return;
    }
    try {
      apply();
    } catch (...) {
      // An exception counts as a failed move only in a replay; it is passed on in both cases.
      _didMoveFail = _isReplaying;
      throw;
    }
  };
  block->SubQueueWithName(kProcess)->Push(step, name);
}

// MustPlay may hold several flags: with Pass and PlayHand both set, either question gets true.
// Without a value, nothing is expected of the player.
bool GameController::IsExpectedTo(RulesEngine::PlayType play, Player* player) const {
  if (_game->IsOver() || player != CurrentPlayer()) return false;
  auto mustPlay = player->MustPlay();
  return mustPlay && HasFlag(*mustPlay, play);
}

bool GameController::MayPlay(Player* player, const Hand& hand) const {
  return (IsExpectedTo(PlayType::PlayHand, player) || IsExpectedTo(PlayType::PlayM1, player)) &&
         _allowedCombinationsFinder && _allowedCombinationsFinder->Contains(hand);
}

// For GiveCard, any card in the hand will do; for GiveBestCard it must be the very object that
// BestCard returns, since pointers are compared.
bool GameController::MayGive(Player* player, const Card* card, const Player* recipient) const {
  bool isBest = card == player->BestCard();
  return recipient == _recipient && player->Hand().Contains(card) &&
         (IsExpectedTo(PlayType::GiveCard, player) || (isBest && IsExpectedTo(PlayType::GiveBestCard, player)));
}

// Is given a recorded move to say whether it could be made now.
class GameController::MoveCheck : public IPlayerToEngine {
 public:
  explicit MoveCheck(const GameController& controller) : _controller(controller) {}
  bool IsAllowed() const { return _isAllowed; }

  void Pass(Player* player) override { _isAllowed = _controller.IsExpectedTo(PlayType::Pass, player); }
  void PlayHand(Player* player, const Hand& hand) override { _isAllowed = _controller.MayPlay(player, hand); }
  void GiveCard(Player* player, const Card* card, Player* recipient) override {
    _isAllowed = _controller.MayGive(player, card, recipient);
  }

 private:
  const GameController& _controller;
  bool _isAllowed = false;
};

// Looks at the next recorded action without removing or applying it: the action is handed a
// MoveCheck to call, which only asks whether the move fits. With nothing left to replay, the
// answer is true.
bool GameController::IsRemainingActionAllowed() {
  if (_remainingActionsToReplay.empty()) return true;
  MoveCheck check(*this);
  _remainingActionsToReplay.front()(&check, _game.get());
  return check.IsAllowed();
}

// Lines up what follows a move. The steps in PostProcess belong to the block, while
// UpdateLocalHumanPlayer and MustPlay go on the root queue behind it. So although the server step
// is pushed last, it comes before them, and the scores it sends are read after PrepareToPlay.
// SaveGame and moveSubmittedListener are called right here, while the move is still waiting.
void GameController::PostProcess(CodeStepQueue& block, Player* player) {
  auto postProcess = block.SubQueueWithName(kPostProcess);
  auto prepare = [this] {
    // Lowered even when the game is over, or the screen's requests would stay blocked.
    --_movesToApply;
    if (!_game->IsOver()) _game->PrepareToPlay();
  };
  postProcess->Push(prepare, "PrepareToPlay");
  _rootCodeStepQueue.Push([this] { UpdateLocalHumanPlayer(); }, "UpdateLocalHumanPlayer");
  if (!IsBot(player)) SaveGame();
  if (_sendMustPlay && _gameMode != Tessivar::GameMode::Online) QueueMustPlay();
  if (!_sendToServer) return;
  postProcess->Push([this, player] { SendLastEventToServer(player); }, "SendLastEventToServer");
  moveSubmittedListener();
}

void GameController::SendLastEventToServer(Player* player) {
  TessivarProto::StateSummary summary;
  for (const Player* scored : _game->Players()) summary.add_scores(scored->Score());
  _replay.SetStateSummary(std::move(summary));
  sendLastEventToServerHandler(this, _replay, player);
}

// --- To the current player

// What happens while a step runs belongs behind it in its own block; otherwise it waits for its turn.
GameController::CodeStepQueue& GameController::CurrentQueue() {
  // Process is tried before PostProcess, so an event raised by the move runs before the next turn
  // is prepared.
  if (auto first = _rootCodeStepQueue.SubQueueAtIndex(0)) {
    if (auto process = first->SubQueueWithName(kProcess)) return *process;
    if (auto postProcess = first->SubQueueWithName(kPostProcess)) return *postProcess;
  }
  return _rootCodeStepQueue;
}

// The code tells in the log which check failed: 9 when the question is queued, 10 when it is
// asked. Without a set or a turn, null is passed for its cards.
void GameController::CheckCardsCount(int32_t code) const {
  auto* gameSet = _game->GameSet();
  auto* gameTurn = _game->GameTurn();
  QlorTester::Test(
      AntiCheat::IsCardsCountValid(_game->GameBox(), _game->Players(), gameTurn ? &gameTurn->PlayedHands() : nullptr,
                                   gameSet ? &gameSet->PreviousTurnsDiscardedCards() : nullptr),
      Severity::Error, kModuleName, "IsCardsCountValid is false", code);
}

void GameController::QueueMustPlay() {
  QlorLogger::Debug(kModuleName, "_MustPlay ->{MustPlay}");
  if (_game->GameSet()) CheckCardsCount(9);
  _rootCodeStepQueue.Push([this] { MustPlay(); }, "MustPlay");
}

void GameController::MustPlay() {
  if (_game->IsOver()) return;
  QlorLogger::Debug(kModuleName, "{MustPlay}");
  CheckCardsCount(10);
  Player* player = CurrentPlayer();
  if (!QlorTester::Test(player != nullptr, Severity::Error, kModuleName, "null player can't play", 11)) return;
  // Set before telling anyone: if an answer comes back during the call, PushMove clears the flag,
  // and setting it afterwards would undo that.
  _isCurrentPlayerAsked = true;
  TellCurrentPlayer(player);
}

bool GameController::IsBestCardDue() const {
  auto* player = CurrentPlayer();
  return player && player->MustPlay() == PlayType::GiveBestCard;
}

void GameController::TellCurrentPlayer(Player* player) {
  auto mustPlay = player->MustPlay();
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("_RobotsAndUIMustPlay currentPlayer:{} mustPlay:{}", player->Name(),
                       mustPlay ? RulesEngine::ToString(*mustPlay) : "");
  });
  if (!QlorTester::Test(mustPlay.has_value(), Severity::Error, kModuleName, "currentPlayer.MustPlay is null", 13)) {
    return;
  }
  // Two flags at once equal none of the single cases below, so this pair is tested first. Other
  // combinations end in the error report.
  if (*mustPlay == (PlayType::Pass | PlayType::PlayHand)) {
    // The announcement only queues a step, but bots are called at once. Announcing first keeps
    // that step ahead of a block that a bot's answer pushes. TellBots reaches every bot, whoever's
    // turn it is.
    AnnounceTurn("MustPlayHandOrPass", 14, player, mustPlayHandOrPassListener);
    return TellBots([&](BotManager& bot) { bot.MustPlayHandOrPass(player, _tableCards, _nextPlayerHasOneCard); });
  }
  switch (*mustPlay) {
    case PlayType::Pass:
      AnnounceTurn("MustPass", 15, player, mustPassListener);
      return TellBots([&](BotManager& bot) { bot.MustPass(player); });
    case PlayType::PlayHand:
      AnnounceTurn("MustPlayHand", 16, player, mustPlayHandListener);
      return TellBots([&](BotManager& bot) { bot.MustPlayHand(player, _tableCards, _nextPlayerHasOneCard); });
    case PlayType::PlayM1:
      AnnounceTurn("MustPlayM1", 17, player, mustPlayM1Listener);
      return TellBots([&](BotManager& bot) { bot.MustPlayM1(player, _tableCards); });
    // This move leaves no choice, so nothing is announced here and the player is told to give the
    // card at once.
    case PlayType::GiveBestCard:
      player->HandToPlay().Clear();  // a person may have picked cards up since they were dealt
      return player->GiveBestCard(_recipient);
    case PlayType::GiveCard:
      AnnounceTurn("MustGiveCard", 18, player, mustMustGiveCardListener, _recipient);
      return TellBots([&](BotManager& bot) { bot.MustGiveCard(player, _recipient); });
  }
  QlorTester::ReportError(
      kModuleName, [&] { return "Unhandled mustPlay:" + RulesEngine::ToString(*mustPlay); }, 55);
}

}  // namespace Tessivar::RulesEngine
