#pragma once

#include <vector>

#include "bots/Bot.h"
#include "bots/HandPlanner.h"
#include "rules/CardSet.h"

namespace Tessivar::RulesEngine {

// Plans its whole hand before each play, within the time to think, and follows the cards of the others: a planned hand
// that no unseen cards can top is a master.
class PenguinBot : public Bot {
 public:
  PenguinBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me)
      : Bot("PenguinBot", std::move(game), std::move(me)) {}

  void GameSetDidStart(const IContext& context) override;
  void PlayerDidPlay(const IContext& context, Player* player, const Hand& playedHand, bool noMoreCards) override;

 protected:
  Hand SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) override;
  Hand SelectHandWithM1() override;

 private:
  void ComputeHandsToBePlayed(bool needM1);
  void LogPath(const std::vector<HandPlanner::Node>& path) const;
  Hand Open(bool nextPlayerHasOneCard) const;
  Hand Answer(const Hand& table, bool nextPlayerHasOneCard) const;
  bool IsDangerous() const;
  std::vector<Hand> Masters() const;
  // The weakest of the plan's last hands that have this many cards.
  Hand WeakestOfTheLast(uint32_t size) const;

  bool _gameSetDidStart = true;  // until the first plan of the set
  CardSet _cardsInGameLeft;      // unseen by the bot
  std::vector<Hand> _handsToBePlayed;
};

}  // namespace Tessivar::RulesEngine
