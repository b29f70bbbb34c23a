#pragma once

namespace Tessivar {

namespace RulesEngine {
class Card;
class Hand;
class Player;
}  // namespace RulesEngine

// Receives the moves that players submit: whoever drives the game applies them, the record writes them down.
class IPlayerToEngine {
 public:
  virtual ~IPlayerToEngine() = default;

  virtual void Pass(RulesEngine::Player* player) = 0;
  // The hand is only lent: to apply the move later, copy it.
  virtual void PlayHand(RulesEngine::Player* player, const RulesEngine::Hand& hand) = 0;
  virtual void GiveCard(RulesEngine::Player* player, const RulesEngine::Card* card, RulesEngine::Player* recipient) = 0;
};

}  // namespace Tessivar
