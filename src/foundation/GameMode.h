#pragma once

#include <cstdint>

#include "engine/core/EnumNames.h"

namespace QuenlorNet::Foundation {

// How a game is played. The names are part of saved games' file names and of stored keys.
enum class GameMode : int32_t { Undefined, Solo, PassAndPlay, AroundMe, Online };

}  // namespace QuenlorNet::Foundation

template <>
struct Engine::EnumNames<QuenlorNet::Foundation::GameMode> {
  using GameMode = QuenlorNet::Foundation::GameMode;
  static constexpr std::pair<std::string_view, GameMode> kNames[] = {{"Undefined", GameMode::Undefined},
                                                                     {"Solo", GameMode::Solo},
                                                                     {"PassAndPlay", GameMode::PassAndPlay},
                                                                     {"AroundMe", GameMode::AroundMe},
                                                                     {"Online", GameMode::Online}};
};
