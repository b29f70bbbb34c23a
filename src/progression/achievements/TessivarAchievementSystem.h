#pragma once

#include <algorithm>

#include "progression/achievements/AchievementSystem.h"
#include "screens/table/GameControllerNotifications.h"

namespace Tessivar {

// An achievement of this game. Most watch the game on the table, if it is played in one of their modes. Those that
// watch nothing are granted by the account alone.
class TessivarAchievementSystem : public AchievementSystem {
 public:
  using GameModes = std::vector<GameMode>;

  explicit TessivarAchievementSystem(Identity identity, GameModes gameModes = {})
      : AchievementSystem(std::move(identity)), _gameModes(std::move(gameModes)) {}

  bool AvailableForGameMode(GameMode gameMode) const {
    return std::find(_gameModes.begin(), _gameModes.end(), gameMode) != _gameModes.end();
  }

 protected:
  // The handler hears of the games in its modes only.
  template <class C, class N>
  void SubscribeToGames(void (C::*handler)(const N&)) {
    SubscribeTo(N::identifier, [this, handler](const Notification& notification) {
      auto* event = dynamic_cast<const N*>(&notification);
      if (!event || !AvailableForGameMode(event->Context().GameController()->GameMode())) return;
      (static_cast<C*>(this)->*handler)(*event);
    });
  }
  void Unlock() { MarkAsUnlocked(false, true); }

  const GameModes& Modes() const { return _gameModes; }

 private:
  GameModes _gameModes;
};

// One that is earned by the person at this device, against others.
class PlayedAchievement : public TessivarAchievementSystem {
 public:
  explicit PlayedAchievement(Identity identity)
      : TessivarAchievementSystem(std::move(identity), {GameMode::Solo, GameMode::AroundMe, GameMode::Online}) {}

 protected:
  static bool IsLocalHuman(const GameControllerNotification& event, const RulesEngine::Player* player) {
    return player && player == event.Context().LocalHumanPlayer();
  }
};

}  // namespace Tessivar
