/*
 * Plays scripted moves in the first set and leaves the choice to ValueBot where none fits. The
 * game's events advance three counters, which together pick a row of the script when the bot is
 * asked. Both entry points go through FollowScript, which first tries SubmitScriptedMove: the row
 * is turned into cards of the hand, checked against the rules and played. If that returns false,
 * nothing was submitted and the inherited routine decides.
 */
#include "bots/TutorialBot.h"

#include <sstream>

#include "rules/CardTarget.h"
#include "rules/Combinations.h"

namespace Tessivar::RulesEngine {

namespace {

// "2Y" is one yellow 2 of the bot's hand, "2Y*" all that it holds; no cards are a pass.
struct ScriptedMove {
  // Counts tricks from 0, as _turnCount does.
  int32_t turn;
  // The moves made so far in the trick. A row names no seat: the bot asked at this count takes it,
  // and a count without a row, such as 3 in turn 0, is not scripted.
  int32_t move;
  const char* cards;
};

constexpr ScriptedMove kScript[] = {
    {0, 0, "1M"},  {0, 1, "2G"},     {0, 2, "4Y"},      {0, 4, "9Y"},      {0, 5, "10Y"},    {0, 6, ""},
    {0, 8, "10R"}, {0, 9, ""},       {0, 10, ""},       {1, 0, "2Y* 2R"},  {1, 1, "3G 3R*"}, {1, 2, "5G 5Y 5R"},
    {1, 4, ""},    {1, 5, "9G 9R*"}, {1, 6, ""},        {2, 0, "1G*"},     {2, 1, "1Y*"},    {2, 3, "8G*"},
    {2, 4, "8Y*"}, {2, 5, "8R*"},    {2, 7, "10Y 10R"}, {2, 8, ""},        {2, 9, ""},       {3, 0, "1R"},
    {3, 1, "2G"},  {3, 2, "2R"},     {3, 4, ""},        {3, 5, "9Y"},      {3, 6, "10G"},    {3, 8, "12R"},
    {4, 0, "4R*"}, {4, 1, ""},       {4, 2, "7Y 7R"},   {5, 0, "11G 11Y"}, {5, 2, ""},       {5, 3, ""},
    {6, 0, "6R*"},
};

}  // namespace

void TutorialBot::GameTurnDidStart(const IContext&) {
  // Starts from -1, so the first trick is 0.
  ++_turnCount;
  _handCount = 0;
}

std::optional<Hand> TutorialBot::HandToPlay(int32_t set, int32_t turn, int32_t handCount) const {
  if (set != 0) return std::nullopt;
  for (auto& scripted : kScript) {
    if (scripted.turn != turn || scripted.move != handCount) continue;
    CardSet cards;
    std::istringstream names(scripted.cards);
    for (std::string name; names >> name;) {
      CardTarget target(name);
      auto held = GameBox::FindCardWithColorAndValue(Me().Hand().Cards(), target.Color, target.Value);
      // One missing card drops the whole move rather than playing a part of it.
      if (held.empty()) return std::nullopt;
      // For "2Y* 2R" this takes each 2Y held, but a single 2R.
      if (name.back() != '*') held.resize(1);
      for (const Card* card : held) cards |= card;
    }
    return Hand(cards);
  }
  return std::nullopt;
}

Engine::Routine TutorialBot::PlayHandOrPass(const Hand* tableCards, bool nextPlayerHasOneCard) {
  // The coroutine's frame keeps this shared pointer, passed by value, so the bot lives on while
  // the routine is suspended.
  auto self = std::static_pointer_cast<TutorialBot>(shared_from_this());
  return FollowScript(self, Situation(tableCards, nextPlayerHasOneCard, false));
}

Engine::Routine TutorialBot::PlayM1(const Hand* tableCards) {
  auto self = std::static_pointer_cast<TutorialBot>(shared_from_this());
  return FollowScript(self, Situation(tableCards, false, true));
}

Engine::Routine TutorialBot::FollowScript(std::shared_ptr<TutorialBot> bot, Situation situation) {
  if (bot->SubmitScriptedMove(situation)) co_return;
  bot->Log("behaves like a ValueBot");
  if (situation.mustPlayM1) {
    // Naming ValueBot bypasses virtual dispatch; a plain call would reach the override above and
    // come back here.
    auto decision = bot->ValueBot::PlayM1(situation.Table());
    co_await std::move(decision);
  } else {
    auto decision = bot->ValueBot::PlayHandOrPass(situation.Table(), situation.nextPlayerHasOneCard);
    co_await std::move(decision);
  }
}

// At once, on the calling thread. Another course of the game may have made the move illegal: then nothing happens.
bool TutorialBot::SubmitScriptedMove(const Situation& situation) {
  auto scripted = HandToPlay(_setCount, _turnCount, _handCount);
  // A scripted pass can't stand where M1 must be played.
  if (!scripted || (scripted->Empty() && situation.mustPlayM1)) return false;
  if (scripted->Empty()) {
    Me().Pass();
    return true;
  }
  auto allowed =
      Combinations::OnTopOf(Me().Hand().Set(), situation.Table(), situation.nextPlayerHasOneCard, situation.mustPlayM1);
  if (!allowed.Contains(scripted->Set())) return false;
  // PlayHand takes no cards, so the choice has to be in place before the call.
  Me().HandToPlay() = *scripted;
  Me().PlayHand();
  return true;
}

}  // namespace Tessivar::RulesEngine
