#pragma once

#include <cstdint>

#include "engine/core/EnumNames.h"

namespace Tessivar {

// How a game is played. The names are part of saved games' file names and of stored keys.
enum class GameMode : int32_t { Undefined, Solo, PassAndPlay, AroundMe, Online };

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::GameMode> {
  using GameMode = Tessivar::GameMode;
  static constexpr std::pair<std::string_view, GameMode> kNames[] = {{"Undefined", GameMode::Undefined},
                                                                     {"Solo", GameMode::Solo},
                                                                     {"PassAndPlay", GameMode::PassAndPlay},
                                                                     {"AroundMe", GameMode::AroundMe},
                                                                     {"Online", GameMode::Online}};
};
