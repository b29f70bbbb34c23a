#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "bots/IContext.h"
#include "engine/core/Jobs.h"
#include "engine/core/Routine.h"
#include "foundation/QlorLogger.h"
#include "rules/Game.h"

namespace Tessivar::RulesEngine {

// A computer player. It is told what happens at the table and, when it is its turn, works out a move on a pool thread
// and submits it through its player, as a person would.
//
// A routine may outlast the game that asked for it: it keeps the bot, and the bot keeps its game and player.
class Bot : public std::enable_shared_from_this<Bot> {
 public:
  virtual ~Bot() = default;

  RulesEngine::Game& Game() const { return *_game; }
  Player& Me() const { return *_me; }
  const std::string& ModuleName() const { return _moduleName; }

  // The decisions. Nothing runs before the routine does.
  virtual Engine::Routine PlayHandOrPass(const Hand* tableCards, bool nextPlayerHasOneCard);
  virtual Engine::Routine PlayHand(const Hand* tableCards, bool nextPlayerHasOneCard);
  virtual Engine::Routine PlayM1(const Hand* tableCards);
  Engine::Routine Pass();
  Engine::Routine GiveCard(Player* recipient);

  virtual void PlayerDidPlay(const IContext&, Player*, const Hand&, bool /*noMoreCards*/) {}
  virtual void PlayerDidPass(const IContext&, Player*) {}
  virtual void PlayerDidGiveCard(const IContext&, Player*, const Card*, Player* /*recipient*/) {}
  virtual void PlayerDidReceiveCard(const IContext&, Player*, const Card*) {}
  virtual void GameTurnDidStart(const IContext&) {}
  virtual void GameTurnDidProgress(const IContext&) {}
  virtual void GameTurnDidComplete(const IContext&, Player* /*winner*/, int32_t /*winnerIndex*/) {}
  virtual void GameSetDidStart(const IContext&) {}
  virtual void GameSetDidProgress(const IContext&) {}
  virtual void GameSetDidComplete(const IContext&, std::span<const int32_t> /*playersCardsCount*/, Player* /*winner*/,
                                  int32_t /*winnerIndex*/, Player* /*loser*/, int32_t /*loserIndex*/) {}
  virtual void GameDidStart(const IContext&) {}
  virtual void GameDidComplete(const IContext&) {}

  // Opens a period of thinking, in place of the present one; it ends by itself after five seconds.
  void StartThinking();
  // The end of a period, counted from 1; without effect once a later one has begun.
  void ThinkingTimerLimit(int period);
  bool CanContinueThinking() const { return _canContinueThinking.load(std::memory_order_relaxed); }

  // Lines that show hidden cards are written in debug builds only.
  static void Log(std::string_view module, QlorLogger::Text text, bool containsSecrets = false);

  // Files a report to the makers: an error code, a message and a call stack. Set when the game is put together.
  using UserReporter = std::function<void(const std::string&, const std::string&, const std::string&)>;
  static void SetUserReporter(UserReporter reporter);

 protected:
  Bot(std::string moduleName, std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me)
      : _moduleName(std::move(moduleName)), _game(std::move(game)), _me(std::move(me)) {}

  // Both run on a pool thread, while nobody else touches the game. An empty hand is a pass.
  virtual Hand SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) = 0;
  virtual Hand SelectHandWithM1() = 0;

  void Log(QlorLogger::Text text, bool containsSecrets = false) const { Log(_moduleName, text, containsSecrets); }
  bool Test(bool condition, QlorLogger::Text message, int32_t code) const;

  // What a player who is asked to play knows.
  struct Situation {
    std::optional<Hand> table;
    bool nextPlayerHasOneCard = false;
    bool mustPlayM1 = false;

    Situation(const Hand* tableCards, bool nextPlayerHasOneCard, bool mustPlayM1)
        : nextPlayerHasOneCard(nextPlayerHasOneCard), mustPlayM1(mustPlayM1) {
      if (tableCards && !tableCards->Empty()) table = *tableCards;
    }
    const Hand* Table() const { return table ? &*table : nullptr; }
  };
  // Submits a selection. Where passing is out of the question, one that the rules refuse gives way to the least hand
  // that they allow: without it nobody would ever move again.
  void Submit(const Hand& selection, const Situation& situation, bool mayPass);

 private:
  using Select = std::function<Hand()>;
  static Engine::Routine Decide(std::shared_ptr<Bot> bot, Select select, Situation situation, bool mayPass);
  static Engine::Routine DecideToPass(std::shared_ptr<Bot> bot);
  static Engine::Routine DecideGift(std::shared_ptr<Bot> bot, Player* recipient);

  const std::string _moduleName;
  const std::shared_ptr<RulesEngine::Game> _game;
  const std::shared_ptr<Player> _me;

  std::mutex _timerMutex;
  Engine::Timer _thinkingTimer;
  int _thinkingPeriod = 0;  // a timer that comes late must not end the next period
  std::atomic<bool> _canContinueThinking = false;
};

}  // namespace Tessivar::RulesEngine
