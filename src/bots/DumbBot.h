#pragma once

#include "bots/Bot.h"

namespace Tessivar::RulesEngine {

// Always plays the least hand that it may play.
class DumbBot : public Bot {
 public:
  DumbBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me)
      : Bot("DumbBot", std::move(game), std::move(me)) {}

 protected:
  Hand SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) override;
  Hand SelectHandWithM1() override;
};

}  // namespace Tessivar::RulesEngine
