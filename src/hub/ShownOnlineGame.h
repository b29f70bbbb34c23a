#pragma once

#include <cstdint>
#include <optional>

#include "engine/core/Event.h"

namespace Tessivar {

// Which online game is on the screen: the chat follows it. Online play keeps it up to date.
struct ShownOnlineGame : Engine::Entity {
  int64_t CurrentGameId = 0;              // 0: none
  Engine::Event<int64_t> OnSwitchToGame;  // at every switch, also to the same game

  std::optional<int64_t> GameId() const { return CurrentGameId ? std::optional(CurrentGameId) : std::nullopt; }

  static ShownOnlineGame& Current() {
    static ShownOnlineGame game;
    return game;
  }
};

}  // namespace Tessivar
