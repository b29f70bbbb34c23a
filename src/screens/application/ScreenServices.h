#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "foundation/GameMode.h"
#include "server/GameWorkflow.h"

namespace Tessivar {

// What the screens ask of parts of the application that stand on top of them. Those parts put themselves here; what is
// none does not exist.

// The game server's view of the game that is shown.
class IOnlineTable {
 public:
  // How a player is there, by the server's number for him, which starts at 1.
  using Presence = GameWorkflow::Presence;
  virtual ~IOnlineTable() = default;
  virtual Presence PlayerInGamePresence(int32_t localPlayerId) = 0;
  virtual void GameOutcomeConfirmation(int64_t gameId, int32_t localPlayerId) = 0;
  Engine::Event<> PresenceDidChange;
};

class ILeaderboards {
 public:
  virtual ~ILeaderboards() = default;
  // Whether the new entry is the first of its board now.
  virtual bool AddLocalEntry(GameMode mode, const std::string& loginName, int32_t userId, uint32_t score) = 0;
  // For the signed-in user, if there is one. A score that was won with another account isn't his.
  virtual void PublishSoloScore(int32_t userId, uint32_t score) = 0;
};

// Brings the game server's games to the table.
class IOnlineGameBridge {
 public:
  virtual ~IOnlineGameBridge() = default;
  virtual void StartListeningToOstrelay() = 0;
  virtual void StopListeningToOstrelay() = 0;
  // The player has left the table, whether its game was there yet or not.
  virtual void LeaveTable() = 0;
};

class AchievementManager;

struct ScreenServices : Engine::Entity {
  std::shared_ptr<IOnlineTable> onlineTable;
  std::shared_ptr<ILeaderboards> leaderboards;
  std::shared_ptr<IOnlineGameBridge> onlineGameBridge;
  std::function<std::shared_ptr<AchievementManager>()> achievementManager;  // makes the one of the application

  static ScreenServices& Current() {
    static ScreenServices services;
    return services;
  }
};

}  // namespace Tessivar
