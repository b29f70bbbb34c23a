/*
 * Carries a bot's decision from request to move. A request is copied into a Situation and handed
 * to Decide, which runs the selection as a task, waits for it and passes the result to Submit;
 * there it is checked against the rules before the player acts. Passing and giving a card need no
 * selection and go straight to the player. Apart from that, a timer limits each thinking period
 * and reports a bot that overruns it.
 */
#include "bots/Bot.h"

#include <fmt/format.h>

#include "foundation/AsyncTaskRoutine.h"
#include "foundation/QlorTester.h"
#include "rules/Combinations.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr double kSecondsToThink = 5;

struct Reporter {
  std::mutex mutex;
  Bot::UserReporter report;
};

// Built on first use, so a reporter can be set at any time without regard to the order in which
// statics are initialized.
Reporter& TheReporter() {
  static Reporter reporter;
  return reporter;
}

}  // namespace

Engine::Routine Bot::PlayHandOrPass(const Hand* tableCards, bool nextPlayerHasOneCard) {
  // Copies the table's hand, since the caller's pointer may be gone by the time the routine runs.
  // The lambda's bare `this` is covered by the shared pointer given to Decide.
  Situation situation(tableCards, nextPlayerHasOneCard, false);
  auto select = [this, situation] { return SelectHandToPlay(situation.Table(), situation.nextPlayerHasOneCard); };
  return Decide(shared_from_this(), select, situation, true);
}

Engine::Routine Bot::PlayHand(const Hand* tableCards, bool nextPlayerHasOneCard) {
  Situation situation(tableCards, nextPlayerHasOneCard, false);
  auto select = [this, situation] { return SelectHandToPlay(situation.Table(), situation.nextPlayerHasOneCard); };
  return Decide(shared_from_this(), select, situation, false);
}

// The selection is not told of the table; the table and the duty to play M1 come in when Submit
// checks the result.
Engine::Routine Bot::PlayM1(const Hand* tableCards) {
  auto select = [this] { return SelectHandWithM1(); };
  return Decide(shared_from_this(), select, Situation(tableCards, false, true), false);
}

Engine::Routine Bot::Pass() { return DecideToPass(shared_from_this()); }
Engine::Routine Bot::GiveCard(Player* recipient) { return DecideGift(shared_from_this(), recipient); }

// Static, with the bot as a parameter, so that the routine's frame owns it across the wait. The
// result is shared with the task for the same reason: either side may finish first.
Engine::Routine Bot::Decide(std::shared_ptr<Bot> bot, Select select, Situation situation, bool mayPass) {
  bot->Me().HandToPlay().Clear();
  // Stays empty when the selection fails: its error is logged, and Submit finds a move.
  auto selection = std::make_shared<Hand>();
  AsyncTaskRoutine::Task task = [bot, select, selection] { *selection = select(); };  // it may outlive the routine
  auto thinking = AsyncTaskRoutine::Start(task, bot->ModuleName());
  co_await std::move(thinking);
  bot->Submit(*selection, situation, mayPass);
}

Engine::Routine Bot::DecideToPass(std::shared_ptr<Bot> bot) {
  bot->Log("passes");
  bot->Me().Pass();
  co_return;
}

// With no cards left, nothing is given and the player is not called.
Engine::Routine Bot::DecideGift(std::shared_ptr<Bot> bot, Player* recipient) {
  const Card* worst = bot->Me().Hand().Set().Lowest();
  if (!worst) co_return;
  bot->Log([&] { return "gives the worst card: " + worst->ToString(); });
  bot->Me().HandToPlay().SetCards(CardSet(worst));
  bot->Me().GiveCard(recipient);
}

void Bot::Submit(const Hand& selection, const Situation& situation, bool mayPass) {
  auto allowed =
      Combinations::OnTopOf(Me().Hand().Set(), situation.Table(), situation.nextPlayerHasOneCard, situation.mustPlayM1);
  if (allowed.Contains(selection.Set())) {
    Me().HandToPlay() = selection;
  } else if (mayPass && (situation.table || allowed.Empty())) {
    Log("passes");
    return Me().Pass();
  } else if (Test(!allowed.Empty(), "_SelectHandToPlay failed", 1)) {
    Me().HandToPlay().SetCards(allowed.All().front().cards);
    Log([&] { return "has to play: " + Me().HandToPlay().ToString(); });
  }
  Log([&] { return fmt::format("{} plays {}", Me().Name(), Me().HandToPlay().ToString()); });
  Me().PlayHand();
}

void Bot::StartThinking() {
  std::lock_guard lock(_timerMutex);
  int period = ++_thinkingPeriod;
  _canContinueThinking = true;
  // The weak pointer keeps a pending timer from prolonging the bot's life.
  _thinkingTimer = Engine::Timer(kSecondsToThink, [weak = weak_from_this(), period] {
    if (auto bot = weak.lock()) bot->ThinkingTimerLimit(period);
  });
}

void Bot::ThinkingTimerLimit(int period) {
  {
    std::lock_guard lock(_timerMutex);
    // If period 2 has begun when the timer of period 1 fires, 1 differs from 2 and nothing
    // happens. The exchange lets a period end only once, so it is reported at most once.
    if (period != _thinkingPeriod || !_canContinueThinking.exchange(false)) return;
  }
  UserReporter report;
  {
    // Copied under the lock and called outside it, so a slow reporter holds up nobody, and one
    // that calls SetUserReporter does not deadlock.
    std::lock_guard lock(TheReporter().mutex);
    report = TheReporter().report;
  }
  if (!report) return;
  std::string name = "Tessivar.RulesEngine.Bot." + _moduleName;
  try {
    // A module name of "AggressiveDumbBot" gives the code
    // "Tessivar.RulesEngine.Bot.AggressiveDumbBot1".
    report(name + "1", name + " bot did spend too much time thinking", QlorLogger::CallStack());
  } catch (...) {
    // A report that fails must not fail its caller.
  }
}

void Bot::SetUserReporter(UserReporter reporter) {
  std::lock_guard lock(TheReporter().mutex);
  TheReporter().report = std::move(reporter);
}

void Bot::Log(std::string_view module, QlorLogger::Text text, bool containsSecrets) {
  if (!containsSecrets || QlorLogger::IsDebugBuild()) QlorLogger::Trace(module, text);
}

bool Bot::Test(bool condition, QlorLogger::Text message, int32_t code) const {
  return QlorTester::Test(condition, QlorLogger::Severity::Error, _moduleName, message, code);
}

}  // namespace Tessivar::RulesEngine
