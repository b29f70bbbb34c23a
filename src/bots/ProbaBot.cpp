/*
 * Picks hands by the estimated chances of what the other players hold. The events keep
 * _tsvrProbabilities up to date: GameSetDidStart finds the bot's place and reloads it,
 * PlayerDidPlay feeds it each play. On a turn, SynchronizeHand first rebuilds _naturalHand
 * strongest first, and then Open and the helpers of Answer take hands out of it with TakeStrongest
 * or TakeWeakest. Opponents are addressed by a position counted from the bot, which is position 0.
 * PlayHand makes the choice at once and submits it after a wait for the next frame.
 */
#include "bots/ProbaBot.h"

#include <fmt/format.h>

#include <algorithm>

namespace Tessivar::RulesEngine {

namespace {

constexpr float kTsvrThreshold = 0.11f;
constexpr float kAnswerThreshold = 0.11f;
constexpr float kOpeningThreshold = 0.15f;

// How many cards an opponent's hand of a class has.
constexpr int32_t kClassSizes[] = {1, 2, 3, 5, 4};

}  // namespace

// Game() can be used for the member here because the base Bot is built before it. Until a set
// starts, _meIndex stays 0.
ProbaBot::ProbaBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me)
    : Bot("ProbaBot", std::move(game), std::move(me)), _tsvrProbabilities(Game().GameBox()) {
  Reset();
}

ProbaBot::Class ProbaBot::ComboToClass(Hand::Combination kind) {
  // The order of the tests decides where several would match; what matches none counts as Singles.
  if (CombinationMethods::IsABrakk(kind)) return FoursOrMore;
  if (CombinationMethods::IsA5CardsCombination(kind)) return Fives;
  if (kind == Hand::Combination::ThreeOfAKind) return Threes;
  return kind == Hand::Combination::Pair ? Pairs : Singles;
}

// --- Following the game

void ProbaBot::Reset() {
  Log("Reset");
  _naturalHand.clear();
  _tsvrProbabilities.Reset();
  _tsvrProbabilities.Load(Me().Hand());
  // Reset also runs from the constructor, when there may be no set yet. With a set under way, the
  // cards already played are loaded too.
  if (Game().GameSet()) _tsvrProbabilities.Load(Game().GameSet()->GetPlayedCards());
  _tsvrProbabilities.ComputeCheck();
}

void ProbaBot::GameSetDidStart(const IContext&) {
  auto& players = Game().Players();
  _meIndex = static_cast<int32_t>(std::find(players.begin(), players.end(), &Me()) - players.begin());
  Reset();
}

void ProbaBot::PlayerDidPlay(const IContext&, Player* player, const Hand& playedHand, bool) {
  _tsvrProbabilities.Play(Position(player), playedHand, GetSmallest());
}

int32_t ProbaBot::Position(const Player* player) const {
  auto& players = Game().Players();
  auto count = static_cast<int32_t>(players.size());
  if (count == 0) return 0;
  auto index = static_cast<int32_t>(std::find(players.begin(), players.end(), player) - players.begin());
  // Adding count keeps the remainder from going negative: with 4 players and the bot at index 2,
  // index 1 gives (1-2+4)%4=3, and PlayerByPos turns 3 back into (3+2)%4=1.
  return (index - _meIndex + count) % count;
}

Player* ProbaBot::PlayerByPos(int32_t position) const {
  auto& players = Game().Players();
  return players[(position + _meIndex) % players.size()];
}

int32_t ProbaBot::GetSmallest() const {
  // Acts as a ceiling: 20 comes back when no opponent has fewer cards.
  uint32_t fewest = 20;
  for (const Player* player : Game().Players()) {
    if (player != &Me()) fewest = std::min(fewest, player->Hand().Count());
  }
  return static_cast<int32_t>(fewest);
}

// --- Deciding

Hand ProbaBot::SelectHandToPlay(const Hand* onTable, bool nextPlayerHasOneCard) {
  Log([&] { return Me().Name() + " begins his turn"; });
  // Rebuilding the list here undoes the removals of the last turn, so the real hand decides again.
  SynchronizeHand();
  Log([&] { return fmt::format("{} hand {}", Me().Name(), Me().Hand().ToString()); }, true);
  if (!onTable) {
    Hand opening = Open(nextPlayerHasOneCard);
    Log([&] { return fmt::format("{} opens and plays {}", Me().Name(), opening.ToString()); });
    return opening;
  }
  auto allowed = Me().Hand().AllCombinationsOnTopOf(onTable, nextPlayerHasOneCard, false);
  if (allowed.empty()) return {};
  auto answer = Answer(*onTable, nextPlayerHasOneCard, allowed);
  if (!answer) return {};
  bool isAllowed = std::find(allowed.begin(), allowed.end(), *answer) != allowed.end();
  return Test(isAllowed, "Selected hand to play is not part of allowedCombinations", 1) ? *answer : allowed.front();
}

ProbaBot::MaybeHand ProbaBot::Answer(const Hand& onTable, bool nextPlayerHasOneCard, const std::vector<Hand>& allowed) {
  if (nextPlayerHasOneCard) {
    // The allowed list was built with the same flag, so its front can answer a single directly.
    // Larger hands get the weakest answer that is no Brakk.
    if (onTable.Count() == 1) return allowed.front();
    Log("Play weakest");
    return PlayWeakest(onTable, false);
  }
  auto fewest = static_cast<uint32_t>(GetSmallest());
  int32_t tsvrOwner = ComputeTsvrThreat();
  Log([&] { return fmt::format(" computeTsvrThreat -> tsvrowner={}", tsvrOwner); });
  // With a pair on the table this takes an owner with at most 10 cards (2+9=11). The -1 for no
  // threat fails the first test, before PlayerByPos is reached.
  if (tsvrOwner > 0 && PlayerByPos(tsvrOwner)->Hand().Count() < onTable.Count() + 9) {
    return AnswerThreat(tsvrOwner, onTable);
  }
  // Over a pair each opponent must have at least 8 cards (2+5=7) for this cheap answer, which may
  // spend a Brakk.
  if (fewest > onTable.Count() + 5) {
    Log([&] { return fmt::format("playWeakestWithTSVR smallest({}>5+onTable.Count: ", fewest); });
    return PlayWeakest(onTable, true);
  }
  if (Me().Hand().Count() >= 8 && CanPlay(onTable)) return AnswerLateInTheSet(onTable);
  return {};
}

ProbaBot::MaybeHand ProbaBot::AnswerThreat(int32_t tsvrOwner, const Hand& onTable) {
  Log([&] { return fmt::format(" found tsvr owner at:{}", tsvrOwner); });
  if (HaveTsvr()) {
    Log(" play tsvr (had one)");
    return PlayTsvr(onTable);
  }
  // GetStrongest takes this hand out of _naturalHand, so the fallback below chooses among the
  // others.
  auto mine = GetStrongest(onTable);
  Log([&] { return " my strongest: " + (mine ? mine->ToString() : ""); });
  Hand theirs;
  _tsvrProbabilities.GetStrongestExceptTSVR(tsvrOwner, theirs, onTable, kAnswerThreshold);
  if (mine && mine->CanBePlayedOnTopOf(&theirs)) {
    Log(" play my strongest, because tsvrowner has not strongest");
    return mine;
  }
  Log(" don't have strongest matching - playing weakest above table");
  return PlayWeakest(onTable, false);
}

ProbaBot::MaybeHand ProbaBot::AnswerLateInTheSet(const Hand& onTable) {
  Log("HaveStrongest");
  if (auto strongest = HaveStrongest(onTable)) {
    Log("HaveStrongest yes");
    return strongest;
  }
  if (HaveTsvr()) {
    Log("HaveTsvr");
    return PlayTsvr(onTable);
  }
  Log("play highest");
  // CanPlay held before the call and a failed HaveStrongest removes nothing, so there is a hand to
  // find here.
  return PlayHighest(onTable);
}

Hand ProbaBot::SelectHandWithM1() {
  SynchronizeHand();
  Log([&] { return Me().Name() + " opens"; });
  auto opening = TakeStrongest([](const Hand& hand) { return hand.Set().Contains(kM1); });
  if (!opening) {
    QlorLogger::Error(ModuleName(), "BUG(openFirst)");
    QlorLogger::Error(ModuleName(), "Open: can't find something to play: this is bad");
    return {};
  }
  Log([&] { return "Begin with " + opening->ToString(); });
  return *opening;
}

Hand ProbaBot::Open(bool nextPlayerHasOneCard) {
  Log([&] { return Me().Name() + " opens"; });
  auto selected = OpenUnthreatened(nextPlayerHasOneCard);
  if (!selected) {
    Log([&] { return fmt::format("selected == null + is nextOneCard {}", nextPlayerHasOneCard ? "True" : "False"); });
    // A single may open before a player with one card only when there is nothing else.
    if (nextPlayerHasOneCard) {
      selected = TakeWeakest([](const Hand& hand) { return hand.Count() > 1; });
      // Reached only when no hand has more than one card, so the strongest single goes out.
      if (!selected) selected = TakeStrongest([](const Hand&) { return true; });
    } else {
      selected = TakeWeakest([](const Hand&) { return true; });
    }
  }
  Log([&] { return "selected=" + (selected ? selected->ToString() : ""); });
  return selected.value_or(Hand());
}

// The weakest hand of a class in which nobody is likely to beat the bot's best.
ProbaBot::MaybeHand ProbaBot::OpenUnthreatened(bool nextPlayerHasOneCard) {
  // FoursOrMore lies above Fives in the enum and is left out, so a Brakk isn't opened here.
  // Singles drop out when the next player has one card.
  for (int index = Fives; index >= (nextPlayerHasOneCard ? Pairs : Singles); --index) {
    auto isOfClass = [index](const Hand& hand) { return ComboToClass(hand.CombinationType()) == index; };
    auto best = std::find_if(_naturalHand.begin(), _naturalHand.end(), isOfClass);
    if (best == _naturalHand.end()) continue;
    // Opponents are weighed against the best hand of the class, though the weakest is what gets
    // played.
    if (_tsvrProbabilities.WhatCanBePlayed(*best, kClassSizes[index], kOpeningThreshold)) continue;
    Log([&] { return fmt::format("found no threat there, play weakest in this class! (mymax={})", best->ToString()); });
    return TakeWeakest(isOfClass);
  }
  return {};
}

int32_t ProbaBot::ComputeTsvrThreat() const {
  const Hand* mine = HaveTsvr() ? &_naturalHand.front() : nullptr;
  for (int32_t position = 1; position < TSVRProbabilities::kPositions; ++position) {
    float chance = _tsvrProbabilities.GetTsvrProbability(position, mine);
    // The first position above the threshold is returned, not the likeliest one.
    if (chance <= kTsvrThreshold) continue;
    Log([&] { return fmt::format("computeTsvrThreat(): prob of tsvr: {} for player: {}", chance, position); });
    return position;
  }
  return -1;
}

// --- The natural hands

void ProbaBot::SynchronizeHand() {
  Log([&] { return Me().Name() + " begins synchronization"; });
  _naturalHand = Me().Hand().AllCombinations();
  // AllCombinations runs weakest first; TakeStrongest, TakeWeakest and HaveTsvr rely on the
  // reversed order.
  std::reverse(_naturalHand.begin(), _naturalHand.end());
  Log("End synchronization");
}

// Looking at the front is enough, as Brakks outrank the other hands and so lead the list.
bool ProbaBot::HaveTsvr() const { return !_naturalHand.empty() && _naturalHand.front().IsBrakkOf(); }

bool ProbaBot::CanPlay(const Hand& onTable) const {
  return std::any_of(_naturalHand.begin(), _naturalHand.end(),
                     [&](const Hand& hand) { return SameClass(hand, onTable) && hand.CanBePlayedOnTopOf(&onTable); });
}

template <class Filter>
ProbaBot::MaybeHand ProbaBot::TakeStrongest(Filter filter) {
  auto found = std::find_if(_naturalHand.begin(), _naturalHand.end(), filter);
  if (found == _naturalHand.end()) return {};
  // Copied before the erase, which ends the life of the element.
  Hand hand = *found;
  _naturalHand.erase(found);
  return hand;
}

template <class Filter>
ProbaBot::MaybeHand ProbaBot::TakeWeakest(Filter filter) {
  auto found = std::find_if(_naturalHand.rbegin(), _naturalHand.rend(), filter);
  if (found == _naturalHand.rend()) return {};
  Hand hand = *found;
  // The base() of a reverse iterator lies one past its element: for index 2, found.base() is at 3
  // and std::next(found).base() at 2, the element to erase.
  _naturalHand.erase(std::next(found).base());
  return hand;
}

ProbaBot::MaybeHand ProbaBot::GetStrongest(const Hand& onTable) {
  return TakeStrongest([&](const Hand& hand) { return SameClass(hand, onTable) && hand.CanBePlayedOnTopOf(&onTable); });
}

ProbaBot::MaybeHand ProbaBot::PlayHighest(const Hand& onTable) {
  Log([&] { return "playHighest above: " + onTable.ToString(); });
  auto candidate = GetStrongest(onTable);
  if (candidate) Log([&] { return "candidate is " + candidate->ToString(); });
  return candidate;
}

ProbaBot::MaybeHand ProbaBot::PlayWeakest(const Hand& onTable, bool playTsvr) {
  auto weakest = TakeWeakest([&](const Hand& hand) {
    return hand.CanBePlayedOnTopOf(&onTable) && SameClass(hand, onTable) && (playTsvr || !hand.IsBrakkOf());
  });
  Log([&] { return "Weakest=" + (weakest ? weakest->ToString() : ""); });
  return weakest;
}

ProbaBot::MaybeHand ProbaBot::PlayTsvr(const Hand& onTable) {
  // Takes the least Brakk that beats the table, or nothing if none does.
  return TakeWeakest([&](const Hand& hand) { return hand.IsBrakkOf() && hand.CanBePlayedOnTopOf(&onTable); });
}

ProbaBot::MaybeHand ProbaBot::HaveStrongest(const Hand& onTable) {
  Hand best;
  for (int32_t position = 1; position < TSVRProbabilities::kPositions; ++position) {
    Hand theirs;
    _tsvrProbabilities.GetStrongestExceptTSVR(position, theirs, onTable, kAnswerThreshold);
    // An opponent's hand must beat the table and the best found so far, so best ends as the one to
    // beat.
    if (theirs.CanBePlayedOnTopOf(&onTable) && theirs.CanBePlayedOnTopOf(&best)) best = theirs;
  }
  if (!best.Empty()) {
    Log([&] { return "strongest found for other player: " + best.ToString(); });
    auto stronger =
        TakeWeakest([&](const Hand& hand) { return SameClass(hand, best) && hand.CanBePlayedOnTopOf(&best); });
    if (stronger) return stronger;
  }
  Log("Can't find strongest");
  return {};
}

// --- A forced hand is chosen on the thread that asks for it

Engine::Routine ProbaBot::PlayHand(const Hand* tableCards, bool nextPlayerHasOneCard) {
  auto self = std::static_pointer_cast<ProbaBot>(shared_from_this());
  // The static coroutine takes its arguments by value, so they live in its frame after this call
  // returns, and the shared pointer keeps the bot alive across the wait.
  return PlayHandAtOnce(self, Situation(tableCards, nextPlayerHasOneCard, false));
}

Engine::Routine ProbaBot::PlayHandAtOnce(std::shared_ptr<ProbaBot> bot, Situation situation) {
  bot->Me().HandToPlay().Clear();
  Hand selection;
  // After an exception the selection stays empty and is still submitted, so the routine runs to
  // its end.
  try {
    selection = bot->SelectHandToPlay(situation.Table(), situation.nextPlayerHasOneCard);
  } catch (...) {
    QlorLogger::LogException(std::current_exception(), bot->ModuleName(), QlorLogger::Severity::Fatal);
  }
  // The choice is complete before the wait; only Submit comes after it.
  co_await Engine::NextFrame();
  bot->Submit(selection, situation, false);
}

}  // namespace Tessivar::RulesEngine
