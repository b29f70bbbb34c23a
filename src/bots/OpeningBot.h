#pragma once

#include "bots/Bot.h"

namespace Tessivar::RulesEngine {

// A bot that opens tricks differently: it knows whether it is to make the first move of a fresh trick. With the
// multicoloured 1 it opens with the strongest hand that holds it.
class OpeningBot : public Bot {
 public:
  void GameTurnDidStart(const IContext& context) override;
  void PlayerDidPlay(const IContext&, Player*, const Hand&, bool) override { _opensAGameTurn = false; }
  void PlayerDidPass(const IContext&, Player*) override { _opensAGameTurn = false; }

 protected:
  using Bot::Bot;
  bool OpensAGameTurn() const { return _opensAGameTurn; }
  Hand SelectHandWithM1() override;

 private:
  bool _opensAGameTurn = false;
};

}  // namespace Tessivar::RulesEngine
