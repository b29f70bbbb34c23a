#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tessivar {

// How far an online game is, for the web service; they add up. The game server has its own.
enum class GameStatus : int32_t {
  None = 0,
  reserved = 1,
  ended = 2,
  disconnected = 4,
  proposed = 8,
  scheduled = 16,
  published = 32
};

constexpr GameStatus operator|(GameStatus a, GameStatus b) {
  return static_cast<GameStatus>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool Has(GameStatus status, GameStatus wanted) {
  return (static_cast<int32_t>(status) & static_cast<int32_t>(wanted)) != 0;
}

// "ended, proposed", or a number where names don't say it all.
std::string TextOf(GameStatus status);
// Throws UnreadableReply for anything that TextOf doesn't write.
GameStatus ReadGameStatus(std::string_view text);

}  // namespace Tessivar
