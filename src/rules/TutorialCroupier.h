#pragma once

#include <array>
#include <vector>

#include "rules/CardTarget.h"
#include "rules/Croupier.h"

namespace Tessivar::RulesEngine {

// Gives everybody the hands of the tutorial's script, then deals as usual.
class TutorialCroupier : public ICroupier {
 public:
  // For each scripted set, the cards of each player.
  using Script = std::vector<std::array<std::vector<CardTarget>, 4>>;

  TutorialCroupier(const GameBox& gameBox, std::shared_ptr<RandomGenerator> randomGenerator)
      : _gameBox(gameBox), _croupier(gameBox, std::move(randomGenerator)) {}

  void DealCards(std::span<Player* const> players, uint32_t setIndex) override;

  static const Script& TutorialCardsTargets();

 private:
  GameBox _gameBox;
  Croupier _croupier;
};

}  // namespace Tessivar::RulesEngine
