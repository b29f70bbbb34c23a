#pragma once

#include "bots/ValueBot.h"

namespace Tessivar::RulesEngine {

// Plays the other seats of the tutorial. In the first set it follows a script made for that set's deal, so that the
// tutorial can show the same plays every time; wherever the script says nothing, it plays as the value bot.
class TutorialBot : public ValueBot {
 public:
  TutorialBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me)
      : ValueBot("TutorialBot", std::move(game), std::move(me), true, false) {}

  Engine::Routine PlayHandOrPass(const Hand* tableCards, bool nextPlayerHasOneCard) override;
  Engine::Routine PlayM1(const Hand* tableCards) override;

  // These count where the game is; which trick it opens doesn't matter to this bot.
  void GameSetDidStart(const IContext&) override { ++_setCount; }
  void GameTurnDidStart(const IContext&) override;
  void GameTurnDidProgress(const IContext&) override { ++_handCount; }

  // The scripted move: an empty hand is a pass, none means that nothing is scripted or that the cards are not held.
  std::optional<Hand> HandToPlay(int32_t set, int32_t turn, int32_t handCount) const;

 private:
  static Engine::Routine FollowScript(std::shared_ptr<TutorialBot> bot, Situation situation);
  bool SubmitScriptedMove(const Situation& situation);

  int32_t _turnCount = -1;  // since the start of the game
  int32_t _setCount = -1;
  int32_t _handCount = 0;  // moves made in the present trick
};

}  // namespace Tessivar::RulesEngine
