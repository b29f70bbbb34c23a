#pragma once

#include <vector>

#include "bots/Bot.h"
#include "bots/TSVRProbabilities.h"

namespace Tessivar::RulesEngine {

// Weighs where the cards are: opens with what no opponent is likely to beat, and answers by how close the others are to
// the end and to four cards or more of one value.
class ProbaBot : public Bot {
 public:
  ProbaBot(std::shared_ptr<RulesEngine::Game> game, std::shared_ptr<Player> me);

  Engine::Routine PlayHand(const Hand* tableCards, bool nextPlayerHasOneCard) override;

  void GameSetDidStart(const IContext& context) override;
  void PlayerDidPlay(const IContext& context, Player* player, const Hand& playedHand, bool noMoreCards) override;

 protected:
  Hand SelectHandToPlay(const Hand* tableCards, bool nextPlayerHasOneCard) override;
  Hand SelectHandWithM1() override;

 private:
  using MaybeHand = std::optional<Hand>;
  // Singles, pairs, threes, hands of five, and four or more of one value answer only their own class.
  enum Class { Singles, Pairs, Threes, Fives, FoursOrMore };

  static Engine::Routine PlayHandAtOnce(std::shared_ptr<ProbaBot> bot, Situation situation);
  static Class ComboToClass(Hand::Combination kind);
  static bool SameClass(const Hand& a, const Hand& b) {
    return ComboToClass(a.CombinationType()) == ComboToClass(b.CombinationType());
  }

  void Reset();
  int32_t Position(const Player* player) const;
  Player* PlayerByPos(int32_t position) const;
  int32_t GetSmallest() const;

  MaybeHand Answer(const Hand& onTable, bool nextPlayerHasOneCard, const std::vector<Hand>& allowed);
  MaybeHand AnswerThreat(int32_t tsvrOwner, const Hand& onTable);
  MaybeHand AnswerLateInTheSet(const Hand& onTable);
  Hand Open(bool nextPlayerHasOneCard);
  MaybeHand OpenUnthreatened(bool nextPlayerHasOneCard);

  // The first opponent likely to hold four cards or more of one value, or -1.
  int32_t ComputeTsvrThreat() const;
  bool HaveTsvr() const;
  bool CanPlay(const Hand& onTable) const;

  // These take a hand out of the natural ones.
  void SynchronizeHand();
  template <class Filter>
  MaybeHand TakeStrongest(Filter filter);
  template <class Filter>
  MaybeHand TakeWeakest(Filter filter);
  MaybeHand PlayWeakest(const Hand& onTable, bool playTsvr);
  MaybeHand PlayHighest(const Hand& onTable);
  MaybeHand PlayTsvr(const Hand& onTable);
  MaybeHand GetStrongest(const Hand& onTable);
  MaybeHand HaveStrongest(const Hand& onTable);

  TSVRProbabilities _tsvrProbabilities;
  int32_t _meIndex = 0;
  // All that can be made of the bot's hand, strongest first.
  std::vector<Hand> _naturalHand;
};

}  // namespace Tessivar::RulesEngine
