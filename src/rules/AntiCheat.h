#pragma once

#include <deque>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>

#include "rules/PlayType.h"

namespace Tessivar::RulesEngine {

class Deck;
class GameBox;
class Hand;
class Player;

// Checks that a game is still sound. A failed check is logged; what to do about it is up to the caller.
class AntiCheat {
 public:
  class CheatException : public std::runtime_error {
   public:
    CheatException() : std::runtime_error("Cheat detected.") {}
  };

  // Whether every card of the box is held, on the table or discarded.
  static bool IsCardsCountValid(const GameBox& gameBox, std::span<Player* const> players,
                                const std::deque<Hand>* tableCards, const Deck* previousTurnsDiscardedCards);
  // Whether flags that exclude all others stand alone.
  static bool IsMustPlayValid(std::optional<PlayType> mustPlay);

  // "Pass|PlayHand", "null" or "empty"
  static std::string ToString(std::optional<PlayType> mustPlay);
  [[noreturn]] static void ThrowCheatException() { throw CheatException(); }
};

}  // namespace Tessivar::RulesEngine
