#pragma once

#include "bots/OpeningBot.h"

namespace Tessivar::RulesEngine {

// Opens with its highest card and answers with the strongest hand that it may play.
class AggressiveDumbBot : public OpeningBot {
 public:
  AggressiveDumbBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me)
      : OpeningBot("AggressiveDumbBot", std::move(game), std::move(me)) {}

 protected:
  Hand SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) override;
};

}  // namespace Tessivar::RulesEngine
