#pragma once

#include <memory>

#include "foundation/RandomGenerator.h"
#include "rules/GameBox.h"
#include "rules/ICroupier.h"

namespace Tessivar::RulesEngine {

// Shuffles the box and deals it. One generator serves all sets of a game, so that the game's seed decides every deal.
class Croupier : public ICroupier {
 public:
  Croupier(const GameBox& gameBox, std::shared_ptr<RandomGenerator> randomGenerator)
      : _gameBox(gameBox), _randomGenerator(std::move(randomGenerator)) {}

  void DealCards(std::span<Player* const> players, uint32_t setIndex) override;

  // The seat that will start a game dealt with this generator, which is used up for one deal.
  static int32_t FirstPlayerIndex(const GameBox& gameBox, RandomGenerator& randomGenerator);

 private:
  static void Deal(const GameBox& gameBox, RandomGenerator& randomGenerator, std::span<Player* const> players);

  GameBox _gameBox;
  std::shared_ptr<RandomGenerator> _randomGenerator;
};

}  // namespace Tessivar::RulesEngine
