#pragma once

#include <memory>

#include "foundation/PlayerColor.h"
#include "rules/Player.h"
#include "rules/PlayerDescriptor.h"

namespace Tessivar::RulesEngine {

// What belongs to one player of a game; filled as far as its maker knows it.
struct PlayerGameData {
  std::shared_ptr<Player> player;
  std::shared_ptr<PlayerDescriptor> playerDescriptor;
  const PlayerColor* playerColor = nullptr;
};

}  // namespace Tessivar::RulesEngine
