#pragma once

#include <cstdint>
#include <memory>
#include <optional>

namespace Tessivar::RulesEngine {

// What a game asks of the online part of the application, which stands on top of this room.
class IOnlineGames {
 public:
  virtual ~IOnlineGames() = default;

  // The web account that is signed in on the game server; asked on any thread.
  virtual std::optional<int32_t> AuthenticatedPlayerGlobalId() const = 0;
  // The user has left this game's table.
  virtual void LeaveGame(int64_t gameId) = 0;

  // None while there is no online play.
  static std::shared_ptr<IOnlineGames> Current();
  static void SetCurrent(std::shared_ptr<IOnlineGames> onlineGames);
};

}  // namespace Tessivar::RulesEngine
