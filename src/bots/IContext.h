#pragma once

namespace Tessivar::RulesEngine {

class Player;

// What a bot asks of whoever drives the game when it is told of an event.
class IContext {
 public:
  virtual ~IContext() = default;

  // Whose move it is now; none between sets.
  virtual Player* CurrentPlayer() const = 0;
};

}  // namespace Tessivar::RulesEngine
