#pragma once

#include <cstdint>
#include <span>

namespace Tessivar::RulesEngine {

class Player;

// Deals the cards of every set of a game.
class ICroupier {
 public:
  virtual ~ICroupier() = default;
  virtual void DealCards(std::span<Player* const> players, uint32_t setIndex) = 0;
};

}  // namespace Tessivar::RulesEngine
